using SkiaSharp;

namespace Cowbell;

/// <summary>
/// A baked picture in the hands of one user. Its pixels follow the size in which it is shown: while that changes the old ones are
/// stretched, once it rests new ones come, so that it is sharp again without ever being gone.
/// </summary>
public sealed class Picture : Sprite
{
    // What breathes stands almost still at either end of its way.
    private const int FramesOfRest = 8;

    /// <summary>So few pixels of the window show nothing: it waits to grow, or is gone.</summary>
    private const float Nothing = 2;

    /// <summary>Pixels by which a place may be miscounted.</summary>
    private const float Exact = 0.001f;

    private readonly Pictures _home;
    private readonly IReadOnlyList<PictureEntry> _entries;
    private readonly float _zoom;
    private Raster? _shown, _coming;
    private SKPoint _place;
    private SKPoint[] _texels = [];
    private float _wanted;
    private int _rest;

    internal Picture(Pictures home, string address, IReadOnlyList<PictureEntry> entries, float zoom)
    {
        (_home, Address, _entries, _zoom) = (home, address, entries, zoom);
        Frame = entries[0].Frame;
        foreach (var entry in entries)
            Frame = SKRect.Union(Frame, entry.Frame);
    }

    public string Address { get; }

    public override SKRect Frame { get; }

    public override Texture Texture => _home.PaintTexture(Address, _entries, WindowScale);

    public override SKPoint Origin => _entries[0].Origin;

    /// <summary>Whether it would be seen if it were drawn now.</summary>
    public bool Ready => _shown is not null || _coming?.Image is not null;

    /// <summary>Pixels of the window in one unit of its drawing, as it was painted; 0 before.</summary>
    public float Density => _shown?.Density ?? 0;

    public override Sprite Another() => new Picture(_home, Address, _entries, _zoom);

    /// <summary>Begins to paint it before it is drawn for the first time.</summary>
    /// <param name="scale">How many times its own size it will be shown at.</param>
    public void Prepare(float scale = 1)
    {
        if (_shown is null && _coming is null)
            _coming = _home.Take(Address, _entries, Math.Min((_zoom > 0 ? _zoom : scale) * WindowScale, Raster.Most(_entries)));
    }

    public override void Draw(Sheet sheet, SKRect target, SKColorFilter? filter = null, bool flip = false)
    {
        if (!Alive || target.Width <= 0 || target.Height <= 0)
            return;
        var (across, down) = (target.Width / Frame.Width, target.Height / Frame.Height);
        var density = sheet.Density * Math.Max(across, down);
        Follow(density, Math.Max(across, down));
        if (_shown is not { Image: { } image } raster)
            return;

        var area = SKRect.Create(
            target.Left + (raster.Pixels.Left / raster.Density - Frame.Left) * across, target.Top + (raster.Pixels.Top / raster.Density - Frame.Top) * down,
            image.Width / raster.Density * across, image.Height / raster.Density * down);
        if (flip)
            area.Offset(target.Left + target.Right - area.Left - area.Right, 0);
        if (!sheet.Sees(area))
            return;
        var whole = Near(raster.Density, density) && Near(across, down) && Settle(sheet, raster, ref area);
        Lay(sheet, raster, image, area, new SKSamplingOptions(whole ? SKFilterMode.Nearest : SKFilterMode.Linear), filter, flip);
    }

    /// <summary>Draws it bent. Its upper and lower edge run through the points in turns, from its left end to its right one.</summary>
    /// <param name="from">Where its left end is, as a share of its width.</param>
    public void DrawBent(Sheet sheet, SKPoint[] edges, float from = 0)
    {
        Follow(sheet.Density, 1);
        if (!Alive || _shown is not { Image: { } image } raster)
            return;
        if (_texels.Length != edges.Length)
            _texels = new SKPoint[edges.Length];
        for (var i = 0; i < edges.Length; i++)
        {
            var share = from + (1 - from) * (i / 2) / (edges.Length / 2 - 1);
            _texels[i] = new SKPoint(
                (Frame.Left + Frame.Width * share) * raster.Density - raster.Pixels.Left, (i % 2 == 0 ? Frame.Top : Frame.Bottom) * raster.Density - raster.Pixels.Top);
        }
        var paint = Brush.Of(sheet);
        using var filling = image.ToShader(SKShaderTileMode.Decal, SKShaderTileMode.Decal, new SKSamplingOptions(SKFilterMode.Linear));
        paint.Shader = filling;
        sheet.Canvas.DrawStrip(image, edges, _texels, paint);
        paint.Shader = null;
    }

