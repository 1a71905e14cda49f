using System.Globalization;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The head of one of several whom a card is for.</summary>
public sealed class HeadItem : Component
{
    private static readonly ArtName _fallen = new("icons/marks/skull"), _shield = new("kit/icon-shield");

    private Box _face = null!, _ring = null!;
    private Image _imgHead = null!, _imgMark = null!, _imgFate = null!;
    private Label _txtTaken = null!;
    private int _taken;

    /// <summary>Whose head it is.</summary>
    public GameplayCharacter? Character { get; private set; }

    /// <param name="mark">What the card does to him, where it does different things to those beside him.</param>
    public void SetData(GameplayCharacter character, ArtName? mark = null)
    {
        (Character, _taken, _txtTaken.Object.Shown, _imgFate.Object.Shown) = (character, 0, false, false);
        _imgMark.Object.Shown = mark != null;
        if (mark is { } art) _imgMark.Art = art;
        var isPlayer = character.Slot.IsPlayerSlot;
        (_imgHead.Art, _imgHead.Flip, _imgHead.Filter) = (character.Data.HeadArtLoader, !isPlayer, character.Coat);
        _face.Tone = Stage.Views.Style.Tones[isPlayer ? "teal" : "red"];
        _ring.Tone = Stage.Views.Style.Tones[isPlayer ? "turquoise" : "pomegranate"];
    }

    /// <summary>Counts what the card has taken from him. Where that is nothing a sign says why, and another one that he has fallen.</summary>
    /// <param name="isCounted">There is room for the number.</param>
    public void Count(int damage, bool isDodged, bool isCounted)
    {
        _taken += damage;
        _txtTaken.Text = _taken.ToString(CultureInfo.InvariantCulture);
        _txtTaken.Object.Shown = isCounted && _taken > 0;
        var isFallen = Character!.Hud.HP < 1;
        _imgFate.Object.Shown = isFallen || _taken == 0;
        _imgFate.Art = isFallen ? _fallen : isDodged ? StatusCollection.GetIcon(StatusType.Evade) : _shield;
        if (isFallen) _imgHead.Filter = Tints.Grey;
    }
}
