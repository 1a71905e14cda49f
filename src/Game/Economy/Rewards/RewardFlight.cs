/*
 * Flies one picture from a start to an end point and reports when it has landed. Play puts a scene
 * object under the given parent, lets it grow in, moves it along the curve that Along computes,
 * then plays the landing sound and calls the callback. The object lives only as long as Play runs,
 * since the finally block destroys it on failure too.
 */
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Kit;

namespace Cowbell.Game.Economy.Rewards;

/// <summary>How one piece of a reward travels: it pops up, turns towards its counter, and is gone when it lands.</summary>
internal sealed record RewardFlight(string Art)
{
    private const float Size = 92;

    public double Duration { get; init; } = 0.6;

    /// <summary>How high it jumps first; without a jump it slides away in a bow.</summary>
    public float Hop { get; init; }

    public float FinalScale { get; init; } = 0.6f;

    public int SpawnSound { get; init; }

    public int LandSound { get; init; }

    public async Task Play(SceneObject below, Vector2 start, Vector2 end, Action landed, CancellationToken token)
    {
        var piece = new SceneObject("reward", below) { Position = start };
        try
        {
            var image = piece.Add(new Image { Art = new ArtName(Art), Width = Size, Height = Size });
            var middle = Hop > 0 ? new Vector2((start.X + end.X) / 2, start.Y - Hop) : CatmullRomCurve.GetMiddlePoint(start, end, bottomCurve: true, 3);
            AudioManager.Instance.Play(SpawnSound);
            await image.Tween(static (icon, scale) => icon.Object.Scale = new Vector2(scale), 0, 1, 0.16, Ease.BackOut).With(token);
            await image.Tween((icon, way) =>
            {
                icon.Object.Position = Along(start, middle, end, way);
                // Full size until 0.66 of the way, then evenly down to FinalScale: with 0.6, way
                // 0.83 gives 0.8.
                icon.Object.Scale = new Vector2(way < 0.66f ? 1 : 1 - (1 - FinalScale) * (way - 0.66f) / 0.34f);
            }, 0, 1, Duration, Ease.SineInOut).With(token);
            AudioManager.Instance.Play(LandSound);
            landed();
        }
        finally
        {
            piece.Destroy();
        }
    }

    /// <summary>
    /// A quadratic curve that is pulled towards middle without reaching it: between level ends, a
    /// Hop of 100 lifts the piece by 50.
    /// </summary>
    private static Vector2 Along(Vector2 start, Vector2 middle, Vector2 end, float way) =>
        Vector2.Lerp(Vector2.Lerp(start, middle, way), Vector2.Lerp(middle, end, way), way);
}
