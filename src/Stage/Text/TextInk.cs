using SkiaSharp;
using Topten.RichTextKit;

namespace Cowbell;

/// <summary>Glyphs that are drawn together: of one colour, filled or stroked with one width. Alpha belongs to all layers that share it.</summary>
readonly record struct InkLayer(SKTextBlob Glyphs, SKColor Color, float Stroke, byte Alpha);

/// <summary>Gathers the glyphs of a text into as few drawing calls as it has colours.</summary>
sealed class TextInk : IDisposable
{
    // Each text would leave new ones behind, and some are set in every frame in which something happens.
    [ThreadStatic] private static SKFont? _font;
    [ThreadStatic] private static Stack<SKTextBlobBuilder>? _idle;
    [ThreadStatic] private static SKPoint[]? _positions;
    [ThreadStatic] private static TextInk? _here;

    private readonly List<(SKTextBlobBuilder Builder, SKColor Color, float Stroke, byte Alpha)> _layers = [];
    private readonly List<(string Name, SKRect Box)> _pictures = [];
    private TextStyle _style = null!;

    private TextInk() { }

    /// <summary>For one text of this thread, until it is disposed.</summary>
    public static TextInk Begin(TextStyle style)
    {
        _here ??= new TextInk();
        _here._style = style;
        return _here;
    }

    public void Add(FontRun run, TextLetters letters, int[] places, SKPoint move, float middle)
    {
        var size = run.Style.FontSize;
        if (letters.Look(places[run.Start]).Picture is { } picture)
        {
            var box = SKRect.Create(move.X + run.XCoord, middle - run.Width / 2, run.Width, run.Width);
            box.Inflate(-size * 0.05f, -size * 0.05f);
            _pictures.Add((picture, box));
            return;
        }

        var glyphs = run.Glyphs.AsSpan();
        if (_positions is null || _positions.Length < glyphs.Length) _positions = new SKPoint[Math.Max(64, 2 * glyphs.Length)];
        var positions = _positions.AsSpan(0, glyphs.Length);
        for (var i = 0; i < glyphs.Length; i++) positions[i] = run.GlyphPositions[i] + move;
        var font = _font ??= new SKFont { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
        (font.Typeface, font.Size) = (run.Typeface, size);

        // Letters join across a change of colour, so colours are told apart only here.
        for (int start = 0, end; start < glyphs.Length; start = end)
        {
            var color = ColorOf(start);
            for (end = start + 1; end < glyphs.Length && ColorOf(end) == color;) end++;
            if (_style.Outline > 0) Layer(_style.OutlineColor, size * _style.Outline, color.Alpha).AddPositionedRun(glyphs[start..end], font, positions[start..end]);
            Layer(color.WithAlpha(255), 0, color.Alpha).AddPositionedRun(glyphs[start..end], font, positions[start..end]);
        }

        SKColor ColorOf(int glyph) => letters.Look(places[run.Clusters[glyph]]).Color;
    }

    public InkLayer[] Layers()
    {
        var layers = new InkLayer[_layers.Count];
        for (var i = 0; i < layers.Length; i++)
        {
            var (builder, color, stroke, alpha) = _layers[i];
            layers[i] = new InkLayer(builder.Build()!, color, stroke, alpha);
            (_idle ??= []).Push(builder);
        }
        _layers.Clear();
        return layers;
    }

    public (string Name, SKRect Box)[] Pictures() => [.. _pictures];

    public void Dispose()
    {
        foreach (var layer in _layers) layer.Builder.Dispose();
        _layers.Clear();
        _pictures.Clear();
    }

    private SKTextBlobBuilder Layer(SKColor color, float stroke, byte alpha)
    {
        foreach (var layer in _layers)
            if (layer.Color == color && layer.Stroke == stroke && layer.Alpha == alpha) return layer.Builder;
        // All strokes, then all fills: no letter's outline lies on its neighbour.
        var place = _layers.Count;
        while (place > 0 && _layers[place - 1] is var below && (below.Alpha > alpha || (below.Alpha == alpha && below.Stroke == 0 && stroke > 0))) place--;
        var builder = _idle is { Count: > 0 } idle ? idle.Pop() : new SKTextBlobBuilder();
        _layers.Insert(place, (builder, color, stroke, alpha));
        return builder;
    }
}
