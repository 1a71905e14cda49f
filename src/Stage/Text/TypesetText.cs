using SkiaSharp;

namespace Cowbell;

/// <summary>Draws an inline picture into its box.</summary>
public delegate void TextPicture(SKCanvas canvas, string name, SKRect box, float opacity);

/// <summary>A text set into lines: how large it is, and its drawing, which allocates nothing. It never changes.</summary>
public sealed partial class TypesetText
{
    [ThreadStatic] private static SKPaint? _paint;

    private readonly TextAlign _align;
    private readonly TextLine[] _lines;
    private readonly InkLayer[] _layers;
    private readonly (string Name, SKRect Box)[] _pictures;

    internal TypesetText(float width, float height, bool rightToLeft, TextAlign align, TextLine[] lines, TextStep[] steps, InkLayer[] layers, (string, SKRect)[] pictures)
    {
        (Width, Height, RightToLeft, _align, _lines, _steps, _layers, _pictures) = (width, height, rightToLeft, align, lines, steps, layers, pictures);
    }

    public float Width { get; }
    public float Height { get; }
    public int LineCount => _lines.Length;

    /// <summary>From the top to the first line's baseline.</summary>
    public float Baseline => _lines.Length == 0 ? 0 : _lines[0].Baseline;

    /// <summary>Whether the next letter stands to the left: then the left arrow key goes forwards.</summary>
    public bool RightToLeft { get; }

    public bool HasPictures => _pictures.Length > 0;

    /// <summary>Whether words were left out for "…".</summary>
    public bool IsCut { get; internal set; }

    /// <summary>Whether a word was too long for its line.</summary>
    internal bool BreaksWord
    {
        get
        {
            for (var i = 1; i < _lines.Length; i++)
                if (_lines[i].First is > 0 and var first && char.IsLetterOrDigit(_steps[first].Letter) && char.IsLetterOrDigit(_steps[first - 1].Letter)) return true;
            return false;
        }
    }

    /// <summary>What a reader finds: without tags, with Persian digits, as far as it was not cut.</summary>
    public override string ToString() => string.Concat(_steps.Where(x => x.Source >= 0 && x.Letter != '\u200B').Select(x => x.Letter));

    /// <summary>Where the text's upper left corner lies in a box: at its side, and in the middle of its height.</summary>
    public SKPoint PlaceIn(SKRect box) => new(
        _align switch { TextAlign.Right => box.Right - Width, TextAlign.Center => box.MidX - Width / 2, _ => box.Left },
        box.MidY - Height / 2);

    /// <summary>All that is drawn of it in a box.</summary>
    internal SKRect InkIn(SKRect box)
    {
        var place = PlaceIn(box);
        var margin = _lines.Length == 0 ? 0 : _lines[0].Height / 2;
        return new SKRect(place.X - margin, place.Y - margin, place.X + Width + margin, place.Y + Height + margin);
    }

    public void Draw(SKCanvas canvas, SKRect box, float opacity = 1, TextPicture? picture = null)
    {
        var place = PlaceIn(box);
        var paint = _paint ??= new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round };
        for (int start = 0, end; start < _layers.Length; start = end)
        {
            var alpha = _layers[start].Alpha;
            for (end = start + 1; end < _layers.Length && _layers[end].Alpha == alpha;) end++;
            alpha = (byte)(alpha * Math.Clamp(opacity, 0, 1));

            // Joined letters overlap, and lie on their outlines: they fade as one picture.
            if (alpha < 255)
            {
                paint.Color = SKColors.Black.WithAlpha(alpha);
                var ink = InkIn(box);
                canvas.SaveLayer(ink, paint);
                // A recorded layer that holds a single drawing and nothing else is left out, and its letters fade one by one.
                canvas.ClipRect(ink);
            }
            foreach (var layer in _layers.AsSpan(start, end - start))
            {
                paint.Style = layer.Stroke > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill;
                paint.StrokeWidth = layer.Stroke;
                paint.Color = layer.Color;
                canvas.DrawText(layer.Glyphs, place.X, place.Y, paint);
            }
            if (alpha < 255) canvas.Restore();
        }
        if (picture is null) return;
        foreach (var (name, spot) in _pictures)
            picture(canvas, name, SKRect.Create(spot.Left + place.X, spot.Top + place.Y, spot.Width, spot.Height), opacity);
    }
}
