using System.Collections.Concurrent;
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// What components draw on: the frame's canvas, already moved to the object's own units, and the opacity that all above hand down.
/// </summary>
public sealed class Sheet
{
    private static readonly SKSamplingOptions _smooth = new(SKFilterMode.Linear), _sharp = new(SKFilterMode.Nearest);
    [ThreadStatic] private static SKRoundRect? _corners;

    // Squares of one unit, for all sizes.
    private static readonly ConcurrentDictionary<(SKColor Upper, SKColor Lower), SKVertices> _fadings = [];
    private static readonly Func<(SKColor Upper, SKColor Lower), SKVertices> _makeFading = static colors =>
        SKVertices.CreateCopy(SKVertexMode.TriangleStrip, [new(0, 0), new(1, 0), new(0, 1), new(1, 1)], [colors.Upper, colors.Upper, colors.Lower, colors.Lower]);

    /// <summary>The canvas of this frame. What a component changes on it, it changes back.</summary>
    public Paper Canvas { get; internal set; } = null!;

    /// <summary>0 to 1; whoever draws applies it to his own paint.</summary>
    public float Alpha { get; internal set; } = 1;

    /// <summary>A rectangle with round corners that a picture shall fill instead of its own; null for all of it.</summary>
    internal (SKRect Area, float Radius)? Cut { get; set; }

    internal bool Turned => Matrix.M12 != 0 || Matrix.M21 != 0;

    /// <summary>From the object's units to the pixels of the window.</summary>
    public Matrix3x2 Matrix { get; internal set; } = Matrix3x2.Identity;

    /// <summary>Pixels in one unit here, for pictures that want to be sharp. What is squeezed for a moment counts in its full length.</summary>
    public float Density => MathF.Sqrt(MathF.Max(Matrix.M11 * Matrix.M11 + Matrix.M12 * Matrix.M12, Matrix.M21 * Matrix.M21 + Matrix.M22 * Matrix.M22));

    /// <summary>Opacity as Skia counts it.</summary>
    public byte AlphaByte => (byte)Math.Clamp((int)MathF.Round(Alpha * 255), 0, 255);

    /// <summary>Everything here is seen the other way round.</summary>
    internal bool IsMirrored => Matrix.GetDeterminant() < 0;

    /// <summary>Turns the object's own units round, so that letters can be read on a mirrored page.</summary>
    internal void Unmirror() => MoveTo(Matrix3x2.CreateScale(-1, 1) * Matrix);

    /// <summary>Moves the canvas to the units of an object.</summary>
    internal void MoveTo(Matrix3x2 matrix)
    {
        Matrix = matrix;
        Canvas.SetMatrix(ToSkia(matrix));
    }

    internal static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>
    /// Draws a picture made at so many pixels a unit. Where it stands upright at that size, it lies on whole pixels and stays as sharp as it is.
    /// </summary>
    public void DrawSharp(SKImage picture, SKRect area, float density)
    {
        var paint = Brush.Of(this);
        if (Turned || MathF.Abs(MathF.Abs(Matrix.M11) - density) > 0.001f || MathF.Abs(Matrix.M22 - density) > 0.001f)
        {
            Canvas.DrawImage(picture, area, _smooth, paint);
            return;
        }
        var corner = Vector2.Transform(new Vector2(area.Left, area.Top), Matrix);
        var clean = Canvas.Save();
        Canvas.SetMatrix(new SKMatrix(MathF.Sign(Matrix.M11), 0, MathF.Round(corner.X), 0, 1, MathF.Round(corner.Y), 0, 0, 1));
        Canvas.DrawImage(picture, 0, 0, _sharp, paint);
        Canvas.RestoreToCount(clean);
    }

    /// <summary>Fills a rectangle with a colour, or from one at its upper edge to another at its lower one.</summary>
    public void Fill(SKRect area, SKColor color, SKColor? lower = null)
    {
        if (lower is not { } other)
        {
            Canvas.DrawRect(area, Brush.Of(color.WithAlpha((byte)(color.Alpha * Alpha))));
            return;
        }
        // Corners that carry their colours take half the work of a gradient, and a third less than a picture of it.
        var clean = Canvas.Save();
        Canvas.Translate(area.Left, area.Top);
        Canvas.Scale(area.Width, area.Height);
        Canvas.DrawVertices(_fadings.GetOrAdd((color, other), _makeFading), SKRect.Create(1, 1), SKBlendMode.Dst, Brush.Of(this));
        Canvas.RestoreToCount(clean);
    }

    /// <summary>Lets only what lies within a rectangle with round corners be drawn from now on, or only what lies around it.</summary>
    internal void ClipRound(SKRect area, float radius, SKClipOperation operation = SKClipOperation.Intersect)
    {
        _corners ??= new SKRoundRect();
        _corners.SetRect(area, radius, radius);
        Canvas.ClipRoundRect(_corners, operation, antialias: true);
    }

    /// <summary>False when nothing of a rectangle in the object's units can be seen.</summary>
    public bool Sees(SKRect area) => !Canvas.QuickReject(area);
}
