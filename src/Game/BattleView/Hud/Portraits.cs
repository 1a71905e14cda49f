using Cowbell.Rules.Definitions;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The pictures of animals and cards. What is newer than the game wears a stand-in's.</summary>
public static class Portraits
{
    public static ArtName Head(CharacterData character) => Of(character, "head");

    public static ArtName Bust(CharacterData character) => Of(character, "bust");

    /// <summary>Null for a card without a picture.</summary>
    public static ArtName? Card(CardData card) => PictureIndex.Default.Has($"cards/{card.Id}") ? new ArtName($"cards/{card.Id}") : null;

    private static ArtName Of(CharacterData character, string part)
    {
        var own = $"characters/{character.Id}/{part}";
        return new ArtName(!character.RequiresVisualUpdate && PictureIndex.Default.Has(own) ? own : $"characters/{CharacterData.FallbackVisualId}/{part}");
    }
}
