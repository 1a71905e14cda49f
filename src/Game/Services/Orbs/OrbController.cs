using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services.Orbs;

/// <summary>
/// Opens orbs so that none is ever lost. The server does it and keeps what came out until the player has seen it; an order whose answer
/// got lost is written down here, and is settled before another one is made.
/// </summary>
public sealed partial class OrbController : SceneSingleton<OrbController>, IPlayerService
{
    /// <summary>From here on it is opened for a price, which the page has shown. It has been written down, so it waits for its turn at the desk.</summary>
    private static readonly OrderTerms _opening = new() { IsAutomatic = true, OnFailure = CallType.NonForceCancel };

    private LocalOrbData? _local;
    private object? _turn;
    private Task<bool>? _refresh;
    private bool _isShowingRecruitment;

    /// <summary>The server is being asked about orbs.</summary>
    public bool IsBusy => _turn is not null;

    /// <summary>What came out of the last orbs, until the player has seen it.</summary>
    public OrbOperationResult? PendingResult { get; private set; }

    /// <summary>The last failure; null as soon as something has worked again.</summary>
    public ApiResponse? LastError { get; private set; }

    /// <summary>Nobody knows yet what became of an order, or the player hasn't seen it.</summary>
    public bool HasUnresolvedRequest => Local.PendingRequest is not null;

    private LocalOrbData Local
    {
        get
        {
            if (_local is not null && _local.Account == Journal.Account) return _local;
            PendingResult = null;
            return _local = LocalOrbData.Open();
        }
    }

    /// <summary>Asks how things stand. Whoever asks meanwhile gets the same answer.</summary>
    public Task<bool> RefreshAsync() => _refresh is { IsCompleted: false } ? _refresh : _refresh = Alone(async () => await Take(await Orders.Fetch(RemoteCalls.GetOrbState, new RequestDTO())));

    /// <summary>Opens so many. After a lost answer it is that older order which is sent again, whatever is asked for now.</summary>
    /// <param name="version">That of the definitions that the player has seen.</param>
    /// <returns>Whether <see cref="PendingResult"/> says what came out.</returns>
    public Task<bool> OpenAsync(string orbId, int count, string paymentMethod, ulong version) => Alone(async () =>
    {
        if (PendingResult is not null) return false;
        if (Local.PendingRequest is null)
        {
            var orb = OrbDefinition.Instance.GetOrbData(orbId);
            if (orb is { CategoryId: OrbData.EventCategory, IsAvailableInSupply: false }) return false;
            var request = new OpenOrbRequest { OrbId = orbId, Count = count, PaymentMethod = paymentMethod, DefinitionVersion = version, Price = orb?.CanOpen(count, paymentMethod, UserWallet.Instance).Price };
            request.EnsureOperationId();
            Local.Begin(request);
        }
        var (local, order) = (Local, Local.PendingRequest!);
        var response = await Orders.Send(RemoteCalls.OpenOrbs, order, _opening);
        if (response is { IsRefusal: true }) local.End(order.OperationId);
        return await Take(response);
    });

    /// <summary>Settles what an earlier order has left open.</summary>
    public async Task<bool> RecoverAsync()
    {
        if (!await RefreshAsync()) return false;
        if (PendingResult is not null || Local.PendingRequest is not { } order) return true;
        if (Local.ProcessedOperations.Contains(order.OperationId!)) return await AcknowledgeAsync(order.OperationId!);
        if (!await Alone(async () => await Take(await Orders.Fetch(RemoteCalls.GetOrbResult, new OrbOperationRequest { OperationId = order.OperationId })))) return false;
        // The server has never heard of it.
        return PendingResult is not null || await OpenAsync(order.OrbId!, order.Count, order.PaymentMethod!, order.DefinitionVersion);
    }

    /// <summary>The player has seen what came out of an opening.</summary>
    public Task<bool> AcknowledgeAsync(string operation) => Alone(async () =>
    {
        var local = Local;
        var answer = await Orders.Tell(RemoteCalls.AcknowledgeOrbResult, new OrbOperationRequest { OperationId = operation }, CallType.NonForceCancel, Lifetime);
        LastError = answer is { IsSuccessful: true } ? null : answer;
        if (answer is not { IsSuccessful: true }) return false;
        if (PendingResult?.OperationId == operation) PendingResult = null;
        local.End(operation);
        return true;
    });

