/*
 * Maps the share of time that has passed to the share of the way travelled. At settles the ends,
 * Line and Hold, then splits the enum's number into a family and a way. In holds each family's
 * curve, and the way mirrors it in time and value.
 */
namespace Cowbell;

/// <summary>How a value travels from 0 to 1.</summary>
public enum Ease
{
    /// <summary>
    /// The order is part of the arithmetic in At: from SineIn on, families stand as In numbers
    /// them, each as in, out, in-out.
    /// </summary>
    Line, Hold,
    SineIn, SineOut, SineInOut,
    QuadIn, QuadOut, QuadInOut,
    CubicIn, CubicOut, CubicInOut,
    QuartIn, QuartOut, QuartInOut,
    QuintIn, QuintOut, QuintInOut,
    ExpoIn, ExpoOut, ExpoInOut,
    CircIn, CircOut, CircInOut,
    BackIn, BackOut, BackInOut,
    ElasticIn, ElasticOut, ElasticInOut,
    BounceIn, BounceOut, BounceInOut,
}

public static class Eases
{
    private const float Overshoot = 1.70158f;

    /// <summary>Where the value is when `u` of the way's time has passed.</summary>
    public static float At(this Ease ease, float u, float overshoot = Overshoot)
    {
        // Makes the ends exact: the ExpoIn formula alone would give about 0.001 at 0.
        if (u <= 0) return 0;
        if (u >= 1) return 1;
        if (ease == Ease.Line) return u;
        if (ease == Ease.Hold) return 0;
        // BackOut is 24 and SineIn 2, so 22 splits into family 7 and way 1.
        var (family, way) = Math.DivRem((int)ease - (int)Ease.SineIn, 3);
        return way switch
        {
            0 => In(family, u, overshoot),
            1 => 1 - In(family, 1 - u, overshoot),
            _ => u < 0.5f ? In(family, 2 * u, overshoot) / 2 : 1 - In(family, 2 - 2 * u, overshoot) / 2,
        };
    }

    // Every family is its way in; out and in-out are the same turned round.
    private static float In(int family, float u, float overshoot) => family switch
    {
        0 => 1 - MathF.Cos(u * MathF.PI / 2),
        1 => u * u,
        2 => u * u * u,
        3 => u * u * u * u,
        4 => u * u * u * u * u,
        5 => MathF.Pow(2, 10 * (u - 1)),
        6 => 1 - MathF.Sqrt(1 - u * u),
        7 => u * u * ((overshoot + 1) * u - overshoot),
        8 => -MathF.Pow(2, 10 * (u - 1)) * MathF.Sin((u - 1.075f) * 2 * MathF.PI / 0.3f),
        _ => 1 - BounceOut(1 - u),
    };

    private static float BounceOut(float u)
    {
        const float steep = 7.5625f;
        if (u < 1 / 2.75f) return steep * u * u;
        // The shifted u is also the last factor, so the distance from the arc's lowest point is
        // squared.
        if (u < 2 / 2.75f) return steep * (u -= 1.5f / 2.75f) * u + 0.75f;
        if (u < 2.5f / 2.75f) return steep * (u -= 2.25f / 2.75f) * u + 0.9375f;
        return steep * (u -= 2.625f / 2.75f) * u + 0.984375f;
    }
}
