using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Covers everything below it with a colour, apart from holes over chosen things. Taps pass only through the holes,
/// and only to the things that they are for; also when the colour can't be seen.
/// </summary>
public sealed class Tint : Element
{
    private static readonly SKPaint _cutting = new() { BlendMode = SKBlendMode.DstOut };

    private readonly List<Hole> _holes = [];

    public SKColor Color { get; set; } = new(0xA82A1B2E);

    /// <summary>Opens a hole with round corners around a thing; it follows the thing until <see cref="CloseAll"/>.</summary>
    /// <param name="margin">How much larger than the thing the hole is.</param>
    /// <param name="area">The hole in the thing's own units, where the thing is no element.</param>
    /// <param name="passes">False for what is only to be looked at.</param>
    public void Open(SceneObject thing, float margin = 0, float radius = 28, SKRect? area = null, bool passes = true) => _holes.Add(new Hole(thing, margin, radius, area, null) { Passes = passes });

    /// <summary>Opens a hole in the outline of a picture. Taps pass in its whole rectangle.</summary>
    public void OpenShape(Image picture) => _holes.Add(new Hole(picture.Object, 0, 0, null, picture));

    /// <summary>Leaves a thing as it is, whatever its outline: it is drawn once more above the colour.</summary>
    public void Raise(SceneObject thing) => _holes.Add(new Hole(thing, 8, 0, null, null) { IsRaised = true });

    public void CloseAll() => _holes.Clear();

    /// <summary>Whether taps reach a thing, or what it is a part of.</summary>
    public bool LetsThrough(SceneObject thing)
    {
        for (var part = thing; part is not null; part = part.Parent)
            if (_holes.Exists(hole => hole.Thing == part && hole.Passes)) return true;
        return false;
    }

    /// <summary>The thing that a tap at a pixel is let through to, or null.</summary>
    internal SceneObject? Through(Vector2 pixel)
    {
        foreach (var hole in _holes)
        {
            if (!hole.Thing.Active || !hole.Passes) continue;
            var place = hole.Thing.FromScreen(pixel);
            if (hole.Box.Contains(place.X, place.Y)) return hole.Thing;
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
        var color = Color.WithAlpha((byte)(Color.Alpha * sheet.Alpha));
        var (own, alpha) = (sheet.Matrix, sheet.Alpha);
        var clean = canvas.Save();
        foreach (var hole in _holes)
        {
            if (!hole.Thing.Active || hole.IsRaised) continue;
            sheet.MoveTo(hole.Thing.ToScreen);
            if (hole.Picture != null) canvas.ClipRect(hole.Box, SKClipOperation.Difference);
            else sheet.ClipRound(hole.Box, hole.Radius, SKClipOperation.Difference);
        }
        sheet.MoveTo(own);
        canvas.DrawRect(Area, Brush.Of(color));
        canvas.RestoreToCount(clean);

        // Around a picture the colour is laid apart, and the picture taken out of it.
        foreach (var hole in _holes)
        {
            if (hole.Picture is not { Active: true } picture) continue;
            canvas.Save();
            sheet.MoveTo(hole.Thing.ToScreen);
            canvas.ClipRect(hole.Box);
            canvas.SaveLayer(hole.Box, null);
            canvas.DrawPaint(Brush.Of(color));
            canvas.SaveLayer(hole.Box, _cutting);
            sheet.Alpha = 1;
            picture.DrawOn(sheet);
            sheet.Alpha = alpha;
            canvas.RestoreToCount(clean);
            sheet.MoveTo(own);
        }

        foreach (var hole in _holes)
            if (hole.IsRaised && hole.Thing.Active) Painter.Paint(sheet, hole.Thing, hole.Thing.Parent!.ToScreen, alpha);
    }

    private readonly record struct Hole(SceneObject Thing, float Margin, float Radius, SKRect? Area, Image? Picture)
    {
        public bool Passes { get; init; } = true;

        public bool IsRaised { get; init; }

        public SKRect Box
        {
            get
            {
                var area = Area ?? Element.Of(Thing)?.Area ?? SKRect.Empty;
                area.Inflate(Margin, Margin);
                return area;
            }
        }
    }
}
