/*
 * Composes a crowded battle picture by hand, without running a battle. Build places a camera and a
 * location, stands two mirrored sides of seven fighters on the same slots, adds sparks, and lays
 * the displays with their texts on top. Stand turns screen places into world places and starts
 * Act, which keeps each figure moving. The slots also feed Texts, so the numbers stay above the
 * bars of their fighters.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Gallery;

/// <summary>
/// As much as a battle ever shows at once: fourteen fighters in motion with their bars, sparks everywhere, hand and displays full of texts.
/// `bench frame` measures it.
/// </summary>
internal sealed class FullBattleScene : GalleryScene
{
    /// <summary>
    /// The first seven stand on the left and the last seven on the right, so index i faces index i
    /// + 7 and slots needs exactly half as many entries.
    /// </summary>
    private static readonly string[] cast =
        ["Onagar", "Dog", "Cow", "Fox", "Goat", "Sheep", "Monkey", "Wolf", "Sumo", "Aligator", "Boss", "Pig", "Ibis", "Kuala"];
    private static readonly string[] motions = ["Strike", "Damage", "Cheer", "Idle1", "Throw", "Block", "Combo3"];

    // Place of the feet on the screen and scale of the own side, in the order in which they are drawn.
    private static readonly (float X, float Y, float Scale)[] slots =
        [(568, 542, 0.58f), (246, 542, 0.58f), (752, 668, 0.60f), (430, 668, 0.60f), (108, 668, 0.60f), (606, 798, 0.62f), (284, 798, 0.62f)];

    public override string Name => "battle/full";

    public override void Build(SceneObject place, string variant)
    {
        var yard = LocationData.Find("village-yard");
        var world = new SceneObject("world", place);
        world.Add<Camera>().Stand(yard.Battle!);
        new SceneObject("location", world).Add(new Location { Place = yard, Still = yard.Battle!.Zoom });
        for (var i = 0; i < slots.Length; i++)
        {
            Stand(world, yard.Battle, slots[i], cast[i], i, mirror: false);
            Stand(world, yard.Battle, slots[i], cast[i + 7], i + 7, mirror: true);
        }
        // Draw order 5 puts the sparks over the fighters at 1 and the bars at 2; the displays at
        // 20 cover them all.
        var sparks = new SceneObject("sparks", world) { Position = new Vector2(1200, 700), DrawOrder = new DrawOrder(5) }.Add(new Particles(Sparks));
        sparks.Play();
        ShowDisplays(place);
    }

    private static ParticleStyle Sparks { get; } = new()
    {
        Art = ["places/effects/spark", "places/effects/drop", "places/effects/heal-leaf", "places/effects/feather"],
        Count = new Spread(0), Every = 5, Limit = 200, Life = new Spread(1000), Size = new Spread(0.08f, 0.2f),
        Area = new Vector2(1500, 400), Speed = new Spread(100, 400), Cone = 180, Gravity = 300, Spin = new Spread(-200, 200),
    };

    private static void Stand(SceneObject world, CameraPlace view, (float X, float Y, float Scale) slot, string name, int turn, bool mirror)
    {
        // From screen to world: mirror within the 1920 wide screen, divide by the zoom, add the
        // view's corner. With zoom 0.5 and Left 100, x 568 becomes 1236.
        var feet = new Vector2(mirror ? 1920 - slot.X : slot.X, slot.Y) / view.Zoom + new Vector2(view.Left, view.Top);
        var scale = slot.Scale / view.Zoom;
        // A negative x scale turns the right side round. The remainder gives both fighters of a
        // slot the same rank, so the two sides are layered alike.
        var place = new SceneObject(name, world) { Position = feet, Scale = new Vector2(mirror ? -scale : scale, scale), DrawOrder = new DrawOrder(1, turn % 7) };
        var figure = place.Add(new Figure { Character = name });
        Act(figure, turn).Go();

        // The height follows the fighter's scale: at 0.6 the bars are 335 above the feet, 11 to
        // the right for the left side and 11 to the left for the other.
        var bars = new SceneObject("bars", world) { Position = feet - new Vector2(mirror ? 11 : -11, 525 * scale + 20), DrawOrder = new DrawOrder(2) };
        bars.Add(new Prop { Art = mirror ? "battle/right-bars-3" : "battle/left-bars-4", Pivot = mirror ? new SKPoint(1303, 452) : new SKPoint(257, 218) });
    }

    private static async Task Act(Figure figure, int turn)
    {
        // Staggers the starts, from 0 to 0.91 seconds, so that the figures don't move in step.
        await Clock.Game.Delay(turn * 0.07, figure.Lifetime);
        // Each fighter enters the list at its own turn: number 8 begins with "Damage" and goes on
        // from there, wrapping at the end.
        for (var next = turn; ; next++) await figure.Play(motions[next % motions.Length], figure.Lifetime);
    }

    private static void ShowDisplays(SceneObject place)
    {
        var canvas = new SceneObject("displays", place) { DrawOrder = new DrawOrder(20) }.Add<Canvas>();
        // Places below are counted from the top left of a 1920 by 1080 screen; taking off 960 and
        // 540 makes them relative to the middle.
        var field = new SceneObject("field", canvas.Object).Add(new Box { Width = 1920, Height = 1080 });
        foreach (var art in (string[])["button-pause", "anger-left", "anger-right", "turn-bar", "turn-label", "enemies-left", "acting-panel", "target-panel", "controls", "card-3", "card-2", "card-1"])
            new SceneObject(art, field.Object) { Position = new Vector2(-960, -540) }.Add(new Prop { Art = $"battle/{art}", Pivot = SKPoint.Empty });
        // As many texts as the displays of a battle have together.
        foreach (var (text, x, y, size) in Texts)
            new SceneObject("text", field.Object).Add(new Label
            {
                Text = text, Font = new Font(text[0] < '0' + 10 ? TextFont.Heading : TextFont.Body, size), Outline = 0.25f, X = x - 960, Y = y - 540,
            });
    }

    /// <summary>
    /// Thirty texts in all. The first character picks the font: digits and the minus sign sort
    /// before '0' + 10 and get the heading font, the Persian words the body font.
    /// </summary>
    private static IEnumerable<(string Text, float X, float Y, float Size)> Texts
    {
        get
        {
            yield return ("نوبت روباه", 960, 150, 36);
            yield return ("65%", 400, 68, 38);
            yield return ("15%", 1520, 68, 38);
            yield return ("7", 1766, 66, 44);
            yield return ("روباه", 320, 930, 34);
            yield return ("خرس", 1610, 930, 34);
            yield return ("رقص شمشیر", 729, 1040, 24);
            yield return ("نشانه", 960, 1030, 26);
            yield return ("خنجر", 1192, 1040, 24);
            foreach (var (x, y, scale) in slots)
            {
                // Made-up but repeatable numbers: the first slot gives 4518 % 380 = 338, at height
                // 215.5.
                yield return ($"{(int)(x * 7 + y) % 380}", x + 11, y - 525 * scale - 22, 24);
                // 1909 - x is the mirror image of x + 11 on a screen 1920 wide.
                yield return ($"{(int)(x * 3 + y) % 420}", 1909 - x, y - 525 * scale - 22, 24);
            }
            for (var i = 0; i < 7; i++) yield return ($"-{30 + i * 17}", 220 + i * 250, 500 + i % 2 * 90, 60);
        }
    }
}
