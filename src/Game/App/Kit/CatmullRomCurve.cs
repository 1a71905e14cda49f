using System.Numerics;

namespace Cowbell.Game.App.Kit;

/// <summary>Where a thing that flies in a curve passes between two places.</summary>
public static class CatmullRomCurve
{
    /// <param name="bottomCurve">Sideways first, then up or down; else the other way round.</param>
    /// <param name="curveFactor">How far into the corner it goes; 1 is the straight line.</param>
    public static Vector2 GetMiddlePoint(Vector2 p1, Vector2 p2, bool bottomCurve, float curveFactor)
    {
        var (near, far) = (1 / (curveFactor + 1), curveFactor / (curveFactor + 1));
        return bottomCurve
            ? new(p1.X * near + p2.X * far, p2.Y * near + p1.Y * far)
            : new(p2.X * near + p1.X * far, p1.Y * near + p2.Y * far);
    }
}
