using System.Globalization;

namespace Cowbell.Server.Calls;

/// <summary>
/// The supply shop. What its shelves hold follows from the player, the hour and how often he had them filled anew,
/// so that nothing of it has to be stored.
/// </summary>
internal static class Shop
{
    /// <summary>So much more often lies there what finishes something that the player has begun.</summary>
    private const int Preference = 5;

    private static SupplyDefinition Definition => SupplyDefinition.Instance;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.GetSupply, Get);
        calls.Change(RemoteCalls.PurchaseSupply, Purchase);
        calls.Change(RemoteCalls.RefreshSupply, Refresh);
    }

    public static GetSupplyResponse Get(Player player, GetSupplyRequest request)
    {
        var shop = Open(player);
        var gifts = request.PrepareTutorial && !shop.TutorialPrepared ? PrepareTutorial(player) : [];
        var now = DateTimePro.UnixNow;
        return new GetSupplyResponse
        {
            EventActive = Definition.Event?.IsActive(now) == true,
            NextEventChangeTS = Definition.Event?.NextChangeTS(now) ?? 0,
            DefinitionVersion = Definition.Version,
            Tabs = [.. (Definition.Tabs ?? []).OfType<SupplyTabData>().Where(tab => !tab.Disabled).Select(tab => Status(player, tab))],
            RefreshCurrency = Definition.RefreshCurrency,
            NextResetTS = shop.FilledTS + Interval,
            TutorialPrepared = shop.TutorialPrepared,
            TutorialPurchased = shop.TutorialPurchased,
            PreparationRewards = gifts,
            FinalWallet = player.Ledger.FinalWallet,
        };
    }

    /// <summary>Sells what lies there, if that is still what the player saw.</summary>
    public static PurchaseSupplyResponse Purchase(Player player, PurchaseSupplyRequest request)
    {
        var shop = Open(player);
        var (tab, subTab) = Find(request.TabId, request.SubTabId);
        if (Shelf(player, tab, subTab).Find(offer => offer.Slot == request.Slot) is not { Item: { } item, Price.Value: > 0 } offer || item.Id != request.ItemId
            || request.Seen is { } seen && !(item.IsSame(seen.Item) && offer.Price.IsSame(seen.Price)))
            throw new Refusal(ErrorKeys.SupplyOfferChanged);
        player.Ledger.Pay(offer.CanBuy(player.Ledger));
        player.Ledger.Give([item]);
        if (offer.Slot == Definition.Tutorial?.Slot && HasTutorialOffer(shop, tab, subTab)) (shop.TutorialPurchased, shop.TutorialSoldTS) = (true, shop.FilledTS);
        shop.Sold.Add(Place(tab, subTab, offer.Slot));
        DailyMissions.Count(player, DailyTaskType.SupplyPurchases);
        Achievements.Count(player, AchievementMetric.SupplyPurchases);
        return new PurchaseSupplyResponse
        {
            Rewards = [item],
            SubTab = Status(player, tab, subTab),
            NextResetTS = shop.FilledTS + Interval,
            TutorialPrepared = shop.TutorialPrepared,
            TutorialPurchased = shop.TutorialPurchased,
        };
    }

    /// <summary>Fills one shelf anew, each time for the next price, and for the level that the player has by now.</summary>
    public static RefreshSupplyResponse Refresh(Player player, RefreshSupplyRequest request)
    {
        var shop = Open(player);
        var (tab, subTab) = Find(request.TabId, request.SubTabId);
        if (Status(player, tab, subTab).RefreshCost is not { } cost || request.Seen is { } seen && !cost.IsSame(seen)) throw new Refusal(ErrorKeys.SupplyOfferChanged);
        player.Ledger.Pay(new Deal(player.Ledger, [cost]));
        var shelf = Place(tab, subTab);
        if (HasTutorialOffer(shop, tab, subTab)) shop.TutorialSoldTS = 0;
        shop.Refreshes[shelf] = shop.Refreshes.GetValueOrDefault(shelf) + 1;
        shop.Levels[shelf] = ProfileLevel.Index + 1;
        shop.Sold.RemoveAll(place => place.StartsWith($"{shelf}/", StringComparison.Ordinal));
        return new RefreshSupplyResponse
        {
            SubTab = Status(player, tab, subTab),
            NextResetTS = shop.FilledTS + Interval,
            TutorialPrepared = shop.TutorialPrepared,
            TutorialPurchased = shop.TutorialPurchased,
        };
    }

    private static long Interval => Math.Max(1, Definition.ResetIntervalMinutes) * 60L;

    private static (SupplyTabData, SupplySubTabData) Find(string? tabId, string? subTabId)
    {
        if (Definition.Tabs?.Find(tab => tab?.Id == tabId) is not { } tab || tab.SubTabs?.Find(subTab => subTab?.Id == subTabId) is not { } subTab)
            throw Refusal.Field("SubTabId", "a shelf of the shop", $"{tabId}/{subTabId}");
        if (tab.Disabled || !ProfileLevel.Reaches(tab.UnlockLevel) || tab.Id == Definition.EventTabId && Definition.Event?.IsActive(DateTimePro.UnixNow) != true) throw new Refusal(ErrorKeys.SupplyTabLocked);
        return (tab, subTab);
    }

    private static string Place(SupplyTabData tab, SupplySubTabData subTab) => $"{tab.Id}/{subTab.Id}";

    private static string Place(SupplyTabData tab, SupplySubTabData subTab, int slot) => string.Create(CultureInfo.InvariantCulture, $"{tab.Id}/{subTab.Id}/{slot}");

    /// <summary>Fills the shelves when their time has come, counted from the game's midnight.</summary>
    private static ShopRecord Open(Player player)
    {
        var shop = player.Record.Shop;
        var midnight = DateTimePro.Today.ToUnixTimeSeconds();
        var filledTS = midnight + (DateTimePro.UnixNow - midnight) / Interval * Interval;
        if (shop.FilledTS == filledTS) return shop;
        shop.FilledTS = filledTS;
        shop.Level = ProfileLevel.Index + 1;
        var goods = (Definition.Pools ?? []).SelectMany(static pool => pool.Entries).Select(static entry => entry.Item?.Id).OfType<string>().Distinct().ToList();
        // Whoever has all that the next star takes looks for somebody else's fragments.
        shop.Useless = goods.FindAll(item => !Growth.HasUseFor(item) || Growth.HasEnough(item, player.Ledger));
        shop.Wanted = [.. goods.Except(shop.Useless).Where(item => IsWanted(player, item))];
        shop.Refreshes.Clear();
        shop.Levels.Clear();
        shop.Sold.Clear();
        return shop;
    }

    /// <summary>Whether he has some of what he can use more of, or one of his animals would wear it now.</summary>
    private static bool IsWanted(Player player, string item) =>
        GearData.EndsWithGear(item) ? player.Ledger[item] == 0 && GearCollection.FindWearers(item).Exists(static place => place.Wearer.XPLevel + 1 >= place.Level)
        : player.Ledger[item] > 0;

    /// <summary>As soon as its tab is open to him.</summary>
    private static List<BankItem> PrepareTutorial(Player player)
    {
        if (Definition.Tutorial is not { } tutorial || Definition.Tabs?.Find(tab => tab?.Id == tutorial.TabId) is not { Disabled: false } tab || !ProfileLevel.Reaches(tab.UnlockLevel)) return [];
        player.Record.Shop.TutorialPrepared = true;
        var gifts = Aggregator.Aggregate(tutorial.PreparationRewards ?? []);
        player.Ledger.Give(gifts);
        return gifts;
    }

    private static SupplyTabStatus Status(Player player, SupplyTabData tab) => new()
    {
        Id = tab.Id,
        Locked = !ProfileLevel.Reaches(tab.UnlockLevel),
        UnlockLevel = tab.UnlockLevel,
        // A shelf that has nothing for him yet isn't there.
        SubTabs = [.. (tab.SubTabs ?? []).OfType<SupplySubTabData>().Select(subTab => Status(player, tab, subTab)).Where(static shelf => shelf.Offers is { Count: > 0 })],
    };

    private static SupplySubTabStatus Status(Player player, SupplyTabData tab, SupplySubTabData subTab)
    {
        var refreshes = player.Record.Shop.Refreshes.GetValueOrDefault(Place(tab, subTab));
        return new SupplySubTabStatus
        {
            Id = subTab.Id,
            RefreshCount = refreshes,
            RefreshCost = refreshes < Definition.RefreshCosts.Count && Definition.RefreshCurrency is { } currency
                ? new BankItem(currency, Definition.RefreshCosts[refreshes])
                : null,
            Offers = Shelf(player, tab, subTab),
        };
    }

    private static List<SupplyOffer> Shelf(Player player, SupplyTabData tab, SupplySubTabData subTab)
    {
        var shop = player.Record.Shop;
        var shelf = Place(tab, subTab);
        var dice = new Rules.Core.Random($"{player.Id}/{shelf}/{shop.FilledTS}/{shop.Refreshes.GetValueOrDefault(shelf)}");
        var offers = new List<SupplyOffer>();
        var drawn = new HashSet<string?>();
        var first = HasTutorialOffer(shop, tab, subTab) ? Definition.Tutorial : null;
        var firstItem = $"{first?.CharacterId}_Shard";
        var level = shop.Levels.GetValueOrDefault(shelf, shop.Level);
        for (var slot = 0; slot < subTab.Slots?.Count; slot++)
        {
            var entries = EntriesOf(subTab.Slots[slot]);
            var fresh = entries.FindAll(IsFresh);
            // Whoever has finished most of what lies here finds something of the tab's other shelves.
            if (fresh.Count == 0 && entries.Count < Definition.GetEntries(subTab.Slots[slot], level).Count)
                fresh = [.. (tab.SubTabs ?? []).SelectMany(static other => other?.Slots ?? []).SelectMany(EntriesOf).Distinct().Where(IsFresh)];
            // Gear that nobody could put on now waits until everybody has what he can wear.
            if (fresh.Exists(entry => IsGear(entry) && !IsIdleGear(entry))) fresh.RemoveAll(IsIdleGear);
            if (dice.Draw(fresh.Count > 0 ? fresh : entries, entry => shop.Wanted.Contains(entry.Item?.Id ?? "") ? entry.Weight * Preference : entry.Weight) is not { } entry) continue;
            drawn.Add(entry.Item?.Id);
            offers.Add(new SupplyOffer { Slot = slot, Item = entry.Item, Price = entry.Price, Purchased = shop.Sold.Contains(Place(tab, subTab, slot)) });
        }
        if (first is null) return offers;
        // The first purchase that the game shows how to make takes the place of whatever was drawn there.
        var offer = new SupplyOffer { Slot = first.Slot, Item = new BankItem(firstItem, first.ShardAmount), Price = first.Price, Purchased = shop.TutorialPurchased };
        return [.. offers.Where(other => other.Slot != first.Slot).Append(offer).OrderBy(other => other.Slot)];

        List<SupplyEntryData> EntriesOf(SupplySlotData? slot) => Definition.GetEntries(slot, level).FindAll(entry => !shop.Useless.Contains(entry.Item?.Id ?? ""));

        static bool IsGear(SupplyEntryData entry) => GearData.EndsWithGear(entry.Item?.Id);

        bool IsIdleGear(SupplyEntryData entry) => IsGear(entry) && !shop.Wanted.Contains(entry.Item!.Id);

        bool IsFresh(SupplyEntryData entry) => !drawn.Contains(entry.Item?.Id) && entry.Item?.Id != firstItem;
    }

    /// <summary>It lies there until it is bought, and then as sold until the shelf is filled anew.</summary>
    private static bool HasTutorialOffer(ShopRecord shop, SupplyTabData tab, SupplySubTabData subTab) =>
        Definition.Tutorial is { } tutorial && tutorial.TabId == tab.Id && tutorial.SubTabId == subTab.Id
        && shop.TutorialPrepared && (!shop.TutorialPurchased || shop.TutorialSoldTS == shop.FilledTS);
}
