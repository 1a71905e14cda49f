using System.Numerics;

namespace Cowbell;

/// <summary>How an element comes into view: from these values to rest.</summary>
public sealed class Entrance
{
    public string Name { get; init; } = "";

    public float Time { get; init; } = 0.3f;

    public Ease Ease { get; init; } = Ease.QuadOut;

    /// <summary>One number, or one for each side.</summary>
    public Vector2 Scale { get; init; } = Vector2.One;

    public float Opacity { get; init; } = 1;

    public float X { get; init; }

    public float Y { get; init; }

    public float Rotate { get; init; }
}
