/*
 * Tests a target by its slot, or by its rank among its own side: first, last, last to play, last
 * to fall. ConditionData's static loops call these tests and stop at the first that fails. The
 * reference point is the card's selected target, the caster or the target's own side, read from
 * the battle's current state at each call. Some classes also decide whether the caster may play,
 * mostly by testing him as if he were the target; the others leave that to the base, which agrees.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Conditions;

// Conditions on where a character stands: at the card's target, behind or before somebody, first or last of its side.

public sealed class ConditionCardSelectedTarget : ConditionData
{
    public override ConditionType Type => ConditionType.CardSelectedTarget;
    public bool IsSelectedTarget { get; set; } = true;

    /// <summary>All others may be many.</summary>
    [JsonIgnore] public override int EffectFactor => IsSelectedTarget ? base.EffectFactor : Everybody;

    /// <summary>
    /// Without a selected target the comparison is false for everybody, so IsSelectedTarget = true
    /// lets nobody through and false lets all through.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        (target == logic.TargetCharacter) == IsSelectedTarget;
}

/// <summary>Whoever stands on the same side as somebody, some slots away from him in one direction.</summary>
public abstract class ConditionNextTo : ConditionData
{
    /// <summary>However far away.</summary>
    public bool AcceptAll { get; set; }

    /// <summary>
    /// Read only while AcceptAll is off. It must be at least 1 to match anybody, since IsAway
    /// refuses distances of 0 and below.
    /// </summary>
    public int Offset { get; set; } = 1;

    [JsonIgnore] public override int EffectFactor => AcceptAll ? Everybody : base.EffectFactor;

    /// <summary>
    /// Behind means a higher slot: with somebody in slot 2 and Offset 1, slot 3 passes (3 - 2 = 1)
    /// and slot 1 doesn't (-1). The side test must come first, because it stops a null somebody
    /// before his slot is read.
    /// </summary>
    protected bool IsBehind(BattleCharacter? somebody, BattleCharacter target) =>
        IsOnSideOf(somebody, target) && IsAway(target.SlotId - somebody!.SlotId);

    /// <summary>
    /// The same subtraction turned round: seen from slot 3, slot 1 is 2 away, which passes with
    /// AcceptAll or Offset 2, but not with Offset 1.
    /// </summary>
    protected bool IsInFront(BattleCharacter? somebody, BattleCharacter target) =>
        IsOnSideOf(somebody, target) && IsAway(somebody!.SlotId - target.SlotId);

    private static bool IsOnSideOf(BattleCharacter? somebody, BattleCharacter target) => somebody?.Owner == target.Owner;

    /// <summary>
    /// The distance must be positive even with AcceptAll, which keeps out somebody himself (0) and
    /// those on his other side (negative).
    /// </summary>
    private bool IsAway(int slots) => slots > 0 && (AcceptAll || slots == Offset);
}

public sealed class ConditionBehindCardSelectedTarget : ConditionNextTo
{
    public override ConditionType Type => ConditionType.BehindCardSelectedTarget;

    /// <summary>
    /// With no selected target nobody is behind him, so the answer is false.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        IsBehind(logic.TargetCharacter, target);
}

public sealed class ConditionFrontCardSelectedTarget : ConditionNextTo
{
    public override ConditionType Type => ConditionType.FrontCardSelectedTarget;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        IsInFront(logic.TargetCharacter, target);
}

public sealed class ConditionBehindSelf : ConditionNextTo
{
    public override ConditionType Type => ConditionType.BehindSelf;

    /// <summary>
    /// Measures from the caster, so it doesn't depend on a selected target.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        IsBehind(caster, target);
}

public sealed class ConditionFrontSelf : ConditionNextTo
{
    public override ConditionType Type => ConditionType.FrontSelf;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        IsInFront(caster, target);
}

/// <summary>Whoever faces the card's target from the other side.</summary>
public sealed class ConditionMirror : ConditionData
{
    public override ConditionType Type => ConditionType.MirrorCardSelectedTarget;

    /// <summary>
    /// Both sides number their slots alike, so a selected target in slot 2 is mirrored by slot 2 of
    /// the other side.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        logic.TargetCharacter is { } selected && selected.Owner != target.Owner && selected.SlotId == target.SlotId;

    /// <summary>
    /// Among a card's trigger conditions this one fails for every caster, so FindUnmetTrigger finds
    /// the card unplayable.
    /// </summary>
    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) => false;
}

public sealed class ConditionFirstAliveInTeam : ConditionData
{
    public override ConditionType Type => ConditionType.FirstAliveInTeam;
    public bool IsFirstAliveInTeam { get; set; } = true;

    /// <summary>
    /// If the side has no first character the answer is false, even when IsFirstAliveInTeam is off
    /// and asks for all the others.
    /// </summary>
    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        target.Owner.GetFirstCharacter() is { } first && (first == target) == IsFirstAliveInTeam;
}

public sealed class ConditionLastAliveInTeam : ConditionData
{
    public override ConditionType Type => ConditionType.LastAliveInTeam;
    public bool IsLastAliveInTeam { get; set; } = true;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) =>
        target.Owner.GetLastCharacter() is { } last && (last == target) == IsLastAliveInTeam;

    /// <summary>
    /// Tests the caster as his own target; with IsLastAliveInTeam off he may play only while
    /// somebody else is last.
    /// </summary>
    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) =>
        IsTargetConditionMet(logic, caster, caster);
}

/// <summary>Whoever of his side played a card last.</summary>
public sealed class ConditionLastAttackerInTeam : ConditionData
{
    public override ConditionType Type => ConditionType.LastAttackerInTeam;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target)
    {
        var history = logic.Battle.BattleHistory;
        // Goes back from the newest entry, and the first one from the target's side decides. After
        // plays by A1, A2 and then an opponent, the opponent is skipped, A2 passes and A1 fails. A
        // side that hasn't played yet has nobody who passes.
        for (var i = history.Count - 1; i >= 0; i--)
            if (history[i].Caster.Owner == target.Owner) return history[i].Caster == target;
        return false;
    }

    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) =>
        IsTargetConditionMet(logic, caster, caster);
}

/// <summary>Whoever of his side fell last.</summary>
public sealed class ConditionLastDeadInTeam : ConditionData
{
    public override ConditionType Type => ConditionType.LastDeadInTeam;

    public override bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target)
    {
        // The living fail at once, before the list is searched.
        if (!target.IsDead()) return false;
        var dead = logic.Battle.DeadCharacters;
        // The latest entry of the target's side decides, whatever fell on the other side since.
        // EffectResurrect takes whoever it raises off this list, so an earlier casualty can become
        // the last again.
        for (var i = dead.Count - 1; i >= 0; i--)
            if (dead[i].Owner == target.Owner) return dead[i] == target;
        return false;
    }

    /// <summary>
    /// Passes only for a caster who is dead himself, as the target test demands it.
    /// </summary>
    public override bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) =>
        IsTargetConditionMet(logic, caster, caster);
}
