namespace Cowbell;

/// <summary>A value that goes to its target in a line, counted in frames of sound.</summary>
internal struct Ramp(float value)
{
    private float _step;

    public float Value { get; private set; } = value;

    public float Target { get; private set; } = value;

    /// <summary>Frames until it has arrived.</summary>
    public int Left { get; private set; }

    public void To(float target, double seconds)
    {
        Target = target;
        Left = (int)(seconds * SoundClip.Rate);
        if (Left > 0) _step = (target - Value) / Left;
        else Value = target;
    }

    public void Advance(int frames)
    {
        if (Left == 0) return;
        Left = Math.Max(0, Left - frames);
        Value = Left == 0 ? Target : Value + _step * frames;
    }
}
