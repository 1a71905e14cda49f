using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The head of one of several whom a card is for.</summary>
public sealed class HeadItem : Component
{
    private Box _face = null!, _ring = null!;
    private Image _imgHead = null!;

    public void SetData(GameplayCharacter character)
    {
        var isPlayer = character.Slot.IsPlayerSlot;
        (_imgHead.Art, _imgHead.Flip, _imgHead.Filter) = (character.Data.HeadArtLoader, !isPlayer, character.Coat);
        _face.Tone = Stage.Views.Style.Tones[isPlayer ? "teal" : "red"];
        _ring.Tone = Stage.Views.Style.Tones[isPlayer ? "turquoise" : "pomegranate"];
    }
}
