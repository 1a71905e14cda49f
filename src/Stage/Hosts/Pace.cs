using System.Diagnostics;

namespace Cowbell;

/// <summary>Keeps frames evenly apart: sleeps towards a fixed moment and spins the last bit, for sleeping alone comes late.</summary>
internal sealed class Pace
{
    private static readonly long _spin = Stopwatch.Frequency / 1000;

    private readonly long _length;
    private long _last = Stopwatch.GetTimestamp(), _next;

    /// <param name="refreshRate">Of the monitor; the frames follow it, or every second or third of its pictures, at about 60 a second.</param>
    public Pace(int refreshRate)
    {
        var rate = refreshRate < 30 ? 60 : refreshRate / Math.Max(1, Math.Round(refreshRate / 60.0));
        _length = (long)(Stopwatch.Frequency / rate);
        _next = _last + _length;
    }

    /// <summary>Seconds since it was asked the last time.</summary>
    public double Step()
    {
        var now = Stopwatch.GetTimestamp();
        var step = now - _last;
        _last = now;
        return step / (double)Stopwatch.Frequency;
    }

    /// <summary>Waits for the next frame's moment, or only until something has come for it; what comes at nearly the same time is taken together.</summary>
    public void WaitFor(Func<bool> hasCome)
    {
        var soonest = _last + _length / 3;
        for (long now; (now = Stopwatch.GetTimestamp()) < _next; Thread.Sleep(1))
            if (now >= soonest && hasCome()) return;
        _next = Math.Max(_next + _length, Stopwatch.GetTimestamp());
    }

    /// <summary>Waits for the next frame's moment; meanwhile it asks every now and then whether something happens.</summary>
    /// <param name="patience">So many seconds longer, unless something does.</param>
    public void Wait(Func<bool> happens, double patience)
    {
        var late = _next + (long)(patience * Stopwatch.Frequency);
        while (late - Stopwatch.GetTimestamp() > 3 * _spin)
        {
            Thread.Sleep(2);
            if (happens()) late = _next;
        }
        if (late > _next)
        {
            // Nobody sees whether such a frame comes a little early.
            _next = late + _length;
            return;
        }
        if (_next - Stopwatch.GetTimestamp() > 2 * _spin) Thread.Sleep(1);
        while (Stopwatch.GetTimestamp() < _next) Thread.SpinWait(20);
        // After a late frame the beat begins anew instead of hurrying after.
        _next = Math.Max(_next + _length, Stopwatch.GetTimestamp());
    }
}
