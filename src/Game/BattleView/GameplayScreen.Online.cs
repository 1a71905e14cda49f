using Cowbell.Game.Pages.Online;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.BattleView;

// The line of a live match may break: then the match goes on without the player, until he is back.
public sealed partial class GameplayScreen
{
    private const double ErrorTime = 3.5;

    private Notice? _connectionLost;

    private bool IsOnline => DataOrDefault is { LevelType: LevelType.Online };

    protected override void Enabled()
    {
        base.Enabled();
        if (!IsOnline) return;
        OnlineBattleService.Instance.ErrorReceived += OnOnlineError;
        OnlineBattleService.Instance.SnapshotReceived += OnOnlineSnapshot;
    }

    protected override void Disabled()
    {
        if (OnlineBattleService.TryGetInstance is { } service)
        {
            service.ErrorReceived -= OnOnlineError;
            service.SnapshotReceived -= OnOnlineSnapshot;
        }
        CloseNotice();
        base.Disabled();
    }

    private void OnOnlineError(string key)
    {
        if (key == "OnlineReconnected")
        {
            CloseNotice();
            _gameplayView.UIController.ShowOverlayText(DynamicTexts.GetText("OnlineReconnected"), ErrorTime, "message");
        }
        else if (OnlineBattleService.Instance.State == OnlineBattleState.Failed)
        {
            // There is nothing to come back to.
            CloseNotice();
            _gameplayView.SuspendOnlineBattle();
            OnlineBattleFlow.ShowConnectionFailure(key).Go();
        }
        else if (key == "OnlineReconnecting")
        {
            _gameplayView.SuspendOnlineBattle();
            _connectionLost ??= OverlayScreen.ShowMatchConnectionLost(OnlineBattleService.Instance.RetryConnection, CloseOnlineMatch, static () => OnlineBattleService.Instance.IsReturning);
        }
        else _gameplayView.UIController.ShowError(DynamicTexts.Instance.GetText(key, DynamicTexts.GetText(ErrorKeys.OnlineInvalidInput)), ErrorTime);
    }

    /// <summary>The board as it stands is built anew, in place of the one that stopped in the middle of a step.</summary>
    private void OnOnlineSnapshot(OnlineEnvelope snapshot)
    {
        CloseNotice();
        _gameplayView.SuspendOnlineBattle();
        _gameplayView.Object.Destroy();
        _gameplayView = Stage.Views.Make<GameplayView>(Object);
        Begin(Data).Go();
    }

    private void CloseOnlineMatch()
    {
        _connectionLost = null;
        OnlineBattleFlow.LeaveMatchAsync().Go();
    }

    private void CloseNotice()
    {
        _connectionLost?.Close();
        _connectionLost = null;
    }
}
