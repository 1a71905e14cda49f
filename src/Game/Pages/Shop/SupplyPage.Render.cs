using System.Globalization;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services.Orbs;

namespace Cowbell.Game.Pages.Shop;

// What stands on the board: one row of tabs, and below it the shelves of one of them, or the orbs.
public sealed partial class SupplyPage
{
    private const string MainTabId = "Main", EventTabId = "Event";
    private const int MostInRow = 5;
    private const float OrbBoardWidth = 1330, OrbGap = 22, LeastOrbWidth = 430, MostOrbWidth = 654;

    private Row _categoryTabs = null!, _subTabLayout = null!;
    private Grid _itemLayout = null!;
    private Row _orbItemLayout = null!;
    private Scroll _scrollRect = null!, _orbScrollRect = null!;
    private SceneObject _supplyToolbar = null!, _lockedPanel = null!, _orbEmptyText = null!, _soldOutPanel = null!;
    private Label _txtLocked = null!, _txtComing = null!, _txtComingIn = null!;
    private BankItemView _txtRefreshCost = null!;
    private NotifBadge _freeNotif = null!;
    private (string Tab, string Shelf)? _elsewhere;
    private string _advice = "";

    private string? TabId => _isOrbMode ? _selectedOrbCategoryId : _selectedTabId;

    /// <summary>The one that is lit. An event that has nothing but orbs shows them under its own name.</summary>
    private string? LitTabId => !_isOrbMode ? _selectedTabId : _selectedOrbCategoryId == EventTabId && !HasOffers(Shop.FindTab(EventTabId)) ? EventTabId : OrbTabId;

    /// <summary>The groups of orbs under their own tab.</summary>
    private static List<string> OrbCategories => (SupplyDefinition.Instance.Tabs ?? []).OfType<SupplyTabData>().Select(static tab => tab.Id)
        .Where(static id => OrbNavigationUtility.GetCategoryOrbs(id).Count > 0 && (id != EventTabId || HasOffers(Shop.FindTab(id)))).ToList();

    private SupplySubTabStatus? Shelf => Shop.FindTab(_selectedTabId)?.FindSubTab(_selectedSubTabId);

    /// <summary>The button of a tab, or null.</summary>
    public Button? FindTabButton(string tabId) => _categoryTabs.Object.All<SupplyTabButton>().FirstOrDefault(button => button.TabId == tabId)?.Button;

    /// <summary>The button of one of the open tab's shelves; null where there is only one.</summary>
    public Button? FindSubTabButton(string subTabId) => _subTabLayout.Object.All<SupplyHeaderSubTab>().FirstOrDefault(button => button.SubTabId == subTabId)?.Button;

    /// <summary>The card of a thing that is for sale.</summary>
    /// <param name="slot">Its place, where the same thing may lie in several.</param>
    public SupplyItem? FindItem(string? itemId, int? slot = null) => Cards.FirstOrDefault(card => card.Offer is { Purchased: false } offer && offer.Item?.Id == itemId && (slot ?? offer.Slot) == offer.Slot);

    public void ScrollToItem(SupplyItem card) => _scrollRect.Center(Element.Of(card.Object)!);

    private IEnumerable<SupplyItem> Cards => _itemLayout.Object.Children.Where(static card => card.Shown).Select(static card => card.Get<SupplyItem>()).OfType<SupplyItem>();

    private SupplyItem? FindItem(int slot) => Cards.FirstOrDefault(card => card.Offer?.Slot == slot);

    private void Render()
    {
        var tabs = Choose();
        _categoryTabs.Fill<SupplyTabButton, SupplyTabStatus>(tabs, (button, tab) => button.SetData(tab, FindIcon(tab.Id), tab.Id == LitTabId, tab.Id == OrbTabId ? OrbNavigationUtility.GetOpenableSupplyOrbCount() + OrbController.Instance.TimedCharges : 0, SelectTab));
        _freeNotif.Show(OrbController.Instance.TimedCharges);
        _btnFree.Object.Shown = _isOrbMode && OrbController.Instance.TimedCharges > 0 && Door.To(UIViewName.OrbChamberPage).IsOpen;
        ShowHud();

        (_orbScrollRect.Object.Shown, Timer.Object.Shown, _btnRefresh.Object.Shown, _orbEmptyText.Shown, _soldOutPanel.Shown) = (_isOrbMode, !_isOrbMode, !_isOrbMode, false, false);
        if (_isOrbMode) ShowOrbs();
        else ShowShelf(Shop.FindTab(_selectedTabId));
        if (!IsReady || _shownResetTS == Shop.NextResetTS) return;
        _shownResetTS = Shop.NextResetTS;
        _shopkeeper.Say("Talk", ShopLine.Fresh);
    }

