namespace Cowbell.Rules.Definitions;

/// <summary>What one character level adds, as flat values.</summary>
public sealed class CharacterXPUpgrade
{
    public CharacterPrimaryStat? Upgrade { get; set; }
}

/// <summary>What a star rank adds in all, per mille of the values before it.</summary>
public sealed class CharacterRankUpgrade
{
    public CharacterPrimaryStat? Upgrade { get; set; }
}

/// <summary>One gear level: the six pieces that complete it, and what it adds in all once complete.</summary>
public sealed class CharacterGearUpgrade
{
    public const int SlotCount = 6;

    public List<CharacterGearData>? Gears { get; set; }
    public CharacterPrimaryStat? Stats { get; set; }

    public CharacterGearData? GetCharacterGearData(int index) =>
        Gears is not null && index >= 0 && index < Gears.Count ? Gears[index] : null;
}

/// <summary>One gear slot: which piece fits, and from which character level on.</summary>
public sealed class CharacterGearData
{
    public string GearId { get; set; } = "";
    public int UnlockLevel { get; set; }
}
