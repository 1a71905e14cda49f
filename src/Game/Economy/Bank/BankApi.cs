using Cowbell.Game.Net;

namespace Cowbell.Game.Economy.Bank;

/// <summary>What all banks share: the currencies that fill by themselves, and how amounts change on the device.</summary>
public abstract class BankApi : IBankApi
{
    public const string WalletNegative = "WalletNegativeError";

    private const string BundlesNotSupported = "Bundles are not supported for offline bank";

    protected BankApi(IConnection connection, UserWallet userWallet, BankDef bankDef)
    {
        (Connection, UserWallet, Def) = (connection, userWallet, bankDef);
        PendingBankItems = PendingBankItems.Load();
        AutoSourceCurrencies = [.. bankDef.Currencies.Values.Where(currency => currency.IsAutoSource && currency.AutoSourceInterval >= 1)];
        ExecuteAutoSourceTasks().Go();
    }

    protected UserWallet UserWallet { get; }
    protected IConnection Connection { get; }
    protected BankDef Def { get; }

    /// <summary>Opens a fresh one of the kind that the game's settings name; the one before ends by itself.</summary>
    public static void Install()
    {
        var (connection, wallet, definition) = (IConnection.Instance, UserWallet.Instance, BankDef.Instance);
        GameContext.Instance.Put<IBankApi>(GameConfigs.Instance.Bank switch
        {
            BankKind.Hybrid => new HybridBankApi(connection, wallet, definition),
            BankKind.Offline => new OfflineBankApi(connection, wallet, definition),
            _ => new OnlineBankApi(connection, wallet, definition),
        });
    }

    /// <summary>Changes that the server hasn't heard of yet.</summary>
    protected PendingBankItems PendingBankItems { get; }

    /// <summary>They fill by themselves.</summary>
    protected IReadOnlyList<CurrencyDef> AutoSourceCurrencies { get; }

    public abstract Task<bool> EnsureBankReady(bool reSync);
    public abstract Task<ApiResponse> Source(string id, long value, bool offline);
    public abstract Task<ApiResponse> Source(BankItem item, bool offline);
    public abstract Task<ApiResponse> Source(BankItemsDTO items, bool offline);
    public abstract Task<ApiResponse> Sink(string id, long value, bool offline);
    public abstract Task<ApiResponse> Sink(BankItem item, bool offline);
    public abstract Task<ApiResponse> Sink(BankItemsDTO items, bool offline);

    /// <summary>Has the server's wallet fetched, without waiting for it.</summary>
    protected abstract void FetchUserWallet();

    /// <summary>Adds amounts on the device: all of them, or none.</summary>
    public ApiResponse SourceLocal(BankItemsDTO items)
    {
        var wanted = items.Items ?? [];
        if (wanted.Exists(IsBundle)) return ApiResponse.Error(BundlesNotSupported);
        foreach (var item in wanted) SourceLocal(item);
        UserWallet.Save(publishSignal: true);
        return ApiResponse.Success();
    }

    /// <summary>Takes amounts on the device: all of them, or none. What is endless just now costs nothing and leaves the list.</summary>
    /// <returns>What is missing, or null.</returns>
    public RichString? SinkLocal(BankItemsDTO items)
    {
        var wanted = items.Items ?? [];
        if (wanted.Exists(IsBundle)) return new RichString(null, BundlesNotSupported);
        wanted.RemoveAll(item => UserWallet.IsCurrencyInfinite(item.Id, out _));

        var left = UserWallet.GetTempWallet();
        foreach (var item in wanted)
        {
            if (item.Value < 0 || !Def.Currencies.TryGetValue(item.Id, out var currency)) continue;
            if (currency.Operator == BankOperator.Set) left[item.Id] = item.Value;
            else if (left[item.Id] < item.Value) return new RichString(WalletNegative, [new StringInfoParam { Key = item.Id }]);
            else left[item.Id] -= item.Value;
        }
        foreach (var id in wanted.Select(item => item.Id).Where(Def.Currencies.ContainsKey)) UserWallet[id] = left[id];
        UserWallet.Save(publishSignal: true);
        return null;
    }

