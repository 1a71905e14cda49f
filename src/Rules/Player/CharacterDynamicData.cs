namespace Cowbell.Rules.Player;

/// <summary>How far one animal has come with its owner, or how strong a level's author made it.</summary>
public sealed class CharacterDynamicData
{
    public CharacterDynamicData() { }

    public CharacterDynamicData(string characterId, bool userInteracted)
        : this(CharacterCollection.Instance.GetCharacter(characterId), userInteracted) { }

    /// <summary>A character as it joins: every card at its first level. Without a definition nothing is known of it.</summary>
    public CharacterDynamicData(CharacterData? data, bool userInteracted)
    {
        if (data is null) return;
        Id = data.Id;
        UserInteracted = userInteracted;
        Cards = [.. data.Cards.Select(card => new CardDynamicData { Id = card.Id })];
    }

    public string? Id { get; set; }
    public int XP { get; set; }

    /// <summary>The character's stars.</summary>
    public int RankLevel { get; set; }

    public int GearLevel { get; set; }

    /// <summary>The slots of the current gear level that are filled.</summary>
    public List<int>? CurrentGears { get; set; }

    public List<CardDynamicData>? Cards { get; set; }
    public bool UserInteracted { get; set; } = true;

    /// <summary>Extra percents of each value.</summary>
    public CharacterPrimaryStat? Boost { get; set; }

    public int SpeedBoost { get; set; }

    public int XPLevel => UpgradeDefinition.Instance.GetCharacterXPLevel(XP);

    public CharacterData? GetCharacterData() => CharacterCollection.Instance.GetCharacter(Id);

    /// <summary>True when nobody asks for a tag.</summary>
    public bool HasAnyTag(IReadOnlyList<TagData>? tags) => tags is null || GetCharacterData()?.HasAnyTag(tags) == true;

    public CardDynamicData? GetUserCardData(string cardId) => (Cards ??= []).Find(card => card.Id == cardId);

    public CardDynamicData GetOrAddCard(string cardId)
    {
        if (GetUserCardData(cardId) is { } owned) return owned;
        var card = new CardDynamicData { Id = cardId };
        Cards!.Add(card);
        return card;
    }

    public int GetCardLevel(string cardId) => GetUserCardData(cardId)?.Level ?? 0;

    /// <summary>Whether a card waits for better gear.</summary>
    public bool IsCardLocked(CardData card) => GearLevel + 1 < card.UnlockGearLevel;

    /// <summary>Nobody may play the cards of an animal that hasn't joined.</summary>
    public static bool IsCardLocked(CardData card, CharacterDynamicData? owner) => owner?.IsCardLocked(card) != false;

    public bool IsGearEquipped(int index) => CurrentGears?.Contains(index) == true;

    /// <summary>Whether all pieces of its gear tier are put on.</summary>
    public bool IsFullyEquipped() => Enumerable.Range(0, CharacterGearUpgrade.SlotCount).All(IsGearEquipped);
}

/// <summary>An owned card.</summary>
public sealed class CardDynamicData
{
    public string? Id { get; set; }
    public int Level { get; set; }
}
