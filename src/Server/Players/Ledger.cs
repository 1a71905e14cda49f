using Cowbell.Rules.Levels;

namespace Cowbell.Server.Players;

/// <summary>One change of one amount.</summary>
public sealed record LedgerEntry(string Item, long Change);

/// <summary>
/// The only place where a player's amounts change: currencies, prizes, experience and how far he has come.
/// Every change is an entry, and the entries always add up to the wallet.
/// </summary>
public sealed class Ledger(Account account) : IWallet
{
    private readonly List<LedgerEntry> _entries = [];
    private readonly List<BankItem> _paid = [];

    /// <summary>Refuses a call that has taken more than the player was shown. Whoever was shown no price pays nothing.</summary>
    public void Expect(IReadOnlyList<BankItem>? shown)
    {
        var known = Aggregator.Aggregate(shown ?? []);
        foreach (var item in Aggregator.Aggregate(_paid))
        {
            var named = known.Find(other => other.Id == item.Id);
            if (item.Value > (named?.Value ?? 0)) throw Refusal.Field("Price", $"{item}", named, ErrorKeys.PriceChanged);
        }
    }

    /// <summary>What the call in progress has changed.</summary>
    public IReadOnlyList<LedgerEntry> Entries => _entries;

    /// <summary>The changed amounts as they are now: what every reply tells the game.</summary>
    public Dictionary<string, long> FinalWallet => _entries.Select(entry => entry.Item).Distinct()
        .Where(item => !IsEndless(item) && !IsTimer(item)).ToDictionary(item => item, item => account.Wallet[item]);

    public long this[string item] => account.Wallet[item];

    /// <summary>Adds what has come by itself since this was last asked. Whoever never had any begins with all.</summary>
    public void Fill()
    {
        foreach (var season in account.Catalogue.EventLevelCollection.Seasons) BeginAnew(season);
        foreach (var currency in account.Catalogue.BankDef.Currencies.Values)
        {
            if (!currency.IsAutoSource || this[currency.Id] >= currency.MaxCapacity) continue;
            var (timer, now) = (BankItemId.DuePrefix + currency.Id, account.Clock.UnixNow);
            // Beyond a whole interval it can only lie where the clock was ahead.
            var due = Math.Min(this[timer], now + currency.AutoSourceInterval);
            var times = due > now ? 0 : (now - due) / currency.AutoSourceInterval + 1;
            Set(currency.Id, Math.Min(this[currency.Id] + times * currency.AutoSourceCount, currency.MaxCapacity));
            Set(timer, due + times * currency.AutoSourceInterval);
        }
    }

    /// <summary>An event that comes again begins at its first stage. Beside how far he has come stands when that is over.</summary>
    private void BeginAnew(EventSeasonData season)
    {
        var now = account.Clock.ZoneNowOffset;
        if (this[season.LevelId] == 0 || season.FindRun(now, account.Catalogue.MissionCollection.CalendarType) is not { } run) return;
        var (timer, over) = (BankItemId.DuePrefix + season.LevelId, this[BankItemId.DuePrefix + season.LevelId]);
        if (over > now.ToUnixTimeSeconds()) return;
        if (over == 0 && run.Start <= now) Set(timer, run.End.ToUnixTimeSeconds());
        else
        {
            Set(season.LevelId, 0);
            Set(timer, 0);
        }
    }

    /// <summary>Adds prizes, as far as the wallet holds them.</summary>
    public void Give(IEnumerable<BankItem> items)
    {
        foreach (var item in items) Give(item);
    }

    public void Give(BankItem item)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(item.Value, item.Id);
        var held = this[item.Id];
        if (IsEndless(item.Id))
        {
            // Its amount is the second in which it ends, and a prize gives minutes.
            Set(item.Id, Math.Max(held, DateTimePro.UnixNow) + 60 * item.Value);
            return;
        }
        var currency = account.Catalogue.BankDef.Currencies.GetValueOrDefault(item.Id);
        var most = currency is { HasMax: true } ? Math.Max(held, currency.MaxCapacity) : long.MaxValue;
        Set(item.Id, item.Value > most - held ? most : held + item.Value);
    }

    /// <summary>Takes the price of what the player wants, and refuses where he can't have it.</summary>
    public void Pay(Deal deal)
    {
        if (deal.Reason is { } reason) throw new Refusal(reason);
        Take(deal.Price);
    }

    /// <summary>Takes a price: all of it, or nothing.</summary>
    public void Take(params IReadOnlyList<BankItem> price)
    {
        var sums = Aggregator.Aggregate(price);
        _paid.AddRange(sums);
        foreach (var item in sums)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(item.Value, item.Id);
            if (this[item.Id] < item.Value) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        }
        foreach (var item in sums) Set(item.Id, this[item.Id] - item.Value);
    }

    /// <summary>For what isn't paid but reached, such as a campaign's level.</summary>
    public void Set(string item, long amount)
    {
        var change = amount - this[item];
        if (change == 0) return;
        if (change < 0 && account.Catalogue.BankDef.Currencies.GetValueOrDefault(item) is { IsAutoSource: true } currency && this[item] >= currency.MaxCapacity)
            Set(BankItemId.DuePrefix + item, account.Clock.UnixNow + currency.AutoSourceInterval);
        _entries.Add(new LedgerEntry(item, change));
        account.Wallet[item] = amount;
    }

    internal static bool IsTimer(string item) => item.StartsWith(BankItemId.DuePrefix, StringComparison.Ordinal);

    internal static bool IsEndless(string item) => item.StartsWith(BankItemId.InfiniteCurrencyPrefix, StringComparison.Ordinal);
}
