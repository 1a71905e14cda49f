using Cowbell.Game.BattleView;
using Cowbell.Game.Net;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.App;

/// <summary>
/// Opens views by number and remembers the way back. A page hides all below it, a popup lies over its page. Steps come one after
/// the other; one that fails leaves the player where he was.
/// </summary>
[Kept("Pages hear of news, and needn't be opened anew.", nameof(ReopenCurrentView))]
public sealed partial class NavigationController : SceneSingleton<NavigationController>
{
    private static readonly long _oneStep = Clock.Ticks(0.25);

    private readonly List<UIView> _viewStack = [];
    private readonly Latch _closed = new(), _stays = new();
    private Canvas _mainCanvas = null!, _popUpCanvas = null!;
    private SceneObject _screensParent = null!, _pages = null!, _popUps = null!;
    private AnimatedPopUp _pagesBackground = null!, _popUpBack = null!, _popUpBetween = null!;
    private Tint _navigationBlocker = null!;
    private long? _sounded;

    /// <summary>Told after each navigation, with the view that is on top now.</summary>
    public event Action<UIView>? OnNavigatedToView;

    /// <summary>Told after each step back.</summary>
    public event Action? OnNavigateBack;

    public UICollection UICollection { get; } = new();

    /// <summary>The view at the bottom, from which the player leaves the game.</summary>
    public int StartingViewName { get; set; }

    /// <summary>Whether the way back from the start leads out of the game.</summary>
    public bool ExitAvailable { get; set; } = true;

    public UIView? CurrentView => _viewStack.Count > 0 ? _viewStack[^1] : null;

    public int CurrentViewName => CurrentView?.ViewName ?? UIViewName.None;

    /// <summary>The view that is being opened right now.</summary>
    public int RequestedViewName { get; private set; }

    public bool IsNavigatingBack { get; private set; }

    /// <summary>False while somebody holds <see cref="Close"/>.</summary>
    public bool NavigationAvailable => !_closed.Shut;

    /// <summary>False while somebody holds <see cref="Stay"/>.</summary>
    public bool CanNavigationBack => !_stays.Shut;

    /// <summary>Refuses every navigation, also the game's own: for an update that must come first.</summary>
    public IDisposable Close(CancellationToken until) => _closed.Hold(until);

    /// <summary>Takes the way back from the player while a step must be ended first.</summary>
    public IDisposable Stay(CancellationToken until) => _stays.Hold(until);

    /// <summary>The page, popup or screen of a class that was opened last, also while others lie over it; null when none is open. Pages that others ask for offer it as their `Instance`.</summary>
    public static T? FindOpen<T>() where T : UIView => TryGetInstance?._viewStack.OfType<T>().LastOrDefault();

    /// <summary>The first view of a number, from the start on, or null.</summary>
    public UIView? FindViewInStack(int viewName) => _viewStack.Find(view => view.ViewName == viewName);

    /// <summary>The view among these to which the player came last, or null.</summary>
    public UIView? FindLastInStack(params int[] viewNames) => _viewStack.FindLast(view => viewNames.Contains(view.ViewName));

    /// <summary>Whether a view is there at all. Nobody is invited to one that isn't.</summary>
    public bool CanOpen(int viewName) => UICollection.FindUIView(viewName) is { } view && Stage.Views.Has(view.Name);

    /// <summary>Opens a view with something to show; <paramref name="callback"/> gets its result.</summary>
    /// <returns>False where that wasn't possible; the player has been told.</returns>
    public Task<bool> NavigateToViewAsync(int viewName, object? data = null, bool clearStack = false, Action<object?>? callback = null, Func<object?, Task>? func = null) =>
        Take(() => Open(viewName, data, clearStack, callback, func));

    /// <inheritdoc cref="NavigateToViewAsync"/>
    public void NavigateToView(int viewName, object? data = null, bool clearStack = false, Action<object?>? callback = null, Func<object?, Task>? func = null) =>
        NavigateToViewAsync(viewName, data, clearStack, callback, func).Go();

    /// <summary>Shows a view over the others and waits until the player has left it. One that isn't there is passed over.</summary>
    public async Task VisitAsync(int viewName, object data, CancellationToken token)
    {
        if (CanOpen(viewName) && await NavigateToViewAsync(viewName, data)) await Frames.Until(() => FindViewInStack(viewName) is null, token);
    }

