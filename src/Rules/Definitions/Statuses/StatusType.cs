namespace Cowbell.Rules.Definitions.Statuses;

public enum StatusType
{
    None = 0,
    Shield = 5,
    AttackPower = 10,
    SteppedAttackPower = 11,
    SteppedDamagePower = 12,
    OffenseUp = 30,
    OffenseDown = 31,
    DefenseDown = 32,
    DefenseUp = 33,
    Confused = 40,
    Sacrifice = 50,
    LockCard = 60,
    LockTarget = 61,
    LockPreviousTurnCards = 62,
    CounterAttack = 70,
    Bleeding = 80,
    Regeneration = 81,
    Trap = 90,
    Shock = 100,
    Taunt = 110,
    Assist = 120,
    Deflect = 130,
    Evade = 140,
    Stun = 150,
    HealBlock = 160,
    SpeedUp = 170,
    SpeedDown = 171,
    Stealth = 180,
    Immunity = 190,
    Disrupted = 200,
    DeathProof = 210,
    ExtraFocus = 220,
    MinorOffenseUp = 230,
    MinorOffenseDown = 231,
    MinorDefenseUp = 232,
    MinorDefenseDown = 233,
    MinorBleeding = 240,
    MinorRegeneration = 241,
    MinorDeflect = 250,
}

public enum StatusEffectType { Positive = 0, Negative = 1, Other = 2 }

public enum StatusDuration { Persistent = 0, Temporary = 10 }

/// <summary>When a temporary status loses one of its turns: as its holder's turn begins or after it.</summary>
public enum StatusExpiryTiming { TurnStart = 0, TurnEnd = 1 }

/// <summary>What a status lies on: single cards of its holder, or the whole character.</summary>
[Flags]
public enum StatusScope { None = 0, Card1 = 1, Card2 = 2, Card3 = 4, Character = Card1 | Card2 | Card3 }

public static class StatusScopeExtension
{
    public static bool Contains(this StatusScope scope, StatusScope other) => (scope & other) == other;
}