    /// <summary>Where a tab has only orbs or only shelves, the page shows what there is. Then one of those that are there is chosen.</summary>
    private List<SupplyTabStatus> Choose()
    {
        if (!_isOrbMode && _selectedTabId == EventTabId && !HasOffers(Shop.FindTab(EventTabId)) && OrbNavigationUtility.GetCategoryOrbs(EventTabId).Count > 0) (_isOrbMode, _selectedOrbCategoryId) = (true, EventTabId);
        if (_isOrbMode && _selectedOrbCategoryId is not null && OrbNavigationUtility.GetCategoryOrbs(_selectedOrbCategoryId).Count == 0 && Shop.FindTab(_selectedOrbCategoryId) is not null)
            (_isOrbMode, _selectedTabId, _selectedSubTabId) = (false, _selectedOrbCategoryId, null);

        var tabs = (SupplyDefinition.Instance.Tabs ?? []).OfType<SupplyTabData>().Select(tab => FindStatus(tab.Id)).OfType<SupplyTabStatus>().ToList();
        var categories = OrbCategories;
        if (_isOrbMode && LitTabId == OrbTabId && !categories.Contains(_selectedOrbCategoryId ?? "")) _selectedOrbCategoryId = categories.FirstOrDefault();
        // As long as nobody knows what there is, what was asked for stays chosen.
        if (tabs.Count > 0 && (IsReady || Shop.Tabs.Count > 0) && !tabs.Exists(tab => tab.Id == _selectedTabId)) (_selectedTabId, _selectedSubTabId) = (tabs[0].Id, null);
        if (categories.Count > 0) tabs.Add(new SupplyTabStatus { Id = OrbTabId });
        var shelves = Shop.FindTab(_selectedTabId)?.SubTabs;
        if (shelves?.Exists(shelf => shelf.Id == _selectedSubTabId) == false) _selectedSubTabId = shelves.FirstOrDefault()?.Id;
        return tabs;
    }

    /// <summary>A tab as it stands on the board; none for one that isn't there now.</summary>
    private SupplyTabStatus? FindStatus(string tabId)
    {
        if (tabId != EventTabId) return Shop.FindTab(tabId);
        var status = Shop.FindTab(tabId);
        return HasOffers(status) ? status : OrbNavigationUtility.GetCategoryOrbs(tabId).Count > 0 ? new SupplyTabStatus { Id = tabId } : null;
    }

    private static ImageAsset? FindIcon(string? tabId) => tabId switch
    {
        OrbTabId => new LocalImageAsset { Id = "TutorialOrb" },
        EventTabId when SupplyDefinition.Instance.Event?.IconAssetId is { } icon => new LocalImageAsset { Id = icon },
        _ => null,
    };

    /// <summary>What an event has is a secret until its tab is open.</summary>
    private static bool HasOffers(SupplyTabStatus? tab) => tab is { Locked: true } || tab?.SubTabs?.Exists(static shelf => shelf.Offers?.Exists(static offer => offer.Item is not null) == true) == true;

    private void ShowHud()
    {
        var isEvent = TabId == EventTabId;
        HudData!.BankItemIds = isEvent && SupplyDefinition.Instance.Event is { UseCustomHudCurrencies: true } season ? [.. season.HudCurrencyIds.Where(static id => !string.IsNullOrWhiteSpace(id)).Distinct()]
            : [.. CurrenciesOf(isEvent).Where(static id => id != BankItemId.PowerCore).Distinct(), BankItemId.PowerCore];
        HudController.Instance.SetHudTitle(this, TitleOf(TabId, _isOrbMode));
    }

    private IEnumerable<string> CurrenciesOf(bool isEvent) =>
        _isOrbMode ? []
        : isEvent ? (Shop.FindTab(EventTabId)?.SubTabs ?? []).SelectMany(static shelf => shelf.Offers ?? []).Select(static offer => offer.Price?.Id).OfType<string>()
        : TabId is null or MainTabId ? [BankItemId.Coin] : [BankItemId.ShopCredit, BankItemId.Coin];

    private static string TitleOf(string? tabId, bool isOrbMode) => tabId switch
    {
        null => DynamicTexts.GetText("SupplyOrbMode"),
        MainTabId when !isOrbMode => DynamicTexts.GetText("Supply_Title"),
        EventTabId when SupplyDefinition.Instance.Event?.TitleKey is { Length: > 0 } title => DynamicTexts.Read(title),
        _ when isOrbMode => DynamicTexts.GetText("SupplyOrbMode"),
        _ => DynamicTexts.GetText<SupplyTabData>(tabId, "Supply_Tab_$"),
    };

