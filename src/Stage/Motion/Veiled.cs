using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A figure through which one sees, or that has another look, as a picture in the graphics card: so it changes as one. A layer would hold up all that
/// was drawn before it, and would be made anew for each part of the window; this is drawn again only once the figure has moved.
/// </summary>
internal sealed class Veiled : IDisposable
{
    // Whoever breathes doesn't change their places, and whoever moves takes the pixels of one that is no longer used.
    private const int Step = 64, Most = 2048;

    private static readonly SKSamplingOptions _sharp = new(SKFilterMode.Nearest);

    // Nothing is drawn here: it only tells whether a figure looks as it did.
    [ThreadStatic] private static SKNoDrawCanvas? _blind;
    [ThreadStatic] private static Traces? _traces;
    [ThreadStatic] private static Sheet? _sheet;

    private SKSurface? _surface;
    private SKImage? _picture;
    private SKSizeI _size;
    private ulong _look;

    /// <summary>Draws it with a paint that fades it or changes its colours. False when it is too large for this.</summary>
    /// <param name="body">Draws the figure as always.</param>
    public bool Draw(Sheet sheet, GRContext graphics, SKRect bounds, SKPaint veil, Action<Sheet> body)
    {
        var matrix = sheet.Matrix;
        var area = SKRectI.Ceiling(Sheet.ToSkia(matrix).MapRect(bounds), outwards: true);
        area = new SKRectI(RoundDown(area.Left), RoundDown(area.Top), RoundDown(area.Right + Step - 1), RoundDown(area.Bottom + Step - 1));
        if (area.Width > Most || area.Height > Most) return false;
        matrix.M31 -= area.Left;
        matrix.M32 -= area.Top;
        var look = Look(body, matrix);
        if (_picture is null || look != _look)
        {
            _picture?.Dispose();
            _picture = null;
            // Who moves keeps his surface: each new one leaves a kilobyte behind.
            if (_surface is null || _size != area.Size)
            {
                _surface?.Dispose();
                _surface = SKSurface.Create(graphics, budgeted: true, new SKImageInfo(area.Width, area.Height, SKColorType.Rgba8888));
                _size = area.Size;
            }
            if (_surface is null) return false;
            var canvas = _surface.Canvas;
            canvas.Clear();
            Draw(body, canvas, matrix, null);
            (_picture, _look) = (_surface.Snapshot(), look);
        }
        var clean = sheet.Canvas.Save();
        sheet.Canvas.ResetMatrix();
        sheet.Canvas.DrawImage(_picture, area.Left, area.Top, _sharp, veil);
        sheet.Canvas.RestoreToCount(clean);
        return true;
    }

    public void Dispose()
    {
        _picture?.Dispose();
        _surface?.Dispose();
        (_picture, _surface) = (null, null);
    }

    private static int RoundDown(int pixel) => (int)MathF.Floor(pixel / (float)Step) * Step;

    private static ulong Look(Action<Sheet> body, in Matrix3x2 matrix)
    {
        _traces ??= new Traces();
        _traces.Turn(null);
        Draw(body, _blind ??= new SKNoDrawCanvas(Most, Most), matrix, _traces);
        return _traces.Sum;
    }

    private static void Draw(Action<Sheet> body, SKCanvas canvas, in Matrix3x2 matrix, Traces? traces)
    {
        _sheet ??= new Sheet { Canvas = new Paper(canvas) };
        _sheet.Canvas.Use(canvas, traces);
        _sheet.Alpha = 1;
        var clean = canvas.Save();
        _sheet.MoveTo(matrix);
        body(_sheet);
        canvas.RestoreToCount(clean);
    }
}
