/*
 * Plays the flight of a coin reward to the purse over and over. Build lays the home HUD, whose
 * coin entry is the target, and starts Repeat, which awaits each flight before the next begins.
 */
using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy.Rewards;

namespace Cowbell.Workshop.Gallery;

/// <summary>Coins on their way to the purse, again and again.</summary>
internal sealed class RewardFlightScene : GalleryScene
{
    public override string Name => "rewards/flight";

    public override double PictureAfter => 1.3;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        Repeat(place).Go();
    }

    private static async Task Repeat(SceneObject place)
    {
        var rewards = RewardController.Instance;
        while (true)
        {
            await Clock.Frame.Delay(0.3, place.Lifetime);
            // The target is looked up anew in each round, so the flight follows the purse if the
            // HUD moves it.
            await rewards.PlayFullRewardAnim(RewardType.Coin, 350, new Vector2(0, 200), rewards.PlaceOf(HudController.Instance.GetBankItemTrans(BankItemId.Coin)));
        }
    }
}
