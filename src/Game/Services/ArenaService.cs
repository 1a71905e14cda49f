using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Services;

/// <summary>What the player knows of the arena: his place and teams, whom he may challenge, and what his place has paid. Of two replies the one counts that was asked for later.</summary>
public sealed partial class ArenaService : SceneSingleton<ArenaService>, IPlayerService
{
    public const string Attack = "Attack", Defense = "Defense";
    public const int TeamSize = StageTeamUtility.SelectableSlots;

    private const double PauseBeforeRetry = 1;

    private double? _clockOffset;
    private int _asked, _applied;
    private long _ticketsThen;
    private List<ArenaParticipantDTO> _offered = [];

    /// <summary>Null until the first answer.</summary>
    public ArenaStateResponse? State { get; private set; }

    /// <summary>What a battle costs: a ticket, and power cores for whoever has none left.</summary>
    public BankItem EntryPrice => State?.Cost ?? new BankItem(BankItemId.ArenaCharge, 1);

    /// <summary>Told whenever <see cref="State"/> is another one.</summary>
    public event Action? StateChanged;

    /// <summary>A ticket has come back since the last answer, or a new day has begun. Its tickets are paid a moment after midnight, when the page has asked already.</summary>
    public bool IsStateOld => State is { } state && (IsDue(state.RechargeAt) || IsDue(state.ResetTime) || _ticketsThen != UserWallet.Instance[BankItemId.ArenaCharge]);

    /// <summary>The server's clock, in Unix seconds: it ends battles and pays places.</summary>
    public long ServerTime => _clockOffset is { } offset ? (long)(Clock.Real.Time + offset) : DateTimePro.UnixNow;

    /// <summary>A failure is the page's to tell.</summary>
    public async Task<ApiResponse<ArenaStateResponse>> RefreshStateAsync(CancellationToken token)
    {
        // The next battle would take the place of one that was won and not yet heard of.
        await BattleJournal.Settle(OrderTerms.Report, LevelType.Arena);
        return await Ask(RemoteCalls.GetArenaState, new RequestDTO(), CallType.ForceCancel, token);
    }

    /// <summary>As a menu needs it: whoever has no teams yet gets his strongest five for both.</summary>
    public async Task<ApiResponse<ArenaStateResponse>> RefreshMenuStateAsync(CancellationToken token)
    {
        var response = await RefreshStateAsync(token);
        if (StrongestTeam() is not { Count: TeamSize } team) return response;
        foreach (var role in (string[])[Attack, Defense])
            if (response.Result is { Initializing: false } state && (role == Attack ? state.AttackTeam : state.DefenseTeam) is not { Count: > 0 } && !token.IsCancellationRequested)
                response = await SaveTeamAsync(role, team, token);
        return response;
    }

    /// <param name="team">In places that count from 0.</param>
    public Task<ApiResponse<ArenaStateResponse>> SaveTeamAsync(string role, List<CharacterPointerId> team, CancellationToken token) =>
        Ask(RemoteCalls.SaveArenaTeam, new ArenaTeamRequest { Role = role, Characters = team }, CallType.ForceRetryCancel, token);

    /// <param name="refresh">Asks for others than last time.</param>
    public async Task<ApiResponse<ArenaOpponentsResponse>> RefreshOpponentsAsync(bool refresh, CancellationToken token)
    {
        var response = await Fetch(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest { Refresh = refresh, RequestID = Guid.NewGuid().ToString("D") }, CallType.ForceRetryCancel, token);
        if (response.Result is { } offer) _offered = offer.Opponents;
        return response;
    }

    /// <summary>One of those whom the player was offered last, or null.</summary>
    public ArenaParticipantDTO? FindOpponent(string? id) => _offered.Find(opponent => id is not null && opponent.User?.Id == id);

    /// <inheritdoc cref="RefreshStateAsync"/>
    public Task<ApiResponse<ArenaLeaderboardResponse>> GetLeaderboardAsync(CancellationToken token) => Fetch(RemoteCalls.GetArenaLeaderboard, new RequestDTO(), CallType.ForceCancel, token);

    /// <summary>Has the server begin a battle and take its price. Some refusals are the page's to explain.</summary>
    /// <returns>Null when nothing was begun.</returns>
    public async Task<ApiResponse<ArenaMatchResponse>?> StartMatchAsync(ArenaStartRequest request, BankItem price)
    {
        request.RequestID ??= Guid.NewGuid().ToString("D");
        request.AllowPaidEntry = price.Id == BankItemId.PowerCore;
        var number = ++_asked;
        var response = await Orders.Send(RemoteCalls.StartArenaMatch, request, OrderTerms.Battle with
        {
            Price = [price],
            Explains = static refusal => refusal.RichMessage?.Key is ErrorKeys.ArenaOpponentLocked or ErrorKeys.ArenaInsufficientEnergy or ErrorKeys.ArenaStaleOpponent,
        });
        if (response is { IsSuccessful: true }) Apply(response.Result?.State, number);
        return response;
    }

