using System.Numerics;
using Cowbell.Game.App.Audio;
using SkiaSharp;

namespace Cowbell.Game.App.Timelines;

/// <summary>What can be put on a <see cref="Sequence"/> beside changes of plain numbers: ways, blows, colours, layers, sounds.</summary>
[Kept("A sequence to come may need any of them.", nameof(MoveToTarget), nameof(RotateToTarget), nameof(PunchToTarget), nameof(ShakeScale), nameof(SwapSprite), nameof(Write), nameof(ColorTo), nameof(Layer))]
public static class TweenActions
{
    /// <summary>Moves a thing to a place of its parent.</summary>
    /// <param name="relative">The place is counted from where it is.</param>
    public static Sequence MoveTo(this Sequence sequence, double start, double length, SceneObject thing, Vector2 to, Ease ease = Ease.CircInOut, bool relative = false, TweenLoop? loop = null) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value, (from, share) => Vector2.Lerp(from, relative ? from + to : to, share), ease, loop);

    /// <summary>Moves a thing to where another one is, wherever both hang.</summary>
    public static Sequence MoveToTarget(this Sequence sequence, double start, double length, SceneObject thing, SceneObject target, Ease ease = Ease.CircInOut) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value,
            (from, share) => Vector2.Lerp(from, thing.Parent!.FromScreen(target.ScreenPlace) - thing.Origin, share), ease);

    /// <summary>Leads a thing through places of its parent, in one smooth line.</summary>
    public static Sequence MoveAlong(this Sequence sequence, double start, double length, SceneObject thing, IReadOnlyList<Vector2> places, Ease ease = Ease.CircInOut, TweenLoop? loop = null) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value, (from, share) => Along([from, .. places], share), ease, loop);

    public static Sequence FadeTo(this Sequence sequence, double start, double length, SceneObject thing, float opacity, Ease ease = Ease.QuadOut) =>
        sequence.Lead(start, length, () => thing.Opacity, value => thing.Opacity = value, (from, share) => from + (opacity - from) * share, ease);

    public static Sequence ScaleTo(this Sequence sequence, double start, double length, SceneObject thing, Vector2 to, Ease ease = Ease.CircInOut, TweenLoop? loop = null) =>
        sequence.Lead(start, length, () => thing.Scale, value => thing.Scale = value, (from, share) => Vector2.Lerp(from, to, share), ease, loop);

    public static Sequence RotateTo(this Sequence sequence, double start, double length, SceneObject thing, float degrees, Ease ease = Ease.CircInOut, TweenLoop? loop = null) =>
        sequence.Lead(start, length, () => thing.Angle, value => thing.Angle = value, (from, share) => from + (degrees - from) * share, ease, loop);

    /// <summary>Turns a thing as another one is turned.</summary>
    public static Sequence RotateToTarget(this Sequence sequence, double start, double length, SceneObject thing, SceneObject target, Ease ease = Ease.CircInOut) =>
        sequence.Lead(start, length, () => thing.Angle, value => thing.Angle = value, (from, share) => from + (target.Angle - from) * share, ease);

    /// <summary>A blow: out in a direction, and back in smaller and smaller swings.</summary>
    public static Sequence PunchPosition(this Sequence sequence, double start, double length, SceneObject thing, Vector2 punch, int vibrato = 10, float elasticity = 1) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value, (from, share) => from + punch * Swing(share, vibrato, elasticity), Ease.Line);

    /// <summary>A blow towards another thing, and back.</summary>
    public static Sequence PunchToTarget(this Sequence sequence, double start, double length, SceneObject thing, SceneObject target, int vibrato = 10, float elasticity = 1) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value,
            (from, share) => from + (thing.Parent!.FromScreen(target.ScreenPlace) - thing.Origin - from) * Swing(share, vibrato, elasticity), Ease.Line);

    /// <inheritdoc cref="PunchPosition"/>
    public static Sequence PunchScale(this Sequence sequence, double start, double length, SceneObject thing, Vector2 punch, int vibrato = 10, float elasticity = 1) =>
        sequence.Lead(start, length, () => thing.Scale, value => thing.Scale = value, (from, share) => from + punch * Swing(share, vibrato, elasticity), Ease.Line);

    /// <inheritdoc cref="PunchPosition"/>
    /// <param name="punch">Degrees.</param>
    public static Sequence PunchRotation(this Sequence sequence, double start, double length, SceneObject thing, float punch, int vibrato = 10, float elasticity = 1) =>
        sequence.Lead(start, length, () => thing.Angle, value => thing.Angle = value, (from, share) => from + punch * Swing(share, vibrato, elasticity), Ease.Line);

    /// <summary>Trembles to and fro, less and less.</summary>
    /// <param name="strength">Degrees at most.</param>
    public static Sequence ShakeRotation(this Sequence sequence, double start, double length, SceneObject thing, float strength, int vibrato = 10) =>
        sequence.Lead(start, length, () => thing.Angle, value => thing.Angle = value, (from, share) => from + strength * Tremble(share, vibrato, thing.Number), Ease.Line);

    /// <inheritdoc cref="ShakeRotation"/>
    public static Sequence ShakePosition(this Sequence sequence, double start, double length, SceneObject thing, Vector2 strength, int vibrato = 10) =>
        sequence.Lead(start, length, () => thing.Position, value => thing.Position = value,
            (from, share) => from + strength * new Vector2(Tremble(share, vibrato, thing.Number), Tremble(share, vibrato, thing.Number + 7)), Ease.Line);

    /// <inheritdoc cref="ShakeRotation"/>
    public static Sequence ShakeScale(this Sequence sequence, double start, double length, SceneObject thing, Vector2 strength, int vibrato = 10) =>
        sequence.Lead(start, length, () => thing.Scale, value => thing.Scale = value,
            (from, share) => from + strength * new Vector2(Tremble(share, vibrato, thing.Number), Tremble(share, vibrato, thing.Number + 7)), Ease.Line);

    /// <summary>Shows another picture from the clip's end on.</summary>
    public static Sequence SwapSprite(this Sequence sequence, double start, double length, ISpriteHolder holder, Sprite sprite) =>
        sequence.Lead(start, length, () => holder.Sprite, value => holder.Sprite = value, (from, share) => share < 1 ? from : sprite, Ease.Line);

    /// <summary>Writes a text letter by letter.</summary>
    public static Sequence Write(this Sequence sequence, double start, double length, Label label, string text)
    {
        var spoken = TextExtension.Speak(text);
        return sequence.Lead(start, length, () => label.Text, value => label.Text = value, (_, share) => spoken(share), Ease.Line);
    }

    /// <summary>Leads all colours of a thing towards one, for flashes. The thing takes the filter where it is drawn, as `Image.Filter` does.</summary>
    public static Sequence ColorTo(this Sequence sequence, double start, double length, Action<SKColorFilter?> setFilter, SKColor color, Ease ease = Ease.Line, TweenLoop? loop = null) =>
        sequence.Lead<SKColorFilter?>(start, length, static () => null, setFilter, (_, share) => ColorShift.Towards(color, share), ease, loop);

    /// <summary>Draws a thing in another layer until the sequence ends.</summary>
    public static Sequence Layer(this Sequence sequence, double start, SceneObject thing, DrawOrder order) =>
        sequence.Lead(start, 0, () => thing.DrawOrder, value => thing.DrawOrder = value, (_, _) => order, Ease.Line);

    /// <summary>Plays a sound each time that playback reaches the moment.</summary>
    /// <param name="length">Seconds after which it is stopped; 0 lets it end by itself.</param>
    public static Sequence Sound(this Sequence sequence, double start, AudioPlayer player, double length = 0)
    {
        sequence.Mark(start, () => player.Play());
        return length > 0 ? sequence.Mark(start + length, () => player.Stop()) : sequence;
    }

    private static Sequence Lead<T>(this Sequence sequence, double start, double length, Func<T> get, Action<T> set, Func<T, float, T> at, Ease ease, TweenLoop? loop = null) =>
        sequence.Add(start, new TweenAction<T>(get, set, at) { Length = length, Ease = ease, Loop = loop ?? new(1) });

    /// <summary>A place on the line through all points, each of its parts taking the same time.</summary>
    private static Vector2 Along(IReadOnlyList<Vector2> points, float share)
    {
        var way = share * (points.Count - 1);
        var part = Math.Clamp((int)way, 0, points.Count - 2);
        Vector2 Point(int index) => points[Math.Clamp(index, 0, points.Count - 1)];
        var (before, from, to, after) = (Point(part - 1), Point(part), Point(part + 1), Point(part + 2));
        var t = way - part;
        return 0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * t * t + (3 * from - before - 3 * to + after) * t * t * t);
    }

    private static float Swing(float share, int vibrato, float elasticity)
    {
        var swing = MathF.Sin(share * vibrato * MathF.PI) * (1 - share);
        return swing < 0 ? swing * elasticity : swing;
    }

    // The same tremble each time, so that a sequence looks alike however it got there; two things tremble apart.
    private static float Tremble(float share, int vibrato, long seed) =>
        (MathF.Sin(share * vibrato * 6.1f + seed * 1.7f) + MathF.Sin(share * vibrato * 9.7f + seed * 2.9f)) / 2 * (1 - share) * Math.Min(1, share * 20);
}
