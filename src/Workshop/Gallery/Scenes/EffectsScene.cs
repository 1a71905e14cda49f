/*
 * Lays two grounds one above the other and puts three fighters on each, with an endless Repeat for
 * every fighter. Repeat looks through the steps of the card motions to learn who wears the effect,
 * where it sits and whether the fighter is hit. It then times its start so that, when the picture
 * is taken, the three columns show the effect at three different parts of its length. The loops
 * end with the lifetime of the world.
 */
using System.Numerics;
using Cowbell.Game.BattleAnimation.Cards;
using SkiaSharp;

namespace Cowbell.Workshop.Gallery;

/// <summary>An effect on a fighter at three of its moments, again and again: from the left by day, from the right by night.</summary>
internal sealed class EffectsScene : GalleryScene
{
    // A fighter and an effect are as large as in a battle.
    private const float FighterScale = 0.62f, EffectScale = 0.8f, RowHeight = 540, Pause = 0.6f;

    // Blows shake the picture, and nobody should see behind its edge.
    private const float Beyond = 20;

    /// <summary>
    /// Fractions of the effect's length, not seconds; one for each column.
    /// </summary>
    private static readonly float[] _moments = [0.12f, 0.36f, 0.7f];
    /// <summary>
    /// These effects start at the feet instead of at a place on the body.
    /// </summary>
    private static readonly string[] _fromGround = ["dust", "knock-out"];

    public override string Name => "effects";

    public override IReadOnlyList<string> Variants { get; } = [.. EffectData.All.Keys];

    public override double PictureAfter => 3;

    public override void Build(SceneObject place, string variant)
    {
        var world = new SceneObject("world", place);
        world.Add<Camera>().Stand(new CameraPlace(0, 0, 1));
        Lay(world, "village-yard", 0);
        Lay(world, "bazaar-night", RowHeight);
        for (var i = 0; i < _moments.Length; i++)
        {
            var x = 320 + 640 * i;
            Repeat(world, variant, new Vector2(x, 455), _moments[i], 1).Go();
            Repeat(world, variant, new Vector2(x, RowHeight + 455), _moments[i], -1).Go();
        }
    }

    private static void Lay(SceneObject world, string location, float top)
    {
        var row = new SceneObject(location, world) { Position = new Vector2(0, top) };
        // The rows meet at 540 without overlapping: the upper reaches 20 beyond its top, the lower
        // 20 beyond its bottom. The area is in the row's own coordinates, so the lower one also
        // starts at 0.
        row.Add(new Window(new SKRect(-Beyond, top == 0 ? -Beyond : 0, 1920 + Beyond, top == 0 ? RowHeight : RowHeight + Beyond)));
        new SceneObject("ground", row) { Position = new Vector2(-24, -180), Scale = new Vector2(0.82f) }
            .Add(new Prop { Art = $"places/{location}/sky+far+middle+ground", Pivot = SKPoint.Empty });
    }

    private async Task Repeat(SceneObject world, string name, Vector2 feet, float moment, int side)
    {
        var steps = CardMotions.Default.All.Values.SelectMany(card => card.Steps).ToArray();
        var burst = Array.Find(steps, step => step.Burst == name);
        // What a card raises on its own player looks where he looks; whoever is hit faces the blow.
        var isOwn = burst is { Flight: null };
        var isHit = burst is { Flight: not null } || Array.Exists(steps, step => step.Effect == name);
        // Side is 1 for a blow from the left. Somebody hit gets the opposite sign and faces it,
        // while the wearer of his own effect looks along it.
        var body = new SceneObject("fighter", world) { Position = feet, Scale = FighterScale * new Vector2(isOwn ? side : -side, 1), DrawOrder = new DrawOrder(2, 1) };
        var fighter = body.Add(new Figure { Character = isOwn ? "Wolf" : "Onagar" });
        fighter.Actor.Idles = false;
        // The figure gets a frame before Repeat asks where its bones are.
        await Frames.Next(world.Lifetime);

        var data = EffectData.Find(name);
        // The end of the part that lasts longest. At 400, four pieces every 200 and a life of 1000
        // give 400 + 600 + 1000 = 2000 ms, or 2 seconds. The Max keeps a count of 0 from
        // shortening it.
        var length = data.Parts.Max(part => part.At + part.Every * Math.Max(0, part.Count.To - 1) + part.Life.To) / 1000;
        // Counts back from the picture. With a length of 2 seconds, no Early and the moment 0.36,
        // the wait is 3 - 0.72 - 0.05 = 2.23 seconds.
        await Clock.Game.Delay(PictureAfter - data.Early / 1000 - moment * length - 0.05, world.Lifetime);
        while (true)
        {
            var at = _fromGround.Contains(name) || burst is { Flight.Slot: not null, Hit: null } ? feet : world.FromScreen(PlaceOn(fighter, burst?.On));
            var thing = new SceneObject(name) { Position = at, Scale = EffectScale * new Vector2(side, 1), DrawOrder = new DrawOrder(2, 2) };
            // Feet is measured from the effect and in its scale: feet 248 below it become 310 at
            // 0.8. The parent is set afterwards, so the effect enters the world complete.
            thing.Add(new Effect { Name = name, Once = true, Feet = (feet - at) / EffectScale, Target = new Vector2(-330, -20) });
            thing.Parent = world;
            await Clock.Game.Delay(data.Early / 1000, world.Lifetime);
            // Waits out Early first, so the blow lands when the effect does, not when it begins.
            if (isHit) fighter.Begin("Damage");
            await Clock.Game.Delay(length + Pause, world.Lifetime);
        }
    }

    /// <summary>
    /// Prefers a bone of that name; otherwise the name is taken as a place on the figure, and
    /// without a name it is aim.
    /// </summary>
    private static Vector2 PlaceOn(Figure fighter, string? part) =>
        part != null && Skeleton.Find(part) is { } bone ? fighter.ScreenPlaceOf(bone) : fighter.ScreenPlaceOf(part ?? "aim");

    /// <summary>Shows what is below it only in its area.</summary>
    private sealed class Window(SKRect area) : Component
    {
        protected override void Draw(Sheet sheet)
        {
            // DrawOver restores this Save once the contents are drawn. Without the pair the clip
            // would also cut what is drawn later.
            sheet.Canvas.Save();
            sheet.Canvas.ClipRect(area);
        }

        protected override void DrawOver(Sheet sheet) => sheet.Canvas.Restore();
    }
}
