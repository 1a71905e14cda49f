using System.Globalization;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Shop.Shortcut;

/// <summary>Nothing has to be found any more: back to where it is needed.</summary>
public sealed class EnoughShortcutItem : Component
{
    private Button _btnBack = null!;

    protected override void Created() => _btnBack.Tapped += NavigationController.Instance.NavigateBackIfPossible;
}

/// <summary>A shelf of the shop where it lies now, or sometimes.</summary>
public sealed class SupplyShortcutItem : Component
{
    private Label _txtTitle = null!, _txtAvailability = null!, _txtLocation = null!, _txtShelf = null!;
    private SceneObject _timerIcon = null!;
    private Button _btnGo = null!;
    private SupplyShortcutData? _data;

    public void SetItemData(SupplyShortcutData data)
    {
        _data = data;
        _txtTitle.Text = DynamicTexts.GetText<BankItem>(data.ItemId!, "$_Title");
        _txtAvailability.Text = data.IsAvailable ? DynamicTexts.GetText("SupplyShortcutAvailable") : DynamicTexts.GetText("SupplyShortcutChance");
        _txtAvailability.Color = new Hue(Stage.Views.Style.Tones[data.IsAvailable ? "leaf" : "saffron"].Light);
        _timerIcon.Shown = !data.IsAvailable;
        _btnGo.Tone = Stage.Views.Style.Tones[data.IsAvailable ? "saffron" : "teal"];
        _txtLocation.Text = DynamicTexts.GetText("SupplyShortcutLocation");
        var tab = DynamicTexts.GetText<SupplyTabData>(data.TabId!, "Supply_Tab_$");
        var hasShelves = Services.SupplyController.Instance.FindTab(data.TabId)?.SubTabs?.Count > 1;
        _txtShelf.Text = hasShelves ? $"{tab} › {DynamicTexts.GetText<SupplySubTabData>(data.SubTabId!, "Supply_SubTab_$")}" : tab;
    }

    protected override void Created() => _btnGo.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.SupplyPage, _data);
}

/// <summary>An orb that may hold it.</summary>
public sealed class OrbChamberItem : Component
{
    private Label _txtOrbTitle = null!;
    private Element _banner = null!;
    private Image _orb = null!;
    private Button _btnGo = null!;
    private string? _orbId;

    public void SetItemData(OrbData orb)
    {
        _orbId = orb.Id;
        _txtOrbTitle.Text = orb.Title;
        _orb.Art = AssetCollection.GetOrbArt(orb.Id);
        _banner.Tone = SupplyOrbCatalogItem.ToneOf(orb);
    }

    protected override void Created() => _btnGo.Tapped += () =>
    {
        // An event's orb may be gone by now.
        if (OrbDefinition.Instance.GetOrbData(_orbId) is { IsAvailableInSupply: true, IsLocked: false } orb) NavigationController.Instance.NavigateToView(UIViewName.OrbChamberPage, orb.Id);
    };
}

/// <summary>A challenge in which it can be won, today or on another day.</summary>
public sealed class ChallengeShortcutItem : Component
{
    private Image _iconLoader = null!;
    private Label _txtName = null!, _txtReturn = null!;
    private Button _btnGo = null!;
    private ChallengeData? _challenge;

    public void SetItemData(ChallengeData challenge)
    {
        _challenge = challenge;
        _iconLoader.ShowPicture(challenge.Icon);
        _txtName.Text = challenge.Title;
        var when = challenge.DescribeReturn();
        _txtReturn.Text = when ?? "";
        _btnGo.Object.Shown = when is null;
    }

    protected override void Created() => _btnGo.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.ChallengeLevelPage, _challenge);
}

/// <summary>What comes by itself, and when the next one does.</summary>
public sealed class RefillShortcutItem : Component
{
    private Image _icon = null!;
    private Label _txtNext = null!;
    private CurrencyDef? _currency;

    public void SetItemData(CurrencyDef currency)
    {
        _currency = currency;
        _icon.Art = CurrencyCollection.GetCurrencyArt(currency.Id);
        Update();
    }

    protected override void Update()
    {
        if (_currency is not { Id: var id } currency) return;
        var wallet = UserWallet.Instance;
        _txtNext.Text = currency.HasMax && wallet[id] >= currency.MaxCapacity
            ? DynamicTexts.GetText("RefillShortcut_Full")
            : DynamicTexts.GetText("RefillShortcut_Next").WithParam(TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, wallet.NextAutoSourceTimes.GetValueOrDefault(id) - DateTimePro.UnixNow))));
    }
}

/// <summary>Any other page on which it is won.</summary>
public sealed class DoorShortcutItem : Component
{
    private Image _picture = null!;
    private Label _txtName = null!;
    private Button _btnGo = null!;
    private Door? _door;

    public void SetItemData(Door door)
    {
        _door = door;
        _picture.Art = new ArtName(door.Picture);
        _txtName.Text = door.Title;
    }

    protected override void Created() => _btnGo.Tapped += () => _door?.Enter();
}

/// <summary>A level that gives it and that the player hasn't reached.</summary>
public sealed class ChapterLockLevelItem : Component
{
    private Image _iconLoader = null!;
    private Label _txtLevel = null!;

    public void SetItemData(ShortcutCampaignData level)
    {
        if (LevelCollection.Instance.GetCampaign(level.CampaignId) is not { } campaign) return;
        _iconLoader.ShowPicture(campaign.ShortcutIcon);
        _txtLevel.Text = NameOf(campaign, level.Level);
    }

    public static string NameOf(CampaignData campaign, int level) =>
        $"{campaign.ShortTitle}{DynamicTexts.GetText("Comma")}{DynamicTexts.GetText("LevelIndexTitle").WithParam(StringUtility.GetCampaignLevel(level))}";
}

/// <summary>A prize; where it is what the player is looking for, with how many he has of it and how many he wants.</summary>
public sealed class ShortcutPrizeItem : Component
{
    private GameItemView _gameItem = null!;
    private Slider _progressSlider = null!;
    private Label _txtProgress = null!, _txtMissed = null!;

    /// <summary>Whether it is what the player is looking for.</summary>
    public bool IsWanted => _progressSlider.Object.Shown;

    public GameItemView Tile => _gameItem;

    /// <summary>Where prizes pop up one by one, the bar comes with its tile.</summary>
    protected override void Update() => _progressSlider.Object.Opacity = _gameItem.Object.Opacity;

    public void SetItemData(BankItem prize, bool isLeftToChance = false)
    {
        _gameItem.SetItemData(prize, isLeftToChance);
        // Nothing of it was won.
        _txtMissed.Object.Shown = prize.Value < 1;
        var wanted = ShortcutPage.TrackingItem;
        // Who came from his purse wants no certain number.
        _progressSlider.Object.Shown = wanted?.Id == prize.Id && wanted.Value > 0;
        if (!_progressSlider.Object.Shown) return;
        var owned = Math.Min(UserWallet.Instance[prize.Id], wanted!.Value);
        _txtProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{owned:N0}/{wanted.Value:N0}");
        _progressSlider.Value = Math.Clamp((float)owned / wanted.Value, 0, 1);
    }
}
