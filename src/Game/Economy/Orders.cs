using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Economy;

/// <summary>
/// The desk for everything that the player orders from the server. An order is one statement at its caller; here it is seen to that
/// each is done once, however often it is asked for, one after the other, and that the player has what the reply brings.
/// After a failure nobody knows what was done: then the truth is fetched before anything else is ordered.
/// </summary>
public sealed class Orders : SceneSingleton<Orders>, IPlayerService
{
    private const double PauseBeforeRetry = 3;
    /// <summary>A nearby server has answered before the second tap of a double tap; that one still belongs to the same order.</summary>
    private const double DoubleTapTime = 0.4;

    private readonly UnansweredOrders _unanswered = new();
    private ExclusiveBlock _turn = new(abortOnBlock: false);
    private CancellationTokenSource? _player;
    private double _lastTapAt = double.NegativeInfinity;
    private int _answered, _failures, _knownFailures;
    private bool _hasNews;

    /// <summary>An order is on its way; what else is tapped meanwhile is refused.</summary>
    public bool IsBusy => _turn.IsLocked;

    /// <summary>Nothing is on its way, and what the pages show is what the server has.</summary>
    public bool IsSettled => !IsBusy && !IsUncertain;

    /// <summary>How many orders weren't carried out.</summary>
    public int Refused { get; private set; }

    /// <summary>Ends when the player leaves. Whoever waits for something of his takes it before and asks it afterwards.</summary>
    public CancellationToken Player =>
        (_player is { IsCancellationRequested: false } ? _player : _player = CancellationTokenSource.CreateLinkedTokenSource(GameEntryController.ConnectionToken)).Token;

    /// <summary>Whether the player doesn't know what became of such an order. He may ask for it again, whatever his records say by now.</summary>
    public bool IsUnanswered(RemoteCall call) => _unanswered.Contains(call);

    /// <summary>What was ordered by such a call and never answered has been settled otherwise: ordered again, it is another.</summary>
    public void Forget(RemoteCall call) => _unanswered.Forget(call);

    private bool IsUncertain => _failures != _knownFailures;

    /// <summary>Orders something, and gives the player what the reply brings. A refusal is told to him.</summary>
    /// <param name="price">What it costs: he reads what of it is missing.</param>
    /// <returns>Null when nothing was ordered, as after a second tap, or when the player has left: then there is nothing more to do.</returns>
    public static Task<ApiResponse<TReply>?> Send<TOrder, TReply>(RemoteCall<TOrder, TReply> call, TOrder order, params IReadOnlyList<BankItem> price)
        where TOrder : RequestDTO => Instance.Serve(call, order, new OrderTerms { Price = price });

    /// <inheritdoc cref="Send{TOrder, TReply}(RemoteCall{TOrder, TReply}, TOrder, IReadOnlyList{BankItem})"/>
    public static Task<ApiResponse<TReply>?> Send<TOrder, TReply>(RemoteCall<TOrder, TReply> call, TOrder order, OrderTerms terms)
        where TOrder : RequestDTO => Instance.Serve(call, order, terms);