    /// <summary>How many can be opened at once, for whoever has enough for more than ten.</summary>
    public static List<int> GetBatchCounts(int affordable)
    {
        var most = Math.Min(affordable, OrbData.MostAtOnce);
        if (most < 11) return most < 2 ? [] : [most];
        var counts = new List<int>();
        for (var count = 10; count <= most; count += count switch { < 100 => 10, < 1000 => 100, < 10_000 => 1000, _ => 10_000 }) counts.Add(count);
        if (counts[^1] != most) counts.Add(most);
        return counts;
    }

    /// <summary>Introduces those whose fragments orbs have completed, one after the other.</summary>
    public async Task ShowRecruitmentAsync()
    {
        if (_isShowingRecruitment) return;
        _isShowingRecruitment = true;
        var (local, player) = (Local, Orders.Instance.Player);
        try
        {
            while (local.RecruitmentQueue is [var id, ..])
            {
                if (FindNewFriend(id) is { } friend)
                {
                    await NavigationController.Instance.VisitAsync(UIViewName.CharacterUnlockedPopUp, friend, player);
                    await Frames.Next(player);
                    await Frames.Until(static () => !LevelUpController.IsWaitingForUpgradePage && NavigationController.Instance.FindViewInStack(UIViewName.UpgradePage) is null, player);
                }
                local.RecruitmentQueue.Remove(id);
                local.Save();
            }
        }
        finally
        {
            _isShowingRecruitment = false;
        }
    }

    /// <summary>Home shall know at once how many free orbs there are.</summary>
    public void OnLoggedIn() => RefreshAsync().Go();

    /// <summary>Done when it is known what the last game has left.</summary>
    public Task WelcomeAsync() => _refresh ?? RefreshAsync();

    public void ResetSession() => (_local, _turn, _refresh, PendingResult, LastError, _timed) = (null, null, null, null, null, null);

    private static CharacterData? FindNewFriend(string id) =>
        CharacterCollection.Instance.GetCharacter(id) is { IsBotOnly: false } character && UserCharacterCollection.Instance.GetUserCharacterData(id) is null && Growth.CanJoin(character, UserWallet.Instance).IsOpen ? character : null;

    /// <summary>One thing at a time; what is asked meanwhile is refused.</summary>
    private async Task<bool> Alone(Func<Task<bool>> step)
    {
        if (IsBusy) return false;
        var turn = _turn = new object();
        try
        {
            return await step() && _turn == turn;
        }
        finally
        {
            // The next player needn't wait for the last one's answer.
            if (_turn == turn) _turn = null;
        }
    }

    /// <param name="response">Null when the player has left: then it is nobody's business any more.</param>
    private async Task<bool> Take(ApiResponse<OrbResponse>? response)
    {
        if (response is null) return false;
        LastError = response.IsSuccessful ? null : response;
        if (response is not { IsSuccessful: true, Result: { } news }) return false;
        // An answer of then tells the time of then.
        if (!response.IsRepeated) ApplyTimed(news.Timed);
        // Another player's would forget the result again.
        var local = Local;
        if (OrbDefinition.Instance.Version != news.DefinitionVersion) await Current.Get<IStorageApi>().Get(OrbDefinition.Instance);
        PendingResult = news.Result;
        if (PendingResult is not { OperationId: { } operation } result) return true;

        foreach (var id in CharacterCollection.Instance.GetUserCharacters().Where(character => result.Rewards.Exists(reward => reward.Id == character.ShardId)).Select(static character => character.Id))
            if (FindNewFriend(id) is not null && !local.RecruitmentQueue.Contains(id)) local.RecruitmentQueue.Add(id);
        var isNew = local.Remember(operation);
        local.Save();
        if (!isNew) return true;
        if (RewardBankUtility.RequiresBankRefresh(result.Rewards)) await IBankApi.Instance.EnsureBankReady(reSync: true);
        Stage.Messages.Send(new NotifUpdated());
        return true;
    }
}
