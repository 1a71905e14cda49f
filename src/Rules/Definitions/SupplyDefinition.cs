using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The supply shop: its tabs, and the pools from which its shelves are filled.</summary>
[Kept("For shops that price heroes by their season; in ours each shelf has its pools.", nameof(HeroesSeasons), nameof(HeroesExcludedCharacters))]
public sealed class SupplyDefinition : DefinitionObject
{
    public static SupplyDefinition Instance => Catalogue.Instance.SupplyDefinition;

    public override string ObjectName => "supply_definition";

    [JsonProperty("_resetIntervalMinutes")] public int ResetIntervalMinutes { get; set; } = 480;
    [JsonProperty("_refreshCurrency")] public string? RefreshCurrency { get; set; }

    /// <summary>What each further refresh of the day costs.</summary>
    [JsonProperty("_refreshCosts")] public List<long> RefreshCosts { get; set; } = [];

    [JsonProperty("_tabs")] public List<SupplyTabData?>? Tabs { get; set; } = [];
    [JsonProperty("_pools")] public List<SupplyPoolData>? Pools { get; set; } = [];
    [JsonProperty("_tutorial")] public SupplyTutorialData? Tutorial { get; set; }
    [JsonProperty("_heroesSeasons")] public List<SupplyHeroesSeasonData> HeroesSeasons { get; set; } = [];
    [JsonProperty("_heroesExcludedCharacters")] public List<string> HeroesExcludedCharacters { get; set; } = [];
    public string? EventTabId { get; set; }
    [JsonProperty("_event")] public SupplyEventData? Event { get; set; } = new();

    /// <summary>Whether the event runs: by its schedule and, in a running game, also by what the shop last heard.</summary>
    public bool IsEventActive
    {
        get
        {
            var now = DateTimePro.UnixNow;
            if (Event?.IsActive(now) != true) return false;
            return Current.Find<ISupplyEvent>() is not { } shop
                || shop.EventActive && (shop.NextEventChangeTS == 0 || shop.NextEventChangeTS > now);
        }
    }

    /// <summary>Where the shop can offer an item to a player of this level.</summary>
    public List<SupplyShortcutData> FindItemInSupply(string itemId, int profileLevel)
    {
        var found = new List<SupplyShortcutData>();
        foreach (var tab in Tabs ?? [])
        {
            if (tab is null or { Disabled: true } || profileLevel < tab.UnlockLevel || tab.Id == "Event" && !IsEventActive) continue;
            foreach (var subTab in tab.SubTabs ?? [])
                if (subTab?.Slots?.Exists(slot => GetEntries(slot, profileLevel).Exists(IsWanted)) == true)
                    found.Add(new SupplyShortcutData { TabId = tab.Id, SubTabId = subTab.Id, ItemId = itemId });
        }
        return found;

        bool IsWanted(SupplyEntryData entry) => entry is { Item: { Value: > 0 } item, Price: not null } && item.Id == itemId;
    }

    /// <summary>What can lie in a place for a player of this level.</summary>
    public List<SupplyEntryData> GetEntries(SupplySlotData? slot, int profileLevel)
    {
        // MaxBy keeps the first of equals.
        var chosen = slot?.Pools?.Where(pool => pool?.MinLevel <= profileLevel).MaxBy(pool => pool!.MinLevel);
        return chosen is null ? [] : Pools?.Find(pool => pool.Id == chosen.Pool)?.Entries ?? [];
    }
}

/// <summary>What the shop of a running game knows of the event. The server has no shop open: there the schedule decides alone.</summary>
public interface ISupplyEvent
{
    bool EventActive { get; }

    /// <summary>Unix seconds, 0 when nothing is going to change.</summary>
    long NextEventChangeTS { get; }
}

public sealed class SupplyTabData
{
    public string Id { get; set; } = "";
    public int UnlockLevel { get; set; }
    public bool Disabled { get; set; }
    public List<SupplySubTabData?>? SubTabs { get; set; }
}

public sealed class SupplySubTabData
{
    public string Id { get; set; } = "";
    public List<SupplySlotData?>? Slots { get; set; }
}

/// <summary>One place on a shelf, with the pool that fills it at each player level.</summary>
public sealed class SupplySlotData
{
    public List<SupplySlotPoolData?>? Pools { get; set; }
}

public sealed class SupplySlotPoolData
{
    public int MinLevel { get; set; }
    public string? Pool { get; set; }
}

/// <summary>Offers of which one is drawn.</summary>
public sealed class SupplyPoolData
{
    public string Id { get; set; } = "";
    public List<SupplyEntryData> Entries { get; set; } = [];
}

public sealed class SupplyEntryData
{
    public BankItem? Item { get; set; }
    public BankItem? Price { get; set; }
    public float Weight { get; set; } = 1;
}

/// <summary>What the pieces of a season's heroes cost.</summary>
[Kept("For shops that price heroes by their season; in ours each shelf has its pools.")]
public sealed class SupplyHeroesSeasonData
{
    public int Season { get; set; }
    public long ShardAmount { get; set; }
    public string? PriceCurrency { get; set; }
    public long Price { get; set; }
}

/// <summary>The first purchase, which the game shows how to make.</summary>
public sealed class SupplyTutorialData
{
    public int TutorialId { get; set; } = 10;
    public string CharacterId { get; set; } = "Cow";
    public string TabId { get; set; } = "Heroes";
    public string SubTabId { get; set; } = "Season1";
    public int Slot { get; set; } = 1;
    public int ShardAmount { get; set; } = 10;
    public BankItem? Price { get; set; }
    public List<BankItem>? PreparationRewards { get; set; }
}

/// <summary>An event in the shop, between two times; 0 leaves that end open.</summary>
public sealed class SupplyEventData
{
    public bool Enabled { get; set; }
    public long StartTS { get; set; }
    public long EndTS { get; set; }
    public string TitleKey { get; set; } = "Supply_Tab_Event";
    public string? IconAssetId { get; set; }
    public List<string> FeaturedOrbIds { get; set; } = [];
    public bool UseCustomHudCurrencies { get; set; }
    public List<string> HudCurrencyIds { get; set; } = [];

    public bool HasValidSchedule => StartTS >= 0 && EndTS >= 0 && (StartTS == 0 || EndTS == 0 || StartTS < EndTS);

    public bool IsActive(long now) => Enabled && HasValidSchedule && now >= StartTS && (EndTS == 0 || now < EndTS);

    public long NextChangeTS(long now) =>
        !Enabled || !HasValidSchedule ? 0 : now < StartTS ? StartTS : now < EndTS ? EndTS : 0;
}

/// <summary>A shelf where an item can be bought.</summary>
public sealed class SupplyShortcutData
{
    public string? TabId { get; set; }
    public string? SubTabId { get; set; }
    public string? ItemId { get; set; }
    public bool IsAvailable { get; set; }

    /// <summary>It lies there for a price that the player has.</summary>
    public bool IsAffordable { get; set; }
}
