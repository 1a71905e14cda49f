using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Definitions.Statuses;

// Each kind with what it does to its holder. How it does so stands in the battle's rules.

/// <summary>Takes damage before the holder does.</summary>
public sealed class StatusShield() : StatusData(StatusType.Shield, StatusEffectType.Positive, StatusType.None);

/// <summary>Adds its value to the holder's damage.</summary>
public sealed class StatusAttackPower() : StatusData(StatusType.AttackPower, StatusEffectType.Positive, StatusType.None);

/// <summary>Adds damage that changes with every application.</summary>
public sealed class StatusSteppedAttackPower : StatusData
{
    public StatusSteppedAttackPower() : base(StatusType.SteppedAttackPower, StatusEffectType.Positive, StatusType.None)
    {
        Value = 1;
        IsCumulative = true;
    }

    public List<int>? AttackPowerSteps { get; set; }

    public int GetStepAttackPower(int step) => StatusRules.GetStep(AttackPowerSteps, step);
}

/// <summary>The card that applied it hits harder with every application.</summary>
public sealed class StatusSteppedDamagePower : StatusData
{
    public StatusSteppedDamagePower() : base(StatusType.SteppedDamagePower, StatusEffectType.Positive, StatusType.None)
    {
        Value = 1;
        IsCumulative = true;
    }

    public List<int>? DamagePowerSteps { get; set; }

    public int GetStepDamagePower(int step) => StatusRules.GetStep(DamagePowerSteps, step);
}

/// <summary>More damage and focus.</summary>
public class StatusOffenseUp : StatusPairData
{
    public StatusOffenseUp() : this(StatusType.OffenseUp, StatusType.OffenseDown, 50) { }

    protected StatusOffenseUp(StatusType type, StatusType flipTarget, int value)
        : base(type, StatusEffectType.Positive, flipTarget, value) => DamageIncrease = FocusIncrease = value;

    public int DamageIncrease { get; set; }
    public int FocusIncrease { get; set; }

    public sealed override (int First, int Second) Parameters
    {
        get => (DamageIncrease, FocusIncrease);
        set => (DamageIncrease, FocusIncrease) = value;
    }
}

/// <summary>Less damage and focus.</summary>
public class StatusOffenseDown : StatusPairData
{
    public StatusOffenseDown() : this(StatusType.OffenseDown, StatusType.OffenseUp, 50) { }

    protected StatusOffenseDown(StatusType type, StatusType flipTarget, int value)
        : base(type, StatusEffectType.Negative, flipTarget, value) => DamageDecrease = FocusDecrease = value;

    public int DamageDecrease { get; set; }
    public int FocusDecrease { get; set; }

    public sealed override (int First, int Second) Parameters
    {
        get => (DamageDecrease, FocusDecrease);
        set => (DamageDecrease, FocusDecrease) = value;
    }
}

/// <summary>Takes more damage, resists less.</summary>
public class StatusDefenseDown : StatusPairData
{
    public StatusDefenseDown() : this(StatusType.DefenseDown, StatusType.DefenseUp, 50) { }

    protected StatusDefenseDown(StatusType type, StatusType flipTarget, int value)
        : base(type, StatusEffectType.Negative, flipTarget, value) => DamageIncrease = ResistanceDecrease = value;

    public int DamageIncrease { get; set; }
    public int ResistanceDecrease { get; set; }

    public sealed override (int First, int Second) Parameters
    {
        get => (DamageIncrease, ResistanceDecrease);
        set => (DamageIncrease, ResistanceDecrease) = value;
    }
}

/// <summary>Takes less damage, resists more.</summary>
public class StatusDefenseUp : StatusPairData
{
    public StatusDefenseUp() : this(StatusType.DefenseUp, StatusType.DefenseDown, 50) { }

    protected StatusDefenseUp(StatusType type, StatusType flipTarget, int value)
        : base(type, StatusEffectType.Positive, flipTarget, value) => DamageDecrease = ResistanceIncrease = value;

    public int DamageDecrease { get; set; }
    public int ResistanceIncrease { get; set; }

    public sealed override (int First, int Second) Parameters
    {
        get => (DamageDecrease, ResistanceIncrease);
        set => (DamageDecrease, ResistanceIncrease) = value;
    }
}

public sealed class StatusMinorOffenseUp() : StatusOffenseUp(StatusType.MinorOffenseUp, StatusType.MinorOffenseDown, 25);

public sealed class StatusMinorOffenseDown() : StatusOffenseDown(StatusType.MinorOffenseDown, StatusType.MinorOffenseUp, 25);

public sealed class StatusMinorDefenseUp() : StatusDefenseUp(StatusType.MinorDefenseUp, StatusType.MinorDefenseDown, 25);

public sealed class StatusMinorDefenseDown() : StatusDefenseDown(StatusType.MinorDefenseDown, StatusType.MinorDefenseUp, 25);

/// <summary>Hits somebody at random on the side that it aims at.</summary>
public sealed class StatusConfused() : StatusData(StatusType.Confused, StatusEffectType.Negative, StatusType.None);

/// <summary>Takes away all damage meant for its side. Only sound as <see cref="Disposable"/>.</summary>
public sealed class StatusSacrifice() : StatusData(StatusType.Sacrifice, StatusEffectType.Positive, StatusType.None)
{
    /// <summary>It is gone after the first hit.</summary>
    public bool Disposable { get; set; }
}

/// <summary>The holder's cards of the scope can't be played.</summary>
public sealed class StatusLockCard() : StatusData(StatusType.LockCard, StatusEffectType.Negative, StatusType.None)
{
    public StatusLockCard(int turnCount, StatusScope scope) : this()
    {
        TurnCount = turnCount;
        Scope = scope;
    }
}

