/*
 * Checks how a battle's input is put together from a campaign or challenge, the player's progress
 * and the chosen team. GameplayDataBuilder picks the level and the fighters, while
 * StageTeamUtility decides whether a team may stand on a stage and joins it with the level's
 * guests. Both are called with an account entered, since ownership and progress are not passed as
 * arguments. The constructor prepares that account with two owned characters and a saved team.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Levels;

public sealed class BattleInputTests
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so wallet and team changes do not reach the
    /// next one.
    /// </summary>
    private readonly Account _account = Game.NewAccount();
    private readonly CampaignData _campaign;

    public BattleInputTests()
    {
        _campaign = _account.Catalogue.LevelCollection.Campaigns![0];
        _account.Characters.Characters = [Owned("Onagar", stars: 1), Owned("Dog", stars: 3)];
        // The list order is the reverse of the slot order on purpose: the fighters are expected as
        // Onagar, Dog, which is the order of the list.
        _account.Profile.SetCharacters(_campaign.Id, [At(2, "Onagar"), At(1, "Dog")]);
    }

    /// <summary>
    /// With the wallet at level 2, null means the level reached and -1 the tutorial. A choice of 99
    /// keeps 99 as its LevelId but meets the enemies of level 2, so the id and the enemies can
    /// differ.
    /// </summary>
    [Theory]
    [InlineData(null, 2, 2)]
    [InlineData(0, 0, 0)]
    [InlineData(-1, -1, -1)]
    [InlineData(99, 99, 2)]
    public void A_campaign_gives_the_chosen_level_or_the_one_reached(int? chosen, int levelId, int enemiesOf)
    {
        _account.Wallet["Level"] = 2;
        using var _ = _account.Enter();
        var input = GameplayDataBuilder.Build(_campaign, chosen, randomSeed: 7)!;

        Assert.Equal((LevelType.Campaign, "Campaign1", levelId, 7), (input.LevelType, input.MatchId, input.LevelId, input.RandomSeed));
        var level = enemiesOf < 0 ? _account.Catalogue.LevelCollection.TutorialLevel : _campaign.Levels![enemiesOf];
        // The enemies' stages are handed over as the same object, not copied, so changing them in
        // a battle would change the catalogue's level.
        Assert.Same(level!.OpponentStages, input.OpponentData!.CharacterStages);
        Assert.Equal(["Onagar", "Dog"], input.PlayerData!.CharacterStages![0].Characters!.Select(fighter => fighter.Character!.Id));
    }

    [Fact]
    public void A_battle_may_change_its_fighters_without_touching_the_players()
    {
        using var _ = _account.Enter();
        // The fighters, in contrast, are copies: the 999 must not arrive at the owned character.
        GameplayDataBuilder.Build(_campaign, 0, 0)!.PlayerData!.CharacterStages![0].Characters![0].Character!.XP = 999;
        Assert.Equal(0, _account.Characters.GetUserCharacterData("Onagar")!.XP);
    }

    [Fact]
    public void A_level_that_nobody_has_is_reported()
    {
        var reports = new Reports();
        using var account = _account.Enter();
        using var _ = Current.Enter<IErrorReports>(reports);
        var challenge = _account.Catalogue.ChallengeCollection.Challenges![0];
        _account.Wallet[challenge.LevelId] = 50;

        // A challenge has no tutorial to fall back on for -1, so the result is null and the report
        // holds the choice and the wallet's level. A null campaign also gives null, but without a
        // report.
        Assert.Null(GameplayDataBuilder.Build(challenge, -1, 0));
        Assert.Null(GameplayDataBuilder.Build((CampaignData?)null, 0, 0));
        Assert.Equal(["NullRefException: level is null in GameplayDataBuilder: -1 | 50"], reports.Errors);
    }

    /// <summary>
    /// A team is written as character@slot, and the guest Goat holds slot 6. Refused are the
    /// guest's slot, a slot used twice, a character used twice, the guest itself and somebody not
    /// owned. An empty team is fine, because the guest stands alone.
    /// </summary>
    [Theory]
    [InlineData("Onagar@1 Dog@2", null)]
    [InlineData("", null)]
    [InlineData("Dog@6", "Invalid selected stage team")]
    [InlineData("Dog@1 Onagar@1", "Invalid selected stage team")]
    [InlineData("Dog@1 Dog@2", "Invalid selected stage team")]
    [InlineData("Goat@1", "Invalid selected stage team")]
    [InlineData("Fox@1", "Selected character is not owned")]
    public void A_team_stands_with_the_levels_guests_or_is_refused(string team, string? error)
    {
        using var _ = _account.Enter();
        var level = new LevelData { GuestCharacters = [new() { SlotId = 6, Character = Owned("Goat", 1) }] };
        var selected = team.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(place => place.Split('@')).Select(place => At(int.Parse(place[1]), place[0])).ToList();

        // Guests come first, then the chosen ones in the order of their selection.
        if (error is null) Assert.Equal(["Goat", .. selected.Select(pointer => pointer.CharacterId)], StageTeamUtility.Compose(level, selected, null).Select(fighter => fighter.Character!.Id));
        else Assert.Equal(error, Assert.Throws<InvalidOperationException>(() => StageTeamUtility.Compose(level, selected, null)).Message);
    }

    [Fact]
    public void Level_and_campaign_both_choose_who_may_come()
    {
        using var _ = _account.Enter();
        var level = new LevelData { CharacterMinStarCount = 2 };
        var campaign = new CampaignData { CharacterTags = [new OriginTag { Tag = "Farm" }] };

        // Dog has three stars and meets the level's two, while Onagar with one star spoils the
        // whole team. Once the campaign asks for four, the higher demand counts and Dog fails too.
        Assert.True(StageTeamUtility.MeetsSelection(level, [At(1, "Dog")], campaign));
        Assert.False(StageTeamUtility.MeetsSelection(level, [At(1, "Dog"), At(2, "Onagar")], campaign));
        campaign.CharacterMinStarCount = 4;
        Assert.Equal("Selected character tags or stars do not match",
            Assert.Throws<InvalidOperationException>(() => StageTeamUtility.Compose(level, [At(1, "Dog")], campaign)).Message);
        Assert.Contains("4", StageTeamUtility.GetSelectionDescription(level, campaign));
        // Nobody at all does not count as meeting the demands.
        Assert.False(StageTeamUtility.MeetsSelection(level, [], campaign));
    }

    private static CharacterDynamicData Owned(string id, int stars) => new() { Id = id, RankLevel = stars };
    private static CharacterPointerId At(int slot, string id) => new() { SlotId = slot, CharacterId = id };

    private sealed class Reports : IErrorReports
    {
        public List<string> Errors { get; } = [];

        public void SendError(string identifier, string message) => Errors.Add($"{identifier}: {message}");
    }
}
