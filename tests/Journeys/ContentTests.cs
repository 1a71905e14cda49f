using Cowbell.Desktop.Commands;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Workshop.Commands;

namespace Cowbell.Tests;

public sealed class ContentTests
{
    /// <summary>Whoever adds a page, a card or a refusal and forgets its words or its drawing reads here what is missing.</summary>
    [Fact]
    public void Nothing_is_forgotten() => Assert.Equal("", string.Join("\n", Check.Find(ContentFolder.Written)));

    /// <summary>Whoever weighs prizes anew reads here which of them opens too early or too late. Between the lessons and the first boss there is only the player's name.</summary>
    [Fact]
    public void The_village_opens_door_after_door_while_he_wins_the_first_levels()
    {
        var catalogue = GameContent.Open(ContentFolder.Written).Catalogue;
        using var _ = Current.Enter(catalogue);
        var (challenges, events, tournaments) = (4, 6, 9);
        Assert.Equal((challenges, events, tournaments), (Opens(catalogue.ChallengeCollection.UnlockLevel), Opens(catalogue.EventLevelCollection.UnlockLevel), Opens(catalogue.BlitzDefinition.UnlockLevel)));
        Assert.InRange(Opens(catalogue.ProfileDefinition.TutorialLevel), events + 1, tournaments - 1);
        var matches = Opens(catalogue.OnlineBattleDefinition.UnlockLevel);
        Assert.InRange(matches, tournaments + 1, Opens(catalogue.ArenaDefinition.UnlockLevel) - 1);

        // The victory after which he has come so far, with what the lessons have him collect on the way.
        int Opens(int commander)
        {
            var (won, xp) = (0, 0L);
            foreach (var level in catalogue.LevelCollection.Campaigns![0].Levels!)
            {
                won++;
                xp += XP(level!.FirstTimeRewards!.SelectMany(static prizes => prizes!.Items!)) + XP(level.GuaranteedRewards!.Items!);
                if (won == 2) xp += XP(catalogue.MissionCollection.Tutorial1Tasks![0]!.Rewards!);
                if (won == 4) xp += XP(catalogue.MissionCollection.Tutorial2Tasks![0]!.Rewards!);
                if (catalogue.UpgradeDefinition.GetProfileLevel((int)xp).Level + 1 >= commander) return won;
            }
            return int.MaxValue;
        }

        static long XP(IEnumerable<BankItem> prizes) => prizes.Where(static prize => prize.Id == BankItemId.XP).Sum(static prize => prize.Value);
    }
}
