using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>Keeps a fighter's face and cards painted as large as the displays show them, so that neither comes late to his turn.</summary>
public sealed class Album(GameplayCharacter character) : Component
{
    private readonly List<Picture> _pictures = [];

    protected override void Created()
    {
        Paint(character.Data.HeadArtLoader, 138, 138, Math.Min);
        // As one of several whom a card is for, and as the one who falls by it.
        Paint(character.Data.HeadArtLoader, 80, 80, Math.Min);
        if (!character.Slot.IsPlayerSlot) Paint(character.Data.HeadArtLoader, 42, 42, Math.Min);
        foreach (var card in character.Data.Cards)
        {
            if (card.CardArtLoader is not { } art) continue;
            // As it is told what either side plays, and in the player's hand.
            Paint(art, 196, 172, Math.Max);
            if (character.Slot.IsPlayerSlot) Paint(art, 176, 154, Math.Max);
        }
    }

    protected override void Destroyed()
    {
        foreach (var picture in _pictures) picture.Dispose();
    }

    private void Paint(ArtName art, float width, float height, Func<float, float, float> fit)
    {
        var picture = Pictures.Instance.Get(art.Address);
        picture.Prepare(fit(width / picture.Size.Width, height / picture.Size.Height));
        _pictures.Add(picture);
    }
}
