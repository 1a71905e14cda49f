/*
 * Keeps the server's last count of timed orbs and works out from it, at each reading, how many
 * have been added since, without changing the stored status.
 */
namespace Cowbell.Game.Services.Orbs;

// The orbs that come by themselves, as the server counts them. Between its answers they are reckoned on.
public sealed partial class OrbController
{
    private TimedOrbStatus? _timed;
    private double _timedClockOffset;

    public bool HasTimedStatus => _timed is not null;

    public int TimedCharges => SettleTimed().Charges;

    public int TimedMaxCharges => _timed?.MaxCharges ?? 0;

    public long TimedSecondsUntilNext => Math.Max(0, SettleTimed().NextChargeAt - ServerNow);

    private long ServerNow => (long)(Clock.Real.Time + _timedClockOffset);

    public void ApplyTimed(TimedOrbStatus? status)
    {
        _timed = status;
        if (status is not null) _timedClockOffset = status.ServerTime - Clock.Real.Time;
        Stage.Messages.Send(new TimedOrbUpdated());
        Door.Refresh();
    }

    /// <summary>
    /// Full, or without a next time or interval, nothing is due and the time is 0. Otherwise the
    /// charge due at NextChargeAt counts too, hence the + 1: with 1 of 5, next at 100, interval 60
    /// and now 230, 130 / 60 + 1 = 3 are gained, giving 4 and the next at 280.
    /// </summary>
    private (int Charges, long NextChargeAt) SettleTimed()
    {
        if (_timed is not { } status) return default;
        if (status.Charges >= status.MaxCharges || status is not { NextChargeAt: > 0, IntervalSeconds: > 0 }) return (Math.Min(status.Charges, status.MaxCharges), 0);
        if (ServerNow < status.NextChargeAt) return (status.Charges, status.NextChargeAt);
        var gained = (ServerNow - status.NextChargeAt) / status.IntervalSeconds + 1;
        return status.Charges + gained < status.MaxCharges ? ((int)(status.Charges + gained), status.NextChargeAt + status.IntervalSeconds * gained) : (status.MaxCharges, 0);
    }
}
