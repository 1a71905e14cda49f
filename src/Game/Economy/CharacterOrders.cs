using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Economy;

/// <summary>
/// Has the server change the player's animals and gear: one thing at a time, and each paid once. After a failure nobody knows
/// what was done, so the truth is fetched before anything else is asked.
/// </summary>
public sealed class CharacterOrders : SceneSingleton<CharacterOrders>, IPlayerService
{
    private const double PauseBeforeRetry = 3;
    /// <summary>A nearby server has answered before the second tap of a double tap; that one still belongs to the same order.</summary>
    private const double DoubleTapTime = 0.4;

    private int _session;
    private double _lastOrderAt = double.NegativeInfinity;
    private bool _isUncertain;

    /// <summary>An order is on its way; others are refused meanwhile.</summary>
    public bool IsBusy { get; private set; }

    /// <summary>Nothing is on its way, and what the pages show is what the server has.</summary>
    public bool IsSettled => !IsBusy && !_isUncertain;

    public void ResetSession()
    {
        _session++;
        _isUncertain = false;
    }

    /// <summary>Sends an order and applies what it has changed. A refusal is told to the player.</summary>
    /// <param name="price">What it costs: the player reads what of it is missing.</param>
    /// <returns>Null when nothing was done.</returns>
    public async Task<TReply?> Send<TOrder, TReply>(Func<TOrder, Task<ApiResponse<TReply>>> call, TOrder order, params IReadOnlyList<BankItem> price)
        where TOrder : RequestDTO where TReply : WalletResponse
    {
        if (IsBusy || Clock.Real.Time < _lastOrderAt + DoubleTapTime) return null;
        IsBusy = true;
        _lastOrderAt = Clock.Real.Time;
        try
        {
            var session = _session;
            if (_isUncertain)
            {
                // The button was pressed for what the page showed, and that may have been done already.
                if (!await FetchTruth()) Neighbour.Screen?.ShowError(null);
                return null;
            }
            var response = await NetworkCaller.Invoke(() => call(order), CallType.ForceCancel,
                isHandledError: refusal => refusal.RichMessage?.Key == ErrorKeys.NotEnoughCurrency && ItemFinder.TellShortage(price));
            if (session != _session) return null;
            if (response is not { IsSuccessful: true, Result: { } reply })
            {
                Recover(session).Go();
                return null;
            }
            if (reply is CharacterResponse { Character: { } character }) UserCharacterCollection.Instance.UpdateCharacterData(character);
            UserWallet.Instance.SyncWallet(reply.FinalWallet);
            return reply;
        }
        finally
        {
            IsBusy = false;
        }
    }

    private async Task Recover(int session)
    {
        _isUncertain = true;
        while (_isUncertain && session == _session && !await FetchTruth()) await Clock.Real.Delay(PauseBeforeRetry, Lifetime);
    }

    private async Task<bool> FetchTruth()
    {
        if (!(await StorageObjectController.Instance.ReSyncStorageObjects(UserWallet.Instance, UserCharacterCollection.Instance)).IsSuccessful) return false;
        _isUncertain = false;
        Stage.Messages.Send(new NotifUpdated());
        return true;
    }
}
