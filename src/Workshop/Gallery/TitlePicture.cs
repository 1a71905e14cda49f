using System.Numerics;
using SkiaSharp;

namespace Cowbell.Workshop.Gallery;

/// <summary>
/// The title picture: the heroes leap out of the dust one after the other, then the title drops in. They stand at the left,
/// for the list lies at the right.
/// </summary>
public sealed class TitlePicture : Component
{
    private static readonly SKPoint _middle = new(960, 540), _leap = new(960, 560);

    /// <summary>True once all of it has been painted.</summary>
    public bool Complete { get; private set; }

    protected override void LateUpdate() => Complete |= Stage.FrameCount > 1 && Pictures.Instance.Coming == 0;

    protected override void Created()
    {
        foreach (var ground in (string[])["sky", "far", "ground", "dust-back"]) Lay(ground, Object);
        var heroes = Group("heroes");
        Lay("dust-front", Object);
        var name = Group("name");

        var turn = 0;
        foreach (var art in (string[])["goat", "dog", "fox", "onagar"])
        {
            var hero = Lay(art, heroes);
            (hero.Scale, hero.Opacity) = (new Vector2(0.7f), 0);
            hero.Tween(static (hero, u) => (hero.Scale, hero.Opacity) = (new Vector2(0.7f + 0.3f * u), Math.Clamp(u * 3, 0, 1)), 0, 1, 0.4, Ease.BackOut).After(0.12 * turn++);
        }
        Lay("stones", heroes);
        var title = Lay("title", name);
        title.Position -= new Vector2(0, 1400);
        title.Tween(static (title, y) => title.Position = new Vector2(0, y), -1400, 0, 0.7, Ease.BounceOut).After(0.6);
    }

    private SceneObject Group(string name) => new(name, Object) { Position = new Vector2(-345, 30), Scale = new Vector2(0.63f) };

    private SceneObject Lay(string art, SceneObject on)
    {
        var thing = new SceneObject(art, on);
        thing.Add(new Prop { Art = $"story/splash/{art}", Pivot = on == Object ? _middle : _leap }).Prepare(on.Scale.X);
        return thing;
    }
}