    /// <summary>Goes back so many views, as far as the start. From there it asks whether the player wants to leave the game.</summary>
    public Task<bool> NavigateBack(int count = 1) => Take(() => GoBack(count));

    /// <summary>Takes one view away if it is still on top: one that finds nothing to show while it is being opened, or has done its work. Nobody else goes in its place.</summary>
    /// <returns>False where it wasn't.</returns>
    public Task<bool> NavigateBackFrom(UIView view) => Take(() => CurrentView == view && GoBack(1));

    public void NavigateBackIfPossible()
    {
        if (CanNavigationBack) NavigateBack().Go();
    }

    /// <summary>Goes back until a view is on top, or opens it anew where it isn't on the way.</summary>
    public Task<bool> NavigateBackToViewAsync(int viewName) => Take(() =>
    {
        var place = _viewStack.FindLastIndex(view => view.ViewName == viewName);
        return place < 0 ? Open(viewName, null, clearStack: true) : place == _viewStack.Count - 1 || GoBack(_viewStack.Count - 1 - place);
    });

    /// <summary>Leaves everything and opens the start anew; nobody's hold counts any more.</summary>
    public Task<bool> NavigateToStart(object? data = null)
    {
        _closed.Free();
        _stays.Free();
        return Take(() => Try(StartingViewName, holder => Add(holder, data, null, null, static _ => true)));
    }

    /// <summary>Makes the current view anew, with what it was opened with.</summary>
    public void ReopenCurrentView() => Take(() =>
    {
        if (CurrentView is not { } view) return false;
        return Try(view.ViewName, holder => Add(holder, view.Data, view.Callback, view.Func, other => other == view));
    }).Go();

    /// <summary>What the key and the button for back do: an open notice answers first, then the current view. While the connection is lost one can only leave the game.</summary>
    public void SendNavigateBackRequest()
    {
        if (IsBlocked) return;
        if (NoticePopUp.TryGetInstance is { } notice && (SocketManager.IsLineLost ? notice.IsAboveAll : notice.IsActive)) notice.RequestNavigateBack();
        else if (SocketManager.IsLineLost) AskToLeave();
        else CurrentView?.RequestNavigateBack();
    }

    public void SendNavigateHomeRequest()
    {
        if (!IsBlocked && !SocketManager.IsLineLost) CurrentView?.RequestNavigateHome();
    }

    private static bool IsBlocked => OverlayScreen.TryGetInstance is { IsBlockingActive: true };

    protected override void Created()
    {
        _mainCanvas.PutOn(UILayer.Pages);
        _popUpCanvas.PutOn(UILayer.PopUps);
        foreach (var beside in new[] { _popUpBack, _popUpBetween })
            Element.Of(beside.Object)!.Tapped += () =>
            {
                if (CurrentView is { ClosesBeside: true, IsFullyVisible: true }) SendNavigateBackRequest();
            };
    }

    // While a view is coming, a second tap would hit whatever has just slid under the finger.
    protected override void Update() => _navigationBlocker.Object.Shown = CurrentView is { Animator.IsUnderAnimation: true };

    protected override void Enabled()
    {
        base.Enabled();
        Stage.Input.Happened += Follow;
    }

    protected override void Disabled() => Stage.Input.Happened -= Follow;

    // Whoever is led by a lesson goes on first; it may lead him to the buttons that do the same. A battle knows what to do then.
    private void Follow(InputEvent happening)
    {
        if (happening is not { Kind: InputKind.Key, Key: Key.Escape }) return;
        if (SocketManager.IsLineLost || CurrentViewName == UIViewName.GameplayScreen || TutorialController.TryGetInstance is not { IsTutorialActive: true }) SendNavigateBackRequest();
    }

    /// <summary>Ends the game, if that is what the player wants.</summary>
    public static void AskToLeave()
    {
        var question = NoticePopUp.Instance.ImportantConfirmation(null, DynamicTexts.GetText("ExitGameNotice"),
            Stage.Current.Leave, NoticePopUpButtonType.Danger, cancelButtonType: NoticePopUpButtonType.Confirm).WithCloseButton();
        if (SocketManager.IsLineLost) question.AboveAll();
    }

    private void Tell(Exception error)
    {
        Stage.Report(error);
        OverlayScreen.TryGetInstance?.ShowError(DynamicTexts.GetText("FeatureNotReadyError"));
    }
}
