/*
 * Keeps a character's twelve values in two groups, five that grow and seven that don't, with
 * CharacterStat as the front for both. The flat properties of CharacterStat hold nothing
 * themselves: each reads and writes through to Primary or Secondary.
 * CharacterUtility.CalculateStats copies a definition's base values, then raises the copy in place
 * by levels, rank, gear and boost, so the order of those steps shapes the result.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The five values that grow.</summary>
public enum StatType { Health = 0, Damage = 1, Armor = 2, Focus = 3, Resistance = 4 }

/// <summary>The five values that grow with a character: by level, stars, gear and food.</summary>
public sealed record CharacterPrimaryStat
{
    public int Health { get; set; }
    public int Damage { get; set; }
    public int Armor { get; set; }
    public int Focus { get; set; }
    public int Resistance { get; set; }

    /// <summary>
    /// Reads one value by its kind; a number outside the enum throws rather than passing for 0. A
    /// new StatType needs a branch here, and its own line in Add and in CharacterUtility.Grow.
    /// </summary>
    public int this[StatType type] => type switch
    {
        StatType.Health => Health,
        StatType.Damage => Damage,
        StatType.Armor => Armor,
        StatType.Focus => Focus,
        StatType.Resistance => Resistance,
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, "Expected one of the five values that grow."),
    };

    /// <summary>
    /// Changes this object, not the other: Health 100 plus 20 leaves 120 here.
    /// </summary>
    public void Add(CharacterPrimaryStat? other)
    {
        // Callers pass the upgrade of a level, gear level or piece that may be missing; null adds
        // nothing.
        if (other is null) return;
        Health += other.Health;
        Damage += other.Damage;
        Armor += other.Armor;
        Focus += other.Focus;
        Resistance += other.Resistance;
    }
}

/// <summary>The seven values that a character keeps for life. Chances and <see cref="BlockAmount"/> are percentages.</summary>
public sealed record CharacterSecondaryStat
{
    public int Speed { get; set; }
    public int CritChance { get; set; }
    public int CritDamage { get; set; }
    public int BlockChance { get; set; }
    public int BlockAmount { get; set; }
    public int DodgeChance { get; set; }
    public int Accuracy { get; set; }
}

/// <summary>All twelve values of a character.</summary>
public sealed class CharacterStat
{
    public CharacterStat() { }

    public CharacterStat(CharacterStat other)
    {
        // An empty "with" makes a new record, and as it holds only ints, the copy shares nothing
        // with its source. Were the reference taken instead, each CalculateStats would raise the
        // definition's own BaseStats for good.
        Primary = other.Primary with { };
        Secondary = other.Secondary with { };
    }

    /// <summary>
    /// The names in the JSON differ from the properties, one singular and one plural; stored
    /// definitions are read by them.
    /// </summary>
    [JsonProperty("PrimaryStat")] public CharacterPrimaryStat Primary { get; set; } = new();
    [JsonProperty("SecondaryStats")] public CharacterSecondaryStat Secondary { get; set; } = new();

    /// <summary>
    /// Left out of the JSON, as the two groups already carry these values.
    /// </summary>
    [JsonIgnore] public int Health { get => Primary.Health; set => Primary.Health = value; }
    [JsonIgnore] public int Damage { get => Primary.Damage; set => Primary.Damage = value; }
    [JsonIgnore] public int Armor { get => Primary.Armor; set => Primary.Armor = value; }
    [JsonIgnore] public int Focus { get => Primary.Focus; set => Primary.Focus = value; }
    [JsonIgnore] public int Resistance { get => Primary.Resistance; set => Primary.Resistance = value; }
    [JsonIgnore] public int Speed { get => Secondary.Speed; set => Secondary.Speed = value; }
    [JsonIgnore] public int CritChance { get => Secondary.CritChance; set => Secondary.CritChance = value; }
    [JsonIgnore] public int CritDamage { get => Secondary.CritDamage; set => Secondary.CritDamage = value; }
    [JsonIgnore] public int BlockChance { get => Secondary.BlockChance; set => Secondary.BlockChance = value; }
    [JsonIgnore] public int BlockAmount { get => Secondary.BlockAmount; set => Secondary.BlockAmount = value; }
    [JsonIgnore] public int DodgeChance { get => Secondary.DodgeChance; set => Secondary.DodgeChance = value; }
    [JsonIgnore] public int Accuracy { get => Secondary.Accuracy; set => Secondary.Accuracy = value; }
}
