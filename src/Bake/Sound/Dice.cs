namespace Cowbell.Bake.Sound;

/// <summary>All chance in sounds: the same seed rolls the same numbers on every computer.</summary>
struct Dice(uint seed)
{
    private uint _state = seed;

    public uint Next() => _state = _state * 1664525 + 1013904223;

    /// <summary>From −1 to 1.</summary>
    public double Swing() => (Next() >> 8) / 8388608.0 - 1;
}
