/*
 * Shows one card of a character by its index: grey with a lock while locked, otherwise with its
 * level.
 */
using System.Globalization;

namespace Cowbell.Game.BattleView.Info;

/// <summary>How far a card has come, or that it is still locked.</summary>
public sealed class CharacterPanelCardItem : Component
{
    private Label _txtLevel = null!;
    private Image _imgIcon = null!, _lockObj = null!;

    public void SetItemData(int index, CharacterData data, CharacterDynamicData dynamicData)
    {
        // An index outside the card list leaves the item as it was.
        if (index < 0 || index >= data.Cards.Length) return;
        var card = data.Cards[index];
        var isLocked = dynamicData.IsCardLocked(card);
        (_imgIcon.Art, _imgIcon.Grey) = (card.CardArtLoader, isLocked);
        (_lockObj.Object.Shown, _txtLevel.Object.Shown) = (isLocked, !isLocked);
        // Stored levels count from zero, so a stored 0 is shown as 1.
        _txtLevel.Text = (dynamicData.GetCardLevel(card.Id) + 1).ToString(CultureInfo.InvariantCulture);
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(data, card, isLocked)];
    }
}
