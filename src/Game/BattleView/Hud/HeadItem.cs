using System.Globalization;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The head of one of several whom a card is for.</summary>
public sealed class HeadItem : Component
{
    private Box _face = null!, _ring = null!;
    private Image _imgHead = null!, _imgMark = null!;
    private Label _txtTaken = null!;
    private int _taken;

    /// <summary>Whose head it is.</summary>
    public GameplayCharacter? Character { get; private set; }

    /// <param name="mark">What the card does to him, where it does different things to those beside him.</param>
    public void SetData(GameplayCharacter character, ArtName? mark = null)
    {
        (Character, _taken, _txtTaken.Object.Shown) = (character, 0, false);
        _imgMark.Object.Shown = mark != null;
        if (mark is { } art) _imgMark.Art = art;
        var isPlayer = character.Slot.IsPlayerSlot;
        (_imgHead.Art, _imgHead.Flip, _imgHead.Filter) = (character.Data.HeadArtLoader, !isPlayer, character.Coat);
        _face.Tone = Stage.Views.Style.Tones[isPlayer ? "teal" : "red"];
        _ring.Tone = Stage.Views.Style.Tones[isPlayer ? "turquoise" : "pomegranate"];
    }

    /// <summary>Counts what the card has taken from him; nothing, where he got out of the way.</summary>
    public void Count(int damage)
    {
        _taken += damage;
        _txtTaken.Text = _taken.ToString(CultureInfo.InvariantCulture);
        _txtTaken.Object.Shown = true;
    }
}
