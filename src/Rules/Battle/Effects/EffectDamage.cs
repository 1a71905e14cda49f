/*
 * Works out a blow and deals it through BattleLogic. DoEffect rolls for a hit, then for a critical
 * one, computes the damage and either lands it on the target or hands it to a Sacrifice on his
 * side; a counterattack is added to the same change. Preview and Foretell share GetDamage with it
 * but roll nothing, so a forecast and a real blow follow one formula.
 */
using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle.Effects;

/// <summary>A blow, worth some percent of the caster's damage. It may miss, and it may be a critical one.</summary>
public sealed class EffectDamage : EffectData
{
    public override EffectType Type => EffectType.Damage;
    public bool IgnoreArmor { get; set; }
    public bool IgnoreBlock { get; set; }
    public bool IgnoreDodge { get; set; }
    public bool IgnoreCounterAttack { get; set; }

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead()) return null;
        // A miss ends here with a toast over the caster: no damage, no counterattack, and a
        // Sacrifice isn't used up.
        if (!logic.IsRandomApply(caster.Stats.Accuracy)) return caster.Toast("MissToast");

        var isCritical = logic.IsRandomApply(caster.Stats.CritChance);
        var damage = GetDamage(card, caster, target, isCritical);
        // Looked up before the blow lands. While a counterattack is running none is looked up, so
        // two characters can't answer each other without end.
        var counter = logic.IsCounterAttacking || IgnoreCounterAttack
            ? null
            : target.GetStatus(StatusType.CounterAttack, StatusScope.Character);
        if (target.Owner.GetFirstStatus(StatusType.Sacrifice) is { } sacrifice)
            return HitSacrifice(logic, caster, target, counter, sacrifice);

        // Null means that nothing is reported, and then there is no counterattack either.
        var change = logic.DamageCharacter(target, damage, IgnoreArmor, IgnoreDodge, IgnoreBlock, caster);
        if (change is null) return null;
        // The critical toast is left out if the blow already carries a message of its own.
        if (isCritical && damage > 0 && !change.SubChanges.Any(static child => child is MessageChange))
            change.Add(new MessageChange(
                caster.Owner.Id, target.Id, "CriticalHitToast", damage.ToString(CultureInfo.InvariantCulture), ToastColor.Orange));
        // Whoever falls to the blow doesn't strike back.
        if (counter is not null && !target.IsDead()) change.Add(logic.CounterAttack(target, caster, counter));
        return change;
    }

    public override PreviewChange? Preview(BattleCharacter caster, Card? card, BattleCharacter target) =>
        target.IsDead() ? null : new PreviewChange { Target = target.Id, Effect = Type, Value = Foretell(card, caster, target, isCritical: false, opened: 0) };

    /// <summary>How hard the blow would be before anything softens it; 0 where somebody else takes it.</summary>
    /// <param name="opened">By how many percent the card opens his guard before.</param>
    public int Foretell(Card? card, BattleCharacter caster, BattleCharacter target, bool isCritical, int opened) =>
        target.Owner.GetFirstStatus(StatusType.Sacrifice) is null ? GetDamage(card, caster, target, isCritical, opened) : 0;

    private int GetDamage(Card? card, BattleCharacter caster, BattleCharacter target, bool isCritical, int opened = 0)
    {
        // Without a card, only statuses of the Character scope count.
        var scope = card?.GetCardStatusScope() ?? StatusScope.Character;
        var power = caster.GetDamage(scope);
        // The stepped bonus counts only for the card that its status on the target refers to.
        if (card is not null
            && target.GetStatus(StatusType.SteppedDamagePower, scope) is { Data: StatusSteppedDamagePower steps } stepped
            && stepped.Card == card)
            power += steps.GetStepDamagePower(stepped.Value);

        // Weakness adds a share of the caster's damage, rounded up: 5 percent of 90 is 4.5, so 5.
        var weakness = (int)MathF.Ceiling((target.GetWeakness(scope) + opened) * caster.Stats.Damage / 100f);
        var factor = isCritical ? caster.Stats.CritDamage / 100f : 1f;
        // With Value 150, power 200 and weakness 20 this is 1.5 * 220 = 330; a critical blow at
        // CritDamage 150 makes it 495.
        var raw = Value / 100f * (power + weakness) * factor;
        // Halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes 4.
        return (int)MathF.Round(raw, MidpointRounding.ToEven);
    }

    /// <summary>Somebody of the target's side takes the blow away from everybody.</summary>
    private static DamageChange HitSacrifice(
        BattleLogic logic, BattleCharacter caster, BattleCharacter target, Status? counter, Status sacrifice)
    {
        // No damage is entered, and the target may still strike back. A disposable Sacrifice is
        // consumed; any other is reported with its value unchanged.
        var change = new DamageChange { TargetId = target.Id };
        if (counter is not null) change.Add(logic.CounterAttack(target, caster, counter));
        change.Add(sacrifice.Data is StatusSacrifice { Disposable: true }
            ? sacrifice.Target.ConsumeStatus(sacrifice)
            : new StatusChange(sacrifice.Target.Id, StatusType.Sacrifice, sacrifice.Value).WithEntries(sacrifice.Target));
        return change;
    }
}
