using Cowbell.Game.App.Audio;

namespace Cowbell.Game.App;

// How views come onto the stack and leave it.
public sealed partial class NavigationController
{
    private readonly Queue<(Func<bool> Step, TaskCompletionSource<bool> Done)> _steps = new();
    private bool _walking;

    // A page that sends the player on while it is being opened is opened first.
    private Task<bool> Take(Func<bool> step)
    {
        var done = new TaskCompletionSource<bool>();
        _steps.Enqueue((step, done));
        if (_walking) return done.Task;
        _walking = true;
        while (_steps.TryDequeue(out var next)) next.Done.SetResult(Walk(next.Step));
        _walking = false;
        return done.Task;
    }

    private bool Walk(Func<bool> step)
    {
        if (!NavigationAvailable) return false;
        try
        {
            return step();
        }
        catch (Exception error)
        {
            Tell(error);
            return false;
        }
    }

    private bool Open(int viewName, object? data, bool clearStack, Action<object?>? callback = null, Func<object?, Task>? func = null) => Try(viewName, holder =>
    {
        if (viewName == StartingViewName && FindViewInStack(viewName) is { } start)
        {
            // The start is where the way back ends: it is shown as it was, and whatever lay above it is gone.
            GoingBack(() =>
            {
                LeaveAll(view => view != start);
                start.Enable();
                Settle();
            });
        }
        else if (!clearStack && CurrentView is { } top && top.ViewName == viewName && holder.ViewType != ViewType.Screen && top.IsReplacedBy(data))
        {
            (top.Data, top.Callback, top.Func) = (data, callback, func);
            top.Enable();
        }
        else Add(holder, data, callback, func, view => (view.ViewName == viewName && view.IsReplacedBy(data)) || (clearStack && view.ViewName != StartingViewName));
    });

    private bool Try(int viewName, Action<UIViewHolder> open)
    {
        if (UICollection.FindUIView(viewName) is not { } holder)
        {
            LogManager.LogError($"{viewName} View not found");
            return false;
        }
        RequestedViewName = viewName;
        // Pictures from the net are fetched again from the disk; those that are shown stay with who shows them.
        Current.Find<ImageProvider>()?.ClearLocalCachedImages();
        try
        {
            open(holder);
            return true;
        }
        catch (Exception error)
        {
            Tell(error);
            ShowTop();
            return false;
        }
        finally
        {
            RequestedViewName = UIViewName.None;
        }
    }

    /// <summary>Makes a view and puts it on top. Only when it is there, others go for good.</summary>
    private void Add(UIViewHolder holder, object? data, Action<object?>? callback, Func<object?, Task>? func, Predicate<UIView> goes)
    {
        var parent = holder.ViewType switch
        {
            ViewType.Page => _pages,
            ViewType.Popup => _popUps,
            _ => _screensParent,
        };
        SceneObject? made = null;
        try
        {
            Stage.Views.Make(holder.Name, parent, thing =>
            {
                made = thing;
                var view = thing.Get<UIView>() ?? throw new InvalidOperationException($"{holder.Name} is opened as a view, so its class must be a {nameof(UIView)}.");
                (view.ViewName, view.ViewType, view.Data, view.Callback, view.Func) = (holder.ViewName, holder.ViewType, data, callback, func);
                Cover(view);
                view.Enable();
            });
        }
        catch
        {
            made?.Destroy();
            throw;
        }
        if (holder.ViewType == ViewType.Page && _viewStack.Count > 0) Sound("page");
        LeaveAll(goes);
        _viewStack.Add(made!.Get<UIView>()!);
        Settle();
    }

    private bool GoBack(int count)
    {
        if (_viewStack.Count < 2)
        {
            if (ExitAvailable && CurrentView is { } only && only.ViewName == StartingViewName) AskToLeave();
            return false;
        }
        Sound(CurrentView!.ViewType == ViewType.Popup ? "popup-close" : "page");
        GoingBack(() =>
        {
            for (; count > 0 && _viewStack.Count > 1; count--) Leave(CurrentView!);
            ShowTop();
        });
        OnNavigateBack?.Invoke();
        return true;
    }

