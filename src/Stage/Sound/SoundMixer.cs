namespace Cowbell;

/// <summary>Adds up all that plays. Whoever needs samples pulls them; it allocates nothing then, so no garbage collection is ever its fault.</summary>
public sealed class SoundMixer
{
    private const int Block = 256;

    private readonly List<SoundVoice> _voices = [];
    private readonly SoundBus[] _buses;

    public SoundMixer() => _buses = [new("Music", Gate), new("SFX", Gate), new("Battle", Gate)];

    /// <summary>Held for a moment by whoever changes or reads what plays.</summary>
    internal Lock Gate { get; } = new();

    /// <summary>How many sounds play or wait to begin.</summary>
    public int Playing
    {
        get { lock (Gate) return _voices.Count(voice => voice.Clip != null); }
    }

    public SoundBus Bus(string name) =>
        Array.Find(_buses, bus => bus.Name == name) ?? throw new ArgumentException($"There is no sound bus '{name}', only {string.Join(", ", _buses.Select(bus => bus.Name))}.");

    /// <summary>Starts a clip on an idle voice, or on a new one.</summary>
    public PlayingSound Play(SoundClip clip, in SoundOptions options = default)
    {
        var bus = Bus(options.Bus ?? "SFX");
        lock (Gate)
        {
            var voice = _voices.Find(static voice => voice.Clip is null);
            if (voice is null) _voices.Add(voice = new());
            voice.Start(clip, bus, options);
            return new(this, voice);
        }
    }

    /// <summary>Makes the next samples, left and right in turn.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (Gate)
            for (var at = 0; at < output.Length; at += 2 * Block)
                Step(output.Slice(at, Math.Min(2 * Block, output.Length - at)), Math.Min(Block, (output.Length - at) / 2));
        foreach (ref var x in output) x = Bend(x);
    }

    /// <summary>Lets time pass unheard.</summary>
    public void Skip(int frames)
    {
        lock (Gate) Step([], frames);
    }

    private void Step(Span<float> output, int frames)
    {
        foreach (var bus in _buses) bus.Advance(frames);
        foreach (var voice in _voices)
            if (voice.Clip != null) voice.Play(output, frames);
    }

    // Too much at once gets denser, not torn.
    private static float Bend(float x)
    {
        var size = Math.Abs(x);
        return size <= 0.7f ? x : MathF.CopySign(0.7f + 0.28f * MathF.Tanh((size - 0.7f) / 0.28f), x);
    }
}