    private void ShowShelf(SupplyTabStatus? tab)
    {
        var isLocked = tab?.Locked == true;
        _lockedPanel.Shown = isLocked;
        if (isLocked) _txtLocked.Text = DynamicTexts.GetText("RequireProfileLevelError").WithParams($"{tab!.UnlockLevel}");
        _supplyToolbar.Shown = !isLocked;
        _scrollRect.Object.Shown = !isLocked;
        if (isLocked) return;

        _subTabLayout.Fill<SupplyHeaderSubTab, SupplySubTabStatus>(tab?.SubTabs is { Count: > 1 } shelves ? shelves : [],
            (button, shelf) => button.SetData(shelf.Id!, DynamicTexts.GetText<SupplySubTabData>(shelf.Id!, "Supply_SubTab_$"), shelf.Id == _selectedSubTabId, 0, SelectSubTab));
        _btnRefresh.Object.Shown = Shelf?.RefreshCost is not null;
        _txtRefreshCost.SetItem(Shelf?.RefreshCost);

        var offers = (Shelf?.Offers ?? []).Where(static offer => offer is { Item: not null, Price: not null }).OrderBy(static offer => offer.Slot).ToList();
        // A few fill the board as well as many do.
        var rows = offers.Count > MostInRow ? 2 : 1;
        _itemLayout.Columns = Math.Clamp((offers.Count + rows - 1) / rows, 1, MostInRow);
        var tip = FindTip(Shelf);
        _itemLayout.Fill<SupplyItem, SupplyOffer>(offers, (card, offer) => card.SetItemData(offer, isTall: rows == 1, _itemLayout.Columns, offer == tip?.Offer ? tip.Gain : 0, chosen => Actions.Run(() => Buy(chosen)).Go()));
        ShowSoldOut(offers);
    }

    /// <summary>Below what he has bought stands when something new comes, what kind of thing, and where he finds more until then.</summary>
    private void ShowSoldOut(List<SupplyOffer> offers)
    {
        _soldOutPanel.Shown = offers.Count > 0 && offers.TrueForAll(static offer => offer.Purchased);
        if (!_soldOutPanel.Shown) return;
        var slots = SupplyDefinition.Instance.Tabs?.Find(tab => tab?.Id == _selectedTabId)?.SubTabs?.Find(shelf => shelf?.Id == _selectedSubTabId)?.Slots ?? [];
        var kinds = slots.SelectMany(static slot => SupplyDefinition.Instance.GetEntries(slot, ProfileLevel.Index + 1)).Select(static entry => Benefit.KindOf(entry.Item?.Id ?? "")).Distinct().Order();
        _txtComing.Text = DynamicTexts.GetText("Supply_Coming").WithParam(string.Join(DynamicTexts.GetText("Comma"), kinds.Select(static kind => DynamicTexts.GetText<GoodsKind>(kind, "Supply_Kind_$"))));
        var others = from tab in Shop.Tabs
                     where !tab.Locked && Shop.FindTab(tab.Id) == tab
                     from shelf in tab.SubTabs ?? []
                     let open = (shelf.Offers ?? []).Where(static offer => offer is { Purchased: false, Item: not null, Price: not null }).ToList()
                     where open.Count > 0
                     select (Tab: tab.Id!, Shelf: shelf.Id!, CanBuy: open.Exists(static offer => offer.CanBuy(UserWallet.Instance).IsOpen));
        _elsewhere = others.OrderByDescending(static other => other.CanBuy).Select(static other => ((string, string)?)(other.Tab, other.Shelf)).FirstOrDefault();
        _btnElsewhere.Object.Shown = _elsewhere is not null;
        if (_elsewhere is var (name, place)) _btnElsewhere.Text = NameFromHere(name, place);
    }

    /// <summary>Under another tab, that is the name which he sees from here.</summary>
    private string NameFromHere(string tab, string shelf) => tab == _selectedTabId ? DynamicTexts.GetText<SupplySubTabData>(shelf, "Supply_SubTab_$") : DynamicTexts.GetText<SupplyTabData>(tab, "Supply_Tab_$");

    private void GoTo(string tab, string shelf)
    {
        if (Actions.IsRunning) return;
        (_isOrbMode, _selectedTabId, _selectedSubTabId) = (false, tab, shelf);
        Turn();
    }

    /// <summary>Of what he can pay, she recommends what makes his team stronger at once, and of that what gives most for its share of his purse.</summary>
    private static Tip? FindTip(SupplySubTabStatus? shelf) =>
        (from offer in shelf?.Offers ?? []
         where offer is { Item: not null, Price: not null } && offer.CanBuy(UserWallet.Instance).IsOpen
         let gain = Benefit.FindGain(offer.Item!, offer.Price!)
         where gain > 0
         select new Tip(offer, gain, (double)gain * UserWallet.Instance[offer.Price!.Id] / Math.Max(1, offer.Price.Value))).MaxBy(static tip => tip.Worth);

