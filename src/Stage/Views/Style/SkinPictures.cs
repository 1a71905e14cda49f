using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// The drawn looks of a stage, one for each look, tone, state, size and density. Those that nobody has drawn for a while go.
/// </summary>
internal sealed class SkinPictures : SceneSingleton<SkinPictures>
{
    private const long Budget = 24 << 20, FramesOfRest = 120;

    private readonly Dictionary<Key, Drawn> _pictures = [];
    private readonly Slate _slate = new(null);
    private long _bytes;

    private readonly record struct Key(Skin Skin, Tone Tone, LookState State, int Width, int Height, int Density);

    private struct Drawn
    {
        public SKImage? Picture;
        public long Seen;
    }

    /// <summary>The picture of a look, larger than its rectangle by <see cref="Skin.Reach"/> on each side.</summary>
    public SKImage Get(Skin skin, Tone tone, LookState state, SKSize size, float density)
    {
        state &= skin.Heeds;
        // Sizes that differ by less than can be seen share one picture.
        var key = new Key(skin, tone, state, (int)MathF.Round(size.Width * 2), (int)MathF.Round(size.Height * 2), (int)MathF.Round(density * 1000));
        ref var drawn = ref CollectionsMarshal.GetValueRefOrAddDefault(_pictures, key, out _);
        drawn.Seen = Stage.FrameCount;
        return drawn.Picture ??= Draw(skin, tone, state, size, density);
    }

    protected override void Update()
    {
        if (_bytes < Budget) return;
        // Something that grows slowly leaves a picture in every frame.
        var rest = _bytes < 2 * Budget ? FramesOfRest : 2;
        foreach (var (key, drawn) in _pictures)
        {
            if (Stage.FrameCount - drawn.Seen < rest) continue;
            _pictures.Remove(key);
            // One that couldn't be drawn has left its place empty.
            if (drawn.Picture is not { } picture) continue;
            _bytes -= picture.Info.BytesSize64;
            picture.Dispose();
        }
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        foreach (var drawn in _pictures.Values) drawn.Picture?.Dispose();
        _pictures.Clear();
        _slate.Release();
    }

    private SKImage Draw(Skin skin, Tone tone, LookState state, SKSize size, float density)
    {
        var canvas = _slate.Begin(new SKSizeI((int)MathF.Ceiling((size.Width + 2 * skin.Reach) * density), (int)MathF.Ceiling((size.Height + 2 * skin.Reach) * density)))!;
        canvas.Scale(density);
        canvas.Translate(skin.Reach, skin.Reach);
        skin.Draw(canvas, size, tone, state);
        var plain = _slate.End();
        _bytes += plain.Info.BytesSize64;
        if (Stage.Graphics is not { } graphics || plain.ToTextureImage(graphics) is not { } texture) return plain;
        plain.Dispose();
        return texture;
    }
}
