using System.Numerics;
using SkiaSharp;

namespace Cowbell.Workshop.Gallery;

/// <summary>
/// Moments of motions side by side, as large as their part of the window allows. A look at them tells in a minute
/// what no number does: fists before faces, a drum in the way.
/// </summary>
/// <param name="top">Where in the window it begins, as a share of its height.</param>
/// <param name="bottom">Where it ends.</param>
public sealed class MotionSheet(IReadOnlyList<MotionPicture> pictures, float top = 0, float bottom = 1) : Component
{
    // Units of the animals' drawings: the room for one of them, and below it for a line of text.
    private const float Width = 580, Height = 580, Foot = 90;

    private static readonly SKColor _paper = new(0xF3, 0xE4, 0xC8), _floor = new(0xE4, 0xCD, 0xA5);

    private readonly Typesetter _typesetter = new();
    private readonly Dictionary<string, BodyAtlas> _atlases = [];
    private readonly Sprite _potion = Pictures.Instance.Get("icons/elixirs/Healer-full");
    private TypesetText[] _captions = [];
    private Actor[] _actors = [];
    private float _scale;

    protected override void Draw(Sheet sheet)
    {
        var area = new SKRect(0, Stage.Screen.Height * top, Stage.Screen.Width, Stage.Screen.Height * bottom);
        var columns = Enumerable.Range(1, pictures.Count).MaxBy(Scale);
        Prepare(Scale(columns));
        using var paint = new SKPaint { Color = _paper };
        sheet.Canvas.DrawRect(area, paint);
        var rows = Rows(columns);
        var (width, height) = (area.Width / columns, area.Height / rows);
        paint.Color = _floor;
        for (var row = 0; row < rows; row++)
            sheet.Canvas.DrawRect(SKRect.Create(0, area.Top + (row + 1) * height - Foot * _scale, area.Width, Foot * _scale), paint);
        for (var i = 0; i < pictures.Count; i++)
            DrawPicture(sheet.Canvas, i, SKRect.Create(i % columns * width, area.Top + i / columns * height, width, height));

        // With so many pictures side by side.
        float Scale(int across) => Math.Min(area.Width / (across * Width), area.Height / (Rows(across) * (Height + Foot)));
        int Rows(int across) => (pictures.Count + across - 1) / across;
    }

    protected override void Destroyed()
    {
        Forget();
        _potion.Dispose();
    }

    private void Prepare(float scale)
    {
        if (_scale == scale) return;
        _scale = scale;
        Forget();
        foreach (var animal in pictures.Select(picture => picture.Animal).Distinct())
            _atlases[animal] = BodyAtlas.Paint(Bestiary.Default[animal].Anatomy, scale * 1.25f);
        var style = new TextStyle { Size = 0.56f * Foot * scale, Color = TextColors.Plum, Align = TextAlign.Center };
        _captions = [.. pictures.Select(picture => _typesetter.Set(picture.Caption, style, tags: false))];
        _actors = [.. pictures.Select(Pose)];
    }

    private Actor Pose(MotionPicture picture)
    {
        var actor = new Actor(Bestiary.Default[picture.Animal], new Random(1)) { Atlas = _atlases[picture.Animal], Idles = false, Held = _potion };
        actor.Seek(picture.Motion, picture.Time);
        return actor;
    }

    private void Forget()
    {
        foreach (var atlas in _atlases.Values) atlas.Dispose();
        _atlases.Clear();
    }

    private void DrawPicture(Paper canvas, int index, SKRect room)
    {
        var ground = room.Bottom - Foot * _scale;
        var actor = _actors[index];
        actor.Home = actor.Away = new Spot(default, 1);
        // Whoever flies or lies needs more room than others: he is drawn smaller.
        var body = actor.Bounds;
        var scale = Math.Min(_scale, Math.Min(room.Width / body.Width, (ground - room.Top) / -body.Top));
        actor.Home = actor.Away = new Spot(new Vector2(room.MidX - body.MidX * scale, ground), scale);
        actor.Draw(canvas);
        canvas.DrawText(_captions[index], new SKRect(room.Left, ground, room.Right, room.Bottom));
    }
}
