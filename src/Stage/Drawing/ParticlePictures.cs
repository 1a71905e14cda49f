using SkiaSharp;

namespace Cowbell;

/// <summary>The pictures of each kind of particles in one, painted for the window's size and shared by all who show them.</summary>
internal sealed class ParticlePictures : SceneSingleton<ParticlePictures>
{
    private readonly Dictionary<ParticleStyle, Entry> _entries = new(ReferenceEqualityComparer.Instance);
    private readonly Workshop<BodyAtlas> _workshop = new();

    private sealed class Entry
    {
        public float Density { get; set; }
        public BodyAtlas? Atlas { get; set; }
    }

    /// <summary>What there is of it now; null until it was painted for the first time.</summary>
    public BodyAtlas? Of(ParticleStyle style)
    {
        if (!_entries.TryGetValue(style, out var entry)) _entries[style] = entry = new Entry();
        // As large as it ever gets, with a camera that is a little nearer.
        var density = Canvas.ScaleOf(Stage.Screen) * 1.1f * style.LargestSize;
        if (entry.Density != density)
        {
            entry.Density = density;
            Paint(entry, style);
        }
        return entry.Atlas;
    }

    protected override void Update()
    {
        while (_workshop.Deliver(Stage)) { }
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _workshop.Close();
        foreach (var entry in _entries.Values) entry.Atlas?.Dispose();
        _entries.Clear();
    }

    private void Paint(Entry entry, ParticleStyle style)
    {
        var (density, index) = (entry.Density, Pictures.Instance.Index);
        _workshop.Order(() => Paint(style, index, density), atlas => Receive(entry, atlas), atOnce: Stage.Graphics is null);
    }

    private void Receive(Entry entry, BodyAtlas atlas)
    {
        // The window may have changed its size again meanwhile, and the works needn't come in order.
        if (atlas.Density != entry.Density)
        {
            atlas.Dispose();
            return;
        }
        if (Stage.Graphics is { } graphics) atlas.Upload(graphics);
        entry.Atlas?.Dispose();
        entry.Atlas = atlas;
    }

    private static BodyAtlas Paint(ParticleStyle style, PictureIndex index, float density)
    {
        var parts = new List<(SKRect, SKPicture?)>();
        foreach (var art in style.Art)
        {
            var upsideDown = art.StartsWith('-');
            var address = art.TrimStart('-');
            if (index[address] is not [var entry]) throw new InvalidDataException($"There is no picture '{address}' for particles.");
            using var picture = index.Read(entry) ?? throw new InvalidDataException($"The picture '{address}' is damaged; build src/Bake again.");
            using var recorder = new SKPictureRecorder();
            // What lies on the ground is painted so: pressed flat only when it is drawn, its lines would be jagged.
            var matrix = SKMatrix.CreateTranslation(-entry.Origin.X, -entry.Origin.Y).PostConcat(SKMatrix.CreateScale(1, upsideDown ? -1 : 1));
            if (style.Flat != 1) matrix = matrix.PostConcat(SKMatrix.CreateRotationDegrees(style.Angle.From)).PostConcat(SKMatrix.CreateScale(1, style.Flat));
            var box = matrix.MapRect(entry.Ink);
            var canvas = recorder.BeginRecording(box);
            canvas.Concat(matrix);
            canvas.DrawPicture(picture);
            parts.Add((box, recorder.EndRecording()));
        }
        var atlas = BodyAtlas.Paint(parts, density);
        foreach (var (_, picture) in parts) picture!.Dispose();
        return atlas;
    }
}
