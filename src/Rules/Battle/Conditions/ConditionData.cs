using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Conditions;

/// <summary>A question about a target ("may it be reached?") and about a caster ("may he play this card?").</summary>
[JsonConverter(typeof(ConditionConverter))]
public abstract class ConditionData
{
    /// <summary>As many as a side can have, for those sums.</summary>
    protected const int Everybody = 6;

    public abstract ConditionType Type { get; }

    /// <summary>The text that tells a player why his card can't be played.</summary>
    [JsonIgnore] public virtual string TriggerErrorKey => "TriggerConditionNotMetError";

    /// <summary>How many targets this lets through at most, for the sums that a card shows.</summary>
    [JsonIgnore] public virtual int EffectFactor => 1;

    public virtual bool IsTargetConditionMet(BattleLogic logic, BattleCharacter caster, BattleCharacter target) => true;

    public virtual bool IsTriggerConditionMet(BattleLogic logic, BattleCharacter caster) => true;

    public static bool IsTargetConditionsMet(
        BattleLogic logic, ConditionData[]? conditions, BattleCharacter caster, BattleCharacter target)
    {
        if (conditions is null) return true;
        foreach (var condition in conditions)
            if (condition is not null && !condition.IsTargetConditionMet(logic, caster, target)) return false;
        return true;
    }

    /// <summary>The first condition that keeps a caster from playing, if any.</summary>
    public static ConditionData? FindUnmetTrigger(BattleLogic logic, ConditionData[]? conditions, BattleCharacter caster)
    {
        if (conditions is null) return null;
        foreach (var condition in conditions)
            if (condition is not null && !condition.IsTriggerConditionMet(logic, caster)) return condition;
        return null;
    }
}
