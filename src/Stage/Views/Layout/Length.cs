using System.Numerics;

namespace Cowbell;

/// <summary>How wide or high an element wants to be: so many units, a share of what is left, or as large as its content.</summary>
public readonly record struct Length(float? Units, float Share = 0)
{
    public static implicit operator Length(float units) => new(units);
}

/// <summary>Room inside an element's edges.</summary>
public readonly record struct Edges(float Top, float Right, float Bottom, float Left)
{
    public Edges(float all) : this(all, all, all, all) { }

    public Vector2 Size => new(Left + Right, Top + Bottom);

    /// <summary>How far the middle of the inner room lies from the middle of the whole.</summary>
    public Vector2 Shift => new((Left - Right) / 2, (Top - Bottom) / 2);
}

/// <summary>Where things stand in more room than they need: 0 is left and top, 1 is right and bottom; null is the container's own way.</summary>
public readonly record struct Align(float? X, float? Y);
