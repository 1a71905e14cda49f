using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Tutorial.Dialogs;
using SkiaSharp;

namespace Cowbell.Game.Tutorial;

/// <summary>What can be read or tapped on the page: whoever points at something there stands where he hides the least of it.</summary>
internal static class PageWords
{
    /// <summary>So much, in square units, may be hidden where one points from as a rule.</summary>
    private const float Bearable = 4000;

    /// <summary>What is larger is a house or a card, and one sees it all the same.</summary>
    private static readonly Vector2 _largestButton = new(480, 160);

    /// <summary>What somebody says to the page.</summary>
    public static IEnumerable<Element> Speech => DialogController.Instance.Object.All<DialogPanel>(inactiveToo: false).Where(static panel => !panel.Leaving).Select(static panel => panel.Bubble);

    /// <summary>Which of several places hides the least. The first is the usual one, and has to hide more than a corner of something to be left.</summary>
    /// <param name="target">What stands on that itself isn't hidden by whoever points at it.</param>
    /// <param name="places">In the canvas's units, from its middle. One beyond its edge is the last choice.</param>
    public static int FindFreest(Element target, SceneObject canvas, params SKRect[] places)
    {
        if (NavigationController.Instance.CurrentView is not { ViewName: not UIViewName.GameplayScreen } page) return 0;
        var half = Element.Of(canvas)!.Size / 2;
        var window = new SKRect(-half.X, -half.Y, half.X, half.Y);
        var own = target.Object.All<Element>().ToHashSet();
        var things = ((SceneObject[])[page.Object, HudController.Instance.Object]).SelectMany(static part => part.All<Element>(inactiveToo: false)).Where(thing => !own.Contains(thing))
            .Select(thing => thing switch
            {
                Label { Text.Length: > 0 } words => FrameOf(words, canvas),
                Button { Size: var size } when size.X <= _largestButton.X && size.Y <= _largestButton.Y => FrameOf(thing, -size / 2, size / 2, canvas),
                _ => SKRect.Empty,
            }).Concat(Speech.Select(bubble => FrameOf(bubble, -bubble.Size / 2, bubble.Size / 2, canvas))).Where(static frame => !frame.IsEmpty).ToList();
        var hidden = Array.ConvertAll(places, place => things.Sum(thing => Shared(thing, place)) + AreaOf(place) - Shared(place, window));
        hidden[0] -= Bearable;
        return Array.IndexOf(hidden, hidden.Min());
    }

    /// <summary>Where its letters stand: a line may have more room than it takes.</summary>
    private static SKRect FrameOf(Label label, SceneObject canvas)
    {
        var (half, text) = (label.Size / 2, Vector2.Min(label.Size, label.SizeWithin(label.Size.X)));
        var left = -half.X + (label.Size.X - text.X) * (label.Align.X ?? 0.5f);
        return FrameOf(label, new(left, -text.Y / 2), new(left + text.X, text.Y / 2), canvas);
    }

    private static SKRect FrameOf(Element thing, Vector2 from, Vector2 to, SceneObject canvas)
    {
        (from, to) = (Place(from), Place(to));
        return new SKRect(from.X, from.Y, to.X, to.Y).Standardized;

        Vector2 Place(Vector2 point) => canvas.FromScreen(Vector2.Transform(point, thing.Object.ToScreen));
    }

    private static float Shared(SKRect one, SKRect other) => SKRect.Intersect(one, other) is { IsEmpty: false } both ? AreaOf(both) : 0;

    private static float AreaOf(SKRect place) => place.Width * place.Height;
}
