/*
 * Tests what a character is, apart from where he stands: alive or dead, friend or foe, the caster
 * himself, on a side with full anger, or tagged. Each class answers for a target, and all but
 * ConditionSelf also answer for the caster as the one who wants to play. The switches that are
 * true by default turn a test into its opposite when off.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Conditions;

// Conditions on who a character is: alive, on which side, angry enough, of which kind.

public sealed class ConditionAlive : ConditionData
{
    public override ConditionType Type => ConditionType.Alive;
    [JsonIgnore] public override string TriggerErrorKey => "NotAliveTriggerError";
    [JsonIgnore] public override int EffectFactor => Everybody;
    public bool IsAlive { get; set; } = true;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        !target.IsDead() == IsAlive;

    /// <summary>
    /// With IsAlive off, only a dead caster may play.
    /// </summary>
    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) => !caster.IsDead() == IsAlive;
}

public sealed class ConditionAlly : ConditionData
{
    public override ConditionType Type => ConditionType.Ally;
    /// <summary>
    /// The same 3 counts for allies and, with IsAlly off, for opponents.
    /// </summary>
    [JsonIgnore] public override int EffectFactor => 3;
    public bool IsAlly { get; set; } = true;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        (caster.Owner == target.Owner) == IsAlly;

    /// <summary>
    /// A caster is on his own side, so the answer is the switch itself; with IsAlly off no caster
    /// passes.
    /// </summary>
    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) => IsAlly;
}

public sealed class ConditionSelf : ConditionData
{
    public override ConditionType Type => ConditionType.Self;
    public bool IsSelf { get; set; } = true;
    /// <summary>
    /// Only one character can be the caster, but everybody else may be many.
    /// </summary>
    [JsonIgnore] public override int EffectFactor => IsSelf ? base.EffectFactor : Everybody;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        (caster == target) == IsSelf;
}

/// <summary>The side's bell can be rung.</summary>
public sealed class ConditionAnger : ConditionData
{
    public override ConditionType Type => ConditionType.Anger;
    [JsonIgnore] public override string TriggerErrorKey => "AngerTriggerError";

    /// <summary>
    /// Looks at the anger of the target's side, which for an opponent isn't the caster's; the
    /// trigger test below reads the caster's side.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        target.Owner.Anger >= BattlePlayer.MaxAnger;

    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) =>
        caster.Owner.Anger >= BattlePlayer.MaxAnger;
}

/// <summary>The character has one of the tags; without any, everybody has.</summary>
public sealed class ConditionTag : ConditionData
{
    public override ConditionType Type => ConditionType.Tag;
    public List<TagData>? Tags { get; set; }

    /// <summary>
    /// Tags belong to the character's data, and one match is enough.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        target.Data.HasAnyTag(Tags);

    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) => caster.Data.HasAnyTag(Tags);
}
