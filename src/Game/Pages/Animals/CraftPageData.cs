namespace Cowbell.Game.Pages.Animals;

/// <summary>Which slot the workshop is opened for.</summary>
public sealed record CraftPageData
{
    public required CharacterData Data { get; init; }

    /// <summary>The wearer's record; after something was put on, the newer one.</summary>
    public required CharacterDynamicData DynamicData { get; set; }

    /// <summary>What belongs into the slot.</summary>
    public required GearData GearData { get; init; }

    /// <summary>The slot, from 0 to 5.</summary>
    public required int Index { get; init; }
}
