using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Tutorial;

/// <summary>What can be read on the page: whoever points at something there stands where he hides the least of it.</summary>
internal static class PageWords
{
    /// <summary>Which of several places hides the fewest words; of equal ones the first.</summary>
    /// <param name="target">What stands on that itself isn't hidden by whoever points at it.</param>
    /// <param name="places">In the canvas's units, from its middle. One beyond its edge is the last choice.</param>
    public static int FindFreest(Element target, SceneObject canvas, params SKRect[] places)
    {
        if (NavigationController.Instance.CurrentView is not { ViewName: not UIViewName.GameplayScreen } page) return 0;
        var half = Element.Of(canvas)!.Size / 2;
        var window = new SKRect(-half.X, -half.Y, half.X, half.Y);
        var own = target.Object.All<Label>().ToHashSet();
        var words = page.Object.All<Label>(inactiveToo: false).Where(label => label.Text.Length > 0 && !own.Contains(label)).Select(label => FrameOf(label, canvas)).ToList();
        var hidden = Array.ConvertAll(places, place => words.Sum(word => Shared(word, place)) + AreaOf(place) - Shared(place, window));
        return Array.IndexOf(hidden, hidden.Min());
    }

    /// <summary>Where its letters stand: a line may have more room than it takes.</summary>
    private static SKRect FrameOf(Label label, SceneObject canvas)
    {
        var (half, text) = (label.Size / 2, Vector2.Min(label.Size, label.SizeWithin(label.Size.X)));
        var left = -half.X + (label.Size.X - text.X) * (label.Align.X ?? 0.5f);
        var (from, to) = (Place(new(left, -text.Y / 2)), Place(new(left + text.X, text.Y / 2)));
        return new SKRect(from.X, from.Y, to.X, to.Y).Standardized;

        Vector2 Place(Vector2 point) => canvas.FromScreen(Vector2.Transform(point, label.Object.ToScreen));
    }

    private static float Shared(SKRect one, SKRect other) => SKRect.Intersect(one, other) is { IsEmpty: false } both ? AreaOf(both) : 0;

    private static float AreaOf(SKRect place) => place.Width * place.Height;
}
