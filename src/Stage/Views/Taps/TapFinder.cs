using System.Numerics;

namespace Cowbell;

/// <summary>
/// Finds what lies under a finger: the last drawn first, children before their parents and also where they stick out of them.
/// </summary>
internal sealed class TapFinder(Stage stage)
{
    private readonly DrawGroups _groups = new();

    /// <summary>The topmost element that catches a tap at a pixel, or null.</summary>
    public Element? At(Vector2 pixel)
    {
        var all = _groups.Of(stage.Root);
        for (var i = all.Count - 1; i >= 0; i--)
            if (Find(all[i].Branch, all[i].Matrix, pixel) is { } found) return found;
        return null;
    }

    private static Element? Find(SceneObject thing, Matrix3x2 above, Vector2 pixel)
    {
        if (!thing.Active || thing.Unseen || thing.Opacity <= 0) return null;
        var element = Element.Of(thing);
        if (element is { Input: false }) return null;
        var matrix = thing.Local * above;
        var place = Vector2.Zero;
        if (element is { Active: true })
        {
            if (!Matrix3x2.Invert(matrix, out var inverse)) return null;
            place = Vector2.Transform(pixel, inverse);
            if (element.Cuts && !element.Holds(place)) return null;
            if (element is Tint tint) return tint.Through(pixel) is { } target ? Find(target, target.Parent!.ToScreen, pixel) ?? tint : tint;
        }
        var children = thing.Children;
        for (var i = children.Count - 1; i >= 0; i--)
            if (children[i].DrawOrder is null && Find(children[i], matrix, pixel) is { } found) return found;
        return element is { Active: true, Catches: true } && element.Holds(place) ? element : null;
    }
}
