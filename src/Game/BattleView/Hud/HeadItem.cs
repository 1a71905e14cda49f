using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The head of one of several whom a card is for.</summary>
public sealed class HeadItem : Component
{
    private Box _face = null!, _ring = null!;
    private Image _imgHead = null!, _imgMark = null!;

    /// <param name="mark">What the card does to him, where it does different things to those beside him.</param>
    public void SetData(GameplayCharacter character, ArtName? mark = null)
    {
        _imgMark.Object.Shown = mark != null;
        if (mark is { } art) _imgMark.Art = art;
        var isPlayer = character.Slot.IsPlayerSlot;
        (_imgHead.Art, _imgHead.Flip, _imgHead.Filter) = (character.Data.HeadArtLoader, !isPlayer, character.Coat);
        _face.Tone = Stage.Views.Style.Tones[isPlayer ? "teal" : "red"];
        _ring.Tone = Stage.Views.Style.Tones[isPlayer ? "turquoise" : "pomegranate"];
    }
}
