using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Pages.Parts;

/// <summary>The pictures of an animal. One that this build is too old for wears a stand-in's.</summary>
public static class CharacterArt
{
    public static ArtName? Head(CharacterData? character) => Part(character, "head");

    public static ArtName? Bust(CharacterData? character) => Part(character, "bust");

    public static ArtName? Full(CharacterData? character) => Part(character, "full");

    private static ArtName? Part(CharacterData? character, string part) =>
        character is not null && $"characters/{(character.RequiresVisualUpdate ? CharacterData.FallbackVisualId : character.Id)}/{part}" is var address && PictureIndex.Default.Has(address)
            ? new ArtName(address) : null;
}
