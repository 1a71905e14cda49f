using System.Numerics;

namespace Cowbell.Game.Economy.Rewards;

/// <summary>
/// Lets a handful of what was won fly to its counter above the pages. The counter steps back by the whole amount first and climbs with
/// every piece that lands; the wallet has it all already.
/// </summary>
public sealed class RewardController : SceneSingleton<RewardController>
{
    private const float UsualSpread = 100;
    private const double UsualSpawnDelay = 0.05;

    private RewardAnimationController _rewardAnimationController = null!;

    /// <inheritdoc cref="RewardAnimationController.Canvas"/>
    public Canvas Canvas => _rewardAnimationController.Canvas;

    /// <summary>Where a thing is on <see cref="Canvas"/>, wherever it hangs.</summary>
    public Vector2 PlaceOf(SceneObject thing) => Canvas.Object.FromScreen(thing.ScreenPlace);

    /// <summary>The whole show; ends when the last piece has landed and the counter shows the wallet's amount.</summary>
    /// <param name="startPos">On <see cref="Canvas"/>, as <see cref="PlaceOf"/> tells it.</param>
    /// <param name="randomPosOffset">How far around the start they appear.</param>
    /// <param name="spawnDelay">Seconds from one piece to the next.</param>
    public Task PlayFullRewardAnim(RewardType type, long count, Vector2 startPos, Vector2 endPos, float randomPosOffset = UsualSpread, double spawnDelay = UsualSpawnDelay)
    {
        Stage.Messages.Send(new AnimateRewardUpdate(type, SignalType.Initialize, count, CountOfIcons(count), ShowToast: true));
        return Fly(new RewardData(type, CountOfIcons(count), startPos, endPos, randomPosOffset, spawnDelay, () => UpdateHud(type)));
    }

    /// <summary>The first half of the show: the counter steps back and waits.</summary>
    public void InitializeRewardAnim(RewardType type, long count) =>
        Stage.Messages.Send(new AnimateRewardUpdate(type, SignalType.Initialize, count, CountOfIcons(count)));

    /// <summary>The second half: the pieces fly.</summary>
    public Task PlayRewardAnimSecondPhase(RewardType type, long count, Vector2 startPos, Vector2 endPos)
    {
        Stage.Messages.Send(new AnimateRewardUpdate(type, SignalType.ShowToast, count));
        return Fly(new RewardData(type, CountOfIcons(count), startPos, endPos, UsualSpread, UsualSpawnDelay, () => UpdateHud(type)));
    }

    /// <summary>Lets the counter climb one step.</summary>
    public void UpdateHud(RewardType type) => Stage.Messages.Send(new AnimateRewardUpdate(type, SignalType.Update));

    /// <summary>As what a currency flies; <see cref="RewardType.None"/> for those that have no counter.</summary>
    public static RewardType TypeOf(string currencyId) => currencyId switch
    {
        BankItemId.Coin => RewardType.Coin,
        BankItemId.PowerCore => RewardType.PowerCore,
        BankItemId.PachinkoToken => RewardType.PachinkoToken,
        BankItemId.XP => RewardType.XP,
        _ => RewardType.None,
    };

    /// <summary>One for each up to nine; a thousand are thirty.</summary>
    public static int CountOfIcons(long count) => count <= 9 ? (int)Math.Max(0, count) : (int)Math.Min(count, Math.Ceiling(10 * Math.Log10(count)));

    protected override void Created() => _rewardAnimationController = new SceneObject("rewards", Object).Add<RewardAnimationController>();

    private async Task Fly(RewardData data)
    {
        try
        {
            await _rewardAnimationController.ShowReward(data, Lifetime);
        }
        finally
        {
            // Whatever happened on the way, the counter must heed the wallet again.
            if (this.Alive()) Stage.Messages.Send(new AnimateRewardUpdate(data.Type, SignalType.Done));
        }
    }
}
