using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.App.Kit;
using Cowbell.Game.Economy.Rewards;

namespace Cowbell.Game.Pages.Parts;

/// <summary>
/// Prizes that fly from their tiles to the counters above the page. It is made before they are paid, for afterwards the tiles may
/// show something else; until they set out, the counters keep them to themselves.
/// </summary>
public sealed class PrizeFlight : IDisposable
{
    private readonly List<(BankItem Prize, Vector2 From)> _prizes;

    /// <param name="tiles">Below it they lie.</param>
    /// <param name="prizes">Where the numbers stand beside the tiles.</param>
    public PrizeFlight(Component tiles, IReadOnlyList<BankItem>? prizes = null)
    {
        _prizes = [.. from tile in tiles.Object.All<GameItemView>(inactiveToo: false) where tile.Data is not null
            select (prizes?.FirstOrDefault(prize => prize.Id == tile.Data!.Id) ?? tile.Data, RewardController.Instance.PlaceOf(tile.Object))];
        HudController.Instance.HideGains(true);
    }

    /// <summary>Whatever has a counter sets out; it ends when the last piece has landed.</summary>
    public Task Start()
    {
        var rewards = RewardController.Instance;
        return Task.WhenAll([.. from flying in _prizes
            let counter = CounterOf(flying.Prize.Id)
            where counter is not null
            select rewards.PlayFullRewardAnim(RewardController.TypeOf(flying.Prize.Id), flying.Prize.Value, flying.From, rewards.PlaceOf(counter))]);
    }

    /// <summary>Where a thing is counted on the screen; null for one that simply lies in the bag.</summary>
    public static SceneObject? CounterOf(string id) => id != BankItemId.XP ? HudController.Instance.FindCounter(id)
        : Stage.Current.Root.All<ProfilePanel>(inactiveToo: false).FirstOrDefault()?.LevelTrans;

    /// <summary>From now on the counters follow the wallet again.</summary>
    public void Dispose()
    {
        if (HudController.TryGetInstance is { } hud) hud.HideGains(false);
    }
}
