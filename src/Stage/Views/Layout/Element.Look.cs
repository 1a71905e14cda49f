using System.Numerics;
using SkiaSharp;

namespace Cowbell;

// What an element shows of itself: the look behind its children, and the ink that texts on it take.
public abstract partial class Element
{
    private static readonly Tone _bare = new() { Base = TextColors.Cream, Ink = TextColors.Cream };
    private static readonly SKSamplingOptions _smooth = new(SKFilterMode.Linear);

    public Skin? Look { get; set; }

    /// <summary>Colours the look; without one it has its own.</summary>
    public Tone? Tone { get; set; }

    /// <summary>The colour of all texts on it that name none.</summary>
    public Hue? Ink { get; set; }

    /// <summary>Cuts off what sticks out, for the eye and for the finger.</summary>
    public bool Clip { get; set; }

    /// <summary>What is going on with the control that this belongs to.</summary>
    public virtual LookState State => Ground?.State ?? LookState.None;

    /// <summary>The element that this one lies on.</summary>
    internal Element? Ground => Object.Parent is { } parent ? Of(parent) : null;

    /// <summary>The colour that a text here takes: named by somebody above it, or readable on the nearest look.</summary>
    protected SKColor InkHere
    {
        get
        {
            for (var place = this; place != null; place = place.Ground)
            {
                if (place.Ink is { } ink) return ink.In(place.ToneHere);
                if (place.Look is { } look) return look.Ink?.In(look.Tone) ?? look.ToneIn(place.State, place.Tone).Ink;
            }
            return TextColors.Cream;
        }
    }

    /// <summary>The tone of the nearest look.</summary>
    protected Tone ToneHere
    {
        get
        {
            for (var place = this; place != null; place = place.Ground)
                if (place.Look is { } look) return look.ToneIn(place.State, place.Tone);
            return _bare;
        }
    }

    protected override void Draw(Sheet sheet)
    {
        if (Look is { } look) DrawLook(sheet, look, Area, Tone);
        if (!Clip) return;
        sheet.Canvas.Save();
        sheet.Canvas.ClipRect(Area, antialias: true);
    }

    protected override void DrawOver(Sheet sheet)
    {
        if (Clip) sheet.Canvas.Restore();
    }

    /// <summary>Draws a look into a rectangle in the element's units.</summary>
    protected void DrawLook(Sheet sheet, Skin look, SKRect area, Tone? tone, float shown = 1)
    {
        var seen = area;
        seen.Inflate(look.Reach, look.Reach);
        if (area.Width < 1 || area.Height < 1 || !sheet.Sees(seen)) return;
        var state = State;
        if (look.Flat is { } fill)
        {
            var inked = look.ToneIn(state, tone);
            area.Left = area.Right - area.Width * Math.Min(shown, 1);
            sheet.Fill(area, fill.Upper.In(inked), fill.Lower?.In(inked));
            return;
        }
        var density = RestingDensity(sheet);
        var picture = SkinPictures.Instance.Get(look, look.ToneIn(state, tone), state, area.Size, density);
        seen = SKRect.Create(seen.Left, seen.Top, picture.Width / density, picture.Height / density);
        if (shown >= 1) sheet.DrawSharp(picture, seen, density);
        else DrawFromRight(sheet, picture, seen, area, density, shown);
    }

    /// <summary>The least of a bar that is seen, of its height: little looks like little, and isn't nothing.</summary>
    private const float Sliver = 0.2f;

    // A bar keeps its round end: the left end is drawn where the rest stops. Where there is no room for both ends, they are narrower.
    private static void DrawFromRight(Sheet sheet, SKImage picture, SKRect whole, SKRect area, float density, float shown)
    {
        var cap = Math.Min(area.Height, area.Width / 2);
        var width = Math.Max(area.Width * shown, area.Height);
        var cut = area.Right - width + Math.Min(cap, width / 2);
        var end = area.Left + Math.Min(cap, width / 2);
        var squeeze = Math.Clamp(area.Width * shown / area.Height, Sliver, 1);
        var paint = Brush.Of(sheet);
        Part(cut, whole.Right, 0);
        Part(whole.Left, end, cut - end);

        void Part(float from, float to, float shift)
        {
            var source = new SKRect((from - whole.Left) * density, 0, (to - whole.Left) * density, picture.Height);
            sheet.Canvas.DrawImage(picture, source, new SKRect(Squeeze(from + shift), whole.Top, Squeeze(to + shift), whole.Bottom), _smooth, paint);
        }

        float Squeeze(float x) => area.Right - (area.Right - x) * squeeze;
    }

    // While something grows or shrinks for a moment, it is drawn from the picture of its resting size.
    private float RestingDensity(Sheet sheet)
    {
        var resting = Canvas.ScaleOf(Stage.Screen);
        var now = sheet.Density;
        while (now > resting * 1.3f) resting *= 1.5f;
        return resting;
    }
}
