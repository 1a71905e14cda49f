/*
 * Draws one animal of the roster in one of four states: owned, ready to join, needing a newer
 * game, or unknown. SetData reads the player's progress from the collection, derives the state,
 * switches the shared parts and then lets SetOwned or SetNews fill in the rest. For an owned
 * animal each TinyGearItem shows one gear slot. A tap opens the upgrade page with the data and
 * progress that SetData stored.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>One animal of the roster. A tap opens its page.</summary>
public sealed class CharacterItem : Component
{
    private static readonly ArtName _ready = new("icons/marks/lock-open"), _updateIcon = new("icons/marks/cloud-sync");

    private Button _btnSelect = null!;
    private Image _imgIcon = null!, _imgUnknown = null!, _frameLoader = null!, _newsIcon = null!;
    private Box _iconBGPanel = null!, _readyLight = null!, _unlockedPanel = null!, _newsPanel = null!, _lockPanel = null!;
    private Label _txtUnlockedLevel = null!, _txtUnlockedPower = null!, _txtUnlockedName = null!, _txtNewsName = null!, _txtNews = null!, _txtProgress = null!, _notifPanel = null!;
    private Row _unlockedStarLayout = null!, _gearPanel = null!;
    private Slider _progressSlider = null!;
    private TinyGearItem[] _gearItems = null!;
    /// <summary>
    /// As of the last SetData; null when the player doesn't own the animal.
    /// </summary>
    private CharacterDynamicData? _dynamicData;

    public CharacterData? Data { get; private set; }

    public Button SelectButton => _btnSelect;

    public void SetData(CharacterData data)
    {
        Data = data;
        _dynamicData = UserCharacterCollection.Instance.GetUserCharacterData(data.Id);
        var isOwned = _dynamicData is not null;
        foreach (var part in (Component[])[_frameLoader, _unlockedPanel, _gearPanel]) part.Object.Shown = isOwned;

        var progress = ShardProgress.Of(data, _dynamicData);
        progress.Show(_txtProgress, _progressSlider);
        // The two exclude each other: an animal with enough shards that still requires a visual
        // update counts as too new, not as ready. An owned one is neither.
        var (isReady, isTooNew) = (!isOwned && progress.IsReady && !data.RequiresVisualUpdate, !isOwned && data.RequiresVisualUpdate);
        var isKnown = isOwned || isReady || isTooNew;
        (_imgIcon.Art, _imgUnknown.Art) = (data.HeadArtLoader, data.HeadArtLoader);
        // An unknown animal hides its portrait and shows the lock panel instead.
        foreach (var part in (Component[])[_imgIcon, _iconBGPanel]) part.Object.Shown = isKnown;
        _lockPanel.Object.Shown = !isKnown;
        _newsPanel.Object.Shown = isReady || isTooNew;
        _readyLight.Object.Shown = isReady;
        // The order matters, since isKnown is true for owned animals as well.
        if (isOwned) SetOwned(data, _dynamicData!);
        else if (isKnown) SetNews(data, isReady);
        else SetTones("dry", "ash");
        // A star is worth a look with whomever.
        _notifPanel.Object.Shown = isOwned && !data.RequiresVisualUpdate && (UserCharacterCollection.Instance.IsCalling(_dynamicData!) || Growth.CanAddStar(_dynamicData!, UserWallet.Instance).IsOpen);
    }

    /// <summary>Somebody speaks of him: so one sees where he is.</summary>
    public void Mark() => _notifPanel.Object.Shown = true;

    protected override void Created() => _btnSelect.Tapped += ShowUpgradePage;

    /// <summary>
    /// The progress may be null here, so the page also opens for an animal that isn't owned. Data
    /// is taken as set, so SetData has to come before any tap.
    /// </summary>
    private void ShowUpgradePage() => NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data!, _dynamicData));

    private void SetOwned(CharacterData data, CharacterDynamicData owned)
    {
        SetTones("aubergine", "teal");
        _frameLoader.Art = GearArt.Portrait(owned.GearLevel);
        // XPLevel counts from 0, so 9 is shown as level 10.
        _txtUnlockedLevel.Text = DynamicTexts.GetText("UpgradeLevel").WithParam(owned.XPLevel + 1);
        _txtUnlockedName.Text = data.Name;
        _txtUnlockedPower.Text = CharacterUtility.CalculatePower(data, owned).ToString(CultureInfo.InvariantCulture);
        CharacterStarItem.FillRow(_unlockedStarLayout, data, owned.RankLevel);
        // Each item picks its slot by its own Index, which has to be set before this.
        foreach (var gear in _gearItems) gear.SetItemData(data, owned);
    }

    /// <summary>
    /// The first tone colours the whole button, the second the ground behind the face.
    /// </summary>
    private void SetTones(string card, string face)
    {
        var tones = Stage.Views.Style.Tones;
        (_btnSelect.Tone, _iconBGPanel.Tone) = (tones[card], tones[face]);
    }

    /// <param name="isReady">Can join now; else the game is too old for it.</param>
    private void SetNews(CharacterData data, bool isReady)
    {
        // Called only for an animal that is ready or too new, so not ready means here that the
        // game needs an update.
        SetTones(isReady ? "saffron" : "away", isReady ? "saffron" : "ash");
        _txtNewsName.Text = data.Name;
        _txtNews.Text = isReady ? DynamicTexts.GetText("CharacterReadyTitle") : DynamicTexts.GetText("CharacterUpdateRequiredTitle");
        // Saffron on saffron wouldn't be seen.
        if (isReady) _progressSlider.FillTone = Stage.Views.Style.Tones["leaf"];
        _newsIcon.Art = isReady ? _ready : _updateIcon;
    }
}

/// <summary>A dot for each thing that an animal wears or could wear.</summary>
public sealed class TinyGearItem : Component
{
    private Image _addGreenObj = null!, _addOrangeObj = null!, _tickObj = null!;

    /// <summary>The slot's place, from 0 to 5.</summary>
    public int Index { get; set; }

    public void SetItemData(CharacterData data, CharacterDynamicData dynamicData)
    {
        // Worn, at hand and too early all come from this one look at the slot; nothing is kept
        // between calls.
        var slot = GearSlot.Of(data, dynamicData, Index);
        // Where nothing more can be worn, nothing is missing.
        Object.Shown = slot.Gear is not null;
        _tickObj.Object.Shown = slot.IsWorn;
        // Green marks a thing at hand that can be worn now, orange one at hand for which it is too
        // early. With nothing at hand neither shows.
        _addGreenObj.Object.Shown = slot is { IsAtHand: true, IsTooEarly: false };
        _addOrangeObj.Object.Shown = slot is { IsAtHand: true, IsTooEarly: true };
    }
}
