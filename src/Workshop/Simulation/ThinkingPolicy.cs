using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays as somebody who looks ahead: tries every card on everybody in copies of the battle, and takes what wins most of them. He doesn't know the dice.</summary>
public sealed class ThinkingPolicy : IMovePolicy
{
    private const int Tries = 24, MaxActions = 1000;

    /// <summary>More than all stars together: how well one wins only decides between equals.</summary>
    private const int WinWorth = 10;

    private readonly List<BattleCharacter> _targets = [];

    public CardId? Choose(SimulatedTurn turn)
    {
        var past = turn.History.Actions!.ToArray();
        turn.Logic.Battle.GetNextPlayer(turn.Actor.Owner).GetSelectableTargetCharacters(_targets);
        var options = _targets.ToArray()
            .SelectMany(target => turn.Aim(target).Select(card => (Target: turn.Actor.Owner.TargetedCharacter!, Card: card)))
            .Distinct().ToArray();
        if (options.Length == 0) return null;

        // All options meet the same dice, so that luck favours none.
        var dice = Enumerable.Range(0, Tries).Select(_ => turn.Choice.Next()).ToArray();
        var best = options.Length == 1 ? options[0] : options.MaxBy(option => dice.Sum(seed => Try(turn, past, option.Target.Id, option.Card, seed)));
        turn.Aim(best.Target);
        return best.Card;
    }

    private static int Try(SimulatedTurn turn, LogAction[] past, CharacterId target, CardId card, int dice)
    {
        var memory = new Memory(past, target, card, dice);
        var end = LevelSimulationRunner.RunOnce(
            turn.History.CreateInput(), turn.History.RandomSeed, MaxActions, new Remembering(memory, new SensiblePolicy()), new Remembering(memory, new BotPolicy()));
        return end.Outcome switch
        {
            LevelSimulationOutcome.Win => WinWorth + end.Stars,
            LevelSimulationOutcome.Error => throw new InvalidOperationException(end.Error),
            _ => -end.Stars,
        };
    }

    /// <summary>What both sides did so far, and the choice that is tried after it.</summary>
    private sealed class Memory(LogAction[] past, CharacterId target, CardId card, int dice)
    {
        private int _next;
        private bool _isOver;

        /// <summary>The card of this turn; null when the future has begun.</summary>
        public CardId? Recall(SimulatedTurn turn)
        {
            while (_next < past.Length)
                switch (past[_next++])
                {
                    case SelectTargetLogAction aim: turn.Aim(turn.Logic.Battle.FindCharacter(aim.TargetId)!); break;
                    case SelectCardLogAction played: return played.CardId;
                }
            if (_isOver) return null;
            _isOver = true;
            turn.Logic.Random.SetSeed(dice);
            turn.Logic.TurnRandom.SetSeed(BattleLogic.GetTurnSeed(dice));
            turn.Aim(turn.Logic.Battle.FindCharacter(target)!);
            return card;
        }
    }

    private sealed class Remembering(Memory memory, IMovePolicy habit) : IMovePolicy
    {
        public CardId? Choose(SimulatedTurn turn) => memory.Recall(turn) ?? habit.Choose(turn);
    }
}
