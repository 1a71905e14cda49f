using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Kit;

namespace Cowbell.Game.Economy.Rewards;

/// <summary>How one piece of a reward travels: it pops up, turns towards its counter, and is gone when it lands.</summary>
internal abstract record RewardAnimator(string Art)
{
    private const float Size = 92, FinalScale = 0.6f, ShrinksAt = 0.66f;
    private const double PopTime = 0.16, Duration = 0.6;

    public int SpawnSfx { get; init; }

    public int FinishedSfx { get; init; }

    /// <param name="piece">Stands where it comes from.</param>
    /// <param name="finishCallback">Told when it lands.</param>
    public async Task Play(SceneObject piece, Vector2 targetPos, Action finishCallback, CancellationToken token)
    {
        var start = piece.Position;
        var middle = GetMiddlePoint(start, targetPos);
        var image = piece.Add(new Image { Art = new ArtName(Art), Width = Size, Height = Size });
        AudioManager.Instance.Play(SpawnSfx);
        await image.Tween(static (icon, scale) => icon.Object.Scale = new Vector2(scale), 0, 1, PopTime, Ease.BackOut).With(token);
        await image.Tween((icon, way) =>
        {
            icon.Object.Position = Vector2.Lerp(Vector2.Lerp(start, middle, way), Vector2.Lerp(middle, targetPos, way), way);
            icon.Object.Scale = new Vector2(way < ShrinksAt ? 1 : 1 - (1 - FinalScale) * (way - ShrinksAt) / (1 - ShrinksAt));
        }, 0, 1, Duration, Ease.SineInOut).With(token);
        AudioManager.Instance.Play(FinishedSfx);
        finishCallback();
    }

    /// <summary>The point towards which it sets out.</summary>
    protected abstract Vector2 GetMiddlePoint(Vector2 start, Vector2 target);
}

/// <summary>It slides away in a bow.</summary>
internal sealed record CurveRewardAnimator(string Art) : RewardAnimator(Art)
{
    private const float CurveOffset = 3;

    protected override Vector2 GetMiddlePoint(Vector2 start, Vector2 target) => CatmullRomCurve.GetMiddlePoint(start, target, bottomCurve: true, CurveOffset);
}

/// <summary>A coin jumps up first.</summary>
internal sealed record CoinRewardAnimator(string Art) : RewardAnimator(Art)
{
    private const float YOffset = 50;

    protected override Vector2 GetMiddlePoint(Vector2 start, Vector2 target) => new((start.X + target.X) / 2, start.Y - YOffset);
}
