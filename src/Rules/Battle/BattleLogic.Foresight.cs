using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What a player sees of a card before he plays it. Nothing changes here, and no chance is tried.
public sealed partial class BattleLogic
{
    /// <summary>How a card stands now; null for one that nobody has.</summary>
    public CardSnapshot? GetCardSnapshot(CardId id) => Battle.FindCard(id) is { } card
        ? new CardSnapshot(
            card.Owner.GetStatus(StatusType.LockCard, card.GetCardStatusScope()) is not null, card.IsUsedUp(this), ForetellDamage(card, card.Owner.Owner.TargetedCharacter))
        : null;

    /// <summary>What the card's blows take from whoever is aimed at, if he neither blocks nor gets away.</summary>
    private int ForetellDamage(Card card, BattleCharacter? target)
    {
        if (target is null || card.GetAbilityChains() is not { } chains) return 0;
        var (caster, selected, sum) = (card.Owner, TargetCharacter, 0);
        TargetCharacter = target;
        foreach (var chain in chains)
            foreach (var ability in chain.Abilities)
            {
                if (ability is null || !ConditionData.IsTargetConditionsMet(this, ability.TargetConditions, caster, target)) continue;
                foreach (var effect in ability.Effects)
                    if (effect is EffectDamage blow && blow.Preview(caster, card, target) is { } preview)
                        sum += blow.IgnoreArmor ? preview.Value : target.SoftenByArmor(this, preview.Value);
            }

        TargetCharacter = selected;
        return sum;
    }
}
