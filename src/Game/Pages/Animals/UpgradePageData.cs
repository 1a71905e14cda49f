namespace Cowbell.Game.Pages.Animals;

/// <summary>Whose page is opened.</summary>
/// <param name="DynamicData">How far the animal has come; null while it hasn't joined.</param>
public sealed record UpgradePageData(CharacterData Data, CharacterDynamicData? DynamicData)
{
    /// <summary>The player has said already that he wants it: it joins as soon as he sees it.</summary>
    public bool Joins { get; init; }

    /// <summary>To whom the arrows lead, as they stood when the player came: whoever grows meanwhile keeps his place.</summary>
    public List<CharacterData> All { get; } = CharacterCollection.Instance.GetUserCharactersOrdered();
}
