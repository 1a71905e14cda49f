using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>One status that a character holds: from whom, how strong, for how long.</summary>
public sealed class Status
{
    public Status(BattleCharacter caster, Card? card, BattleCharacter target, StatusData data, int value, TrapData? payload)
    {
        InstanceId = target.AllocateStatusId();
        Strength = data is StatusBleeding ? card is null ? 0 : StatusRules.BleedPercent(data.Type, card.Level) : value;
        RemainingUses = Math.Max(1, data.UseCount);
        Caster = caster;
        Card = card;
        Target = target;
        Data = data;
        Value = value;
        RemainTurn = data.TurnCount;
        Payload = payload;
    }

    private Status(Status other, int value)
    {
        InstanceId = other.InstanceId;
        Strength = other.Strength;
        RemainingUses = other.RemainingUses;
        Caster = other.Caster;
        Card = other.Card;
        Target = other.Target;
        Data = other.Data;
        Value = value;
        RemainTurn = other.RemainTurn;
        Payload = other.Payload;
    }

    public Card? Card { get; }
    public BattleCharacter Caster { get; }

    /// <summary>Who holds it.</summary>
    public BattleCharacter Target { get; }

    public StatusData Data { get; private set; }

    /// <summary>Its strength, or the charges that are left.</summary>
    public int Value { get; set; }

    public int RemainTurn { get; set; }
    public int InstanceId { get; }

    /// <summary>For a bleeding, the percent of its caster's damage.</summary>
    public float Strength { get; private set; }

    public int RemainingUses { get; private set; }

    /// <summary>Where a trap lies.</summary>
    public TrapData? Payload { get; }

    public Status CloneWithValue(int value) => new(this, value);

    public void SetDuration(StatusData data, int turns)
    {
        Data = data;
        RemainTurn = turns;
    }

    public void SetStrength(float strength) => Strength = strength;

    public void SetRemainingUses(int uses) => RemainingUses = Math.Max(1, uses);

    /// <summary>True when that was the last use.</summary>
    public bool ConsumeUse() => --RemainingUses < 1;
}
