using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Animals;

/// <summary>Whether an animal may play one of its cards, and whether the card's next level is near.</summary>
public static class CardProgress
{
    /// <summary>Whether the owner may not play a card yet.</summary>
    public static bool IsLocked(CardData card, CharacterDynamicData? owner) => owner?.IsCardLocked(card) != false;

    /// <summary>Whether the next level's first price and the animal's level are there: a mark says so.</summary>
    public static bool IsUpgradeInSight(CharacterData character, CardData card, CharacterDynamicData owner)
    {
        var level = owner.GetCardLevel(card.Id);
        return !IsLocked(card, owner) && level < card.Levels.Length - 1 && owner.XPLevel + 1 >= card.Levels[level + 1].UnlockLevel
            && UpgradeDefinition.Instance.GetCardLevelUpgrade(Array.IndexOf(character.Cards, card), level)?.Cost is [{ } price, ..]
            && UserWallet.Instance[price.Id] >= price.Value;
    }
}
