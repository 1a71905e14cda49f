/*
 * Turns JSON into the status class that fits its kind. ToStatusData makes the object with the
 * kind's own settings, and Complete then fills in lifecycle values that the JSON lacks and passes
 * the record through the variant migration. The migration comes last, so it sees the filled
 * values.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Definitions.Statuses;

public sealed class StatusConverter : KindConverter<StatusData, StatusType>
{
    /// <summary>
    /// The JSON names the kind by this member, although the property on StatusData is called Type.
    /// </summary>
    protected override string MemberName => "StatusType";

    protected override StatusData Create(StatusType kind) => kind.ToStatusData();

    protected override StatusData Complete(StatusData record, JObject json)
    {
        // One missing member is enough to apply all the defaults. JSON with an ExpiryTiming but no
        // UseCount therefore gets the kind's default timing in place of the written one. Where
        // both are present nothing is filled, and a written UseCount of 0 stays 0.
        if (json[nameof(StatusData.UseCount)] is null || json[nameof(StatusData.ExpiryTiming)] is null) record.ApplyLifecycleDefaults();
        // What counts from here on is the status that the migration hands back, not the record
        // given to it.
        return StatusVariantMigration.Convert(record).Status;
    }
}

/// <summary>
/// Each call creates a new object, so a caller can change its settings without touching another
/// status. A new StatusType needs an arm in the switch, or both this method and the converter throw
/// for it. StatusType.None has no arm and throws as well, so check a FlipTarget for None before
/// creating a status from it.
/// </summary>
public static class StatusExtension
{
    /// <summary>A new status of the kind, with the kind's own settings.</summary>
    public static StatusData ToStatusData(this StatusType statusType) => statusType switch
    {
        StatusType.Shield => new StatusShield(),
        StatusType.AttackPower => new StatusAttackPower(),
        StatusType.SteppedAttackPower => new StatusSteppedAttackPower(),
        StatusType.SteppedDamagePower => new StatusSteppedDamagePower(),
        StatusType.OffenseUp => new StatusOffenseUp(),
        StatusType.OffenseDown => new StatusOffenseDown(),
        StatusType.DefenseDown => new StatusDefenseDown(),
        StatusType.DefenseUp => new StatusDefenseUp(),
        StatusType.Confused => new StatusConfused(),
        StatusType.Sacrifice => new StatusSacrifice(),
        StatusType.LockCard => new StatusLockCard(),
        StatusType.LockTarget => new StatusLockTarget(),
        StatusType.LockPreviousTurnCards => new StatusLockPreviousTurnCards(),
        StatusType.CounterAttack => new StatusCounterAttack(),
        StatusType.Bleeding => new StatusBleeding(),
        StatusType.Regeneration => new StatusRegeneration(),
        StatusType.Trap => new StatusTrap(),
        StatusType.Shock => new StatusShock(),
        StatusType.Taunt => new StatusTaunt(),
        StatusType.Assist => new StatusAssist(),
        StatusType.Deflect => new StatusDeflect(),
        StatusType.Evade => new StatusEvade(),
        StatusType.Stun => new StatusStun(),
        StatusType.HealBlock => new StatusHealBlock(),
        StatusType.SpeedUp => new StatusSpeedUp(),
        StatusType.SpeedDown => new StatusSpeedDown(),
        StatusType.Stealth => new StatusStealth(),
        StatusType.Immunity => new StatusImmunity(),
        StatusType.Disrupted => new StatusDisrupted(),
        StatusType.DeathProof => new StatusDeathProof(),
        StatusType.ExtraFocus => new StatusExtraFocus(),
        StatusType.MinorOffenseUp => new StatusMinorOffenseUp(),
        StatusType.MinorOffenseDown => new StatusMinorOffenseDown(),
        StatusType.MinorDefenseUp => new StatusMinorDefenseUp(),
        StatusType.MinorDefenseDown => new StatusMinorDefenseDown(),
        StatusType.MinorBleeding => new StatusMinorBleeding(),
        StatusType.MinorRegeneration => new StatusMinorRegeneration(),
        StatusType.MinorDeflect => new StatusMinorDeflect(),
        _ => throw new ArgumentOutOfRangeException(nameof(statusType), statusType, "No status has this kind."),
    };
}