    /// <summary>Asks for news of the player, and takes over what they bring. It can be done at any time.</summary>
    /// <returns>Null when the player has left.</returns>
    public static async Task<ApiResponse<TReply>?> Fetch<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request, CallType onFailure = CallType.NonForceCancel) where TRequest : RequestDTO
    {
        var (desk, player) = (Instance, Instance.Player);
        var answered = desk._answered;
        var response = await NetworkCaller.Invoke(() => call.Ask(request), onFailure, player);
        if (player.IsCancellationRequested) return null;
        // Replies overtake each other: this one may be older than what an order has brought meanwhile.
        if (response.IsSuccessful && (!Delivery.Take(response.Result) || answered != desk._answered) && !await desk.FetchTruth()) desk.Recover(player).Go();
        return response;
    }

    /// <summary>Tells the server what costs nothing and may well be said twice: who is in a team, which tour was seen.</summary>
    /// <returns>Null when the player has left, or the token has ended.</returns>
    public static async Task<ApiResponse?> Tell<TRequest>(RemoteCall<TRequest, NoReply> call, TRequest request, CallType onFailure, CancellationToken token) where TRequest : RequestDTO
    {
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, Instance.Player);
        var response = await NetworkCaller.Invoke(() => call.Ask(request), onFailure, both.Token);
        return both.IsCancellationRequested ? null : response;
    }

    public void ResetSession()
    {
        _player = _player.CancelLastLoad();
        _unanswered.Clear();
        // The next player needn't wait for the last one's answer.
        _turn = new ExclusiveBlock(abortOnBlock: false);
        _knownFailures = _failures;
    }

    // With the news, from wherever they come, the player sees what he has.
    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ => _unanswered.Reveal());
    }

    private async Task<ApiResponse<TReply>?> Serve<TOrder, TReply>(RemoteCall<TOrder, TReply> call, TOrder order, OrderTerms terms) where TOrder : RequestDTO
    {
        if (terms.Price.Count > 0 && !call.IsOrder && call.Operation(order) is null) Stage.Log($"{call.Name} costs something, and `RemoteCalls` doesn't call it `IsOrder`: after a lost reply it would be paid twice.");
        var player = Player;
        if (terms.Price.Count > 0) order.Price = terms.Price;
        if (!terms.IsAutomatic)
        {
            if (IsBusy || Clock.Real.Time < _lastTapAt + DoubleTapTime) return null;
            _lastTapAt = Clock.Real.Time;
        }
        using var turn = await _turn.Lock();
        if (player.IsCancellationRequested) return null;

        var open = _unanswered.Find(call, order);
        if (open is null && IsUncertain && !terms.IsAutomatic)
        {
            // The button was pressed for what the page showed, and that may be something else by now.
            if (!await FetchTruth() && !await SocketManager.Instance.Restore(silent: false, player)) Neighbour.Screen?.ShowError(null);
            return null;
        }
        open ??= _unanswered.Add(call, order, terms);
        var response = await Ask(call, (TOrder)open.Request, terms, player);
        if (response.IsRepeated && open is { IsSeen: true, IsBattle: false })
        {
            // That one was done then, and he has seen it: he wants another.
            _unanswered.Close(open);
            open = _unanswered.Add(call, order, terms);
            response = await Ask(call, order, terms, player);
        }
        if (player.IsCancellationRequested) return null;

        if (response.IsSuccessful || response.IsRefusal) _unanswered.Close(open);
        _answered++;
        if (!response.IsSuccessful) Refused++;
        var knowsAll = response.IsSuccessful && (Delivery.Take(response.Result) && !response.IsRepeated || await FetchTruth());
        if (player.IsCancellationRequested) return null;
        if (!knowsAll) Recover(player).Go();
        SpreadNews().Go();
        return response;
    }

    private static async Task<ApiResponse<TReply>> Ask<TOrder, TReply>(RemoteCall<TOrder, TReply> call, TOrder order, OrderTerms terms, CancellationToken player) where TOrder : RequestDTO
    {
        using var asking = CancellationTokenSource.CreateLinkedTokenSource(player, terms.Until);
        return await NetworkCaller.Invoke(() => call.Ask(order), terms.OnFailure, asking.Token,
            refusal =>
            {
                if (refusal.IsRefusal) asking.Cancel();
            },
            isHandledError: refusal => terms.Explains?.Invoke(refusal) == true || refusal.RichMessage?.Key == ErrorKeys.NotEnoughCurrency && ItemFinder.TellShortage(terms.Price));
    }

    private async Task Recover(CancellationToken player)
    {
        var isUnderWay = IsUncertain;
        _failures++;
        if (isUnderWay) return;
        // The failure may be the game's own end: then there is no next frame.
        await Frames.Next(Lifetime);
        while (IsUncertain && !player.IsCancellationRequested && !await FetchTruth()) await Clock.Real.Delay(PauseBeforeRetry, Lifetime);
    }

    /// <summary>Brings everything of the player's up to date.</summary>
    private async Task<bool> FetchTruth()
    {
        var (failures, player, storage) = (_failures, Player, Current.Get<IStorageApi>());
        var fetched = await Task.WhenAll(Account.Instance.Records.Select(storage.Get));
        if (player.IsCancellationRequested || !Array.TrueForAll(fetched, static record => record.IsSuccessful)) return false;
        _knownFailures = failures;
        foreach (var service in Stage.Root.All<IPlayerService>()) service.FollowServer();
        SpreadNews().Go();
        return !IsUncertain;
    }

    /// <summary>Whoever has ordered takes over his own part first; then everybody hears of it, once.</summary>
    private async Task SpreadNews()
    {
        if (_hasNews) return;
        _hasNews = true;
        await Frames.Next(Lifetime);
        _hasNews = false;
        Stage.Messages.Send(new NotifUpdated());
    }
}
