using System.Numerics;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>The way from level to level: bright as far as the player may go, dull beyond.</summary>
public sealed class LevelPath : Component
{
    private const int Steps = 12;

    private readonly List<Stroke> _locked = [], _open = [];

    /// <param name="open">The middles of the levels that can be played, in order.</param>
    /// <param name="locked">The others; the way to them begins at the last open one.</param>
    public void Set(IReadOnlyList<Vector2> open, IReadOnlyList<Vector2> locked)
    {
        // Both are one curve, so that nobody sees where they meet.
        var points = open.Concat(locked).ToArray();
        var curve = Curve(points);
        var middle = Math.Max(0, open.Count - 1) * Steps;
        Set(_open, open.Count > 1 ? curve[..(middle + 1)] : []);
        Set(_locked, locked.Count > 0 ? curve[middle..] : []);
    }

    protected override void Created()
    {
        _locked.AddRange(Draw(Stage.Views.Style.Tones["bare-path"]));
        _open.AddRange(Draw(Stage.Views.Style.Tones["trodden-path"]));
    }

    private static void Set(List<Stroke> strokes, Vector2[] points)
    {
        foreach (var stroke in strokes) stroke.Set(points);
    }

    private static Vector2[] Curve(Vector2[] points)
    {
        if (points.Length < 2) return points;
        var curve = new Vector2[(points.Length - 1) * Steps + 1];
        for (var i = 0; i < curve.Length; i++)
        {
            var (at, share) = (Math.Min(i / Steps, points.Length - 2), i == curve.Length - 1 ? 1 : i % Steps / (float)Steps);
            curve[i] = Between(points[Math.Max(0, at - 1)], points[at], points[at + 1], points[Math.Min(points.Length - 1, at + 2)], share);
        }
        return curve;
    }

    private static Vector2 Between(Vector2 before, Vector2 from, Vector2 to, Vector2 after, float u) =>
        0.5f * (2 * from + (to - before) * u + (2 * before - 5 * from + 4 * to - after) * u * u + (3 * from - before - 3 * to + after) * u * u * u);

    private Stroke[] Draw(Tone path) =>
    [
        Line(new Stroke { Width = 46, Color = path.Ink }),
        Line(new Stroke { Width = 32, Color = path.Base }),
        Line(new Stroke { Width = 6, Color = path.Shade, Dash = new Vector2(2, 26) }),
    ];

    private Stroke Line(Stroke stroke) => new SceneObject("line", Object).Add(stroke);
}
