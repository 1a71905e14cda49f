/*
 * Records a crossed box as drawing commands, which Raster scales and paints like any baked picture
 * when an entry has no bytes or can't be read.
 */
using SkiaSharp;

namespace Cowbell;

/// <summary>What stands where a picture is missing: nobody overlooks it, and the game goes on.</summary>
internal static class Placeholder
{
    public static SKPicture Draw(SKRect frame)
    {
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(frame);
        using var paint = new SKPaint { IsAntialias = true };
        var line = MathF.Max(2, MathF.Min(frame.Width, frame.Height) / 14);
        // Half the stroke falls outside the box, so a whole line's inset keeps it within the
        // frame: 128 units give a line of about 9.1, reaching out 4.6.
        var box = SKRect.Inflate(frame, -line, -line);
        paint.Color = new SKColor(0xF7, 0xB5, 0x38);
        canvas.DrawRect(box, paint);
        (paint.Style, paint.StrokeWidth, paint.StrokeCap, paint.Color) = (SKPaintStyle.Stroke, line, SKStrokeCap.Round, new SKColor(0xB5, 0x2F, 0x3C));
        canvas.DrawRect(box, paint);
        canvas.DrawLine(box.Left, box.Top, box.Right, box.Bottom, paint);
        canvas.DrawLine(box.Right, box.Top, box.Left, box.Bottom, paint);
        // The picture outlives the recorder; Raster disposes it after painting.
        return recorder.EndRecording();
    }
}
