using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Battle.Effects;

public enum HealMode { Percentage = 0, Fixed = 1 }

/// <summary>Gives hit points back: a fixed number, or some percent of the caster's health.</summary>
public sealed class EffectHeal : EffectData
{
    public override EffectType Type => EffectType.Heal;
    public HealMode Mode { get; set; }

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target) =>
        logic.HealCharacter(target, GetAmount(caster)) ?? (target.IsDead() ? null : target.Toast("FullHealthToast"));

    public override PreviewChange? Preview(BattleCharacter caster, Card? card, BattleCharacter target) =>
        target.IsDead() ? null : new PreviewChange { Target = target.Id, Effect = Type, Value = target.GetValidHealAmount(GetAmount(caster)) };

    /// <summary>The unit behind the number in a card's text.</summary>
    public override string? GetParameterText(string key)
    {
        if (string.IsNullOrEmpty(DescParamKey) || key != DescParamKey + "_unit") return null;
        return Mode == HealMode.Fixed ? DynamicTexts.GetText("HealUnit_Fixed") : DynamicTexts.GetText("HealUnit_Percentage");
    }

    private int GetAmount(BattleCharacter caster) => Mode == HealMode.Fixed ? Value : (int)(Value / 100f * caster.Stats.Health);
}

/// <summary>Stands a fallen character up again, if nobody has taken his place.</summary>
public sealed class EffectResurrect : EffectData
{
    public override EffectType Type => EffectType.Resurrect;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (!CanStandUp(target)) return null;
        var hp = target.GetValidHealAmount(Value);
        if (hp < 1) return null;

        target.Heal(hp);
        logic.Battle.RemoveDeadCharacter(target);
        // He gathers speed again, which the foreseen turns don't know.
        logic.Battle.InvalidateProjectedTurns();
        var change = new ResurrectChange { TargetId = target.Id, HP = hp };
        var removed = new List<Change>();
        target.RemoveTemporaryStatus(force: true, StatusExpiryTiming.TurnEnd, removed);
        change.AddRange(removed);
        return change;
    }

    public override PreviewChange? Preview(BattleCharacter caster, Card? card, BattleCharacter target) =>
        CanStandUp(target) ? new PreviewChange { Target = target.Id, Effect = Type, Value = target.GetValidHealAmount(Value) } : null;

    private static bool CanStandUp(BattleCharacter target) => target.IsDead() && target.Owner.IsSlotEmpty(target.SlotId);
}

/// <summary>Some percent of the damage done to the target comes back as health.</summary>
public sealed class EffectDrain : EffectData
{
    public override EffectType Type => EffectType.Drain;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (!caster.IsDead() && caster != target && Value > 0) logic.RegisterDrain(caster, target, Value);
        return null;
    }
}
