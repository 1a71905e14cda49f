using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Simulation;

namespace Cowbell.Workshop.Simulation;

/// <summary>Plays as somebody who reads the damage on his cards: fells whoever he can, the most dangerous first, else hurts somebody as much as he can.</summary>
public sealed class ReadingPolicy : IMovePolicy
{
    private readonly List<BattleCharacter> _targets = [];

    public CardId? Choose(SimulatedTurn turn)
    {
        turn.Logic.Battle.GetNextPlayer(turn.Actor.Owner).GetSelectableTargetCharacters(_targets);
        (BattleCharacter Target, CardId Card, float Worth)? best = null;
        foreach (var target in _targets.ToArray())
            foreach (var card in turn.Aim(target))
            {
                var damage = turn.Logic.GetCardSnapshot(card)!.Damage ?? 0;
                var worth = (damage >= target.HP ? 2 : damage / (float)target.HP) * target.Stats.Damage;
                if (best is null || worth > best.Value.Worth) best = (target, card, worth);
            }
        if (best is not { } choice) return null;
        turn.Aim(choice.Target);
        return choice.Card;
    }
}
