/*
 * Sends letters and notices straight into the server's folder with Accounts.Send and follows them
 * through the game's inbox, popups and wallet. Each test brings a ConnectedGame to its home page,
 * sends something before or after that, and waits with Until for it to arrive. A letter is opened
 * from the inbox, while one with IsNotice comes up by itself in GameNotificationPopUp. Sending
 * with a player's id addresses him alone; the tests pass null where no single player is meant.
 */
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Inbox;
using Cowbell.Game.Pages.Tower;
using Cowbell.Game.Services;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;

namespace Cowbell.Journeys.Tests;

/// <summary>Letters as a player meets them, with a real server.</summary>
public sealed class LetterTests : IDisposable
{
    /// <summary>
    /// Holds the server's data as well, in the place that ConnectedGame.ServerOf gives, so each
    /// test has players and letters of its own.
    /// </summary>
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
        // The two are the gift and the news that a new player finds. The counts of 3, 2 and 1
        // further down build on them.
        Assert.Equal(2, CountRows());

        // Days takes a fraction: 20 / 86400 of a day is 20 seconds. That has to outlast the
        // letter's arrival and its opening, or there would be nothing left to expire while it is
        // read.
        Accounts.Send(ConnectedGame.ServerOf(_folder.FullName), GameContent.Open(ContentFolder.Written), new Letter { Title = "Short", Message = "…", Days = 20 / 86400.0 }, null, TimeProvider.System);
        game.Until(() => InboxController.Instance.Messages.Count == 3);
        Open();
        // Nobody taps a close button here. The popup has to give way to the list by itself when
        // the letter expires and the count falls from 3 to 2.
        game.Until(() => Shown(UIViewName.InboxPage) && InboxController.Instance.Messages.Count == 2);

        Open();
        // Read before the claim, so that the check below sees just the 300 of the gift, whatever
        // he owned before.
        var coins = game.Ask(() => UserWallet.Instance[BankItemId.Coin]);
        game.Tap("_claim");
        game.Until(() => Shown(UIViewName.InboxRewardPopUp));
        Assert.Equal(coins + 300, game.Ask(() => UserWallet.Instance[BankItemId.Coin]));
        game.Stage.Advance(1);
        game.Tap("_btnClose");
        game.Until(() => Shown(UIViewName.InboxPage));
        Assert.Equal(1, CountRows());

        // Lets the list settle first, then counts active rows only, since a row that is switched
        // off would still be found among the page's objects.
        int CountRows()
        {
            game.Stage.Advance(1);
            return game.Ask(() => NavigationController.Instance.CurrentView!.Object.All<InboxMessageItem>().Count(static row => row.Object.Active));
        }

