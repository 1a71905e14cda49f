/*
 * Card effects that change a battle's pace and numbers: a side's anger, the mana of cards, a speed
 * bar, and who takes part. Each DoEffect alters the battle at once and returns a Change built from
 * the new state, or null where nothing was done. The first three work on the target and leave a
 * dead one alone; EffectSummon serves the caster's side and doesn't look at the target.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle.Effects;

/// <summary>Makes the target's side angrier.</summary>
public sealed class EffectAnger : EffectData
{
    public override EffectType Type => EffectType.Anger;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead()) return null;
        // Anger belongs to the whole side, not to the character. It is charged first because the
        // change reports the new total, not the step.
        target.Owner.ChargeAnger(Value);
        return new AngerChange { PlayerId = target.Owner.Id, Anger = target.Owner.Anger };
    }
}

/// <summary>Charges the target's cards of a scope.</summary>
public sealed class EffectGenerateAbilityEnergy : EffectData
{
    public override EffectType Type => EffectType.GenerateAbilityEnergy;
    public StatusScope Scope { get; set; }

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead()) return null;
        // Value isn't shared out: with a Value of 2 and three cards in scope, ChargeMana(2) is
        // called for each of the three.
        foreach (var charged in target.GetCardsWithScope(Scope)) charged.ChargeMana(Value);
        return new UpdateManaChange { Target = target.Id, CardsMana = target.GetCardsMana() };
    }
}

/// <summary>Fills or empties some percent of the target's speed bar.</summary>
public sealed class EffectUpdateSpeed : EffectData
{
    public override EffectType Type => EffectType.UpdateSpeed;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead()) return null;
        // A Value of 25 gives a quarter of FullSpeedBar, and a negative one gives a negative step.
        // The cast cuts the fraction off towards zero.
        target.UpdateSpeed((int)(Value / 100f * BattleCharacter.FullSpeedBar));
        // The foreseen turns would set the old bars again.
        logic.Battle.InvalidateProjectedTurns();
        logic.Battle.ForceUpdateTurnCharacters(target);
        logic.Battle.PutOff(target);
        // Built last, so that it describes the battle after the new bar and PutOff.
        return logic.Battle.GenerateUpdateSpeedChange();
    }
}

/// <summary>Calls a helper to the caster's side.</summary>
public sealed class EffectSummon : EffectData
{
    public override EffectType Type => EffectType.Summon;
    public CharacterPointerData? Character { get; set; }
    public List<StatusData> Statuses { get; set; } = [];

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        // Without a character to call, Summon isn't tried at all. If Summon yields no helper, the
        // statuses are skipped too.
        if (Character?.Character is null || caster.Owner.Summon(logic.Battle, Character) is not { } helper) return null;
        var change = new CreateCharacterChange { OwnerId = caster.Owner.Id, Characters = [helper.Describe()] };
        // The creation is the root and the statuses hang below it, since they need a helper who is
        // already there.
        foreach (var status in Statuses) change.Add(logic.PlayAbilityStatus(caster, card, status, helper));
        return change;
    }
}
