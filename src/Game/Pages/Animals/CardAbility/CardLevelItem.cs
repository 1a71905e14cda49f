/*
 * Draws one level of a card in CardAbilityPopUp as reached, offered or locked, and reports taps
 * through the callback given to SetItemData. The popup then calls SetSelectState on its items to
 * move the highlight.
 */
namespace Cowbell.Game.Pages.Animals.CardAbility;

/// <summary>A level of a card: reached, to be bought now, or still out of reach.</summary>
public sealed class CardLevelItem : Component
{
    private Button _btnSelect = null!;
    private Label _txtTitle = null!, _txtDesc = null!, _notifObj = null!;
    private SceneObject _selectedPanel = null!;
    private Image _tickObj = null!, _lockObj = null!;
    private Action<CardLevelItem>? _callback;
    private string _title = "";

    public CardData Card { get; private set; } = null!;

    /// <summary>Counted from 0.</summary>
    public int Level { get; private set; }

    public void SetItemData(CardData card, int itemLevel, CharacterDynamicData? dynamicData, Action<CardLevelItem> callback)
    {
        (Card, Level, _callback) = (card, itemLevel, callback);
        _title = DynamicTexts.GetText("UpgradeLevel").WithParam(itemLevel + 1);
        // Level 0 has no step before it and shows the full description; higher ones show their
        // gain, or the difference in words if the gain is empty.
        _txtDesc.Text = itemLevel == 0 ? card.GetDescription(0) ?? "" : card.GetGain(itemLevel) is { Length: > 0 } gain ? gain : card.GetDiffDescription(itemLevel);
        var isReached = dynamicData is not null && dynamicData.GetCardLevel(card.Id) >= itemLevel;
        // Only the level right after the owned one can be offered: at level 1, item 2 may be,
        // while item 3 stays locked.
        var isOffered = !isReached && dynamicData is not null && itemLevel == dynamicData.GetCardLevel(card.Id) + 1
            && Growth.CanImprove(dynamicData, card, UserWallet.Instance).IsOpen;
        _tickObj.Object.Shown = isReached;
        _notifObj.Object.Shown = isOffered;
        _lockObj.Object.Shown = !isReached && !isOffered;
        SetSelectState(false);
    }

    public void SetSelectState(bool state)
    {
        _selectedPanel.Shown = state;
        // Built from the plain _title each time, so the colour tag doesn't pile up.
        _txtTitle.Text = state ? $"<color=white>{_title}" : _title;
    }

    protected override void Created() => _btnSelect.Tapped += SelectItem;

    private void SelectItem() => _callback?.Invoke(this);
}