        // Taps the row's button and waits for the letter. The pause before lets the list come to
        // rest, and the one after lets the popup do so before anything in it is tapped.
        void Open()
        {
            game.Stage.Advance(1);
            game.Tap("_button");
            game.Until(() => Shown(UIViewName.InboxMessagePopUp));
            game.Stage.Advance(1);
        }
    }

    /// <summary>Also the one that hasn't begun.</summary>
    [Fact]
    public void News_of_a_tournament_lead_to_it()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => InboxController.Instance.IsLoaded && NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        var (content, id) = (GameContent.Open(ContentFolder.Written), game.Ask(() => GameServerManager.Instance.User!.UserId));
        // IsGranted gives the 5000 XP without a claim, and the test waits for them to unlock the
        // tournament.
        Accounts.Send(ConnectedGame.ServerOf(_folder.FullName), content, new Letter { Title = "…", Message = "…", Resources = [new BankItem(BankItemId.XP, 5000)], IsGranted = true }, id, TimeProvider.System);
        Accounts.Send(ConnectedGame.ServerOf(_folder.FullName), content, new Letter { Title = "…", Message = "…", ButtonType = InboxButtonType.Blitz, Data = "Harvest" }, null, TimeProvider.System);
        // Both letters have to take effect before the test goes on: the XP unlocks the tournament,
        // and the news is known by its Data, which the other letter lacks.
        game.Until(() => BlitzDefinition.Instance.IsUnlocked() && InboxController.Instance.Messages.Any(static letter => letter.Data is not null));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.InboxMessagePopUp, InboxController.Instance.Messages.First(static letter => letter.Data is not null))));
        game.Stage.Advance(1);
        game.Tap("_go");
        game.Until(() => Shown(UIViewName.BlitzModeInfoPage));
        Assert.True(game.Ask(() => ((BlitzModeInfoPage)NavigationController.Instance.CurrentView!).Data.Event.IsUpcoming));
    }

    /// <summary>What the server has kept while the line was away comes with the next line, and not with the next start.</summary>
    [Fact]
    public async Task A_notice_that_nobody_heard_comes_when_the_line_is_back()
    {
        var content = GameContent.Open(ContentFolder.Written);
        var folder = ConnectedGame.ServerOf(_folder.FullName);
        // Runs the server as a process of its own, so that it can be killed while the game stays
        // open.
        using var first = await ServerProcess.Start(folder);
        using var game = new ConnectedGame(_folder.FullName, first.Port);
        game.Start();
        game.Until(() => Shown(UIViewName.HomePage) && GameServerManager.Instance.IsSocketConnected());
        first.Kill();
        // Sending waits until the game itself has noticed the loss. The notice is then written to
        // the folder while neither server runs, so it can only come by way of the second.
        game.Until(() => SocketManager.Instance.Trouble == SocketTrouble.Lost);
        Accounts.Send(folder, content, new Letter { Message = "Missed", IsNotice = true }, game.Ask(() => GameServerManager.Instance.User!.UserId), TimeProvider.System);
        // Starts on the same folder, where the notice lies. The game isn't restarted or told of
        // it, but has to find the line again by itself.
        using var second = await ServerProcess.Start(folder);
        game.Until(() => Shown(UIViewName.GameNotificationPopUp));
        Assert.Equal("Missed", game.Ask(() => ((GameNotificationPopUp)NavigationController.Instance.CurrentView!).Data.Message!.Text));
    }

    /// <summary>Sent before he comes in and while he is at home: he sees each once, and the server forgets it.</summary>
    [Theory, InlineData(nameof(HomePage)), InlineData(nameof(HomePageOld))]
    public void Notices_wait_for_the_player_at_home(string home)
    {
        var content = GameContent.Open(ContentFolder.Written);
        var (folder, id) = (ConnectedGame.ServerOf(_folder.FullName), "");
        // This game only makes the player and yields his id. It is closed before the first notice
        // is sent, so that the notice has to wait for his return.
        using (var first = new ConnectedGame(_folder.FullName))
        {
            first.Enter();
            id = first.Ask(() => GameServerManager.Instance.User!.UserId);
        }
        Accounts.Send(folder, content, new Letter { Message = "First", IsNotice = true, Resources = [new BankItem(BankItemId.Coin, 30)] }, id, TimeProvider.System);

        using var game = new ConnectedGame(_folder.FullName);
        // Has to be set before Start, so that the home page under test is the one that opens.
        using (game.Stage.Enter()) GameConfigs.Instance.ChosenPages[nameof(UIViewName.HomePage)] = home;
        game.Start();
        See("First");
        // The first notice has to be gone from the table before the second is sent, so that the
        // last check speaks for the second alone.
        game.Until(() => IsForgotten());
        Accounts.Send(folder, content, new Letter { Message = "Second", IsNotice = true }, null, TimeProvider.System);
        See("Second");
        // Leaves time for a notice to come a second time; home must still be the current view
        // afterwards.
        game.Stage.Advance(3);
        Assert.True(game.Ask(() => Shown(UIViewName.HomePage)));
        // The first notice brought 30 on top of 100. Had it been granted twice, there would be
        // 160.
        Assert.Equal(130, game.Ask(() => UserWallet.Instance[BankItemId.Coin]));
        game.Until(() => IsForgotten());

        void See(string message)
        {
            game.Until(() => Shown(UIViewName.GameNotificationPopUp));
            game.Stage.Advance(1);
            Assert.Equal(message, game.Ask(() => ((GameNotificationPopUp)NavigationController.Instance.CurrentView!).Data.Message!.Text));
            game.Tap("_btnClose");
            game.Until(() => Shown(UIViewName.HomePage));
        }

        // Looks into the server's own database, read-only, with a new connection at each call.
        // Without pooling the file is let go on closing, so it doesn't hinder the deletion of the
        // folder. SQLite returns the count as a long, hence the cast.
        bool IsForgotten()
        {
            using var books = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Path.Combine(folder, "players.db")};Mode=ReadOnly;Pooling=False");
            books.Open();
            using var command = books.CreateCommand();
            command.CommandText = "select count(*) from notification where code = 17";
            return (long)command.ExecuteScalar()! == 0;
        }
    }

    /// <summary>
    /// True only for the current view: a page under a popup isn't shown in this sense, which lets
    /// the tests wait for a popup to close. It reads the running game's singleton, so it is called
    /// within Ask or Until.
    /// </summary>
    private static bool Shown(int view) => NavigationController.Instance.CurrentViewName == view;
}
