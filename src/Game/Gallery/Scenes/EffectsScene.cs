/*
 * Plays one effect, or all of them in a grid, over a still battle location. Build sets up camera
 * and location under one world object, then starts a separate endless Repeat for each effect. The
 * world's lifetime is handed to the delay in each of those loops.
 */
using System.Numerics;

namespace Cowbell.Game.Gallery;

/// <summary>Every effect again and again, in the yard, at a fighter's size.</summary>
internal sealed class EffectsScene : GalleryScene
{
    private const float Size = 0.6f;

    public override string Name => "effects";

    public override IReadOnlyList<string> Variants { get; } = ["all", .. EffectData.All.Keys];

    public override double PictureAfter => 0.15;

    public override void Build(SceneObject place, string variant)
    {
        var yard = LocationData.Find("village-yard");
        var world = new SceneObject("world", place);
        world.Add<Camera>().Stand(yard.Battle!);
        new SceneObject("location", world).Add(new Location { Place = yard, Still = yard.Battle!.Zoom });
        var names = variant == "all" ? EffectData.All.Keys.ToArray() : [variant];
        for (var i = 0; i < names.Length; i++)
        {
            // Four to a row: the effect at index 5 gets row 1, column 1 and stands at (940, 800).
            var (row, column) = Math.DivRem(i, 4);
            var at = names.Length == 1 ? new Vector2(1200, 700) : new Vector2(520 + column * 420, 470 + row * 330);
            Repeat(world, names[i], at, names.Length == 1 ? 1.2f : Size).Go();
        }
    }

    private static async Task Repeat(SceneObject world, string name, Vector2 at, float size)
    {
        var target = at + (name == "reward" ? new Vector2(150, -300) : new Vector2(300, -30)) * size;
        while (true)
        {
            var effect = Effect.Play(name, world, at, target, size);
            await Clock.Game.Delay(1.6, world.Lifetime);
            // An effect may be gone by itself before the 1.6 seconds are over.
            if (effect.Alive()) effect.Object.Destroy();
        }
    }
}
