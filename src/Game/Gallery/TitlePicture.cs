/*
 * Builds the title picture from layers of art, laid from the sky to the title, and moves two kinds
 * of them: the heroes grow and fade in by turns, and the title falls from above. The layers share
 * one position and one pivot.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Gallery;

/// <summary>The title picture: the heroes leap out of the dust one after the other, then the title drops in.</summary>
public sealed class TitlePicture : Component
{
    private static readonly SKPoint middle = new(960, 560);

    protected override void Created()
    {
        foreach (var ground in (string[])["sky", "far", "ground", "dust-back"]) Lay(ground);
        var turn = 0;
        foreach (var hero in (string[])["goat", "dog", "fox", "onagar"])
        {
            var thing = Lay(hero);
            // BackOut shoots past 1, which the scale may follow but the opacity may not, hence the
            // clamp; it is full at a third of the way. The heroes start at 0, 0.12, 0.24 and 0.36.
            thing.Tween(static (hero, u) => (hero.Scale, hero.Opacity) = (new Vector2(0.7f + 0.3f * u), Math.Clamp(u * 3, 0, 1)), 0, 1, 0.4, Ease.BackOut).After(0.12 * turn++);
            (thing.Scale, thing.Opacity) = (new Vector2(0.7f), 0);
        }
        Lay("dust-front");
        Lay("stones");
        var title = Lay("title");
        var rest = title.Position.Y;
        // Lifted at once, so that the title isn't seen at rest while its tween still waits.
        title.Position -= new Vector2(0, 900);
        title.Tween((thing, y) => thing.Position = new Vector2(thing.Position.X, y), rest - 900, rest, 0.7, Ease.BounceOut).After(0.6);
    }

    private SceneObject Lay(string art)
    {
        // Comes to (960 - 960, 560 - 540) = (0, 20).
        var thing = new SceneObject(art, Object) { Position = new Vector2(middle.X - 960, middle.Y - 540) };
        thing.Add(new Prop { Art = $"story/splash/{art}", Pivot = middle });
        return thing;
    }
}
