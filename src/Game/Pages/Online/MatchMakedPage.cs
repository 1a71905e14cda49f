/*
 * Presents the two players of a found match, counts down from three and then opens the battle.
 * Init starts one asynchronous run that fills both panels, fades the caption into the teams and
 * looks after each second whether the match still stands. The service's error event can end the
 * page from outside that run, so both ways out meet in LeaveFailedMatchAsync.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.Pages.Online;

/// <summary>A match that has been found.</summary>
public sealed record MatchMakedPageData(OnlineEnvelope Bootstrap, string? MatchId);

/// <summary>Both teams, for a few seconds; then the battle begins.</summary>
public sealed class MatchMakedPage : UIView<MatchMakedPageData>
{
    private const double Caption = 1, Reveal = 0.3, Second = 1;
    private const int Countdown = 3;

    private OnlineTeamPanel _playerTeam = null!, _opponentTeam = null!;
    private FigureGroup _heroes = null!;
    private Box _teamsPanel = null!;
    private Label _txtOpponentFound = null!, _txtState = null!;
    /// <summary>
    /// Set by the first failure and not cleared here: the countdown and the error event may both
    /// notice the same loss, and one message and one return are enough.
    /// </summary>
    private bool _leaving;

    private static OnlineBattleService Service => OnlineBattleService.Instance;

    public override void Init()
    {
        _txtOpponentFound.Text = DynamicTexts.GetText("OnlineOpponentFound");
        _teamsPanel.Object.Opacity = 0;
        ShowMatchAsync().Go();
    }

    /// <summary>
    /// Empty, so that a request to go back or home can't take the player out of the countdown.
    /// </summary>
    public override void RequestNavigateBack() { }

    public override void RequestNavigateHome() { }

    protected override void Enabled()
    {
        base.Enabled();
        Service.ErrorReceived += OnOnlineError;
    }

    protected override void Disabled()
    {
        if (OnlineBattleService.TryGetInstance is { } service) service.ErrorReceived -= OnOnlineError;
        base.Disabled();
    }

    /// <summary>
    /// The service is shared, so its state alone isn't enough: it may already hold another match
    /// than the one this page was opened with.
    /// </summary>
    private bool IsLost => Service.State is OnlineBattleState.Cancelled or OnlineBattleState.Failed || Service.MatchId != Data.MatchId;

    private async Task ShowMatchAsync()
    {
        var (players, own) = (Data.Bootstrap.Players ?? [], GameServerManager.Instance.Session?.UserId);
        // The opponent is the first player whose id differs from the session's. A missing list
        // counts as empty; then both are null and the page leaves.
        var (self, other) = (players.Find(player => player.UserId == own), players.Find(player => player.UserId != own));
        if (self is null || other is null || IsLost)
        {
            await LeaveFailedMatchAsync();
            return;
        }
        _playerTeam.SetData(self);
        _opponentTeam.SetData(other);
        _heroes.Show(new[] { self, other }.Select(static player => player.Characters?.FirstOrDefault()?.GetCharacterData()).OfType<CharacterData>(), "Ready");

        await Clock.Frame.Delay(Caption, Showing);
        // One value drives both fades: at 0.25 the teams stand at 0.25 and the caption at 0.75.
        await this.Tween(static (page, shown) => (page._teamsPanel.Object.Opacity, page._txtOpponentFound.Object.Opacity) = (shown, 1 - shown), 0, 1, Reveal, Ease.Line).With(Showing);
        for (var left = Countdown; left > 0; left--)
        {
            _txtState.Text = DynamicTexts.GetText("OnlineMatchStarting").WithParam(left);
            await Clock.Frame.Delay(Second, Showing);
            // Asked after the wait, so a match lost during the last second doesn't open a battle.
            if (!IsLost) continue;
            await LeaveFailedMatchAsync();
            return;
        }
        await MatchMakingPopUp.OpenMatch(this);
    }

    private void OnOnlineError(string key)
    {
        // Reconnecting doesn't count as lost in IsLost, so the countdown goes on while the line is
        // tried again.
        if (Service.State == OnlineBattleState.Failed) LeaveFailedMatchAsync().Go();
        else if (Service.State == OnlineBattleState.Reconnecting) Service.RetryConnection();
    }

    private async Task LeaveFailedMatchAsync()
    {
        if (_leaving) return;
        _leaving = true;
        OnlineBattleFlow.ShowError(ErrorKeys.OnlineMatchUnavailable);
        await OnlineBattleFlow.ReturnToTeamSelectionAsync();
    }
}
