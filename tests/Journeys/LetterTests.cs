using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Pages.Inbox;
using Cowbell.Game.Services;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Server;

namespace Cowbell.Journeys.Tests;

/// <summary>Letters as a player meets them, with a real server.</summary>
public sealed class LetterTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-letters-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>One comes while the list is open, and expires while it is read. The gift of the first day is taken; then only the news are left.</summary>
    [Fact]
    public void Letters_come_are_read_and_go()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => InboxController.Instance.IsLoaded && NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.InboxPage)));
        Assert.Equal(2, CountRows());

        Accounts.Send(ConnectedGame.ServerOf(_folder.FullName), GameContent.Open(ContentFolder.Written), new Letter { Title = "Short", Message = "…", Days = 20 / 86400.0 }, null, TimeProvider.System);
        game.Until(() => InboxController.Instance.Messages.Count == 3);
        Open();
        game.Until(() => Shown(UIViewName.InboxPage) && InboxController.Instance.Messages.Count == 2);

        Open();
        var coins = game.Ask(() => UserWallet.Instance[BankItemId.Coin]);
        game.Tap("_claim");
        game.Until(() => Shown(UIViewName.InboxRewardPopUp));
        Assert.Equal(coins + 300, game.Ask(() => UserWallet.Instance[BankItemId.Coin]));
        game.Stage.Advance(1);
        game.Tap("_btnClose");
        game.Until(() => Shown(UIViewName.InboxMessagePopUp));
        game.Stage.Advance(1);
        game.Tap("_close");
        game.Until(() => Shown(UIViewName.InboxPage));
        Assert.Equal(1, CountRows());

        int CountRows()
        {
            game.Stage.Advance(1);
            return game.Ask(() => NavigationController.Instance.CurrentView!.Object.All<InboxMessageItem>().Count(static row => row.Object.Active));
        }

        void Open()
        {
            game.Stage.Advance(1);
            game.Tap("_button");
            game.Until(() => Shown(UIViewName.InboxMessagePopUp));
            game.Stage.Advance(1);
        }
    }

    private static bool Shown(int view) => NavigationController.Instance.CurrentViewName == view;
}