/// <summary>The holder can't aim at whoever applied it.</summary>
public sealed class StatusLockTarget() : StatusData(StatusType.LockTarget, StatusEffectType.Negative, StatusType.None);

/// <summary>Locks the cards that were played in the turn before.</summary>
public sealed class StatusLockPreviousTurnCards()
    : StatusData(StatusType.LockPreviousTurnCards, StatusEffectType.Negative, StatusType.None);

/// <summary>Strikes back when hit.</summary>
public sealed class StatusCounterAttack() : StatusChargedData(StatusType.CounterAttack, StatusType.Bleeding);

/// <summary>Loses hit points at everybody's turn.</summary>
public class StatusBleeding : StatusData
{
    public StatusBleeding() : this(StatusType.Bleeding, StatusType.Regeneration) { }

    protected StatusBleeding(StatusType type, StatusType flipTarget) : base(type, StatusEffectType.Negative, flipTarget) { }

    public bool IgnoreArmor { get; set; }
    public bool IgnoreBlock { get; set; }
    public bool IgnoreDodge { get; set; }

    public sealed override int GetValue() => GetCardValue(0);
    public sealed override int GetValue(float upgradeAmount) => GetCardValue(0);
    public sealed override int GetCardValue(int cardLevel) => (int)StatusRules.BleedPercent(Type, cardLevel);
}

public sealed class StatusMinorBleeding() : StatusBleeding(StatusType.MinorBleeding, StatusType.MinorRegeneration);

/// <summary>Gains hit points at everybody's turn.</summary>
public class StatusRegeneration : StatusFixedData
{
    public StatusRegeneration() : this(StatusType.Regeneration, StatusType.Bleeding, 10) { }

    protected StatusRegeneration(StatusType type, StatusType flipTarget, int value)
        : base(type, StatusEffectType.Positive, flipTarget, value) { }
}

public sealed class StatusMinorRegeneration() : StatusRegeneration(StatusType.MinorRegeneration, StatusType.MinorBleeding, 5);

/// <summary>Lies under some of the opponents' cards and hurts whoever plays one.</summary>
public sealed class StatusTrap : StatusData
{
    public StatusTrap() : base(StatusType.Trap, StatusEffectType.Negative, StatusType.None)
    {
        AllowMultiple = true;
        WorkIfCasterDead = true;
    }

    public int MarkCardCount { get; set; }
}

/// <summary>The cards under which a trap lies.</summary>
public sealed record TrapData(List<CardId> TrappedCards);

/// <summary>The holder's cards of the scope cost more mana.</summary>
public sealed class StatusShock() : StatusData(StatusType.Shock, StatusEffectType.Negative, StatusType.None)
{
    public int ManaIncrease { get; set; }
}

/// <summary>The opponents must aim at the holder.</summary>
public sealed class StatusTaunt : StatusData
{
    public StatusTaunt() : base(StatusType.Taunt, StatusEffectType.Positive, StatusType.Bleeding) => Singleton = true;
}

/// <summary>Joins the next attack of a team-mate.</summary>
public sealed class StatusAssist() : StatusData(StatusType.Assist, StatusEffectType.Other, StatusType.None);

/// <summary>Blocks all of a hit.</summary>
public class StatusDeflect : StatusChargedData
{
    public StatusDeflect() : this(StatusType.Deflect, StatusType.Bleeding) { }

    protected StatusDeflect(StatusType type, StatusType flipTarget) : base(type, flipTarget) { }

    [Newtonsoft.Json.JsonIgnore] public virtual int BlockPercent => 100;
}

/// <summary>Blocks half of a hit.</summary>
public sealed class StatusMinorDeflect() : StatusDeflect(StatusType.MinorDeflect, StatusType.MinorBleeding)
{
    public override int BlockPercent => 50;
}

/// <summary>The next hit misses.</summary>
public sealed class StatusEvade() : StatusChargedData(StatusType.Evade, StatusType.Bleeding);

/// <summary>Loses its turns, and neither dodges nor blocks.</summary>
public sealed class StatusStun() : StatusData(StatusType.Stun, StatusEffectType.Negative, StatusType.CounterAttack);

/// <summary>Can't be healed.</summary>
public sealed class StatusHealBlock() : StatusData(StatusType.HealBlock, StatusEffectType.Negative, StatusType.DeathProof);

public sealed class StatusSpeedUp() : StatusFixedData(StatusType.SpeedUp, StatusEffectType.Positive, StatusType.SpeedDown, 50);

public sealed class StatusSpeedDown() : StatusFixedData(StatusType.SpeedDown, StatusEffectType.Negative, StatusType.SpeedUp, 50);

/// <summary>Can't be chosen as a target while others stand.</summary>
public sealed class StatusStealth() : StatusData(StatusType.Stealth, StatusEffectType.Positive, StatusType.Bleeding);

/// <summary>No new negative statuses.</summary>
public sealed class StatusImmunity() : StatusData(StatusType.Immunity, StatusEffectType.Positive, StatusType.Disrupted);

/// <summary>No new positive statuses.</summary>
public sealed class StatusDisrupted() : StatusData(StatusType.Disrupted, StatusEffectType.Negative, StatusType.Immunity);

/// <summary>A hit that would kill leaves one hit point.</summary>
public sealed class StatusDeathProof() : StatusChargedData(StatusType.DeathProof, StatusType.Bleeding);

/// <summary>Adds its value to the holder's focus.</summary>
public sealed class StatusExtraFocus : StatusData
{
    public StatusExtraFocus() : base(StatusType.ExtraFocus, StatusEffectType.Positive, StatusType.None) =>
        Duration = StatusDuration.Temporary;
}
