using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions;

/// <summary>Six colours of four steps each.</summary>
public enum GearItemLevel
{
    Green1, Green2, Green3, Green4,
    Blue1, Blue2, Blue3, Blue4,
    Purple1, Purple2, Purple3, Purple4,
    Orange1, Orange2, Orange3, Orange4,
    LightBlue1, LightBlue2, LightBlue3, LightBlue4,
    Red1, Red2, Red3, Red4,
}

/// <summary>Every piece of gear, and of what it is made.</summary>
public sealed class GearCollection : DefinitionObject
{
    public static GearCollection Instance => Catalogue.Instance.GearCollection;

    public override string ObjectName => "gear_collection";

    public List<GearFrameData> ItemFrames { get; set; } = [];
    public List<GearData>? Items { get; set; } = [];

    public GearData? FindGearData(string? id) => Items?.Find(gear => gear.Id == id);
    public ImageAsset? FindGearFrame(GearItemLevel level) => ItemFrames.Find(frame => frame.Level == level)?.Icon;

    /// <summary>Whether the player's things and coins are enough to make a gear, and what it costs.</summary>
    public (bool CanCraft, int CoinCost) CanCraftGear(string id, int amount)
    {
        if (amount <= 0 || Items is null || FindGearData(id) is null)
        {
            LogManager.Log("Gear could not be found: " + id);
            return (false, 0);
        }

        return PlanCraft(id, amount) is { } plan ? (UserWallet.Instance[BankItemId.Coin] >= plan.CoinCost, (int)Math.Min(int.MaxValue, plan.CoinCost)) : (false, 0);
    }

    /// <summary>What it takes until the player has so many of a gear; null where he lacks a part that can't be made.</summary>
    public GearRequirementPlan? PlanCraft(string id, long amount)
    {
        var plan = new GearRequirementPlan(this, (Items ?? []).ToDictionary(static gear => gear.Id, static gear => UserWallet.Instance[gear.Id]));
        return plan.TryCraftOutput(id, amount) ? plan : null;
    }

    /// <summary>Whether one gear goes into another, directly or at any depth.</summary>
    public bool IsGearExistsInParents(string? parentId, string gearId) => IsPart(parentId, gearId, []);

    private bool IsPart(string? parentId, string gearId, HashSet<string> seen)
    {
        // A recipe that needs itself would never end.
        if (parentId is null || !seen.Add(parentId) || FindGearData(parentId)?.Parents is not { } parts) return false;
        return parts.Exists(part => part.Id == gearId) || parts.Exists(part => IsPart(part.Id, gearId, seen));
    }

    /// <summary>The player's characters that have a free place for just this gear, each with the level from which it may wear it and the place's number.</summary>
    public static List<(CharacterDynamicData Wearer, int Level, int Place)> FindWearers(string gearId)
    {
        var found = new List<(CharacterDynamicData, int, int)>();
        foreach (var owned in UserCharacterCollection.Instance.Characters ?? [])
        {
            var places = owned.GetCharacterData()?.GetGearUpgrade(owned.GearLevel)?.Gears;
            if (places?.FindIndex(gear => gear.GearId == gearId) is >= 0 and var place && !owned.IsGearEquipped(place)) found.Add((owned, places[place].UnlockLevel, place));
        }
        return found;
    }

    /// <summary>The player's characters that want the gear now, to wear or as a part; null when he owns none.</summary>
    public List<CharacterData>? FindCharactersNeedsGear(string gearId)
    {
        if (UserCharacterCollection.Instance.Characters is not { Count: > 0 } owned) return null;
        var found = new List<CharacterData>();
        foreach (var character in owned)
        {
            if (character.GetCharacterData() is not { } data) continue;
            if (data.GetGearUpgrade(character.GearLevel)?.Gears is not { } gears) continue;
            if (gears.Exists(gear => gear.GearId == gearId) || gears.Exists(gear => IsGearExistsInParents(gear.GearId, gearId)))
                found.Add(data);
        }
        return found;
    }
}

/// <summary>The frame around a gear's picture.</summary>
public sealed class GearFrameData
{
    public GearItemLevel Level { get; set; }
    public ImageAsset? Icon { get; set; }
}

/// <summary>A piece of gear.</summary>
[Kept("What gear does is told in numbers.", nameof(Description))]
public sealed class GearData
{
    public string Id { get; set; } = "";
    public ImageAsset? Icon { get; set; }
    public GearItemLevel Level { get; set; }

    /// <summary>What making one uses up; none for gear that is only found.</summary>
    public List<GearBankItem>? Parents { get; set; }

    public int Cost { get; set; }
    public CharacterPrimaryStat? Stats { get; set; }

    public string Title => DynamicTexts.GetText<GearData>(Id, "$_Title");
    public string Description => DynamicTexts.GetText<GearData>(Id, "$_Desc");

    public static bool EndsWithGear(string? value) => value?.EndsWith("_Gear", StringComparison.Ordinal) == true;
}

/// <summary>A part of a gear, and how many of it.</summary>
public sealed class GearBankItem
{
    public string Id { get; set; } = "";
    public long Value { get; set; }
}
