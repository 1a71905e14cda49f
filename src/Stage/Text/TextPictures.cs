using SkiaSharp;

namespace Cowbell;

/// <summary>
/// The pictures among a label's letters, such as the coin before a price: by their short names in `icons/currencies`, all others by address.
/// </summary>
public sealed class TextPictures : IDisposable
{
    private readonly Dictionary<string, Sprite> _shown = [];
    private readonly TextPicture _drawOne;
    private Sheet _sheet = null!;

    public TextPictures() => _drawOne = DrawOne;

    public void Draw(TypesetText text, Sheet sheet, SKRect area)
    {
        _sheet = sheet;
        sheet.Canvas.DrawText(text, area, sheet.Alpha, _drawOne);
    }

    public void Dispose()
    {
        foreach (var picture in _shown.Values) picture.Dispose();
        _shown.Clear();
    }

    private void DrawOne(SKCanvas canvas, string name, SKRect box, float opacity)
    {
        if (!_shown.TryGetValue(name, out var picture)) _shown[name] = picture = Pictures.Instance.Get(name.Contains('/') ? name : $"icons/currencies/{name}");
        var scale = Math.Min(box.Width / picture.Size.Width, box.Height / picture.Size.Height);
        var (width, height) = (picture.Size.Width * scale, picture.Size.Height * scale);
        picture.Draw(_sheet, SKRect.Create(box.MidX - width / 2, box.MidY - height / 2, width, height));
    }
}
