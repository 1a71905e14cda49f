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

    /// <summary>What the card's blows take from whoever is aimed at; null when there are none. The guard that he has raised counts, and a blow that he surely evades; his luck doesn't.</summary>
    private int? ForetellDamage(Card card, BattleCharacter? target)
    {
        if (target is null || card.GetAbilityChains() is not { } chains) return null;
        var (caster, selected, sum) = (card.Owner, TargetCharacter, (int?)null);
        TargetCharacter = target;
        var (guard, evades) = (target.GuardPercent, target.GetStatus(StatusType.Evade, StatusScope.Character) is not null);
        foreach (var chain in chains)
            foreach (var ability in chain.Abilities)
            {
                if (ability is null || !ConditionData.IsTargetConditionsMet(this, ability.TargetConditions, caster, target)) continue;
                foreach (var effect in ability.Effects)
                    if (effect is EffectDamage blow && blow.Preview(caster, card, target) is { } preview)
                    {
                        if (evades && !blow.IgnoreDodge)
                        {
                            (evades, sum) = (false, sum ?? 0);
                            continue;
                        }
                        var damage = preview.Value;
                        if (!blow.IgnoreBlock) (damage, guard) = (damage - (int)(guard / 100f * damage), 0);
                        sum = (sum ?? 0) + (blow.IgnoreArmor ? damage : target.SoftenByArmor(this, damage));
                    }
            }

        TargetCharacter = selected;
        return sum;
    }
}
