namespace Cowbell;

/// <summary>A sound of the game by its name, with its takes: the same thing heard a little differently each time.</summary>
public sealed class Sound
{
    private const int MostAtOnce = 3;
    private static readonly long _atOnce = Clock.Ticks(0.1);

    // Alone as it was made, the second 8 dB softer, the third 12.
    private static readonly float[] _loudness = [1, 0.4f, 0.25f];

    private readonly long[] _starts = new long[MostAtOnce];
    private int _next;

    public Sound(string name, IReadOnlyList<SoundClip> takes)
    {
        (Name, Takes) = (name, takes);
        Array.Fill(_starts, long.MinValue / 2);
    }

    public string Name { get; }

    public IReadOnlyList<SoundClip> Takes { get; }

    /// <summary>Brings the files into memory, so that the first note doesn't wait for the disk.</summary>
    internal void ReadAhead()
    {
        foreach (var take in Takes) take.ReadAhead();
    }

    internal SoundClip NextTake() => Takes[_next++ % Takes.Count];

    /// <summary>How loud a copy that begins now may be: three shields aren't louder than an explosion.</summary>
    /// <returns>Null for the fourth within a tenth of a second, which is left out.</returns>
    internal float? Begin(long now)
    {
        var oldest = 0;
        var close = 0;
        for (var i = 0; i < _starts.Length; i++)
        {
            if (_starts[i] < _starts[oldest]) oldest = i;
            if (Math.Abs(now - _starts[i]) < _atOnce) close++;
        }
        if (close == MostAtOnce) return null;
        _starts[oldest] = now;
        return _loudness[close];
    }
}
