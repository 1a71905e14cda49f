using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Shop;

/// <summary>
/// The shop: shelves of things for coins and vouchers, and the orbs that it has. It may be opened at a certain offer
/// (<see cref="SupplyShortcutData"/>) or at the orbs (<see cref="SupplyOrbShortcutData"/>).
/// </summary>
public sealed partial class SupplyPage : UIView
{
    private const double ResetRetryDelay = 5;
    private const string OrbTabId = "Orbs";

    private readonly AudioPlayer _purchaseSFX = new(new SoundName("buy"));
    private Button _btnOffers = null!, _btnFree = null!, _btnRefresh = null!, _btnElsewhere = null!;
    private Label _txtTimer = null!;
    private Shopkeeper _shopkeeper = null!;
    private Parcel _parcel = null!;
    private string? _selectedTabId, _selectedSubTabId, _selectedOrbCategoryId;
    private bool _isOrbMode, _shouldReturnHome;
    private long _shownResetTS;
    private double _nextResetTry;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static SupplyPage? Instance => NavigationController.FindOpen<SupplyPage>();

    /// <summary>The shelves are as the server has them.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Whether he sees shelves, and not orbs.</summary>
    public bool IsSuppliesOpen => IsReady && !_isOrbMode;

    /// <summary>At this visit he was given what the first purchase costs.</summary>
    public bool HasGivenVouchers { get; private set; }

    /// <summary>He is asked about a purchase, or it is being made.</summary>
    public bool IsPurchasePending => Actions.IsRunning;

    public string? SelectedTabId => TabId;

    public string? SelectedSubTabId => _selectedSubTabId;

    public Shopkeeper Shopkeeper => _shopkeeper;

    /// <summary>When the shelves are filled anew.</summary>
    public Element Timer => Element.Of(_txtTimer.Object.Parent!)!;

    /// <summary>What lies on the open shelf.</summary>
    public Element Goods => _itemLayout;

    /// <summary>Until he knows how to buy, the server has an offer for beginners ready for him, and what it costs.</summary>
    private static bool IsBeginner => SupplyDefinition.Instance.Tutorial is { } first && !UserProfile.Instance.IsTutorialViewed(first.TutorialId);

    private static SupplyController Shop => SupplyController.Instance;

    public override void Init()
    {
        IsReady = false;
        var shortcut = NavigationController.Instance.IsNavigatingBack ? null : Data;
        if (!NavigationController.Instance.IsNavigatingBack) Follow(shortcut);
        Render();
        _shopkeeper.Greet();
        Load(shortcut as SupplyShortcutData, Showing).Go();
    }

    public override void RequestNavigateBack()
    {
        if (_shouldReturnHome) NavigationController.Instance.NavigateBackToViewAsync(UIViewName.HomePage).Go();
        else base.RequestNavigateBack();
    }

