using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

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

/// <summary>A question about a target ("may it be hit?") and about a caster ("may he play this?").</summary>
public abstract class ConditionData
{
    public abstract ConditionType Type { get; }

    /// <summary>The text that tells the player why his card can't be played.</summary>
    [JsonIgnore] public virtual string TriggerErrorKey => "TriggerConditionNotMetError";

    /// <summary>How many targets this condition can let through, for sums shown on a card.</summary>
    [JsonIgnore] public virtual int EffectFactor => 1;
}
