using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Texts that fade, as pictures in the graphics card. Joined letters and their outlines must fade as one, and a layer for that
/// in every frame holds up all that was drawn before it. They go as soon as nobody draws them.
/// </summary>
internal sealed class FadingTexts : SceneSingleton<FadingTexts>
{
    private readonly Dictionary<TypesetText, Kept> _kept = [];
    private Slate? _slate;

    private struct Kept
    {
        public SKImage? Picture;
        public float Density;
        public Vector2 Shift;
        public long Seen;
    }

    public void Draw(TypesetText text, Sheet sheet, SKRect box, GRContext graphics)
    {
        var area = text.InkIn(box);
        if (sheet.AlphaByte == 0 || !sheet.Sees(area)) return;
        ref var kept = ref CollectionsMarshal.GetValueRefOrAddDefault(_kept, text, out _);
        // It may still be growing into its place.
        if (kept.Picture is null || sheet.Density > kept.Density * 1.05f) Make(ref kept, text, sheet, box, area, graphics);
        kept.Seen = Stage.FrameCount;
        if (kept.Picture is not { } picture)
        {
            // Too large for the graphics card.
            sheet.Canvas.DrawText(text, box, sheet.Alpha);
            return;
        }
        var density = kept.Density;
        sheet.DrawSharp(picture, SKRect.Create(area.Left - kept.Shift.X / density, area.Top - kept.Shift.Y / density, picture.Width / density, picture.Height / density), density);
    }

    protected override void Update()
    {
        foreach (var (text, kept) in _kept)
        {
            if (Stage.FrameCount - kept.Seen < 3) continue;
            kept.Picture?.Dispose();
            _kept.Remove(text);
        }
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        foreach (var kept in _kept.Values) kept.Picture?.Dispose();
        _kept.Clear();
        _slate?.Release();
    }

    private void Make(ref Kept kept, TypesetText text, Sheet sheet, SKRect box, SKRect area, GRContext graphics)
    {
        kept.Picture?.Dispose();
        kept.Picture = null;
        kept.Density = Math.Max(sheet.Density, Canvas.ScaleOf(Stage.Screen));
        // Its letters stand between the pixels as they did before it began to fade.
        var corner = Vector2.Transform(new Vector2(area.Left, area.Top), sheet.Matrix);
        kept.Shift = corner - new Vector2(MathF.Floor(corner.X), MathF.Floor(corner.Y));
        _slate ??= new Slate(graphics);
        if (_slate.Begin(new SKSizeI((int)MathF.Ceiling(area.Width * kept.Density) + 1, (int)MathF.Ceiling(area.Height * kept.Density) + 1)) is not { } canvas) return;
        canvas.Translate(kept.Shift.X, kept.Shift.Y);
        canvas.Scale(kept.Density);
        canvas.Translate(-area.Left, -area.Top);
        text.Draw(canvas, box);
        kept.Picture = _slate.End();
    }
}
