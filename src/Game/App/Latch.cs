namespace Cowbell.Game.App;

/// <summary>
/// Shut for as long as anybody holds it. Whoever takes hold names a token, as a rule his <c>Showing</c>:
/// with its end he has let go, whatever went wrong meanwhile.
/// </summary>
public sealed class Latch
{
    private readonly List<Grip> _grips = [];

    public bool Shut
    {
        get
        {
            _grips.RemoveAll(static grip => grip.Over);
            return _grips.Count > 0;
        }
    }

    /// <summary>Holds it until the result is disposed, the token ends, or the time is over.</summary>
    public IDisposable Hold(CancellationToken until, double? seconds = null)
    {
        var clock = Clock.Frame;
        var grip = new Grip(clock, seconds is { } limit ? clock.Now + Clock.Ticks(limit) : long.MaxValue, until);
        _grips.Add(grip);
        return grip;
    }

    /// <summary>Opens it, whoever holds it: everything begins anew.</summary>
    public void Free() => _grips.Clear();

    private sealed class Grip(Clock clock, long end, CancellationToken until) : IDisposable
    {
        private bool _released;

        public bool Over => _released || until.IsCancellationRequested || clock.Now >= end;

        public void Dispose() => _released = true;
    }
}
