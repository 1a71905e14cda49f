using Cowbell.Game.Services.Online;

namespace Cowbell.Game.Pages.Online;

/// <summary>Looks for an opponent until there is one, or until the player has had enough. Into a match that still runs it leads at once.</summary>
public sealed class MatchMakingPopUp : UIView
{
    private const double Dot = 0.4;
    private const int MostDots = 3;

    private Label _txtState = null!;
    private Button _btnCancel = null!, _btnInfo = null!;
    private bool _handedOff, _cancelling;

    private static OnlineBattleService Service => OnlineBattleService.Instance;

    private static NavigationController Navigation => NavigationController.Instance;

    public override void Init()
    {
        ShowState(0);
        RunMatchmakingAsync().Go();
    }

    // Only the button ends the search.
    public override void RequestNavigateBack() { }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        base.Created();
        _btnCancel.Runs(() => CloseAsync(null));
        _btnInfo.Tapped += static () => Navigation.NavigateToView(UIViewName.OnlineBattleInfoPopUp);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Service.ErrorReceived += OnOnlineError;
    }

    protected override void Disabled()
    {
        if (OnlineBattleService.TryGetInstance is { } service)
        {
            service.ErrorReceived -= OnOnlineError;
            if (!_handedOff && !_cancelling) service.CancelAsync().Go();
        }
        base.Disabled();
    }

    private async Task RunMatchmakingAsync()
    {
        try
        {
            var isResuming = Service.HasActiveMatch;
            var board = Service.Bootstrap;
            if (!isResuming)
            {
                var search = Service.SearchAsync(Showing);
                UpdateSearchTextAsync().Go();
                board = await search;
            }
            _handedOff = true;
            await HandOver(this, isResuming ? null : new MatchMakedPageData(board!, Service.MatchId!));
        }
        catch (OperationCanceledException) { }
        catch (Exception error) when (!Dead)
        {
            if (error.Message != ErrorKeys.OnlineNoOpponentFound) LogManager.LogError($"Matchmaking: {error.Message}");
            await CloseAsync(error.Message == ErrorKeys.OnlineNoOpponentFound ? ErrorKeys.OnlineNoOpponentFound : ErrorKeys.OnlineBattleUnavailable);
        }
    }

    /// <summary>To both teams, or straight into a match that runs. The way back doesn't lead to the search.</summary>
    private static async Task HandOver(UIView search, MatchMakedPageData? found)
    {
        // The rules may lie over it.
        if (Navigation.CurrentView != search) await Navigation.NavigateBackToViewAsync(UIViewName.MatchMakingPopUp);
        if (found is null) await OpenMatch(search);
        else
        {
            await Navigation.NavigateBackFrom(search);
            await Navigation.NavigateToViewAsync(UIViewName.MatchMakedPage, found);
        }
        if (Navigation.CurrentView?.ViewName is UIViewName.GameplayScreen or UIViewName.MatchMakedPage) return;
        await Service.CancelAsync();
        OnlineBattleFlow.ShowError(ErrorKeys.OnlineBattleUnavailable);
    }

    /// <summary>Opens the battle's screen for the match that was joined.</summary>
    /// <param name="instead">The page that has done its work.</param>
    internal static Task OpenMatch(UIView instead) => Matches.BattleStart.Open(new GameplayData { LevelType = LevelType.Online, MatchId = Service.MatchId }, instead);

    private async Task UpdateSearchTextAsync()
    {
        for (var dots = 0; !_handedOff && Service.State is OnlineBattleState.Searching or OnlineBattleState.Joining or OnlineBattleState.WaitingForReady; dots = (dots + 1) % (MostDots + 1))
        {
            ShowState(dots);
            await Clock.Real.Delay(Dot, Showing);
        }
    }

    private void ShowState(int dots) => _txtState.Text = DynamicTexts.GetText("OnlineSearchingCountdown").TrimEnd('.', '…') + new string('.', dots);

    private void OnOnlineError(string key)
    {
        if (!_handedOff && !_cancelling && Service.State == OnlineBattleState.Failed) CloseAsync(ErrorKeys.OnlineBattleUnavailable).Go();
        // The line is lost while the match is being joined: nobody else tries to come back.
        else if (!_handedOff && Service.State == OnlineBattleState.Reconnecting) Service.RetryConnection();
    }

    /// <param name="reason">What the player reads; null when he has closed it himself.</param>
    private async Task CloseAsync(string? reason)
    {
        if (_cancelling || _handedOff) return;
        _cancelling = true;
        _btnCancel.Usable = false;
        await Service.CancelAsync();
        if (Navigation.CurrentView != this && !Dead) await Navigation.NavigateBackToViewAsync(UIViewName.MatchMakingPopUp);
        if (!Dead) await Navigation.NavigateBackFrom(this);
        if (reason is not null) OnlineBattleFlow.ShowError(reason);
    }
}