    protected override void Created()
    {
        _btnOffers.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.OffersPage);
        _btnOffers.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.OffersPage);
        _btnFree.Tapped += static () => Door.To(UIViewName.OrbChamberPage).Enter();
        _btnRefresh.Runs(RefreshShelf, Actions);
        _btnElsewhere.Tapped += () =>
        {
            if (_elsewhere is var (tab, shelf)) GoTo(tab, shelf);
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<SupplyUpdated>(_ => Render());
        Listen<NotifUpdated>(_ => Render());
    }

    /// <summary>When the shelves are due, the new ones are fetched, with the player before them.</summary>
    protected override void Update()
    {
        var left = Shop.NextResetTS - DateTimePro.UnixNow;
        _txtTimer.Text = _txtComingIn.Text = TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(Math.Max(0, left)));
        if (left > 0 || !IsReady || Clock.Real.Time < _nextResetTry) return;
        _nextResetTry = Clock.Real.Time + ResetRetryDelay;
        Shop.RefreshAsync().Go();
    }

    private void Follow(object? shortcut)
    {
        _shouldReturnHome = shortcut is SupplyReturnHomeData;
        _isOrbMode = shortcut is SupplyOrbShortcutData or SupplyShortcutData { TabId: OrbTabId };
        if (shortcut is SupplyOrbShortcutData { CategoryId: { Length: > 0 } category }) _selectedOrbCategoryId = category;
        if (shortcut is SupplyShortcutData { TabId: not OrbTabId } offer) (_selectedTabId, _selectedSubTabId) = (offer.TabId, offer.SubTabId);
    }

    private async Task Load(SupplyShortcutData? shortcut, CancellationToken showing)
    {
        var isNew = IsBeginner && !Shop.TutorialPrepared;
        var isKnown = await Shop.RefreshAsync(_isOrbMode ? CallType.NonForceCancel : CallType.ForceRetryCancel, prepareTutorial: isNew);
        if (showing.IsCancellationRequested) return;
        // Orbs are there without the shelves.
        if (!isKnown && !_isOrbMode)
        {
            await NavigationController.Instance.NavigateBackFrom(this);
            return;
        }
        (IsReady, _shownResetTS, HasGivenVouchers) = (true, Shop.NextResetTS, isNew && Shop.TutorialPrepared);
        Render();
        if (IsSuppliesOpen && IsBeginner && Shop.TutorialPrepared) TutorialController.Instance.ExecuteFeatureTutorialAsync(SupplyDefinition.Instance.Tutorial!.TutorialId, showing).Go();
        else if (IsSuppliesOpen && shortcut is null) Advise();
        if (shortcut is null) return;
        await WaitUntilStartAnimCompleted();
        // Only what was laid out has a place.
        await Frames.After(FrameStage.Layout, showing);
        if (FindItem(shortcut.ItemId) is not { } wanted) return;
        ScrollToItem(wanted);
        wanted.PlayShortcutShine();
    }

    private async Task Buy(SupplyItem card)
    {
        if (card.Offer is not { Purchased: false, Item: { } item, Price: { } price } offer || _selectedTabId is not { } tab || _selectedSubTabId is not { } subTab) return;
        if (IsShort(price)) return;
        var showing = Showing;
        using var flight = new PrizeFlight(card);
        var from = card.Picture.ScreenPlace;
        var question = DynamicTexts.GetText("SupplyPurchaseConfirm").WithParams(NameOf(item.Id), Number(item.Value), Number(price.Value), NameOf(price.Id));
        if (!await NoticePopUp.Instance.Ask(question, showing, card.PurchaseButton) || await Shop.PurchaseAsync(tab, subTab, offer) is null) return;
        _purchaseSFX.Play();
        if (!showing.IsCancellationRequested)
        {
            FindItem(offer.Slot)?.Stamp();
            // It comes over the counter, to where she says what it is good for.
            if (HudController.Instance.FindCounter(item.Id) is null) _parcel.Carry(item, from);
            else flight.Start().Go();
            if (NextStep.After(item) is { } next) _shopkeeper.Say("Cheer", next);
            else if (Shelf?.Offers?.TrueForAll(static known => known.Purchased) == true) _shopkeeper.Say("Marvel", ShopLine.SoldOut);
            else _shopkeeper.Thank();
        }
        LevelUpController.ShowLevelUpPopUp();
    }

    private async Task RefreshShelf()
    {
        if (_selectedTabId is not { } tab || Shelf is not { RefreshCost: { } cost } shelf || IsShort(cost)) return;
        var showing = Showing;
        if (!await NoticePopUp.Instance.Ask(DynamicTexts.GetText("SupplyRefreshConfirm").WithParams(Number(cost.Value), NameOf(cost.Id)), showing, _btnRefresh)) return;
        if (await Shop.RefreshSubTabAsync(tab, shelf) && !showing.IsCancellationRequested) _shopkeeper.Say("Talk", ShopLine.Refilled);
    }

    private bool IsShort(BankItem price)
    {
        if (!ItemFinder.TellShortage([price])) return false;
        _shopkeeper.Say("Talk", ShopLine.Short);
        return true;
    }
}
