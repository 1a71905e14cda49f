using Cowbell.Rules.Definitions;

namespace Cowbell.Rules.Player;

/// <summary>How far one animal has come with its owner, or how strong a level's author made it.</summary>
public sealed class CharacterDynamicData
{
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

    public CardDynamicData? GetUserCardData(string cardId) => (Cards ??= []).Find(card => card.Id == cardId);

    public CardDynamicData GetOrAddCard(string cardId)
    {
        if (GetUserCardData(cardId) is { } owned) return owned;
        var card = new CardDynamicData { Id = cardId };
        Cards!.Add(card);
        return card;
    }

    public int GetCardLevel(string cardId) => GetUserCardData(cardId)?.Level ?? 0;

    public bool IsGearEquipped(int index) => CurrentGears?.Contains(index) == true;
}

/// <summary>An owned card.</summary>
public sealed class CardDynamicData
{
    public string? Id { get; set; }
    public int Level { get; set; }
}
