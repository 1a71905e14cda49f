using System.Globalization;

namespace Cowbell.Server.Calls;

/// <summary>
/// The supply shop. What its shelves hold follows from the player, the hour and how often he had them filled anew,
/// so that nothing of it has to be stored.
/// </summary>
internal static class Shop
{
    private static SupplyDefinition Definition => SupplyDefinition.Instance;

    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.GetSupply, Get);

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

    private static long Interval => Math.Max(1, Definition.ResetIntervalMinutes) * 60L;

    /// <summary>Fills the shelves when their time has come, counted from the game's midnight.</summary>
    private static ShopRecord Open(Player player)
    {
        var shop = player.Record.Shop;
        var midnight = DateTimePro.Today.ToUnixTimeSeconds();
        var filledTS = midnight + (DateTimePro.UnixNow - midnight) / Interval * Interval;
        if (shop.FilledTS == filledTS) return shop;
        shop.FilledTS = filledTS;
        shop.Level = ProfileLevel.Index + 1;
        shop.Refreshes.Clear();
        shop.Sold.Clear();
        return shop;
    }

    private static List<BankItem> PrepareTutorial(Player player)
    {
        if (Definition.Tutorial is not { } tutorial) return [];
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
        SubTabs = [.. (tab.SubTabs ?? []).OfType<SupplySubTabData>().Select(subTab => Status(player, tab, subTab))],
    };

    private static SupplySubTabStatus Status(Player player, SupplyTabData tab, SupplySubTabData subTab)
    {
        var refreshes = player.Record.Shop.Refreshes.GetValueOrDefault($"{tab.Id}/{subTab.Id}");
        return new SupplySubTabStatus
        {
            Id = subTab.Id,
            RefreshCount = refreshes,
            RefreshCost = refreshes < Definition.RefreshCosts.Count && Definition.RefreshCurrency is { } currency
                ? new BankItem(currency, Definition.RefreshCosts[refreshes])
                : null,
            Offers = Offers(player, tab, subTab, refreshes),
        };
    }

    private static List<SupplyOffer> Offers(Player player, SupplyTabData tab, SupplySubTabData subTab, int refreshes)
    {
        var shop = player.Record.Shop;
        var dice = new Rules.Core.Random($"{player.Id}/{tab.Id}/{subTab.Id}/{shop.FilledTS}/{refreshes}");
        var offers = new List<SupplyOffer>();
        var drawn = new HashSet<SupplyEntryData>();
        for (var slot = 0; slot < subTab.Slots?.Count; slot++)
        {
            var entries = Definition.GetEntries(subTab.Slots[slot], shop.Level);
            var fresh = entries.FindAll(entry => !drawn.Contains(entry));
            if (dice.Draw(fresh.Count > 0 ? fresh : entries, entry => entry.Weight) is not { } entry) continue;
            drawn.Add(entry);
            offers.Add(new SupplyOffer
            {
                Slot = slot,
                Item = entry.Item,
                Price = entry.Price,
                Purchased = shop.Sold.Contains(string.Create(CultureInfo.InvariantCulture, $"{tab.Id}/{subTab.Id}/{slot}")),
            });
        }
        return IsTutorialShelf(player, tab, subTab) ? WithTutorialOffer(offers) : offers;
    }

    private static bool IsTutorialShelf(Player player, SupplyTabData tab, SupplySubTabData subTab) =>
        player.Record.Shop is { TutorialPrepared: true, TutorialPurchased: false }
        && Definition.Tutorial is { } tutorial && tutorial.TabId == tab.Id && tutorial.SubTabId == subTab.Id;

    /// <summary>The first purchase that the game shows how to make takes the place of whatever was drawn there.</summary>
    private static List<SupplyOffer> WithTutorialOffer(List<SupplyOffer> offers)
    {
        var tutorial = Definition.Tutorial!;
        var offer = new SupplyOffer { Slot = tutorial.Slot, Item = new BankItem($"{tutorial.CharacterId}_Shard", tutorial.ShardAmount), Price = tutorial.Price };
        return [.. offers.Where(other => other.Slot != tutorial.Slot).Append(offer).OrderBy(other => other.Slot)];
    }
}
