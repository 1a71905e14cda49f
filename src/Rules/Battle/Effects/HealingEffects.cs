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
        logic.HealCharacter(target, Mode == HealMode.Fixed ? Value : (int)(Value / 100f * caster.Stats.Health));

    /// <summary>The unit behind the number in a card's text.</summary>
    public override string? GetParameterText(string key)
    {
        if (string.IsNullOrEmpty(DescParamKey) || key != DescParamKey + "_unit") return null;
        return Mode == HealMode.Fixed
            ? DynamicTexts.Instance.GetText("HealUnit_Fixed", "HP")
            : DynamicTexts.Instance.GetText("HealUnit_Percentage", "%");
    }
}

/// <summary>Stands a fallen character up again, if nobody has taken his place.</summary>
public sealed class EffectResurrect : EffectData
{
    public override EffectType Type => EffectType.Resurrect;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (!target.IsDead() || !target.Owner.IsSlotEmpty(target.SlotId)) return null;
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