    protected override void Release()
    {
        Return(ref _shown);
        Return(ref _coming);
    }

    /// <summary>Pixels of the window in one unit of a page.</summary>
    private float WindowScale => Canvas.ScaleOf(_home.Stage.Screen);

    private void Follow(float density, float scale)
    {
        density = Math.Min(_zoom > 0 ? _zoom * WindowScale : density, Raster.Most(_entries));
        if (Near(density, _wanted)) _rest++;
        else (_rest, _wanted) = (0, density);
        if (_shown is null && _coming is null)
            // It may just be growing into its place; what counts is how large it will be.
            _coming = _home.Take(Address, _entries, _home.PaintsAtOnce || _zoom > 0 ? density : Math.Min(scale * WindowScale, Raster.Most(_entries)));
        else if (!Near((_coming ?? _shown)!.Density, density) && density * Math.Max(Frame.Width, Frame.Height) > Nothing && (_home.PaintsAtOnce || _shown is not null && _rest >= FramesOfRest))
        {
            Return(ref _coming);
            _coming = _home.Take(Address, _entries, density);
        }
        if (_coming?.Image is null)
            return;
        Return(ref _shown);
        (_shown, _coming) = (_coming, null);
    }

    /// <summary>Puts a picture that stands still on whole pixels: it is then as sharp as it was painted.</summary>
    private bool Settle(Sheet sheet, Raster raster, ref SKRect area)
    {
        var matrix = sheet.Matrix;
        if (sheet.Turned || matrix.M11 == 0 || matrix.M22 <= 0)
            return false;
        var here = new SKPoint(area.Left * matrix.M11 + matrix.M31, area.Top * matrix.M22 + matrix.M32);
        // Whatever a shaken camera looks at goes by whole pixels: it stays as sharp as it was, and isn't drawn once more when the camera rests.
        var way = new SKPoint(MathF.Round(here.X - _place.X), MathF.Round(here.Y - _place.Y));
        var stays = Math.Abs(here.X - _place.X - way.X) < Exact && Math.Abs(here.Y - _place.Y - way.Y) < Exact;
        if (!stays)
            (_place, way) = (here, default);
        // Large ones go from pixel to pixel even when they move: that is a third less work, and they aren't drawn once more when they stop.
        if (!stays && !_home.PaintsAtOnce && !raster.Large && raster.Pixels.Width < _home.Stage.Screen.Width)
            return false;
        area = SKRect.Create(
            (MathF.Round(_place.X) + way.X - matrix.M31) / matrix.M11, (MathF.Round(_place.Y) + way.Y - matrix.M32) / matrix.M22,
            raster.Pixels.Width / MathF.Abs(matrix.M11), raster.Pixels.Height / matrix.M22);
        return true;
    }

    private void Lay(Sheet sheet, Raster raster, SKImage image, SKRect area, SKSamplingOptions sampling, SKColorFilter? filter, bool flip)
    {
        var canvas = sheet.Canvas;
        if (flip)
        {
            canvas.Save();
            canvas.Translate(area.Left + area.Right, 0);
            canvas.Scale(-1, 1);
        }
        var paint = Brush.Of(sheet, filter, raster.Opaque);
        var (x, y) = (area.Width / image.Width, area.Height / image.Height);
        if (sheet.Cut is { } cut)
        {
            using var filling = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, sampling, new SKMatrix(x, 0, area.Left, 0, y, area.Top, 0, 0, 1));
            (paint.Shader, paint.IsAntialias) = (filling, true);
            canvas.DrawRoundRect(cut.Area, cut.Radius, paint, image);
            paint.Shader = null;
            return;
        }
        foreach (var part in raster.Covered)
            canvas.DrawImage(image, part, new SKRect(area.Left + part.Left * x, area.Top + part.Top * y, area.Left + part.Right * x, area.Top + part.Bottom * y), sampling, paint);
        if (flip)
            canvas.Restore();
    }

    private void Return(ref Raster? raster)
    {
        if (raster is not null)
            _home.Return(raster);
        raster = null;
    }

    private static bool Near(float a, float b) => MathF.Abs(a - b) <= 0.002f * b;
}
