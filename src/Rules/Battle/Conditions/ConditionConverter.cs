/*
 * Turns the "conditionType" of a condition in JSON into an object of the matching class, which
 * Create picks. ConditionData names this converter in its attribute, so conditions that Json.NET
 * reads come through here. The object then answers with the same enum value from its Type.
 */
using Cowbell.Rules.Json;

namespace Cowbell.Rules.Battle.Conditions;

/// <summary>
/// Each value needs its own arm in Create and a class that returns it from Type. A value without an
/// arm still compiles, but throws once Create is asked for it.
/// </summary>
public enum ConditionType
{
    Alive = 10,
    Ally = 20,
    Self = 30,
    CardSelectedTarget = 40,
    BehindCardSelectedTarget = 50,
    FrontCardSelectedTarget = 60,
    MirrorCardSelectedTarget = 70,
    FirstAliveInTeam = 80,
    LastAliveInTeam = 90,
    LastAttackerInTeam = 100,
    LastDeadInTeam = 110,
    Anger = 120,
    Tag = 130,
    BehindSelf = 140,
    FrontSelf = 150,
}

public sealed class ConditionConverter : KindConverter<ConditionData, ConditionType>
{
    protected override string MemberName => "conditionType";

    /// <summary>
    /// MirrorCardSelectedTarget gives ConditionMirror, the one class here whose name doesn't repeat
    /// its kind.
    /// </summary>
    protected override ConditionData Create(ConditionType kind) => kind switch
    {
        ConditionType.Alive => new ConditionAlive(),
        ConditionType.Ally => new ConditionAlly(),
        ConditionType.Self => new ConditionSelf(),
        ConditionType.CardSelectedTarget => new ConditionCardSelectedTarget(),
        ConditionType.BehindCardSelectedTarget => new ConditionBehindCardSelectedTarget(),
        ConditionType.FrontCardSelectedTarget => new ConditionFrontCardSelectedTarget(),
        ConditionType.MirrorCardSelectedTarget => new ConditionMirror(),
        ConditionType.FirstAliveInTeam => new ConditionFirstAliveInTeam(),
        ConditionType.LastAliveInTeam => new ConditionLastAliveInTeam(),
        ConditionType.LastAttackerInTeam => new ConditionLastAttackerInTeam(),
        ConditionType.LastDeadInTeam => new ConditionLastDeadInTeam(),
        ConditionType.Anger => new ConditionAnger(),
        ConditionType.Tag => new ConditionTag(),
        ConditionType.BehindSelf => new ConditionBehindSelf(),
        ConditionType.FrontSelf => new ConditionFrontSelf(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No condition has this kind."),
    };
}
