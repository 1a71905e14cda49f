using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Net;

/// <summary>The game's own pages, notices and messages, as the connection uses them.</summary>
internal sealed class ConnectionScreen : IConnectionScreen
{
    public bool CanOpenPages => IsUpdateShown
        || SingletonInstaller.TryGetInstance is { IsReady: true } && NavigationController.Instance is { NavigationAvailable: true, CurrentView: not null } && !OverlayScreen.Instance.IsBlockingActive;

    public bool IsHomeShown => NavigationController.Instance.CurrentViewName == UIViewName.HomePage;

    // Whatever becomes of the call: with its connection, the mark goes.
    public IDisposable ShowWaiting() => OverlayScreen.Instance.ShowWaiting(GameEntryController.ConnectionToken);

    public void ShowError(string? text) => OverlayScreen.Instance.ShowError(text);

    public async Task<bool?> AskRetry(bool mayCancel, CancellationToken token)
    {
        bool? again = null;
        // It has the same words, and would lie over the answers.
        OverlayScreen.Instance.HideMessage();
        var notice = NoticePopUp.Instance.NewPopUp().WithContent(DynamicTexts.GetText(ErrorKeys.Network))
            .WithButton(DynamicTexts.GetText("RetryRPC"), () => again = true, NoticePopUpButtonType.Confirm);
        if (mayCancel) notice.WithButton(DynamicTexts.GetText("CancelRPC"), () => again = false, NoticePopUpButtonType.Cancel);
        await using var _ = token.Register(notice.Close);
        await notice.Closed;
        return again;
    }

    public async Task OpenLogin(bool anew)
    {
        NoticePopUp.Instance.CloseAll();
        OverlayScreen.Instance.Free();
        var navigation = NavigationController.Instance;
        navigation.StartingViewName = UIViewName.LoginPage;
        if (anew || navigation.CurrentViewName != UIViewName.LoginPage) await navigation.NavigateToStart();
    }

    public async Task ShowUpdate(UpdateReleaseData release)
    {
        if (!IsUpdateShown)
        {
            await NavigationController.Instance.NavigateToViewAsync(UIViewName.GameUpdatePopUp, release);
            return;
        }
        // A page that holds the player can't be opened again.
        var page = NavigationController.Instance.CurrentView!;
        page.Data = release;
        page.Init();
    }

    private static bool IsUpdateShown => NavigationController.Instance.CurrentViewName == UIViewName.GameUpdatePopUp;
}