    private sealed record Tip(SupplyOffer Offer, int Gain, double Worth);

    /// <summary>Before he buys a piece twice, she tells him who could put on the one that he has.</summary>
    private bool RemindOfOwned()
    {
        // The first purchase has a lesson of its own.
        if (!IsSuppliesOpen || IsBeginner && Shop.TutorialPrepared) return false;
        var offers = (Shelf?.Offers ?? []).Where(static offer => offer is { Purchased: false, Item: not null });
        if (offers.Select(static offer => NextStep.InsteadOf(offer.Item!)).FirstOrDefault(static next => next is not null) is not { } next) return false;
        _advice = next.Words;
        _shopkeeper.Say("Talk", next);
        return true;
    }

    /// <summary>Where this shelf has nothing for his next battle and another one has, she says so, with what he gains, and shows the way.</summary>
    private void Advise()
    {
        if (RemindOfOwned() || FindTip(Shelf) is not null) return;
        var best = (from tab in Shop.Tabs
                    where !tab.Locked && Shop.FindTab(tab.Id) == tab
                    from shelf in tab.SubTabs ?? []
                    let tip = FindTip(shelf)
                    where tip is not null
                    select new { Tab = tab.Id!, Shelf = shelf.Id!, Tip = tip }).MaxBy(static found => found.Tip.Worth);
        if (best is null) return;
        _advice = DynamicTexts.GetText("Shop_Advice").WithParams(NameFromHere(best.Tab, best.Shelf), Number(best.Tip.Gain));
        _shopkeeper.Say("Talk", new NextStep(_advice, () => GoTo(best.Tab, best.Shelf)));
    }

    private void ShowOrbs()
    {
        (_lockedPanel.Shown, _scrollRect.Object.Shown, _supplyToolbar.Shown) = (false, false, true);
        _subTabLayout.Fill<SupplyHeaderSubTab, string>(LitTabId == OrbTabId && OrbCategories is { Count: > 1 } categories ? categories : [],
            (button, category) => button.SetData(category, DynamicTexts.GetText<SupplyTabData>(category, "Supply_Orbs_$"), category == _selectedOrbCategoryId, OrbNavigationUtility.GetOpenableSupplyOrbCount(category), SelectOrbCategory));
        var orbs = OrbNavigationUtility.GetCategoryOrbs(_selectedOrbCategoryId);
        _orbItemLayout.Fill<SupplyOrbCatalogItem, OrbData>(orbs, (card, orb) =>
        {
            card.SetItemData(orb);
            Element.Of(card.Object)!.Width = Math.Clamp((OrbBoardWidth - OrbGap * (orbs.Count - 1)) / orbs.Count, LeastOrbWidth, MostOrbWidth);
        });
        _orbEmptyText.Shown = orbs.Count == 0;
    }

    private void SelectTab(string tabId)
    {
        if (Actions.IsRunning || tabId == LitTabId) return;
        if (tabId == OrbTabId)
        {
            OpenOrbs();
            return;
        }
        var wasAmongOrbs = _isOrbMode;
        (_isOrbMode, _selectedTabId, _selectedSubTabId) = (false, tabId, null);
        if (Shop.FindTab(tabId) is { Locked: true }) _shopkeeper.Say("Talk", ShopLine.Locked);
        Turn();
        // Who came for the orbs may never have heard of the shelves.
        if (wasAmongOrbs) Load(null, Showing).Go();
    }

    private void SelectSubTab(string subTabId)
    {
        if (Actions.IsRunning || subTabId == _selectedSubTabId) return;
        _selectedSubTabId = subTabId;
        Turn();
    }

    private void SelectOrbCategory(string categoryId)
    {
        if (Actions.IsRunning || categoryId == _selectedOrbCategoryId) return;
        _selectedOrbCategoryId = categoryId;
        Turn();
    }

    /// <summary>First those that belong to the tab from which he comes, unless only others can be opened.</summary>
    private void OpenOrbs()
    {
        var categories = OrbCategories.OrderByDescending(id => id == _selectedTabId).ToList();
        (_isOrbMode, _selectedOrbCategoryId) = (true, categories.Find(static id => OrbNavigationUtility.GetOpenableSupplyOrbCount(id) > 0) ?? categories.FirstOrDefault());
        Turn();
    }

    private void Turn()
    {
        Render();
        (_scrollRect.Position, _orbScrollRect.Position) = (0, 0);
        _shopkeeper.Forget(_advice);
        RemindOfOwned();
    }

    private static string Number(long number) => number.ToString("N0", CultureInfo.InvariantCulture);

    private static string NameOf(string item) => DynamicTexts.GetText<BankItem>(item, "$_Title");
}
