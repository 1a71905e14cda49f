using System.Numerics;
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Economy.Rewards;

/// <summary>A reward that shall fly: what, in how many pieces, from where to where.</summary>
/// <param name="RandomPosOffset">How far around the start they appear.</param>
/// <param name="SpawnDelay">Seconds from one piece to the next.</param>
/// <param name="StepCallback">Told each time that a piece lands.</param>
public sealed record RewardData(RewardType Type, int Count, Vector2 StartPos, Vector2 EndPos, float RandomPosOffset, double SpawnDelay, Action StepCallback);

/// <summary>Lets the pieces of rewards fly above the pages.</summary>
public sealed class RewardAnimationController : Component
{
    private static readonly Dictionary<RewardType, RewardAnimator> _animators = new()
    {
        [RewardType.Coin] = new CoinRewardAnimator("icons/currencies/Coin") { SpawnSfx = AudioType.CoinSpawn, FinishedSfx = AudioType.CoinCollect },
        [RewardType.Star] = new CurveRewardAnimator("icons/currencies/Star"),
        [RewardType.PachinkoToken] = new CurveRewardAnimator("icons/currencies/PachinkoToken") { FinishedSfx = AudioType.CoinCollect },
        [RewardType.PowerCore] = new CurveRewardAnimator("icons/currencies/PowerCore") { FinishedSfx = AudioType.CoinCollect },
        [RewardType.XP] = new CurveRewardAnimator("icons/currencies/XP") { FinishedSfx = AudioType.CoinCollect },
        [RewardType.Elixir] = new CurveRewardAnimator("icons/elixirs/Healer-full"),
    };

    /// <summary>Over everything that rewards come from and go to.</summary>
    public Canvas Canvas { get; } = new();

    /// <summary>Ends when the last piece has landed.</summary>
    public async Task ShowReward(RewardData data, CancellationToken token)
    {
        if (!_animators.TryGetValue(data.Type, out var animator)) return;
        var flying = new List<Task>();
        for (var i = 0; i < data.Count; i++)
        {
            flying.Add(SpawnItem(animator, data, token));
            await Clock.Frame.Delay(data.SpawnDelay, token);
        }
        await Task.WhenAll(flying);
    }

    protected override void Created()
    {
        Object.Add(Canvas);
        Canvas.PutOn(UILayer.PopUps, order: 1);
        // Whoever is the first to let something fly asks at once where it begins.
        Canvas.LayOut();
    }

    private async Task SpawnItem(RewardAnimator animator, RewardData data, CancellationToken token)
    {
        var piece = new SceneObject("reward", Canvas.Object) { Position = data.StartPos + Scattered(data.RandomPosOffset) };
        try
        {
            await animator.Play(piece, data.EndPos, data.StepCallback, token);
        }
        finally
        {
            piece.Destroy();
        }
    }

    private Vector2 Scattered(float spread)
    {
        var (sin, cos) = MathF.SinCos(Stage.Dice.NextSingle() * MathF.Tau);
        return new Vector2(cos, sin) * spread * MathF.Sqrt(Stage.Dice.NextSingle());
    }
}
