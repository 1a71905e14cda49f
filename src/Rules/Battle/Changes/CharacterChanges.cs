using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>A hit, and the hit points that it really took.</summary>
public sealed class DamageChange : Change
{
    public override ChangeType Type => ChangeType.Damage;
    public CharacterId TargetId { get; set; }
    public int Damage { get; set; }

    /// <summary>What it would have taken from somebody with more hit points.</summary>
    public int Force { get; set; }

    public bool IsDodged { get; set; }
    public bool IsBlocked { get; set; }

    public void AddDamage(int damage) => Damage += damage;
}

/// <summary>Hit points come back.</summary>
public sealed class HealChange : Change
{
    public override ChangeType Type => ChangeType.Heal;
    public CharacterId TargetId { get; set; }
    public int Heal { get; set; }
}

/// <summary>A character falls.</summary>
public sealed class DestroyChange : Change
{
    public override ChangeType Type => ChangeType.Destroy;
    public CharacterId TargetId { get; set; }
}

/// <summary>A fallen character stands up again.</summary>
public sealed class ResurrectChange : Change
{
    public override ChangeType Type => ChangeType.Resurrect;
    public CharacterId TargetId { get; set; }
    public int HP { get; set; }
}

/// <summary>A character strikes back; the card that it plays hangs below.</summary>
public sealed class CounterAttackChange : Change
{
    public override ChangeType Type => ChangeType.CounterAttack;
    public CharacterId CasterId { get; set; }
}

/// <summary>A side's anger, which rings the bell at 100.</summary>
public sealed class AngerChange : Change
{
    public override ChangeType Type => ChangeType.Anger;
    public PlayerId PlayerId { get; set; }
    public int Anger { get; set; }
}
