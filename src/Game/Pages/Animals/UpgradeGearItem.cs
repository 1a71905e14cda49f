using System.Globalization;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>One of the six things that an animal wears at its gear tier: worn, at hand, or still to be found.</summary>
public sealed class UpgradeGearItem : Component
{
    private Button _btnSelect = null!, _btnEquip = null!;
    private Image _lockFrameObj = null!, _greenFrameObj = null!, _frameLoader = null!, _iconLoader = null!, _maxLevelObj = null!;
    private Image _greenAddObj = null!, _orangeAddObj = null!, _defaultFindPanel = null!, _orangeFindPanel = null!;
    private Row _price = null!;
    private Label _txtPrice = null!;
    private CharacterData? _data;
    private CharacterDynamicData? _dynamicData;

    /// <summary>The slot's place, from 0 to 5.</summary>
    public int Index { get; set; }

    /// <summary>What belongs here; null when there is no further tier.</summary>
    public GearData? Gear { get; private set; }

    public bool IsEquipped { get; private set; }

    public Button SelectButton => _btnSelect;

    /// <summary>On a place whose piece is at hand.</summary>
    public Button EquipButton => _btnEquip;

    public void SetItemData(CharacterData data, CharacterDynamicData dynamicData)
    {
        (_data, _dynamicData) = (data, dynamicData);
        foreach (var mark in (Image[])[_lockFrameObj, _greenFrameObj, _frameLoader, _maxLevelObj, _greenAddObj, _orangeAddObj, _defaultFindPanel, _orangeFindPanel])
            mark.Object.Shown = false;
        _btnEquip.Object.Shown = _price.Object.Shown = false;
        var slot = GearSlot.Of(data, dynamicData, Index);
        (Gear, IsEquipped) = (slot.Gear, slot.IsWorn);
        _btnSelect.Usable = Gear is not null;
        _iconLoader.Object.Shown = Gear is not null;
        if (Gear is null)
        {
            _maxLevelObj.Object.Shown = true;
            return;
        }
        _iconLoader.ShowPicture(GearArt.Icon(Gear));
        _iconLoader.Grey = !IsEquipped;
        if (IsEquipped) ShowFrame(Gear);
        else ShowOpenSlot(slot);
    }

    protected override void Created() => _btnSelect.Tapped += SelectGearItem;

    private void ShowFrame(GearData gear)
    {
        var frame = GearArt.Frame(gear);
        _frameLoader.ShowPicture(frame);
        (_frameLoader.Object.Shown, _lockFrameObj.Object.Shown) = (frame is not null, frame is null);
    }

    private void ShowOpenSlot(GearSlot slot)
    {
        var (isAtHand, isTooEarly) = (slot.IsAtHand, slot.IsTooEarly);
        var isReady = isAtHand && !isTooEarly;
        // What has yet to be made says what that takes: a plus there would look as if one had forgotten to put it on.
        var isToBeMade = isReady && slot.Price is not null;
        _greenFrameObj.Object.Shown = isReady;
        _greenAddObj.Object.Shown = _btnEquip.Object.Shown = isReady && !isToBeMade;
        _price.Object.Shown = isToBeMade;
        _txtPrice.Text = (slot.Price ?? 0).ToString("N0", CultureInfo.InvariantCulture);
        _lockFrameObj.Object.Shown = !isReady;
        _orangeAddObj.Object.Shown = isAtHand && isTooEarly;
        _defaultFindPanel.Object.Shown = !isAtHand && !isTooEarly;
        _orangeFindPanel.Object.Shown = !isAtHand && isTooEarly;
    }

    /// <summary>To how it is made and put on.</summary>
    public void SelectGearItem()
    {
        if (Gear is { } gear) NavigationController.Instance.NavigateToView(UIViewName.CraftPage, new CraftPageData { Data = _data!, DynamicData = _dynamicData!, GearData = gear, Index = Index });
    }
}
