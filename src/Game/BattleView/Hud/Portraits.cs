using Cowbell.Rules.Definitions;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The pictures of animals and cards. What is newer than the game wears a stand-in's.</summary>
public static class Portraits
{
    private static readonly string[] _tones = ["common", "turquoise", "saffron"];

    public static ArtName Head(CharacterData character) => Of(character, "head");

    public static ArtName Bust(CharacterData character) => Of(character, "bust");

    /// <summary>The colour of a card by its place in the hand; ash while it is locked.</summary>
    public static string ToneOf(CharacterData owner, CardData card, bool isLocked) =>
        isLocked ? "ash" : _tones[Math.Clamp(Array.IndexOf(owner.Cards, card), 0, _tones.Length - 1)];

    /// <summary>Null for a card without a picture.</summary>
    public static ArtName? Card(CardData card) => PictureIndex.Default.Has($"cards/{card.Id}") ? new ArtName($"cards/{card.Id}") : null;

    private static ArtName Of(CharacterData character, string part)
    {
        var own = $"characters/{character.Id}/{part}";
        return new ArtName(!character.RequiresVisualUpdate && PictureIndex.Default.Has(own) ? own : $"characters/{CharacterData.FallbackVisualId}/{part}");
    }
}