    // Several steps at once are one for the ear.
    private void Sound(string name)
    {
        if (_sounded is { } last && Clock.Real.Now - last < _oneStep) return;
        _sounded = Clock.Real.Now;
        Sounds.Instance.Play(name);
    }

    private void GoingBack(Action step)
    {
        var before = IsNavigatingBack;
        IsNavigatingBack = true;
        try { step(); }
        finally { IsNavigatingBack = before; }
    }

    /// <summary>Shows again what is on top, and the page below where that is a popup. A view that fails is left too, as long as there is another.</summary>
    private void ShowTop() => GoingBack(() =>
    {
        while (CurrentView is { } top)
        {
            try
            {
                if (top.ViewType == ViewType.Popup) PageBelow()?.Enable();
                top.Enable();
                Settle();
                return;
            }
            catch (Exception error)
            {
                Tell(error);
                if (_viewStack.Count == 1) return;
                Leave(top);
            }
        }
    });

    /// <summary>A page hides everything, a popup the popup below it.</summary>
    private void Cover(UIView by)
    {
        foreach (var view in _viewStack.ToArray())
            if (by.ViewType != ViewType.Popup || (view == CurrentView && view.ViewType == ViewType.Popup && !by.IgnoreSinglePopupRule)) Hide(view);
    }

    private void LeaveAll(Predicate<UIView> goes)
    {
        foreach (var view in _viewStack.FindAll(goes)) Leave(view);
    }

    private void Leave(UIView view)
    {
        _viewStack.Remove(view);
        Hide(view);
        DestroyWhenHidden(view).Go();
    }

    private void Hide(UIView view)
    {
        try { view.Disable(); }
        catch (Exception error) { Stage.Report(error); }
    }

    private async Task DestroyWhenHidden(UIView view)
    {
        await Frames.Until(() => !view.Alive() || !view.Animator.IsUnderAnimation, Lifetime);
        if (view.Alive()) view.Object.Destroy();
    }

    /// <summary>The page that is seen, perhaps behind popups.</summary>
    public UIView? PageBelow() => _viewStack.FindLast(view => view.ViewType != ViewType.Popup);

    /// <summary>Pages without the strip above them are quiet: results, stories.</summary>
    private static string? MusicOf(UIView? page) => page switch
    {
        { HudData.IsActive: true } or { ViewName: UIViewName.MatchMakedPage } => page.Music,
        _ => null,
    };

    /// <summary>Brings everything around the views in line with the one on top.</summary>
    private void Settle()
    {
        if (CurrentView is not { } view) return;
        var page = PageBelow();
        Stage.Screen.MatchMode = page?.MatchMode ?? MatchMode.Expand;
        Show(_pagesBackground, page?.ViewType != ViewType.Screen);
        // Into a battle the menu's music plays on until the call to fight.
        if (page?.ViewType != ViewType.Screen) AudioManager.TryGetInstance?.SetMenuMusicActive(MusicOf(page));
        Show(_popUpBack, view is { ViewType: ViewType.Popup, RequireBackTint: true });
        var isOver = view is { ViewType: ViewType.Popup, IgnoreSinglePopupRule: true } && _viewStack is [.., { ViewType: ViewType.Popup }, _];
        if (isOver) _popUpBetween.Object.Index = view.Object.Index - (_popUpBetween.Object.Index < view.Object.Index ? 1 : 0);
        Show(_popUpBetween, isOver);
        OverlayScreen.TryGetInstance?.LeavePage();
        OnNavigatedToView?.Invoke(view);

        static void Show(AnimatedPopUp panel, bool shown) => (shown ? panel.Enable() : panel.Disable()).Go();
    }
}
