using System.Diagnostics.CodeAnalysis;

namespace Cowbell;

/// <summary>
/// Something that a scene object is or does. Hooks come in this order: `Created`, `Enabled`, `Started`, then those of each frame,
/// `Disabled`, `Destroyed`.
/// </summary>
public abstract class Component
{
    private enum Turn { Created, Enabled, Disabled, Destroyed }

    private readonly Hooks _hooks;
    private SceneObject? _holder;
    private CancellationTokenSource? _lifetime, _showing;
    private bool _self = true;
    private bool _created, _started;
    private int _failed;

    protected Component() => _hooks = Hooks.Of(GetType());

    /// <summary>The object that carries it.</summary>
    public SceneObject Object => _holder ?? throw new InvalidOperationException($"This {GetType().Name} is on no object yet.");

    public Stage Stage => Object.Stage;

    /// <summary>On in effect: alive, switched on, on an active object.</summary>
    public bool Active { get; private set; }

    public bool Dead { get; private set; }

    /// <summary>Its own switch.</summary>
    public bool On
    {
        get => _self;
        set { _self = value; Sync(); }
    }

    /// <summary>Ends when the component is destroyed.</summary>
    public CancellationToken Lifetime => Dead ? new CancellationToken(true) : (_lifetime ??= new CancellationTokenSource()).Token;

    /// <summary>Ends when the component is disabled; new each time it is enabled. For everything that a page does while it is seen.</summary>
    public virtual CancellationToken Showing => Active ? (_showing ??= new CancellationTokenSource()).Token : new CancellationToken(true);

    /// <summary>Listens for messages of a kind until the component is disabled.</summary>
    public void Listen<T>(Action<T> told) where T : class => Listen("", told);

    /// <summary>Listens for messages of a kind and key until the component is disabled.</summary>
    public void Listen<T>(string key, Action<T> told) where T : class => Stage.Messages.Listen(this, key, told);

    public void Destroy()
    {
        if (Dead) return;
        Dead = true;
        Sync();
        if (_created) Run(Turn.Destroyed);
        _holder?.Remove(this);
        _lifetime?.Cancel();
    }

    /// <summary>Once, when all objects and components of its tree are there, switched on or not.</summary>
    protected virtual void Created() { }

    protected virtual void Enabled() { }

    /// <summary>Once, before the first frame in which it takes part.</summary>
    protected virtual void Started() { }

    protected virtual void Update() { }

    /// <summary>Moves figures and sequences on.</summary>
    protected virtual void Move() { }

    /// <summary>Turns their values into places of bones.</summary>
    protected virtual void Pose() { }

    /// <summary>The poses stand: what hangs on them can follow.</summary>
    protected virtual void AfterPose() { }

    protected virtual void LateUpdate() { }

    /// <summary>Gives everything below a canvas its place.</summary>
    protected virtual void Arrange() { }

    /// <summary>
    /// Draws it, before everything below. Clips and layers that it opens with `Save` stay for the children;
    /// <see cref="DrawOver"/> closes them.
    /// </summary>
    protected virtual void Draw(Sheet sheet) { }

    /// <summary>Draws what lies above its children.</summary>
    protected virtual void DrawOver(Sheet sheet) { }

    protected virtual void Disabled() { }

    protected virtual void Destroyed() { }

    internal bool Draws => Active && _hooks.Draws;

    internal void DrawOn(Sheet sheet) => Draw(sheet);

    internal void DrawOverOn(Sheet sheet) => DrawOver(sheet);

    internal void Attach(SceneObject to)
    {
        if (_holder != null) throw new InvalidOperationException($"This {GetType().Name} is already on '{_holder.Name}'.");
        _holder = to;
    }

    internal void Create()
    {
        if (_created || Dead) return;
        _created = true;
        Run(Turn.Created);
    }

    internal void Sync()
    {
        var want = _created && !Dead && _self && Object.Active;
        if (want == Active) return;
        Active = want;
        if (want)
        {
            _failed = 0;
            Stage.Join(this, _hooks.Overridden, !_started);
            Run(Turn.Enabled);
            return;
        }
        Stage.Messages.Forget(this);
        // The hook may switch it on again: what is begun then belongs to the next showing.
        var showing = _showing;
        _showing = null;
        Run(Turn.Disabled);
        showing?.Cancel();
    }

    internal void Run(FrameStage stage)
    {
        switch (stage)
        {
            case FrameStage.Start when !_started: _started = true; Started(); break;
            case FrameStage.Update: Update(); break;
            case FrameStage.Motions: Move(); break;
            case FrameStage.Pose: Pose(); break;
            case FrameStage.AfterPose: AfterPose(); break;
            case FrameStage.LateUpdate: LateUpdate(); break;
            case FrameStage.Layout: Arrange(); break;
        }
    }

    /// <summary>Tells an error of a frame; one that comes back in every frame is told once each time that the component is switched on.</summary>
    internal void Fail(FrameStage stage, Exception error)
    {
        var bit = 1 << (int)stage;
        if ((_failed & bit) == 0) Stage.Report(error);
        _failed |= bit;
    }

    // By number: delegates for these calls would be a quarter of all that a page leaves to the collector.
    private void Run(Turn turn)
    {
        try
        {
            switch (turn)
            {
                case Turn.Created: Created(); break;
                case Turn.Enabled: Enabled(); break;
                case Turn.Disabled: Disabled(); break;
                case Turn.Destroyed: Destroyed(); break;
            }
        }
        catch (Exception error) { Stage.Report(error); }
    }
}

/// <summary>Answers whether something is there and not destroyed; `?.` and `is null` don't.</summary>
public static class Life
{
    public static bool Alive([NotNullWhen(true)] this Component? component) => component is { Dead: false };

    public static bool Alive([NotNullWhen(true)] this SceneObject? thing) => thing is { Dead: false };
}
