namespace Cowbell.Game.Pages.Animals;

/// <summary>Whose food is being chosen.</summary>
/// <param name="IsServedMost">The highest level that can be paid is served already, and not only the next one.</param>
public sealed record TrainingPageData(CharacterData Data, CharacterDynamicData DynamicData, bool IsServedMost = false);

/// <summary>What has grown, shown beside what it was: stars, gear tier, or else the level.</summary>
public sealed record UpgradePopUpData(CharacterData Data, CharacterDynamicData OldDynamicData, CharacterDynamicData FinalDynamicData)
{
    public bool IsRankUpgrade { get; init; }
    public bool IsGearUpgrade { get; init; }
}

/// <summary>Whose gear is lifted over several tiers at once.</summary>
public sealed record BulkGearUpgradePopUpData(CharacterData Character, CharacterDynamicData State);
