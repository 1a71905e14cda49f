namespace Cowbell.Game.Pages.Animals;

/// <summary>Whose page is opened.</summary>
/// <param name="DynamicData">How far the animal has come; null while it hasn't joined.</param>
public sealed record UpgradePageData(CharacterData Data, CharacterDynamicData? DynamicData);
