/*
 * Tests wins without a fight, in the campaign and in challenges, straight on the rules and without
 * a server. Each test makes a new player, enters his account, puts into his ledger what the case
 * needs and then calls AutoWins. What is won must agree with the ledger, the daily tasks and the
 * plays left, and what is refused must name its reason.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Calls;

namespace Cowbell.Tests;

// Winning without a fight.
public sealed partial class RulesTests
{
    /// <summary>Several wins at once cost and bring what as many fights do, but for the first win's own prizes, and count as wins without a fight.</summary>
    [Fact]
    public async Task AutoWinsCostAndBringWhatFightsDo()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        SetTasks(player, DailyTaskType.PlayCampaigns, DailyTaskType.PlayOrAutoWinCampaigns);
        var level = LevelCollection.Instance.GetLevel("Campaign1", 0)!;
        player.Ledger.Set(BankItemId.CampaignEnergy, 10_000);
        // One real win comes first, as a level must have been won before it can be won without a
        // fight. The experience is noted after it, so the first win's own prizes don't enter the
        // sum.
        Win(player, 0);
        var xp = player.Ledger[BankItemId.XP];

        var won = AutoWin(4);

        // Four wins cost four times the energy and take four of the day's attempts; the fight
        // before isn't among them.
        Assert.Equal((4, 4L * level.Energy, level.DailyAttempts - 4), (won.RunRewards.Count, won.EnergySpent, won.Node!.Remaining));
        Assert.Equal((xp + won.XP, 4 * level.GuaranteedRewards!.Items!.Where(static prize => prize.Id == BankItemId.XP).Sum(static prize => prize.Value)), (player.Ledger[BankItemId.XP], won.XP));
        Assert.Equal(1, player.Ledger["Level"]);
        // One fight and four wins without one make 5 for the task that counts both, and 1 for the
        // task that counts fights alone.
        Assert.Equal(5, Progress(DailyTaskType.PlayOrAutoWinCampaigns));
        Assert.Equal(1, Progress(DailyTaskType.PlayCampaigns));
        AssertBalanced(player);

        int Progress(DailyTaskType task) => DailyMissions.Snapshot(player).Missions.First(mission => mission.Task!.Type == task).Progress;
        CampaignAutoWinResponse AutoWin(int count) => AutoWins.WinCampaign(player, new CampaignAutoWinRequest("Campaign1", 0, count));
    }

    /// <summary>
    /// Each case lacks one thing. One star instead of three leaves it locked; 0, -5 and 11 are no
    /// valid number at once; 9 is valid but more than the day allows; 5 is allowed, but 49 energy
    /// doesn't pay for it.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 99, true, ErrorKeys.AutoWinLocked)]
    [InlineData(0, 3, 99, true, ErrorKeys.AutoWinBatchInvalid)]
    [InlineData(-5, 3, 99, true, ErrorKeys.AutoWinBatchInvalid)]
    [InlineData(11, 3, 999, true, ErrorKeys.AutoWinBatchInvalid)]
    [InlineData(9, 3, 999, true, ErrorKeys.CampaignAttemptsExhausted)]
    [InlineData(5, 3, 49, true, ErrorKeys.EnergyInsufficient)]
    [InlineData(1, 3, 99, false, ErrorKeys.EnergyDisabled)]
    public async Task AutoWinsAreRefused(int count, int stars, int energy, bool isCounted, string reason)
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        player.Ledger.Set(BankItemId.CampaignEnergy, 20);
        for (var fight = 0; fight < 3; fight++)
            CampaignLevels.Finish(player, new LevelFinishRequest("Campaign1", 0, stars, 60, CampaignLevels.Start(player, new LevelStartRequest("Campaign1", 0)).BattleId));
        // Set after the fights, which use up energy themselves, so that the case starts with
        // exactly its own amount.
        player.Ledger.Set(BankItemId.CampaignEnergy, energy);
        CampaignEnergyDefinition.Instance.Enabled = isCounted;
        var before = player.Ledger.Entries.Count;
        Assert.Equal(reason, Refused(() => AutoWins.WinCampaign(player, new CampaignAutoWinRequest("Campaign1", 0, count))));
        // A refusal writes nothing into the ledger, not even an entry that is taken back.
        Assert.Equal(before, player.Ledger.Entries.Count);
    }

    /// <summary>A challenge takes its plays of the day, and on other days nothing at all.</summary>
    [Fact]
    public async Task AChallengeIsWonWithoutAFightAsOftenAsItCanBePlayed()
    {
        var player = await NewPlayer();
        using var _ = player.Account.Enter();
        var challenge = ChallengeCollection.Instance.Challenges![0];
        player.Ledger.Set(BankItemId.XP, 1_000_000);
        // Experience alone doesn't open it: the three stars set next are what was missing.
        Assert.Equal(ErrorKeys.AutoWinLocked, Refused(() => AutoWin(1)));
        player.Profile.SetLevelStarCount(challenge.Id, 0, 3);

        Assert.Equal((2, 2), (AutoWin(2).UserChallenge!.PlayCount, player.Profile.GetChallengePlayCount(challenge.Id)));
        // After two plays one is left. Asking for two is refused as a whole instead of giving one,
        // and the single win that follows proves that the refusal used up nothing.
        Assert.Equal(ErrorKeys.NoChallengeAttemptsLeft, Refused(() => AutoWin(2)));
        Assert.NotEmpty(AutoWin(1).Rewards);
        // The next day isn't one of this challenge's, so the reason is that it is closed, not that
        // its plays are spent.
        _clock.Now += TimeSpan.FromDays(1);
        Assert.Equal(ErrorKeys.ChallengeClosed, Refused(() => AutoWin(1)));
        AssertBalanced(player);

        ChallengeAutoWinResponse AutoWin(int count) => AutoWins.WinChallenge(player, new ChallengeAutoWinRequest(challenge.Id, 0, count));
    }
}
