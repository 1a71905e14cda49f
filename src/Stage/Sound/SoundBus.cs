namespace Cowbell;

/// <summary>A group of sounds with one volume: music, effects, battle.</summary>
public sealed class SoundBus
{
    /// <summary>From here down nothing is heard.</summary>
    public const float Silence = -80;

    private const double DuckDown = 0.2, DuckUp = 0.8;

    private readonly Lock _gate;
    private readonly List<Ducking> _duckings = [];
    private Ramp _volume = new(0), _duck = new(0);

    internal SoundBus(string name, Lock gate) => (Name, _gate) = (name, gate);

    public string Name { get; }

    /// <summary>Volume in dB; 0 is as recorded, −80 silent.</summary>
    public float Decibels
    {
        get { lock (_gate) return _volume.Value; }
        set => Fade(value, 0);
    }

    internal float Gain { get; private set; } = 1;

    /// <summary>Moves the volume in real time, from wherever it is.</summary>
    public void Fade(float decibels, double seconds)
    {
        lock (_gate) _volume.To(decibels, seconds);
    }

    /// <summary>Lowers the bus for as long as the result is not disposed, so that something else is heard. Of several, the lowest counts.</summary>
    public IDisposable Duck(float decibels)
    {
        var ducking = new Ducking(this, decibels);
        lock (_gate)
        {
            _duckings.Add(ducking);
            Settle();
        }
        return ducking;
    }

    internal void Advance(int frames)
    {
        _volume.Advance(frames);
        _duck.Advance(frames);
        var sum = _volume.Value + _duck.Value;
        Gain = sum <= Silence ? 0 : MathF.Pow(10, sum / 20);
    }

    private void Settle()
    {
        var lowest = 0f;
        foreach (var ducking in _duckings) lowest = Math.Min(lowest, ducking.Decibels);
        if (lowest != _duck.Target) _duck.To(lowest, lowest < _duck.Value ? DuckDown : DuckUp);
    }

    private sealed class Ducking(SoundBus bus, float decibels) : IDisposable
    {
        public float Decibels => decibels;

        public void Dispose()
        {
            lock (bus._gate)
            {
                bus._duckings.Remove(this);
                bus.Settle();
            }
        }
    }
}
