using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services;

/// <summary>The shop as the server last described it. Pages read it here, and buy here.</summary>
public sealed class SupplyController : SceneSingleton<SupplyController>, IPlayerService, ISupplyEvent
{
    private const double CheckInterval = 1, PauseBeforeRetry = 5;
    private const string EventTab = "Event";

    private GetSupplyResponse _shop = new();
    private bool _isPlayerHere, _wasEventActive, _isRefreshing;
    private int _changes;
    private double _nextCheck;

    public IReadOnlyList<SupplyTabStatus> Tabs => _shop.Tabs;

    /// <summary>When the shelves are filled anew, in Unix seconds.</summary>
    public long NextResetTS => _shop.NextResetTS;

    public bool EventActive => _shop.EventActive;

    public long NextEventChangeTS => _shop.NextEventChangeTS;

    /// <summary>The offer lies ready that the first purchase is shown with.</summary>
    public bool TutorialPrepared => _shop.TutorialPrepared;

    public bool TutorialPurchased => _shop.TutorialPurchased;

    public IEnumerable<NotificationData?> Reminders => [NotificationData.Of("SupplyRefresh", NotificationData.GetFireTime(NextResetTS, DateTimePro.UnixNow))];

    public void OnLoggedIn()
    {
        _isPlayerHere = true;
        RefreshAsync().Go();
    }

    public void FollowServer() => RefreshAsync().Go();

    public void ResetSession()
    {
        (_shop, _isPlayerHere, _wasEventActive) = (new GetSupplyResponse(), false, false);
        _changes++;
    }

    /// <summary>Asks what there is now.</summary>
    /// <param name="prepareTutorial">Lays out the offer that the first purchase is shown with.</param>
    /// <returns>Whether what stands here is the newest.</returns>
    public async Task<bool> RefreshAsync(CallType onFailure = CallType.NonForceCancel, bool prepareTutorial = false)
    {
        if (!_isPlayerHere) return false;
        if (prepareTutorial) _changes++;
        var (changes, player) = (_changes, Orders.Instance.Player);
        if (await Orders.Fetch(RemoteCalls.GetSupply, new GetSupplyRequest { PrepareTutorial = prepareTutorial }, onFailure) is not { Result: { } shop }) return false;
        if (SupplyDefinition.Instance.Version != shop.DefinitionVersion && !(await Current.Get<IStorageApi>().Get(SupplyDefinition.Instance)).IsSuccessful) return false;
        if (player.IsCancellationRequested) return false;
        // Something was bought meanwhile: this reply still has it on the shelf.
        if (changes == _changes) Take(shop);
        return true;
    }

    /// <summary>Buys what lies on a shelf. Where that is another thing by now, the player reads so and finds the new shelf.</summary>
    /// <returns>Null when he has bought nothing.</returns>
    public async Task<PurchaseSupplyResponse?> PurchaseAsync(string tabId, string subTabId, SupplyOffer offer)
    {
        _changes++;
        var response = await Orders.Send(RemoteCalls.PurchaseSupply, new PurchaseSupplyRequest(tabId, subTabId, offer.Slot, offer.Item!.Id) { Seen = offer }, offer.Price!);
        if (response is not { Result: { } reply })
        {
            await Follow(response);
            return null;
        }
        await Follow(response, tabId, reply.SubTab, _shop with { NextResetTS = reply.NextResetTS, TutorialPrepared = reply.TutorialPrepared, TutorialPurchased = reply.TutorialPurchased });
        return reply;
    }

    /// <summary>Has a shelf filled anew for a price.</summary>
    public async Task<bool> RefreshSubTabAsync(string tabId, SupplySubTabStatus subTab)
    {
        _changes++;
        var response = await Orders.Send(RemoteCalls.RefreshSupply, new RefreshSupplyRequest(tabId, subTab.Id) { Seen = subTab.RefreshCost }, subTab.RefreshCost!);
        if (response is not { Result: { } reply })
        {
            await Follow(response);
            return false;
        }
        await Follow(response, tabId, reply.SubTab, _shop with { NextResetTS = reply.NextResetTS, TutorialPrepared = reply.TutorialPrepared, TutorialPurchased = reply.TutorialPurchased });
        return true;
    }

    /// <summary>None for the event's own tab while there is no event.</summary>
    public SupplyTabStatus? FindTab(string? tabId) => tabId == EventTab && !SupplyDefinition.Instance.IsEventActive ? null : _shop.Tabs.Find(tab => tab.Id == tabId);

    /// <summary>Every shelf where a thing can be bought now, then those where it lies on other days.</summary>
    public List<SupplyShortcutData> FindItemInSupply(string itemId)
    {
        var now = (from tab in _shop.Tabs
                   where !tab.Locked && FindTab(tab.Id) == tab
                   from subTab in tab.SubTabs ?? []
                   let offers = subTab.Offers?.FindAll(offer => offer is { Purchased: false, Item.Value: > 0, Price: { Value: > 0, Id.Length: > 0 } } && offer.Item.Id == itemId)
                   where offers is { Count: > 0 }
                   select new SupplyShortcutData { TabId = tab.Id, SubTabId = subTab.Id, ItemId = itemId, IsAvailable = true, IsAffordable = offers.Exists(static offer => offer.CanBuy(UserWallet.Instance).IsOpen) }).ToList();
        var sometimes = SupplyDefinition.Instance.FindItemInSupply(itemId, ProfileLevel.Index + 1);
        return [.. now, .. sometimes.Where(shelf => !now.Exists(known => (known.TabId, known.SubTabId) == (shelf.TabId, shelf.SubTabId)))];
    }

    protected override void Created() => GameContext.Instance.Put<ISupplyEvent>(this);

    /// <summary>An event begins and ends by the clock.</summary>
    protected override void Update()
    {
        if (!_isPlayerHere || Clock.Real.Time < _nextCheck) return;
        _nextCheck = Clock.Real.Time + CheckInterval;
        if (SupplyDefinition.Instance.IsEventActive != _wasEventActive) Tell();
        if (NextEventChangeTS > 0 && DateTimePro.UnixNow >= NextEventChangeTS && !_isRefreshing) FollowEvent().Go();
    }

    private async Task FollowEvent()
    {
        _isRefreshing = true;
        if (!await RefreshAsync()) _nextCheck = Clock.Real.Time + PauseBeforeRetry;
        _isRefreshing = false;
    }

    /// <summary>After a refusal the shop isn't what the player saw. What else may have happened the desk finds out, and says so.</summary>
    private async Task Follow(ApiResponse? response)
    {
        if (response is { IsRefusal: true } && response.RichMessage?.Key != ErrorKeys.NotEnoughCurrency) await RefreshAsync();
    }

    private async Task Follow(ApiResponse response, string tabId, SupplySubTabStatus? subTab, GetSupplyResponse shop)
    {
        _changes++;
        // An answer of then shows the shelf of then.
        if (response.IsRepeated) await RefreshAsync();
        else Take(shop with { Tabs = shop.Tabs.ConvertAll(tab => tab.Id != tabId ? tab : tab with { SubTabs = tab.SubTabs?.ConvertAll(known => known.Id == subTab?.Id ? subTab! : known) }) });
    }

    private void Take(GetSupplyResponse shop)
    {
        _shop = shop;
        Tell();
    }

    private void Tell()
    {
        _wasEventActive = SupplyDefinition.Instance.IsEventActive;
        Stage.Messages.Send(new SupplyUpdated());
        Door.Refresh();
        PushNotificationManager.Instance.SetLocalNotifications();
    }
}
