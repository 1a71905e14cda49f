/*
 * Keeps the match clock, the turn clock and the player names up to date. Update does nothing until
 * Initialize has set the battle data, then asks the match kind for the time left and rewrites a
 * label only when its number changes. SwitchTurn supplies the end of the turn, and ConfigureOnline
 * fills in the names once, during Initialize.
 */
using System.Globalization;
using Cowbell.Game.Net;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.BattleView.Hud;

// How much time there is, and what else only a live match shows: who plays.
public sealed partial class GameplayUIController
{
    private const long Hurry = 10;

    private Box _onlineTimerPanel = null!, _remainingEnemiesPanel = null!;
    private Image _speedLockPanel = null!;
    private Label _txtMatchTimer = null!, _txtTurnTimer = null!, _txtPlayerName = null!, _txtOpponentName = null!;
    /// <summary>
    /// The clamped turn time is never below 0, so -1 makes sure the first value is written.
    /// </summary>
    private long _turnEnd, _shownTime = -1, _shownTurn = -1;

    protected override void Update()
    {
        if (_data is null) return;
        var left = View.Kind.GetTimeLeft(_data);
        // At its place stands how many are left, where no clock runs.
        _onlineTimerPanel.Object.Shown = left is not null;
        _remainingEnemiesPanel.Object.Shown = left is null && !View.IsOnline;
        var hasTurns = View.IsOnline && left is not null && _turnEnd > 0;
        _txtTurnTimer.Object.Shown = hasTurns;
        if (left is not { } match) return;
        // 125 seconds read 02:05.
        if (match != _shownTime) _txtMatchTimer.Text = string.Create(CultureInfo.InvariantCulture, $"{match / 60:00}:{match % 60:00}");
        _shownTime = match;
        if (!hasTurns) return;
        // Counted against the server's time, and held at 0 once the end has passed.
        var turn = Math.Max(0, _turnEnd - OnlineBattleService.Instance.ServerNow);
        if (turn == _shownTurn) return;
        _shownTurn = turn;
        _txtTurnTimer.Text = turn.ToString(CultureInfo.InvariantCulture);
        _txtTurnTimer.Tone = Stage.Views.Style.Tones[turn <= Hurry ? "pomegranate" : "aubergine"];
    }

    private void ConfigureOnline()
    {
        var isOnline = View.IsOnline;
        _txtPlayerName.Object.Shown = _txtOpponentName.Object.Shown = isOnline;
        if (!isOnline) return;
        var online = OnlineBattleService.Instance;
        // The latest state goes before the bootstrap; with neither, both names stay empty.
        var (players, own) = (online.Latest?.Players ?? online.Bootstrap?.Players ?? [], GameServerManager.Instance.Session?.UserId);
        _txtPlayerName.Text = players.Find(player => player.UserId == own)?.Name ?? "";
        _txtOpponentName.Text = players.Find(player => player.UserId != own)?.Name ?? "";
    }
}
