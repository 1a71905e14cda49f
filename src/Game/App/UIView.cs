using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;

namespace Cowbell.Game.App;

/// <summary>
/// Base of every page, popup and screen. <see cref="NavigationController"/> makes it, calls <see cref="Init"/> before it is seen,
/// and destroys it when the player has left it: nothing of one visit is there at the next.
/// </summary>
public abstract class UIView : Component
{
    private CancellationTokenSource? _showing;
    private bool _open, _seen;

    /// <summary>Its number in <see cref="UIViewName"/>.</summary>
    public int ViewName { get; internal set; }

    public ViewType ViewType { get; internal set; }

    /// <summary>What the opener handed over.</summary>
    public object? Data { get; set; }

    /// <summary>Where the opener wants to hear the result.</summary>
    public Action<object?>? Callback { get; set; }

    public Func<object?, Task>? Func { get; set; }

    /// <summary>Whether a popup dims what lies below it.</summary>
    public bool RequireBackTint { get; set; } = true;

    /// <summary>A popup that leaves the one below it in sight.</summary>
    public bool IgnoreSinglePopupRule { get; set; }

    /// <summary>A popup that only tells something: a tap beside it closes it.</summary>
    public bool ClosesBeside { get; set; }

    /// <summary>How it gets into a screen that is higher than it; what lies over a page follows it.</summary>
    public MatchMode MatchMode { get; set; } = MatchMode.Expand;

    /// <summary>The music of a page.</summary>
    public string Music { get; set; } = "menu";

    /// <summary>Of most views there is one at a time: opened once more it replaces the earlier one. False where the way back leads to that one too.</summary>
    public virtual bool IsReplacedBy(object? data) => true;

    /// <summary>What the strip above the pages shows; null leaves it as it is. Pages have the usual one, battles none, unless their template says otherwise.</summary>
    public HudData? HudData => Object.Get<HudData>() ?? (ViewType == ViewType.Popup ? null : Object.Add(new HudData { IsActive = ViewType == ViewType.Page }));

    /// <summary>What the player sets going here, one at a time: `_btnClaim.Runs(Claim, Actions)`. Where he may not leave in the middle, the way back is one of them: `Actions.Run(Leave)`.</summary>
    protected OneAtATime Actions { get; } = new();

    /// <summary>Shown with something new, after <see cref="Init"/>.</summary>
    public event Action? ONEnable;

    /// <summary>Begins to go.</summary>
    public event Action? ONDisable;

    /// <summary>Begins before <see cref="Init"/>, ends as soon as the view begins to go. For everything that a page does while it is seen.</summary>
    public override CancellationToken Showing => _showing?.Token ?? new CancellationToken(true);

    public bool IsFullyVisible => Object.Active && !Animator.IsUnderAnimation;

    /// <summary>False while the page has something of its own to tell first.</summary>
    public virtual bool IsOpenToLessons => true;

    /// <summary>Whether the game's first picture stays before a page that isn't ready for the player.</summary>
    public virtual bool KeepsSplash => false;

    public AnimatedUIView Animator => Object.Get<AnimatedUIView>() ?? Object.Add<AnimatedUIView>();

    /// <summary>Sets the page up from <see cref="Data"/>. It runs before the page is seen, and again whenever it is shown with something new.</summary>
    public virtual void Init() { }

    /// <summary>Shows it. What stayed in sight below a popup isn't set up again.</summary>
    public virtual void Enable()
    {
        if (!_open || (Data != null && !NavigationController.Instance.IsNavigatingBack)) SetUp();
        Element.Of(Object)!.Input = true;
        if (ViewType == ViewType.Popup && !_seen) AudioManager.TryGetInstance?.Play(AudioType.Popup);
        _seen = true;
        Animator.Enable().Go();
    }

    /// <summary>Lets it go: out of sight, or for good.</summary>
    public virtual void Disable()
    {
        if (!_seen) return;
        _seen = false;
        // Whoever taps on what is going has meant something else.
        Element.Of(Object)!.Input = false;
        LogManager.Log($"Disabling {Object.Name}");
        // A battle that is covered goes on.
        if (ViewType != ViewType.Screen) Close();
        Animator.Disable().Go();
        ONDisable?.Invoke();
    }

    /// <summary>The player wants back: by key, or by the button above the page.</summary>
    public virtual void RequestNavigateBack() => NavigationController.Instance.NavigateBackIfPossible();

    public virtual void RequestNavigateHome() => NavigationController.Instance.NavigateToView(UIViewName.HomePage, clearStack: true);

    /// <summary>Waits until it stands, half a second at most.</summary>
    public async Task WaitUntilStartAnimCompleted()
    {
        var end = Clock.Frame.Now + Clock.Ticks(0.5);
        await Frames.Until(() => !this.Alive() || !Animator.IsUnderAnimation || Clock.Frame.Now >= end, CancellationToken.None);
    }

    protected override void Disabled()
    {
        base.Disabled();
        Close();
    }

    // One that failed while it was set up was never switched on.
    protected override void Destroyed()
    {
        base.Destroyed();
        Close();
    }

    private void SetUp()
    {
        _showing = _showing.CancelLastLoad();
        _showing ??= new CancellationTokenSource();
        _open = true;
        Init();
        ONEnable?.Invoke();
    }

    private void Close()
    {
        _open = _seen = false;
        _showing = _showing.CancelLastLoad();
    }
}

/// <summary>A view that says what it is opened with. Opened with anything else it isn't shown: the player stays where he was.</summary>
public abstract class UIView<TData> : UIView
{
    /// <inheritdoc cref="UIView.Data"/>
    public new TData Data
    {
        get => base.Data is TData data ? data : throw new InvalidOperationException($"{GetType().Name} is opened with {typeof(TData).Name}, found {base.Data?.GetType().Name ?? "nothing"}.");
        set => base.Data = value;
    }

    /// <summary>For a view that can also be opened without.</summary>
    public TData? DataOrDefault => base.Data is null ? default : Data;
}
