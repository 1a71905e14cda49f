/*
 * Takes one player through battles, a chest, a level-up, the calendars and a task, and at the end
 * compares the game's wallet with the one fetched from the server. The order matters, as the
 * battles bring the chest and finish the mission that later steps rely on. Some steps call
 * controllers directly and others tap, with Until in between where an effect comes later. Win
 * fights one battle and applies the server's answer to the game; Counted reads the coins shown on
 * screen, which can lag behind the wallet.
 */
using System.Globalization;
using Cowbell.Game.App;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Economy.Energy;
using Cowbell.Workshop.Gallery;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Journeys.Tests;

public sealed class RewardTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-journey-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>Four battles, a chest, a new level, the gifts of the day: after all of it the purse shows what the server has in its books.</summary>
    [Fact]
    public void What_is_won_is_in_the_purse_and_in_the_books()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        // The test goes to the start view and calls the login handlers itself here, after the
        // views have been added to the navigation.
        game.Ask(() =>
        {
            TrialViews.AddTo(NavigationController.Instance);
            NavigationController.Instance.NavigateToStart();
            CampaignEnergyController.Instance.OnLoggedIn();
            PushNotificationManager.Instance.OnLoggedIn();
            return true;
        });
        Assert.True(game.Play(() => ProfileController.Instance.InitializeAsync(default)));
        Assert.True(game.Play(() => DailyMissionController.RefreshAsync(CallType.NonForceCancel)).IsSuccessful);
        List<CharacterPointerId> team = [new() { CharacterId = "Onagar", SlotId = 1 }, new() { CharacterId = "Dog", SlotId = 2 }];
        game.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO("Campaign1", team)));

        // ToArray fights the four battles now, once and in the order 0 to 3. Left lazy, the query
        // would fight them again whenever it was read.
        var won = Enumerable.Range(0, 4).Select(level => Win(game, level)).ToArray();
        // Only the fourth battle brings a chest, which is why won[3] is the one opened below.
        Assert.Equal([false, false, false, true], won.Select(result => result.Chest is not null));
        // Nobody has asked: the server tells that a task is done.
        game.Until(() => DailyMissionController.ClaimableCount == 1);

        game.Ask(() =>
        {
            NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, UserProfile.Instance.AddChest(won[3].Chest));
            ((EggChestPopUp)NavigationController.Instance.CurrentView!).TapOnEgg();
            return true;
        });
        // The pattern holds for a missing list as well as for an empty one.
        game.Until(() => UserProfile.Instance.Chests is not { Count: > 0 });
        game.Play(() => NavigationController.Instance.NavigateBack());

        Assert.True(game.Ask(LevelUpController.ShowLevelUpPopUp));
        // While another view is on top the cast gives null, which is not true, so the wait goes
        // on.
        game.Until(() => (NavigationController.Instance.CurrentView as LevelUpPopUp)?.IsIntroFinished == true);
        game.Ask(() => ((LevelUpPopUp)NavigationController.Instance.CurrentView!).ClaimRewards());
        // The popup must be off the stack and the navigation free again, or the next view would be
        // asked for while this one is still closing.
        game.Until(() => NavigationController.Instance is { NavigationAvailable: true, IsNavigatingBack: false } navigation && navigation.FindViewInStack(UIViewName.LevelUpPopUp) is null);

        // Whoever is new has two calendars; home's popup goes by itself when both gifts are taken.
        game.Ask(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.DailyRewardsPopUp, true));
        // Before the first tap two gifts must be unclaimed, before the second just one. So the
        // second tap waits until the first gift is booked, and can't land on a popup that is still
        // busy with it.
        for (var left = 2; left > 0; left--)
        {
            game.Until(() => NavigationController.Instance.CurrentView is DailyRewardsPopUp { IsFullyVisible: true }
                && UserProfile.Instance.GetActiveDailyRewards().Count(UserProfile.Instance.IsDailyRewardUnclaimed) == left && game.Seen("_btnClaim") is not null);
            // No finger is as fast as that: what it taps at once still belongs to the last order.
            game.Stage.Advance(0.5);
            game.Tap("_btnClaim");
        }
        game.Until(() => NavigationController.Instance.FindViewInStack(UIViewName.DailyRewardsPopUp) is null);

        // A task's coins are his at once, and fly to their counter.
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.DailyTaskPage)));
        game.Until(() => DailyTaskPage.Instance is { IsReady: true, IsFullyVisible: true });
        var before = game.Ask(() => UserWallet.Instance[BankItemId.Coin]);
        game.Tap("_btnClaim");
        game.Until(() => UserWallet.Instance[BankItemId.Coin] > before);
        // The wallet has already risen, but the counter must still show the old amount; only after
        // the coins have flown, 4 seconds later, does it show 100 more.
        Assert.Equal(before, Counted(game));
        game.Stage.Advance(4);
        Assert.Equal(before + 100, Counted(game));

        // The copy has to be taken before the sync, which brings the server's amounts into the
        // same wallet. Otherwise the server's books would be compared with themselves.
        var purse = game.Ask(() => UserWallet.Instance.Wallet.ToDictionary());
        Assert.True(game.Play(RewardBankUtility.SyncWalletAsync).IsSuccessful);
        // Amounts of zero are left out on both sides, so an item that one side lacks equals one
        // that the other holds at 0. Sorting by key is needed because the sequences are compared
        // in order.
        Assert.Equal(game.Ask(() => UserWallet.Instance.Wallet.Where(item => item.Value != 0).OrderBy(item => item.Key)), purse.Where(item => item.Value != 0).OrderBy(item => item.Key));
    }

    /// <summary>
    /// The label is text for the eye, so separators are allowed: "1,250" is read as 1250. Anything
    /// else, such as a sign or a space, makes the parse throw.
    /// </summary>
    private static long Counted(ConnectedGame game) => long.Parse(game.Ask(() => HudController.Instance.FindCounter(BankItemId.Coin)!.Parent!.Find("_txtAmount")!.Get<Label>()!.Text!), NumberStyles.AllowThousands, CultureInfo.InvariantCulture);

    /// <summary>
    /// Starts the level, then reports it finished under the BattleId that the start gave out, so a
    /// failed start ends the test here with its message key. The finish is asked for directly, past
    /// the controllers; that is why the final wallet and the result have to be handed to the game
    /// by hand afterwards.
    /// </summary>
    private static LevelFinishResponse Win(ConnectedGame game, int level)
    {
        var start = game.Play(() => CampaignEnergyController.Instance.StartCampaignLevelAsync("Campaign1", level));
        Assert.True(start.IsSuccessful, start.RichMessage?.Key);
        var finish = game.Play(() => RemoteCalls.SetLevelFinished.Ask(new LevelFinishRequest("Campaign1", level, 3, 60, start.Result!.BattleId)));
        game.Ask(() =>
        {
            UserWallet.Instance.SyncWallet(finish.Result!.FinalWallet);
            CampaignEnergyController.Instance.ApplyLevelFinish(finish.Result);
            return true;
        });
        game.Stage.Advance(0.5);
        return finish.Result!;
    }
}
