using System.Globalization;
using Cowbell.Game.Net;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.BattleView.Hud;

// What only a live match shows: who plays, and how much time there is.
public sealed partial class GameplayUIController
{
    private const long Hurry = 10;

    private Box _onlineTimerPanel = null!, _remainingEnemiesPanel = null!;
    private Image _speedLockPanel = null!;
    private Label _txtMatchTimer = null!, _txtTurnTimer = null!, _txtPlayerName = null!, _txtOpponentName = null!;
    private long _turnEnd, _shownTime;

    protected override void Update()
    {
        if (_data is null || !View.IsOnline) return;
        var online = OnlineBattleService.Instance;
        if (online.ServerNow == _shownTime) return;
        _shownTime = online.ServerNow;
        var (match, turn) = (Left(online.Latest?.MatchEndTs ?? 0), Left(_turnEnd));
        _txtMatchTimer.Text = string.Create(CultureInfo.InvariantCulture, $"{match / 60:00}:{match % 60:00}");
        _txtTurnTimer.Text = turn.ToString(CultureInfo.InvariantCulture);
        _txtTurnTimer.Tone = Stage.Views.Style.Tones[turn <= Hurry ? "pomegranate" : "aubergine"];

        long Left(long end) => Math.Max(0, end - _shownTime);
    }

    private void ConfigureOnline()
    {
        var isOnline = View.IsOnline;
        _onlineTimerPanel.Object.Shown = _txtTurnTimer.Object.Shown = _txtPlayerName.Object.Shown = _txtOpponentName.Object.Shown = isOnline;
        _remainingEnemiesPanel.Object.Shown = !isOnline;
        if (!isOnline) return;
        var online = OnlineBattleService.Instance;
        var (players, own) = (online.Latest?.Players ?? online.Bootstrap?.Players ?? [], GameServerManager.Instance.Session?.UserId);
        _txtPlayerName.Text = players.Find(player => player.UserId == own)?.Name ?? "";
        _txtOpponentName.Text = players.Find(player => player.UserId != own)?.Name ?? "";
    }
}
