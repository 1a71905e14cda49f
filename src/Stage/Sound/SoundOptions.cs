using System.Numerics;

namespace Cowbell;

/// <summary>How a sound shall be played; what isn't given is as recorded.</summary>
public readonly record struct SoundOptions
{
    /// <summary>"SFX" where none is named.</summary>
    public string? Bus { get; init; }

    /// <summary>0 to 1.</summary>
    public float? Volume { get; init; }

    /// <summary>−1 left, 1 right.</summary>
    public float Pan { get; init; }

    /// <summary>Lowest and highest pitch; each play gets one between them. 2 is an octave up.</summary>
    public (float Low, float High)? Pitch { get; init; }

    /// <summary>Seconds until it begins.</summary>
    public double Delay { get; init; }

    /// <summary>Loops come in 0.1 s, all else at once.</summary>
    public double? FadeIn { get; init; }

    /// <summary>Second of the clip to begin at.</summary>
    public double From { get; init; }

    /// <summary>Sounds that were made as loops loop.</summary>
    public bool? Loop { get; init; }

    /// <summary>Which of the sound's takes to play; otherwise they take turns.</summary>
    public int? Take { get; init; }

    /// <summary>Any take, by chance.</summary>
    public bool AnyTake { get; init; }

    /// <summary>An object of the scene that it is heard from and moves with.</summary>
    public SceneObject? Follow { get; init; }

    /// <summary>A place beside <see cref="Follow"/>, in that object's units.</summary>
    public Vector2 Offset { get; init; }

    /// <summary>How far from the middle of the window it begins to get softer, and where it is gone, in units of its height of 1080. Without it distance doesn't matter.</summary>
    public (float Near, float Far)? Reach { get; init; }
}
