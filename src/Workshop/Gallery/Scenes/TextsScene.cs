/*
 * Lays the text samples out on sheets, twelve to a sheet in three columns of four, so that they
 * can be judged by eye. Pages cuts the list both for the variant names and for Build, so names and
 * sheets agree. TextsOnPaper then draws each sample in its frame with its name above.
 */
using SkiaSharp;

namespace Cowbell.Workshop.Gallery;

/// <summary>Texts that once came out wrong, each in its box.</summary>
internal sealed class TextsScene : GalleryScene
{
    private const int Rows = 4;

    public override string Name => "texts";

    public override IReadOnlyList<string> Variants { get; } = [.. Pages(TextSamples.All).Select((_, page) => $"{page + 1}")];

    public override void Build(SceneObject place, string variant)
    {
        var canvas = new SceneObject("canvas", place).Add<Canvas>();
        // Variants count from 1 and the array from 0, hence the minus one.
        var samples = Pages(TextSamples.All)[int.Parse(variant, System.Globalization.CultureInfo.InvariantCulture) - 1];
        new SceneObject("texts", canvas.Object).Add(new TextsOnPaper(samples, Rows, new TextPictures()));
    }

    private static TextSample[][] Pages(IReadOnlyList<TextSample> all) => [.. all.Chunk(3 * Rows)];

    private sealed class TextsOnPaper(TextSample[] samples, int rows, TextPictures pictures) : Component
    {
        private static readonly TextStyle _caption = new() { Size = 22, Align = TextAlign.Left, Color = new SKColor(0xFFC3B8C6) };
        private readonly Typesetter[] _names = [.. samples.Select(_ => new Typesetter())], _texts = [.. samples.Select(_ => new Typesetter())];

        protected override void Draw(Sheet sheet)
        {
            var canvas = sheet.Canvas;
            canvas.Clear(new SKColor(0xFF4B2A4F));
            using var line = new SKPaint { Color = new SKColor(0xFF7A4F80), IsStroke = true, StrokeWidth = 2 };
            for (var i = 0; i < samples.Length; i++)
            {
                var sample = samples[i];
                // Places run down a column before the next begins: sample 5 lies in column 1, row
                // 1, at -300, -238. The cap of 170 keeps a tall frame off the next caption; the
                // text is still set with its full height.
                var box = SKRect.Create(-930 + i / rows * 630, -500 + i % rows * 262, sample.Width, Math.Min(sample.Height, 170));
                canvas.DrawText(_names[i].Set(sample.Name, _caption, 600, 30, tags: false), SKRect.Create(box.Left, box.Top - 32, 600, 30));
                canvas.DrawRect(box, line);
                pictures.Draw(_texts[i].Set(sample.Text, sample.Style, sample.Width, sample.Height), sheet, box);
            }
        }

        /// <summary>
        /// The pictures made in Build belong to this component and go with it.
        /// </summary>
        protected override void Destroyed() => pictures.Dispose();
    }
}