    /// <summary>Tells how a battle ended, until the server has settled it.</summary>
    /// <param name="moves">By these it decides; without them the battle is lost.</param>
    /// <returns>Null when it doesn't know the battle, or the player has left.</returns>
    public async Task<ArenaMatchDTO?> CompleteBattleAsync(string? match, bool won, string moves, OrderTerms? terms = null)
    {
        while (true)
        {
            var number = ++_asked;
            var response = await Orders.Send(RemoteCalls.FinishArenaMatch, new ArenaFinishRequest { MatchID = match, Won = won, Moves = moves }, terms ?? OrderTerms.Report);
            BattleJournal.Forget(LevelType.Arena, null, response);
            if (response is not { IsSuccessful: true, Result: { } reply }) return null;
            Apply(reply.State, number);
            if (reply.Match is { Settled: true }) return reply.Match;
            await Clock.Real.Delay(PauseBeforeRetry, Orders.Instance.Player);
        }
    }

    /// <exception cref="InvalidOperationException">It is somebody else's, or over.</exception>
    public static GameplayData BuildGameplay(ArenaMatchDTO? match)
    {
        if (match is not { Settled: false, AttackCharacters: { } attackers, DefenseCharacters: { } defenders } || match.AttackerID != GameServerManager.Instance.Session?.UserId)
            throw new InvalidOperationException("Arena match is unavailable for gameplay.");
        var input = new Duel(Duel.Line(attackers), Duel.Line(defenders), match.Seed).CreateInput();
        (input.LevelType, input.MatchId, input.LocationId, input.ArenaDeadline) = (LevelType.Arena, match.ID, match.LocationID, match.Deadline);
        return input;
    }

    public void ResetSession()
    {
        (State, _clockOffset, _asked, _applied, _offered) = (null, null, 0, 0, []);
        ForgetRewards();
        StateChanged?.Invoke();
    }

    /// <summary>The player's best, equals by their names; of these whoever holds the front best stands there.</summary>
    private static List<CharacterPointerId> StrongestTeam() =>
    [
        .. (from animal in CharacterCollection.Instance.GetUserCharacters()
            let owned = UserCharacterCollection.Instance.GetUserCharacterData(animal.Id)
            where owned is not null && !animal.RequiresVisualUpdate
            select (animal.Id, Front: CharacterUtility.CalculateFront(animal, owned), Power: CharacterUtility.CalculatePower(animal, owned)))
            .OrderByDescending(static entry => entry.Power).ThenBy(static entry => entry.Id, StringComparer.Ordinal)
            .Take(TeamSize).OrderByDescending(static entry => entry.Front).Select(static (entry, place) => new CharacterPointerId { CharacterId = entry.Id, SlotId = place }),
    ];

    private async Task<ApiResponse<ArenaStateResponse>> Ask<TRequest>(RemoteCall<TRequest, ArenaStateResponse> call, TRequest request, CallType onFailure, CancellationToken token) where TRequest : RequestDTO
    {
        var number = ++_asked;
        var response = await Fetch(call, request, onFailure, token);
        if (response.IsSuccessful) Apply(response.Result, number);
        return response;
    }

    private static async Task<ApiResponse<TReply>> Fetch<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request, CallType onFailure, CancellationToken token) where TRequest : RequestDTO
    {
        var player = Orders.Instance.Player;
        using var both = CancellationTokenSource.CreateLinkedTokenSource(token, player);
        var response = await NetworkCaller.Invoke(() => call.Ask(request), onFailure, both.Token, isHandledError: _ => onFailure == CallType.ForceCancel);
        // Nothing of it is the next player's.
        return player.IsCancellationRequested ? ApiResponse.Interrupted<TReply>() : response;
    }

    private bool IsDue(long time) => time >= 1 && time <= ServerTime;

    private void Apply(ArenaStateResponse? state, int number)
    {
        if (state is null || number < _applied) return;
        (State, _applied, _clockOffset, _ticketsThen) = (state, number, state.ServerTime - Clock.Real.Time, UserWallet.Instance[BankItemId.ArenaCharge]);
        StateChanged?.Invoke();
    }
}