    /// <summary>The wallet has just got amounts from the server. On top of them belongs what it hasn't heard of yet.</summary>
    public static void Complete(IReadOnlyCollection<string>? ids = null)
    {
        if (GameConfigs.Instance.Bank == BankKind.Online || Current.Find<IBankApi>() is not BankApi bank) return;
        var unheard = bank.PendingBankItems.GetChanges(bank.UserWallet).FindAll(item => ids?.Contains(item.Id) != false);
        if (unheard.Count > 0) bank.SyncLocal(unheard);
    }

    public void SyncLocal(List<BankItem>? items)
    {
        if (items is null) return;
        foreach (var item in items) UserWallet[item.Id] += item.Value;
        UserWallet.Save(publishSignal: true);
    }

    /// <returns>What speaks against it, or null.</returns>
    protected RichString? ChangeLocally(BankItemsDTO items, bool source)
    {
        if (!source) return SinkLocal(items);
        return SourceLocal(items) is { IsSuccessful: false } failure ? failure.RichMessage : null;
    }

    private bool IsBundle(BankItem item) => Def.Bundles.ContainsKey(item.Id);

    private void SourceLocal(BankItem item)
    {
        var isEndless = item.Id.StartsWith(BankItemId.InfiniteCurrencyPrefix, StringComparison.Ordinal);
        var currency = Def.Currencies.GetValueOrDefault(item.Id);
        if (item.Value < 0 && !isEndless) return;
        if (currency?.Operator == BankOperator.Set) UserWallet[item.Id] = item.Value;
        else if (isEndless) SourceEndless(item, currency);
        else UserWallet[item.Id] += item.Value;
    }

    /// <summary>Its value counts minutes: a negative one begins them anew, none ends them.</summary>
    private void SourceEndless(BankItem item, CurrencyDef? currency)
    {
        if (item.Value <= 0) UserWallet.RemoveInfiniteCurrency(item.Id);
        if (item.Value == 0) return;
        UserWallet.SetCurrencyInfinite(item.Id, Math.Abs(item.Value) * 60);
        var id = item.Id[BankItemId.InfiniteCurrencyPrefix.Length..];
        if (currency is { HasMax: true } && UserWallet[id] < currency.MaxCapacity) UserWallet[id] = currency.MaxCapacity;
    }

    private async Task ExecuteAutoSourceTasks()
    {
        var game = GameContext.Instance.Lifetime;
        while (AutoSourceCurrencies.Count > 0)
        {
            await Clock.Game.Delay(1, game);
            // Every sign-in brings a bank of its own.
            if (IBankApi.Instance != this) return;
            // The player has left, and took everything with him.
            if (UserWallet.Wallet.Count == 0) continue;
            var now = DateTimePro.UnixNow;
            var grown = false;
            foreach (var currency in AutoSourceCurrencies) grown |= Grow(currency, now);
            if (!grown) continue;
            UserWallet.Save(publishSignal: true);
            FetchUserWallet();
        }
    }

    /// <summary>Adds what has come due since it was looked at last, up to the currency's capacity.</summary>
    private bool Grow(CurrencyDef currency, long now)
    {
        var room = currency.MaxCapacity - UserWallet[currency.Id];
        if (room > 0 && UserWallet.NextAutoSourceTimes.TryGetValue(currency.Id, out var due))
        {
            if (due > now) return false;
            var units = Math.Min(room, (now - due) / currency.AutoSourceInterval + 1);
            UserWallet[currency.Id] += units;
            UserWallet.SetTimer(currency.Id, due + units * currency.AutoSourceInterval);
            return true;
        }
        UserWallet.SetTimer(currency.Id, now + currency.AutoSourceInterval);
        if (currency.HasMax) UserWallet[currency.Id] = currency.MaxCapacity;
        return false;
    }
}
