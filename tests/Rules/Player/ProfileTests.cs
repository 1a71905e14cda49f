/*
 * Checks the rules for a player's profile, characters and daily limits against an account built by
 * Game.NewAccount on a clock the tests can set. xUnit makes a new instance of the class for each
 * test case, so the clock and the account are fresh each time and no test depends on another. Most
 * tests write a saved state into the account, enter it, move the clock if time matters, and then
 * ask the rules what they make of that state.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Player;

public sealed class ProfileTests
{
    private readonly HandClock _clock = new("2024-03-26T12:00Z");
    private readonly Account _account;

    public ProfileTests() => _account = Game.NewAccount(_clock);

    /// <summary>
    /// With seven gifts the steps run from 0 to 6. A gift taken yesterday at step 2 makes step 3
    /// claimable; after step 6 the calendar begins again at 0 if reset is true, and otherwise stays
    /// at 6 as claimed. A gap of two days sends a consecutive calendar back to 0, while one that
    /// isn't consecutive goes on to 3 even after a week.
    /// </summary>
    [Theory]
    [InlineData(0, 2, true, true, 2, DailyRewardState.AlreadyClaimed)]
    [InlineData(1, 2, true, true, 3, DailyRewardState.Claimable)]
    [InlineData(1, 6, true, true, 0, DailyRewardState.Claimable)]
    [InlineData(1, 6, true, false, 6, DailyRewardState.AlreadyClaimed)]
    [InlineData(2, 2, true, true, 0, DailyRewardState.Claimable)]
    [InlineData(7, 2, false, true, 3, DailyRewardState.Claimable)]
    [InlineData(60, 2, false, true, 0, DailyRewardState.Claimable)]
    public void A_calendar_of_seven_gifts_goes_on_or_begins_anew(int daysAgo, int taken, bool consecutive, bool reset, int step, DailyRewardState state)
    {
        var last = _clock.Now.AddDays(-daysAgo);
        // The calendar ends 30 days after the last gift, so only the row with 60 days lies beyond
        // its end. That is why it expects step 0 although its days need not be consecutive.
        _account.Profile.UpdateDailyReward("Gifts", new UserDailyReward { Step = taken, LastStepTS = last.ToUnixTimeSeconds(), EndTS = last.AddDays(30).ToUnixTimeSeconds() });
        using var _ = _account.Enter();
        Assert.Equal((step, state), _account.Profile.GetDailyRewardState("Gifts", consecutive, reset, rewardCount: 7));
    }

    [Fact]
    public void Whoever_joined_last_month_keeps_that_months_calendar_until_it_is_empty()
    {
        _account.Wallet["XP"] = 1000;
        _account.Profile.RegisteredTS = DateTimeOffset.Parse("2024-03-15T12:00Z").ToUnixTimeSeconds();
        using var _ = _account.Enter();
        Assert.Equal(["MonthlyReward_12", "MonthlyReward_1", "NewUserReward"], _account.Profile.GetActiveDailyRewards().Select(reward => reward.Id));

        // The last month of 1402 has 29 days.
        _account.Profile.UpdateDailyReward("MonthlyReward_12", new UserDailyReward { Step = 28, LastStepTS = 1 });
        // The clock now shows 10 April, 26 days after he registered, so the calendar for new users
        // has run out as well. One assertion covers both disappearances.
        _clock.Now = _clock.Now.AddDays(15);
        Assert.Equal(["MonthlyReward_1"], _account.Profile.GetActiveDailyRewards().Select(reward => reward.Id));
    }

    /// <summary>The first month of 1403 has 31 days, and the calendar of the first week shows for twenty.</summary>
    [Theory]
    [InlineData("2024-03-26T12:00Z", 2, "MonthlyReward_1 NewUserReward")]
    [InlineData("2024-03-26T12:00Z", 6, "MonthlyReward_1")]
    [InlineData("2024-04-03T13:00Z", 2, "MonthlyReward_1")]
    [InlineData("2024-04-19T12:00Z", 2, "")]
    public void Tomorrow_brings_what_comes_after_todays_gifts(string now, int taken, string calendars)
    {
        _clock.Now = DateTimeOffset.Parse(now);
        _account.Wallet["XP"] = 1000;
        _account.Profile.RegisteredTS = DateTimeOffset.Parse("2024-03-15T12:00Z").ToUnixTimeSeconds();
        using var _ = _account.Enter();
        // Nothing has been taken today, so there is no gift of tomorrow yet, although calendars
        // are active.
        Assert.Empty(_account.Profile.FindGiftsOfTomorrow());
        foreach (var calendar in (string[])["MonthlyReward_1", "NewUserReward"])
            _account.Profile.UpdateDailyReward(calendar, new UserDailyReward { Step = taken, LastStepTS = _clock.Now.ToUnixTimeSeconds(), EndTS = _clock.Now.AddDays(30).ToUnixTimeSeconds() });
        // The gift of tomorrow stands one place after the step taken today. With step 6 taken, the
        // first week has no place 7 and only the month is left. On 3 April at 13:00, tomorrow is
        // already more than twenty days after registration at noon on 15 March.
        var expected = calendars.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(calendar => _account.Catalogue.MissionCollection.GetDailyReward(calendar)!.Rewards![taken + 1]);
        Assert.Equal(expected, _account.Profile.FindGiftsOfTomorrow());
    }

    [Fact]
    public void Chests_wait_for_a_catalogue_that_did_not_load()
    {
        var chests = _account.Catalogue.ChestCollection;
        using var _ = _account.Enter();
        // One of the three IDs is unknown to the catalogue. The chest still opens with the prizes
        // of the others.
        var chest = new UserChestData("mine", ["chest-wood", "chest-turquoise", "gone"]);

        Assert.Equal((ChestRarity.Epic, 5), (_account.Profile.AddChest(chest)!.Rarity, _account.Profile.GetChest("mine")!.Prizes!.Count));
        // An empty collection stands for a catalogue that failed to load. The chest can't be shown
        // then, but its record has to survive, or the player would lose it.
        _account.Catalogue.ChestCollection = new();
        Assert.Null(_account.Profile.GetChest("mine"));
        _account.Catalogue.ChestCollection = chests;
        Assert.NotNull(_account.Profile.GetChest("mine"));

        // The profile holds this same object, so the change reaches it without another AddChest.
        // Now the catalogue is loaded and knows none of the IDs, and the chest no longer counts as
        // existing.
        chest.ChestIds = ["gone"];
        Assert.Null(_account.Profile.GetChest("mine"));
        Assert.False(_account.Profile.IsUserChestExists("mine"));
    }

    [Fact]
    public void Stars_and_results_only_rise()
    {
        var profile = _account.Profile;
        // The 1 comes after the 3 and must not lower it. The same level number in Campaign2 stays
        // at 0, because stars are kept for each campaign apart.
        foreach (var stars in new[] { 2, 3, 1 }) profile.SetLevelStarCount("Campaign1", 4, stars);
        profile.SetLevelResult(5, true);
        profile.SetLevelResult(4, false);
        Assert.Equal((3, 0, 5, true), (profile.GetLevelStarCount("Campaign1", 4), profile.GetLevelStarCount("Campaign2", 4), profile.LastLevelResult!.Level, profile.LastLevelResult.Win));
    }

    [Fact]
    public void Plays_and_defeats_count_until_midnight()
    {
        using var _ = _account.Enter();
        _account.Profile.UpdateUserChallenge("Forge", new UserChallenge { LastPlayTS = _clock.Now.ToUnixTimeSeconds(), PlayCount = 2 });
        _account.DeathLine.SetCurrentLevel(2, setLoseTime: true);
        Assert.Equal((2, false), (_account.Profile.GetChallengePlayCount("Forge"), _account.DeathLine.CanContinueToday()));
        // The clock is set to exactly the reset time, so that moment must already belong to the
        // new day, for the plays of a challenge as well as for the defeats.
        _clock.Now = _account.DeathLine.GetResetTime();
        Assert.Equal((0, true), (_account.Profile.GetChallengePlayCount("Forge"), _account.DeathLine.CanContinueToday()));
    }

    [Fact]
    public void An_upgrade_is_ready_when_everything_for_it_is_there()
    {
        using var _ = _account.Enter();
        var (characters, wallet) = (_account.Characters, _account.Wallet);
        Assert.Null(characters.IsCharacterUnlocked("Fox"));
        var onagar = characters.IsCharacterUnlocked("Onagar")!;
        Assert.False(characters.IsUpgradeReadyForAnyCharacter());

        // The module alone isn't enough; the coins have to be there too.
        wallet["TrainingModule1"] = 1;
        Assert.False(characters.IsUpgradeReadyForCharacter(onagar));
        wallet["Coin"] = 10;
        Assert.True(characters.IsUpgradeReadyForCharacter(onagar));
        // With the XP of level 2 the next upgrade asks for more than the wallet holds, so the same
        // wallet that was enough a moment ago no longer is.
        onagar.XP = _account.Catalogue.UpgradeDefinition.GetAccumulatedCharacterXPForLevel(2);
        Assert.False(characters.IsUpgradeReadyForCharacter(onagar));

        wallet["Fox_Shard"] = _account.Catalogue.Characters.GetCharacter("Fox")!.RequiredShard;
        Assert.True(characters.IsUpgradeReadyForAnyCharacter());
    }

    [Fact]
    public void A_team_for_an_event_is_found_under_its_earlier_name()
    {
        var season = new EventSeasonData { Id = "Yalda" };
        // The saved JSON still has the longer group name in front of the season's ID. If TeamKey
        // didn't lead to it, players would find their saved team empty.
        var profile = Serialization.Deserialize<UserProfile>("""{"GroupCharacters": {"Tavarune:Yalda": [{"CharacterId": "Goat", "SlotId": 2}]}}""")!;
        Assert.Equal("Goat", Assert.Single(profile.GetGroupCharacters(season.TeamKey)!).CharacterId);
    }
}
