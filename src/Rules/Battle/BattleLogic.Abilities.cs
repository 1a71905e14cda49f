using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What a card does: its chains by chance, in each its abilities, on each target first the statuses, then the effects.
public sealed partial class BattleLogic
{
    // Abilities can cause abilities, so each needs a list of targets of its own.
    private readonly Stack<List<BattleCharacter>> _targetLists = new();
    private int _abilityResolutionDepth;

    private PlayCardChange PlayCard(BattleCharacter caster, Card card, BattleCharacter target, bool isAssist)
    {
        Battle.AddHistory(caster, card, target);
        card.UseMana();
        if (!isAssist) Battle.UseTurn(caster);
        var root = new PlayCardChange { CasterId = caster.Id, CardId = card.Id, TargetId = target.Id, CasterSpeed = caster.Speed };

        _abilityResolutionDepth++;
        try
        {
            PlayAbilityChains(caster, card, target, root);
            if (card.IsAngerCard)
            {
                caster.Owner.ResetAnger();
                root.Add(new AngerChange { PlayerId = caster.Owner.Id, Anger = 0 });
            }

            SpringTrap(caster, card, root);
            root.Add(new SelectableCardChange { PlayerId = caster.Owner.Id, CharacterId = caster.Id });
        }
        finally
        {
            _abilityResolutionDepth--;
        }

        if (_abilityResolutionDepth == 0) CreatePendingStageCharacters(root);
        return root;
    }

    /// <summary>Plays abilities that have waited, or those of a potion; what they do hangs below <paramref name="root"/>.</summary>
    private void PlayAbilities(BattleCharacter caster, Card? card, IReadOnlyList<AbilityData> abilities, Change root)
    {
        _abilityResolutionDepth++;
        try
        {
            foreach (var ability in abilities) PlayAbility(caster, card, ability, root);
        }
        finally
        {
            _abilityResolutionDepth--;
        }

        if (_abilityResolutionDepth == 0) CreatePendingStageCharacters(root);
    }

    private void PlayAbilityChains(BattleCharacter caster, Card card, BattleCharacter target, Change root)
    {
        if (card.GetAbilityChains() is not { } chains) return;
        foreach (var chain in chains)
        {
            if (chain.Abilities.Length == 0) continue;
            if (!IsRandomApply(chain.Chance))
            {
                TellWhoStaysDown(caster, card, chain, root);
                continue;
            }

            List<AbilityData>? delayed = null;
            foreach (var ability in chain.Abilities)
            {
                if (ability is null) LogManager.LogWarning($"Null Ability exist in {card.Data.Id}");
                else if (ability.ExecutionData is null or ImmediateExecution) PlayAbility(caster, card, ability, root);
                else (delayed ??= []).Add(ability);
            }

            if (delayed is not null) Battle.DelayedActions.Add(new DelayedAction(caster, card, target, Battle.TurnNo, delayed));
        }
    }

    /// <summary>Luck was against it: whoever would have stood up again is waited for in vain, and nothing else would tell of it.</summary>
    private void TellWhoStaysDown(BattleCharacter caster, Card card, AbilityChainData chain, Change root)
    {
        foreach (var character in FindRisers(caster, card, chain)) root.Add(character.Toast("StaysDownToast"));
    }

    /// <summary>Who of the fallen would stand up, if luck is with the card.</summary>
    private IEnumerable<BattleCharacter> FindRisers(BattleCharacter caster, Card card, AbilityChainData chain)
    {
        foreach (var ability in chain.Abilities)
        {
            // Filters may roll dice, and a battle's random numbers must stay in step.
            if (ability is null || ability.TargetFilters.Length > 0 || Array.Find(ability.Effects, static effect => effect is EffectResurrect) is not { } revival) continue;
            foreach (var character in Battle.Characters)
                if (ConditionData.IsTargetConditionsMet(this, ability.TargetConditions, caster, character) && revival.Preview(caster, card, character) is not null)
                    yield return character;
        }
    }

    private void PlayAbility(BattleCharacter caster, Card? card, AbilityData ability, Change root)
    {
        var targets = _targetLists.Count > 0 ? _targetLists.Pop() : [];
        GetAbilityTargets(caster, ability, targets);
        // Whoever is confused may strike where somebody has fallen, and nothing else would tell of it.
        if (targets.Count > 0 && caster.HasStatus(StatusType.Confused) && targets.TrueForAll(static target => target.IsDead()) && Array.Exists(ability.Effects, static effect => effect is EffectDamage))
            root.Add(caster.Toast("MissToast"));
        foreach (var target in targets) PlayAbilityOnTarget(caster, card, ability, target, root);
        targets.Clear();
        _targetLists.Push(targets);
    }

    /// <summary>Whom an ability reaches: all who pass its conditions, the fallen too, then its filters, then confusion.</summary>
    private void GetAbilityTargets(BattleCharacter caster, AbilityData ability, List<BattleCharacter> targets)
    {
        foreach (var character in Battle.Characters)
            if (ConditionData.IsTargetConditionsMet(this, ability.TargetConditions, caster, character)) targets.Add(character);
        foreach (var filter in ability.TargetFilters) filter.FilterTargets(this, targets);

        if (targets.Count == 0 || !caster.HasStatus(StatusType.Confused)) return;
        var side = new List<BattleCharacter>(targets[0].Owner.Characters);
        GameTool.CloneListRef(GameTool.PickXRandom(Random, side, [], targets.Count), targets);
    }

    private void PlayAbilityOnTarget(BattleCharacter caster, Card? card, AbilityData ability, BattleCharacter target, Change root)
    {
        foreach (var status in ability.Statuses)
        {
            if (status is null) LogManager.LogWarning($"Null Status exist in {card?.Data.Id}");
            else root.Add(PlayAbilityStatus(caster, card, status, target));
        }

        foreach (var effect in ability.Effects)
        {
            if (effect is null) LogManager.LogWarning($"Null Effect exist in {card?.Data.Id}");
            else root.Add(effect.DoEffect(this, caster, card, target));
        }
    }

    /// <summary>The first trap of the other side under this card hurts whoever played it.</summary>
    private void SpringTrap(BattleCharacter caster, Card card, Change root)
    {
        foreach (var holder in Battle.GetNextPlayer(caster.Owner).Characters)
        {
            if (holder.FindTrap(card.Id) is not { } trap) continue;
            var consumed = holder.ConsumeStatus(trap)!;
            consumed.Add(DamageCharacter(caster, trap.Value, false, false, false, trap.Caster));
            root.Add(consumed);
            return;
        }
    }
}
