/*
 * Draws one card on the animal's page, with its level or lock and a mark when its next level can
 * be bought now. SetData keeps the card and its animal, which a tap passes on to CardAbilityPopUp
 * as the card to begin with.
 */
using System.Globalization;
using Cowbell.Game.Pages.Animals.CardAbility;

namespace Cowbell.Game.Pages.Animals;

/// <summary>One of an animal's cards on its page. A tap tells more, and leads to its next level.</summary>
public sealed class CardItem : Component
{
    private Button _btnInfo = null!;
    private Image _imgIcon = null!, _lockPanel = null!;
    private Box _plate = null!;
    private Row _level = null!;
    private Label _txtTitle = null!, _txtLevel = null!, _notifObj = null!;
    private CardData? _data;
    private CharacterData? _character;

    public void SetData(CardData data, CharacterData character, CharacterDynamicData? dynamicData)
    {
        (_data, _character) = (data, character);
        var isLocked = CharacterDynamicData.IsCardLocked(data, dynamicData);
        _imgIcon.Art = data.CardArtLoader;
        _imgIcon.Grey = isLocked;
        _btnInfo.Tone = Stage.Views.Style.Tones[CardArt.ToneOf(character, data, isLocked)];
        _plate.Tone = Stage.Views.Style.Tones[isLocked ? "pale" : "cream"];
        _txtTitle.Text = data.Title;
        _level.Object.Shown = !isLocked;
        // An unlocked card is taken to have an owner, so dynamicData is read without a check. The
        // level counts from 0 and is shown from 1.
        if (!isLocked) _txtLevel.Text = (dynamicData!.GetCardLevel(data.Id) + 1).ToString(CultureInfo.InvariantCulture);
        _lockPanel.Object.Shown = isLocked;
        _notifObj.Object.Shown = dynamicData is not null && Growth.CanImprove(dynamicData, data, UserWallet.Instance).IsOpen;
    }

    protected override void Created() => _btnInfo.Tapped += ShowCardInfo;

    private void ShowCardInfo()
    {
        // SetData stores both fields together, so testing the animal covers the card too; before
        // that a tap does nothing.
        if (_character is not null) NavigationController.Instance.NavigateToView(UIViewName.CardAbilityPopUp, new CardAbilityPopUpData(_character, _data!));
    }
}
