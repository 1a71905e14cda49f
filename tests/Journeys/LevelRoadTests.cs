using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Results;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Journeys.Tests;

/// <summary>From home through the tales into a battle, and back to a map that goes one level further.</summary>
public sealed class LevelRoadTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-levels-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_won_level_is_paid_once_and_opens_the_next_though_the_server_dies_at_the_last_blow()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => At(UIViewName.HomePage));
        game.Tap("CampaignDoor");
        game.Until(() => At(UIViewName.CampaignPage));
        game.Tap("_btnStart");
        game.Until(() => At(UIViewName.ChapterPage) && ChapterPage.Instance!.IsLevelScrollSettled);
        var coins = game.Account.Wallet[BankItemId.Coin];

        // Whoever loses tries again, and isn't told the story again.
        var stories = 0;
        do stories += Fight(game) ? 1 : 0;
        while (!game.Ask(() => At(UIViewName.WinPage)));
        Assert.Equal(1, stories);

        var won = game.Ask(() => WinPage.Instance!.FindPrizeItem(BankItemId.Coin)!.Data!.Value);
        game.Tap("_btnNext");
        // The first victory also lifts the player to the next level.
        game.Until(() => NavigationController.Instance.CurrentView is LevelUpPopUp { IsIntroFinished: true });
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        Assert.Equal((1, coins + won), (game.Account.Wallet.GetCampaignLevel("Level"), game.Account.Wallet[BankItemId.Coin]));
        game.Tap("_btnClaim");
        game.Until(() => At(UIViewName.ChapterPage));
        Assert.Equal(game.Ask(() => ChapterPage.Instance!.GetLevelButton(1)!.Object.ScreenPlace), game.Seen("_selectedObj")!.ScreenPlace);
    }

    /// <summary>From the map to the end of a battle that plays itself; a lost one leads back to the map.</summary>
    /// <returns>Whether it began with a story.</returns>
    private static bool Fight(ConnectedGame game)
    {
        game.Tap("_btnFight");
        game.Until(() => At(UIViewName.SelectTeamPage));
        game.Tap("_btnFight");
        game.Until(() => (At(UIViewName.ComicPage) && !OverlayScreen.Instance.IsBlockingActive) || GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        var isTold = game.Ask(() => At(UIViewName.ComicPage));
        if (isTold)
        {
            game.Press(Key.Escape);
            game.Advance(1);
            game.Tap("_btnClose");
        }
        game.Until(() => GameplayView.TryGetInstance is { TutorialController.IsReady: true, UnderAnim: false });
        var view = game.Ask(() => GameplayView.Instance);
        game.Ask(() =>
        {
            view.SetGameplaySpeed(3);
            view.SetAutoPlay(true);
            UserProfile.Instance.SetViewedTutorial(-9);
            return true;
        });
        game.Until(() => view.GameplayFinished);
        game.Server!.Process?.Kill();
        game.Until(() => At(UIViewName.LosePage) || WinPage.Instance is { AreRewardsShown: true });
        if (game.Ask(() => At(UIViewName.WinPage))) return isTold;
        game.Tap("_btnContinue");
        game.Until(() => At(UIViewName.ChapterPage) && ChapterPage.Instance!.IsLevelScrollSettled);
        return isTold;
    }

    private static bool At(int view) => NavigationController.Instance.CurrentView is { IsFullyVisible: true } current && current.ViewName == view;
}
