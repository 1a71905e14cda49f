namespace Cowbell.Game.Core;

/// <summary>How cards look: their pictures, and the colours that tell them apart.</summary>
public static class CardArt
{
    private static readonly string[] _tones = ["common", "turquoise", "saffron"];

    extension(CardData card)
    {
        /// <summary>Null for a card without a picture.</summary>
        public ArtName? CardArtLoader => PictureIndex.Default.Has(card.ArtAddress) ? new ArtName(card.ArtAddress) : null;

        /// <summary>Where its picture belongs.</summary>
        internal string ArtAddress => $"cards/{card.Drawing ?? card.Id}";
    }

    /// <summary>The colour of a card by its place in the hand; ash while it is locked.</summary>
    public static string ToneOf(CharacterData owner, CardData card, bool isLocked) =>
        isLocked ? "ash" : _tones[Math.Clamp(Array.IndexOf(owner.Cards, card), 0, _tones.Length - 1)];
}
