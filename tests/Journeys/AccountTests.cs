using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Journeys.Tests;

/// <summary>What a player does with his account, with a real server.</summary>
public sealed class AccountTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-account-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>After a log-out he stands at the door; when he comes in, he is there again, and what belongs to the computer is as it was. A deletion that fails leaves all as it was; one that doesn't makes him somebody new.</summary>
    [Fact]
    public void He_leaves_comes_back_and_begins_anew()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        var first = ComeHome();
        Open();
        game.Tap("_musicToggle");
        Assert.False(game.Ask(() => GameSettingsUtility.IsMusicOn));
        game.Tap("_btnLogOut");
        ComeIn("_btnDeviceLogin");
        Assert.Equal(first, ComeHome());

        // Somebody else plays for a while.
        LogOut();
        ComeIn("_btnSelect");
        Answer("No");
        game.Stage.Advance(5);
        Assert.NotNull(game.Seen("_btnDeviceLogin"));
        game.Tap("_btnSelect");
        Answer("Yes");
        Assert.NotEqual(first, ComeHome());
        LogOut();
        ComeIn("_btnSelect");
        Assert.Equal(first, ComeHome());
        Assert.False(game.Ask(() => GameSettingsUtility.IsMusicOn));

        using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(new Refusing(IConnection.Instance, "delete_account", times: 1));
        Open();
        game.Tap("_btnDeleteAccount");
        Answer("Yes");
        Answer("CancelRPC");
        game.Stage.Advance(1);
        Assert.True(game.Ask(() => NavigationController.Instance.CurrentViewName == UIViewName.SettingsPopUp && GameServerManager.Instance.IsSocketConnected() && !SocketManager.Instance.IsIgnored));

        game.Tap("_btnDeleteAccount");
        Answer("Yes");
        ComeIn("_btnDeviceLogin");
        Assert.NotEqual(first, ComeHome());

        // Nobody takes him back in before he wants to.
        void ComeIn(string button)
        {
            game.Until(() => game.Seen("_btnDeviceLogin") is not null);
            game.Stage.Advance(5);
            Assert.Null(game.Ask(static () => GameServerManager.Instance.User));
            game.Tap(button);
        }

        void LogOut()
        {
            Open();
            game.Tap("_btnLogOut");
        }

        string ComeHome()
        {
            game.Until(() => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null && GameServerManager.Instance.User is not null);
            game.Stage.Advance(1);
            return game.Ask(() => GameServerManager.Instance.User!.UserId);
        }

        void Open()
        {
            Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(UIViewName.SettingsPopUp)));
            game.Stage.Advance(1);
        }

        void Answer(string key)
        {
            game.Until(() => NoticePopUp.Instance.IsActive);
            game.Stage.Advance(1);
            game.Tap(game.Ask(() => NoticePopUp.Instance.Buttons.First(button => button.Object.Active && button.Text == DynamicTexts.Read(key)).Object.ScreenPlace));
        }
    }
}
