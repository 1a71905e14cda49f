using Cowbell.Game.App.Kit;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.App.Hud;

/// <summary>The strip above the pages: way back, title, what the player owns, who he is. Each view says what of it is shown.</summary>
public sealed class HudController : SceneSingleton<HudController>
{
    /// <summary>Whoever taps twice on the way home means that, and not the settings, which stand in its place there.</summary>
    private const double SecondTap = 0.7;

    private Canvas _canvas = null!;
    private SceneObject _rootPanel = null!, _titlePanel = null!, _backPanel = null!, _profilePanel = null!, _settingsPanel = null!, _homePanel = null!;
    private NotifBadge _homeNotif = null!;
    private Label _txtTitle = null!;
    private Row _currencyLayout = null!;
    private ProfilePanel _profile = null!;
    private Button _btnBack = null!, _btnHome = null!, _btnSettings = null!, _btnEdit = null!;
    private bool _isCampaignEnergyRequested;
    private double _homeSince;
    private HudData? _data;

    public Button BackButton => _btnBack;

    public Button HomeButton => _btnHome;

    public Button ProfileButton => _btnEdit;

    public CampaignEnergyHud CampaignEnergyHud { get; private set; } = null!;

    /// <summary>Whether the strip is there; battles and some pages have none.</summary>
    public bool IsThere => _rootPanel.Shown;

    /// <summary>Through which a player gets to his account at any time, while he learns, too; empty where there is only the way home.</summary>
    public IReadOnlyList<Element> WayToSettings => _btnSettings.Active ? [_btnSettings] : [];

    /// <summary>Shows what a view wants; one that wants nothing leaves it as it is.</summary>
    public void SetData(UIView view)
    {
        // Who comes back to a popup from elsewhere finds the strip of the page beneath it.
        if (view.HudData is not { ControlHudState: true } && NavigationController.Instance.PageBelow() is { } page && page.HudData != _data) view = page;
        if (view.HudData is not { ControlHudState: true } data) return;
        _data = data;
        _rootPanel.Shown = data.IsActive;
        SetHudTitle(data.TitleKey == HudData.OwnTitle ? data.OwnTitleText ?? "" : DynamicTexts.Instance[data.TitleKey ?? $"{view.GetType().Name}_Title"] ?? "");
        SetBankItems(data.BankItemIds);
        _isCampaignEnergyRequested = data.ShowCampaignEnergy;
        ShowEnergy();
        _profilePanel.Shown = data.IsProfileActive;
        _backPanel.Shown = data.IsBackActive;
        if (data.IsSettingsActive && !_settingsPanel.Shown) _homeSince = Clock.Real.Time;
        _settingsPanel.Shown = data.IsSettingsActive;
        _homePanel.Shown = !data.IsSettingsActive;
        ShowNews();
        _profile.SetProfile();
    }

    /// <summary>One counter for each id, in this order.</summary>
    public void SetBankItems(IEnumerable<string>? bankItemIds) =>
        _currencyLayout.Fill<BankItemHud, string>(bankItemIds ?? [], static (counter, id) => counter.SetItemData(id));

    /// <summary>Lets the counters wait with what is won until the player has seen it, or comes to another page.</summary>
    public void HideGains(bool hidden)
    {
        foreach (var counter in _currencyLayout.Object.All<BankItemHud>()) counter.HidesGains = hidden;
    }

    /// <summary>For a page that names itself: the strip tells it for as long as it is that page's, under whatever letter or question it lies.</summary>
    public void SetHudTitle(UIView page, string title)
    {
        page.HudData!.OwnTitleText = title;
        if (_data != page.HudData) return;
        SetHudTitle(title);
        SetBankItems(_data.BankItemIds);
    }

    public void SetHudTitle(string title)
    {
        _txtTitle.Text = title;
        _titlePanel.Shown = title.Length > 0;
    }

    /// <summary>Where a reward of this kind flies to.</summary>
    public SceneObject GetBankItemTrans(string bankItemId) => FindCounter(bankItemId) ?? _currencyLayout.Object;

    /// <summary>The icon of a thing's counter, or null where it isn't counted just now.</summary>
    public SceneObject? FindCounter(string bankItemId) =>
        _currencyLayout.Object.All<BankItemHud>(inactiveToo: false).FirstOrDefault(counter => counter.ItemId == bankItemId)?.IconTrans;

    protected override void Created()
    {
        _canvas.PutOn(UILayer.Hud);
        var navigation = NavigationController.Instance;
        navigation.OnNavigatedToView += SetData;
        _btnBack.Tapped += navigation.SendNavigateBackRequest;
        _btnHome.Tapped += navigation.SendNavigateHomeRequest;
        _btnSettings.Tapped += () =>
        {
            if (Clock.Real.Time > _homeSince + SecondTap) navigation.NavigateToView(UIViewName.SettingsPopUp);
        };
        _btnEdit.Input = Door.To(UIViewName.ProfilePage).IsBuilt;
        // What leads nowhere looks like the counters, not like a button.
        if (!_btnEdit.Input) _btnEdit.Look = Stage.Views.Style.Looks["strip"];
        _btnEdit.Tapped += Door.To(UIViewName.ProfilePage).Enter;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Door.Follow(this, ShowNews);
        Listen<CampaignEnergyUpdated>(_ => ShowEnergy());
    }

    private void ShowEnergy() =>
        CampaignEnergyHud.Object.Shown = _isCampaignEnergyRequested && CampaignEnergyController.Instance.IsEnabled;

    /// <summary>A mark on the way home, as at the doors there: how much lies behind them to be taken, or else a small star for what only invites.</summary>
    private void ShowNews()
    {
        var calls = Door.All.Where(static door => door is { IsOpen: true, CallsHome: true } && door.ViewName != NavigationController.Instance.CurrentViewName).Select(static door => door.Badge).ToArray();
        var prizes = calls.Where(static badge => badge.IsPrize).Sum(static badge => badge.Count ?? 1);
        _homeNotif.Show(prizes > 0 ? Badge.ToTake(prizes) : calls.Length > 0, isQuiet: true);
    }
}
