using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Requests;

namespace Cowbell.Rules.Battle.Simulation;

/// <summary>Chooses a side's moves, as some kind of player would.</summary>
public interface IMovePolicy
{
    /// <summary>Aims, and answers the card to play there; null when there is no card for anybody.</summary>
    CardId? Choose(SimulatedTurn turn);
}

/// <summary>A turn that a policy has to play. It can do what a player can: look, aim and choose.</summary>
public sealed class SimulatedTurn(BattleLogic logic, GameLog history, Random choice)
{
    public BattleLogic Logic => logic;

    /// <summary>All that was chosen before.</summary>
    public GameLog History => history;
    public BattleCharacter Actor => logic.Battle.ActiveCharacter!;

    /// <summary>Random numbers for choices, apart from the battle's own.</summary>
    public Random Choice => choice;

    /// <summary>Aims at a character; answers the cards that can be played there.</summary>
    public IReadOnlyList<CardId> Aim(BattleCharacter target)
    {
        var side = Actor.Owner.Id;
        history.AddSelectTargetAction(side, Actor.Id, target.Id, 0);
        var answer = logic.SelectTarget(new SelectTargetDTO(side, Actor.Id, target.Id));
        return answer.Root is SelectTargetChange { PlayableCards: { } cards } ? cards : [];
    }
}
