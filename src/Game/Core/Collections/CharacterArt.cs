namespace Cowbell.Game.Core;

/// <summary>The pictures of an animal. One that this build is too old for wears a stand-in's.</summary>
public static class CharacterArt
{
    extension(CharacterData character)
    {
        public ArtName HeadArtLoader => Part(character, "head");

        public ArtName BustArtLoader => Part(character, "bust");

        public ArtName FullArtLoader => Part(character, "full");
    }

    private static ArtName Part(CharacterData character, string part)
    {
        var own = $"characters/{character.Id}/{part}";
        return new ArtName(!character.RequiresVisualUpdate && PictureIndex.Default.Has(own) ? own : $"characters/{CharacterData.FallbackVisualId}/{part}");
    }
}
