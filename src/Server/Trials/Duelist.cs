using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Server.Trials;

/// <summary>Fights without a screen where a server decides who won, and notes what the game would report.</summary>
public sealed class Duelist : IMovePolicy
{
    private const int LongestBattle = 1000;

    private readonly IMovePolicy _mind = new SensiblePolicy();
    private readonly BattleMoves _moves = new(isAutoPlay: false);

    /// <summary>The rules must be entered.</summary>
    public static (bool Won, string Moves) Fight(GameplayData battle)
    {
        var duelist = new Duelist();
        var end = LevelSimulationRunner.RunOnce(battle, battle.RandomSeed, LongestBattle, duelist, new BotPolicy());
        return (end.Outcome == LevelSimulationOutcome.Win, duelist._moves.ToString());
    }

    CardId? IMovePolicy.Choose(SimulatedTurn turn)
    {
        var card = _mind.Choose(turn);
        if (card is { } played && turn.Logic.GetSelectedTarget(turn.Actor.Owner.Id) is { } aim) _moves.AddCard(played, aim);
        return card;
    }
}
