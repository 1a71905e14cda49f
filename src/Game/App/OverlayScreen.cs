using Cowbell.Game.App.Hud;

namespace Cowbell.Game.App;

/// <summary>
/// What lies over everything: short messages, and panels that keep the player from touching anything while the game is busy.
/// Each panel stays for as long as anybody holds it; see <see cref="Latch"/>.
/// </summary>
[Kept("Whoever draws the curtain holds it, and needn't ask.", nameof(IsLoadingActive))]
public sealed class OverlayScreen : SceneSingleton<OverlayScreen>
{
    /// <summary>Nobody waits longer than this for an answer that never comes.</summary>
    private const double LongestWait = 30;

    // Messages lie beneath the strip, whose title and purse are read at the same time; without one they take its place. A popup may be tall, so there they keep above its title.
    private const float BeneathStrip = 160, AtTop = 26, AbovePopUp = 6;

    private readonly HashSet<string> _reminded = [];
    private readonly Latch _blocking = new(), _waiting = new(), _loading = new();
    private Canvas _canvas = null!;
    private SceneObject _blockerPanel = null!, _waitPanel = null!, _loadingPanel = null!;
    private OverlayText _errorScreen = null!;

    /// <summary>Whether taps reach nothing now.</summary>
    public bool IsBlockingActive => _blocking.Shut || _waiting.Shut || _loading.Shut;

    /// <summary>Keeps taps away, unseen, while something plays that must not be disturbed.</summary>
    public IDisposable Block(CancellationToken until) => Take(_blocking, until);

    /// <summary>Shows that the server is being asked: `using var waiting = OverlayScreen.Instance.ShowWaiting(token);`</summary>
    public IDisposable ShowWaiting(CancellationToken until) => Take(_waiting, until, LongestWait);

    /// <summary>Covers the screen while a page gathers what it needs. The next page may take over: the curtain stays between the two.</summary>
    public IDisposable ShowLoading(CancellationToken until) => Take(_loading, until);

    public bool IsLoadingActive() => _loading.Shut;

    /// <summary>Takes every panel away, whoever holds it: the game begins anew.</summary>
    public void Free()
    {
        foreach (var latch in (Latch[])[_blocking, _waiting, _loading]) latch.Free();
        _reminded.Clear();
        ShowPanels();
    }

    /// <summary>A short message is being read. Whoever only has news waits.</summary>
    public bool IsTelling => _errorScreen.Object.Shown;

    /// <summary>Says what went wrong; without a text, that the connection did.</summary>
    public void ShowError(string? text, double stayDuration = 3.5) =>
        Say(string.IsNullOrEmpty(text) ? DynamicTexts.GetText("NetworkError") : text, "error", stayDuration);

    public void ShowWarning(string text, double stayDuration = 3) => Say(text, "warning", stayDuration);

    public void ShowMessage(string text, double stayDuration = 2) => Say(text, "message", stayDuration);

    /// <summary>Whether something that is always true needs to be said: once is enough until the game begins anew.</summary>
    public bool IsNews(string text) => _reminded.Add(text);

    /// <summary>Takes the message away before its time: something else says the same.</summary>
    public void HideMessage() => _errorScreen.Hide();

    /// <summary>The player goes to another page, or back.</summary>
    public void LeavePage() => _errorScreen.LeavePage();

    /// <summary>Tells something that must be read, and waits until it is.</summary>
    public static async Task ShowConfirmationAsync(string text, CancellationToken token)
    {
        var notice = NoticePopUp.Instance.NewPopUp().WithContent(text).WithButton(DynamicTexts.GetText("Understood"), null, NoticePopUpButtonType.Confirm);
        try { await notice.Closed.WaitAsync(token); }
        finally { notice.Close(); }
    }

    /// <summary>Tells that a live match was cut off. It stays until the match goes on or is closed, which a mere Esc never does.</summary>
    public static Notice ShowMatchConnectionLost(Action retry, Action closeMatch, Func<bool> isTrying) => NoticePopUp.Instance.NewPopUp()
        .WithContent(DynamicTexts.GetText("OnlineConnectionLost"))
        .WithButton(DynamicTexts.GetText("OnlineRetry"), retry, NoticePopUpButtonType.Confirm, disable: false, doing: () => isTrying() ? DynamicTexts.GetText("OnlineRetrying") : null)
        .WithButton(DynamicTexts.GetText("OnlineCloseMatch"), closeMatch, NoticePopUpButtonType.Danger);

    protected override void Created()
    {
        _canvas.PutOn(UILayer.Overlay);
        ShowPanels();
    }

    // Whoever let go without a word is noticed here.
    protected override void Update() => ShowPanels();

    private void Say(string text, string tone, double seconds)
    {
        var view = NavigationController.TryGetInstance?.CurrentView;
        Element.Of(_errorScreen.Object)!.Top = view is { ViewType: ViewType.Popup } ? AbovePopUp : HudController.TryGetInstance is { IsThere: true } ? view?.HudData?.MessageTop ?? BeneathStrip : AtTop;
        _errorScreen.StandBeside(view?.HudData?.MessageBeside ?? 0);
        _errorScreen.Show(text, tone, seconds);
    }

    private IDisposable Take(Latch latch, CancellationToken until, double? seconds = null)
    {
        var grip = latch.Hold(until, seconds);
        ShowPanels();
        return grip;
    }

    private void ShowPanels()
    {
        _blockerPanel.Shown = _blocking.Shut;
        _waitPanel.Shown = _waiting.Shut;
        _loadingPanel.Shown = _loading.Shut;
    }
}
