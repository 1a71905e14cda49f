namespace Cowbell;

/// <summary>How one piece of music gives way to the next; all times in seconds.</summary>
public readonly record struct MusicChange
{
    /// <summary>How long the old piece fades; 0 cuts it.</summary>
    public double Out { get; init; }

    /// <summary>How long the new one fades in.</summary>
    public double In { get; init; }

    /// <summary>From the moment at which the old piece begins to go to the first note of the new one; 0 lets them cross.</summary>
    public double Pause { get; init; }

    /// <summary>Where the new piece begins.</summary>
    public double From { get; init; }

    /// <summary>The new piece goes on where it was left, instead of <see cref="From"/>.</summary>
    public bool GoesOn { get; init; }

    /// <summary>Length of a bar: the old piece plays its bar to the end first.</summary>
    public double Bar { get; init; }

    /// <summary>The old piece plays to its own end first.</summary>
    public bool AtEnd { get; init; }
}

/// <summary>The one piece of music that plays. Changes are exact to the sample, whatever the frame rate.</summary>
public sealed class Music(Sounds sounds)
{
    private readonly Dictionary<string, double> _left = [];
    private (string Piece, PlayingSound Sound) _now, _before;

    /// <summary>The piece that plays or is about to; null in silence.</summary>
    public string? Piece => _now.Sound.IsPlaying ? _now.Piece : null;

    /// <summary>Goes over to another piece; the one that plays already plays on.</summary>
    public PlayingSound Play(string piece, in MusicChange change = default)
    {
        if (piece == Piece) return _now.Sound;
        var clip = sounds.Get(piece).Takes[0];
        // The sound card must not play on between the old piece's end and the new one's beginning.
        lock (sounds.Mixer.Gate)
        {
            var wait = Leave(change);
            var from = change.GoesOn ? _left.GetValueOrDefault(piece, change.From) : change.From;
            _now = (piece, sounds.Play(clip, new() { Bus = "Music", From = from, FadeIn = change.In, Delay = wait + change.Pause }));
            return _now.Sound;
        }
    }

    public void Stop(double fade = 0.2) => Leave(new() { Out = fade });

    /// <summary>Sends away what is heard and notes where it will have stopped.</summary>
    /// <returns>Seconds until it begins to go.</returns>
    private double Leave(in MusicChange change)
    {
        // A piece that still waits for its turn is passed over; the one before it is what is heard.
        if (_now.Sound.HasBegun) _before = _now;
        else _now.Sound.Stop(0);
        _now = default;
        if (!_before.Sound.IsPlaying) return 0;

        var (position, length) = (_before.Sound.Position, _before.Sound.Length);
        var wait = change.AtEnd ? length - position
            : change.Bar > 0 ? change.Bar - position % change.Bar
            : 0;
        _left[_before.Piece] = (position + wait + change.Out) % length;
        _before.Sound.Stop(change.Out, wait);
        return wait;
    }
}
