using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Covers everything below it with a colour, apart from holes over chosen things. Taps pass only through the holes,
/// and only to the things that they are for; also when the colour can't be seen.
/// </summary>
public sealed class Tint : Element
{
    private readonly List<Hole> holes = [];

    public SKColor Color { get; set; } = new(0xA82A1B2E);

    /// <summary>Opens a hole around a thing; it follows the thing until <see cref="Close"/>.</summary>
    /// <param name="margin">How much larger than the thing the hole is.</param>
    /// <param name="radius">Of its corners.</param>
    /// <param name="area">The hole in the thing's own units, where the thing is no element.</param>
    public void Open(SceneObject thing, float margin = 0, float radius = 28, SKRect? area = null) => holes.Add(new Hole(thing, margin, radius, area));

    public void Close(SceneObject thing) => holes.RemoveAll(hole => hole.Thing == thing);

    public void CloseAll() => holes.Clear();

    /// <summary>The thing that a tap at a pixel is let through to, or null.</summary>
    internal SceneObject? Through(Vector2 pixel)
    {
        foreach (var hole in holes)
        {
            if (!hole.Thing.Active) continue;
            var place = hole.Thing.FromScreen(pixel);
            if (hole.Box.Rect.Contains(place.X, place.Y)) return hole.Thing;
        }
        return null;
    }

    internal override bool Catches => true;

    protected override Vector2 MeasureContent(Vector2 room) => Vector2.Zero;

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        if (Color.Alpha == 0) return;
        var canvas = sheet.Canvas;
        var clean = canvas.Save();
        var own = canvas.TotalMatrix;
        foreach (var hole in holes)
        {
            if (!hole.Thing.Active) continue;
            var matrix = hole.Thing.ToScreen;
            canvas.SetMatrix(new SKMatrix(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1));
            using var box = hole.Box;
            canvas.ClipRoundRect(box, SKClipOperation.Difference, antialias: true);
        }
        canvas.SetMatrix(own);
        canvas.DrawRect(Area, Brush.Of(Color.WithAlpha((byte)(Color.Alpha * sheet.Alpha))));
        canvas.RestoreToCount(clean);
    }

    private readonly record struct Hole(SceneObject Thing, float Margin, float Radius, SKRect? Area)
    {
        public SKRoundRect Box
        {
            get
            {
                var area = Area ?? Element.Of(Thing)?.Area ?? SKRect.Empty;
                area.Inflate(Margin, Margin);
                return new SKRoundRect(area, Radius);
            }
        }
    }
}
