using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Rules.Tests.Levels;

/// <summary>The first battle is the same for everybody, so it has to go well for everybody.</summary>
public sealed class FirstBattleTests
{
    [Fact]
    public void Whichever_cards_a_newcomer_plays_all_of_them_hit_and_he_wins()
    {
        using var entered = Current.Enter(Game.NewAccount().Catalogue);
        var input = Beginner.PlayCampaigns().First().Input;
        // The lesson sees to it that the first turn is his.
        input.PlayerData!.CharacterStages![0].Characters![0].Character!.SpeedBoost = 10;

        var ways = new Stack<int[]>([[]]);
        while (ways.TryPop(out var way))
        {
            var newcomer = new Newcomer(way);
            var end = LevelSimulationRunner.RunOnce(input, GameplayConfigs.Instance.TutorialRandomSeed, 100, newcomer, new BotPolicy(), (battle, answer) => Assert.DoesNotContain(
                answer.Root!.GetSubChangesOfType<DamageChange>(recursive: true), hit => hit.IsDodged && battle.FindCharacter(hit.TargetId)!.Owner == battle.Players[1]));
            Assert.True(end is { Outcome: LevelSimulationOutcome.Win, Stars: 3 }, $"{string.Join(' ', way)}: {end.Outcome} {end.Error}");
            foreach (var other in newcomer.FindOtherWays()) ways.Push(other);
        }
    }

    /// <summary>Whoever plays without a thought may lose friends there, but never one of full health to a single card, nor before he has done anything.</summary>
    [Fact]
    public void In_the_first_nine_levels_nobody_vanishes_from_full_life()
    {
        using var entered = Current.Enter(Game.NewAccount().Catalogue);
        Assert.All(Beginner.PlayCampaigns(Diligence.Hasty).Skip(1).Take(9), static battle =>
        {
            var report = LevelSimulationRunner.Run(battle.Input, 200, 1, 1000, static () => new NewcomerPolicy(), static () => new BotPolicy());
            Assert.True(report is { HardestBlow: < 90, FirstLife: > 20 }, $"Level {battle.Level + 1}: a blow of {report.HardestBlow:0} %, {report.FirstLife:0} % left at the first turn.");
        });
    }

    /// <summary>He is shown his first two cards. From then on he plays whichever he can on whomever he likes.</summary>
    /// <param name="way">Which of his choices he takes, turn by turn; later on always the first.</param>
    private sealed class Newcomer(int[] way) : IMovePolicy
    {
        private const int Shown = 2;

        private readonly List<int> _choices = [];
        private int _shown;

        public CardId? Choose(SimulatedTurn turn)
        {
            if (_shown < Shown) return turn.Actor.Cards[_shown++].Id;
            var targets = new List<BattleCharacter>();
            turn.Logic.Battle.GetNextPlayer(turn.Actor.Owner).GetSelectableTargetCharacters(targets);
            var choices = targets.SelectMany(target => turn.Aim(target).Select(card => (Target: target, Card: card))).ToList();
            var (chosen, played) = choices[way.ElementAtOrDefault(_choices.Count)];
            _choices.Add(choices.Count);
            turn.Aim(chosen);
            return played;
        }

        public IEnumerable<int[]> FindOtherWays() =>
            from turn in Enumerable.Range(way.Length, _choices.Count - way.Length)
            from choice in Enumerable.Range(1, _choices[turn] - 1)
            select (int[])[.. way, .. new int[turn - way.Length], choice];
    }
}
