using System.Numerics;

namespace Cowbell;

/// <summary>
/// A named place in the scene with components and children. It is active while it and all above it are switched on.
/// A tree made apart comes alive when it is put under a living parent: first `Created` everywhere, then it is activated.
/// </summary>
public sealed class SceneObject
{
    // Most have one.
    private readonly List<Component> _components = new(1);
    private readonly List<SceneObject> _children = [];
    private readonly Stage _stage;
    private SceneObject? _parent;
    private CancellationTokenSource? _lifetime;
    private bool _self = true;
    private bool _born;
    private int _changes;
    private Vector2 _position, _origin, _scale = Vector2.One;
    private float _angle;
    private Matrix3x2 _local = Matrix3x2.Identity;
    private bool _moved;

    public SceneObject(string name, SceneObject? parent = null) : this(name, Stage.Current) => Parent = parent;

    private SceneObject(string name, Stage stage)
    {
        Name = name;
        _stage = stage;
        Number = stage.NextNumber();
    }

    public string Name { get; set; }

    public Stage Stage => _stage;

    /// <summary>Counts up with every object made on a stage; decides ties, so that order never depends on chance.</summary>
    public long Number { get; }

    public IReadOnlyList<Component> Components => _components;

    public IReadOnlyList<SceneObject> Children => _children;

    /// <summary>On in effect: alive, switched on, and so is everything above.</summary>
    public bool Active { get; private set; }

    public bool Dead { get; private set; }

    /// <summary>Its own switch.</summary>
    public bool Shown
    {
        get => _self;
        set { _self = value; Sync(); }
    }

    /// <summary>Ends when the object is destroyed.</summary>
    public CancellationToken Lifetime => Dead ? new CancellationToken(true) : (_lifetime ??= new CancellationTokenSource()).Token;

    public SceneObject? Parent
    {
        get => _parent;
        set => MoveTo(value, int.MaxValue);
    }

    /// <summary>Where it stands among its parent's children; later ones are drawn above earlier ones.</summary>
    public int Index
    {
        get => _parent?._children.IndexOf(this) ?? 0;
        set => MoveTo(_parent, value);
    }

    /// <summary>Way from its place, in the parent's units, y down.</summary>
    public Vector2 Position { get => _position; set { _position = value; _moved = true; } }

    /// <summary>The place that a layout gave it, in the parent's units; nothing for objects of the world.</summary>
    public Vector2 Origin { get => _origin; set { _origin = value; _moved = true; } }

    public Vector2 Scale { get => _scale; set { _scale = value; _moved = true; } }

    /// <summary>Degrees, clockwise on the screen.</summary>
    public float Angle { get => _angle; set { _angle = value; _moved = true; } }

    /// <summary>0 to 1, handed down to everything below.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>Out of the window of whatever scrolls it: neither drawn nor touched.</summary>
    internal bool Unseen { get; set; }

    /// <summary>Set where a branch is drawn apart from its parents; null where it belongs to them.</summary>
    public DrawOrder? DrawOrder { get; set; }

    /// <summary>From its own units to the parent's.</summary>
    public Matrix3x2 Local
    {
        get
        {
            if (!_moved) return _local;
            _moved = false;
            _local = Matrix3x2.CreateScale(_scale);
            if (_angle != 0) _local *= Matrix3x2.CreateRotation(_angle * MathF.PI / 180);
            _local.Translation = _origin + _position;
            return _local;
        }
    }

    /// <summary>From its own units to the pixels of the window, through whatever camera or canvas it hangs below.</summary>
    public Matrix3x2 ToScreen => _parent is null ? Local : Local * _parent.ToScreen;

    /// <summary>Its middle in the window.</summary>
    public Vector2 ScreenPlace => ToScreen.Translation;

    /// <summary>A point of the window in this object's units.</summary>
    public Vector2 FromScreen(Vector2 pixel) =>
        Matrix3x2.Invert(ToScreen, out var inverse) ? Vector2.Transform(pixel, inverse) : Vector2.Zero;

    internal static SceneObject MakeRoot(Stage stage) => new("root", stage) { _born = true, Active = true };

    public T Add<T>() where T : Component, new() => Add(new T());

    public T Add<T>(T component) where T : Component
    {
        if (Dead) throw new InvalidOperationException($"'{Name}' is destroyed and takes no {typeof(T).Name}.");
        component.Attach(this);
        _components.Add(component);
        _changes++;
        if (!_born) return component;
        _stage.NoteArrival();
        component.Create();
        component.Sync();
        return component;
    }

    /// <summary>The first component of a kind on this object, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T wanted && !component.Dead) return wanted;
        return null;
    }

    /// <summary>The first component of a kind here or above, or null.</summary>
    public T? Above<T>() where T : class
    {
        for (var place = this; place != null; place = place._parent)
            if (place.Get<T>() is { } wanted) return wanted;
        return null;
    }

    /// <summary>The first component of a kind here or below, in drawing order, or null.</summary>
    public T? Below<T>(bool inactiveToo = true) where T : class
    {
        if (!inactiveToo && !Active) return null;
        // Whoever has come lately is looked for in the next frame: so it leaves nothing behind.
        if (Get<T>() is { } own) return own;
        foreach (var child in _children)
            if (child.Below<T>(inactiveToo) is { } found) return found;
        return null;
    }

    /// <summary>Every component of a kind here and below, in drawing order. Fine for a tap, not for a frame.</summary>
    public IEnumerable<T> All<T>(bool inactiveToo = true) where T : class
    {
        var found = new List<T>();
        Gather(found, inactiveToo);
        // Whoever asks may destroy some of them meanwhile.
        foreach (var one in found)
            if (one is not Component { Dead: true }) yield return one;
    }

    private void Gather<T>(List<T> found, bool inactiveToo) where T : class
    {
        if (!inactiveToo && !Active) return;
        foreach (var component in _components)
            if (component is T wanted && !component.Dead) found.Add(wanted);
        foreach (var child in _children) child.Gather(found, inactiveToo);
    }

    /// <summary>The first object of a name below this one, or null.</summary>
    public SceneObject? Find(string name)
    {
        foreach (var child in _children)
        {
            if (child.Name == name) return child;
            if (child.Find(name) is { } found) return found;
        }
        return null;
    }

    /// <summary>Takes it away at once, with everything below: first disabled, then destroyed, then its tokens end.</summary>
    public void Destroy()
    {
        if (Dead) return;
        Dead = true;
        Sync();
        for (var i = _children.Count - 1; i >= 0; i = Math.Min(i, _children.Count) - 1) _children[i].Destroy();
        for (var i = _components.Count - 1; i >= 0; i--) _components[i].Destroy();
        if (_parent != null)
        {
            _parent._children.Remove(this);
            _parent._changes++;
            _parent = null;
        }
        _lifetime?.Cancel();
    }

    internal void Remove(Component component)
    {
        if (Dead) return;
        _components.Remove(component);
        _changes++;
    }

    /// <summary>
    /// Brings what is in effect in line with what is wanted; called after every change of parent, switch or life.
    /// Hooks may change anything meanwhile, so it looks again until nothing changed.
    /// </summary>
    private void Sync()
    {
        var want = _born && !Dead && _self && (_parent is { Active: true } || this == _stage.Root);
        if (want == Active) return;
        Active = want;
        if (want) _stage.NoteArrival();
        while (Pass(want)) { }
    }

    private bool Pass(bool want)
    {
        var before = _changes;
        return want
            ? PassComponents(want, before) ?? PassChildren(want, before) ?? false
            : PassChildren(want, before) ?? PassComponents(want, before) ?? false;
    }

    // Switching on goes from the first to the last, switching off the other way. An answer ends the pass: true to begin again.
    private bool? PassComponents(bool want, int before)
    {
        for (var i = 0; i < _components.Count; i++)
        {
            _components[want ? i : _components.Count - 1 - i].Sync();
            if (Active != want) return false;
            if (_changes != before) return true;
        }
        return null;
    }

    private bool? PassChildren(bool want, int before)
    {
        for (var i = 0; i < _children.Count; i++)
        {
            _children[want ? i : _children.Count - 1 - i].Sync();
            if (Active != want) return false;
            if (_changes != before) return true;
        }
        return null;
    }

    private void MoveTo(SceneObject? to, int index)
    {
        if (Dead) throw new InvalidOperationException($"'{Name}' is destroyed and can't be moved.");
        if (to is { Dead: true }) throw new InvalidOperationException($"'{Name}' can't be put under '{to.Name}', which is destroyed.");
        for (var place = to; place != null; place = place._parent)
            if (place == this) throw new InvalidOperationException($"'{Name}' can't be put under itself.");

        if (_parent != null)
        {
            _parent._children.Remove(this);
            _parent._changes++;
        }
        _parent = to;
        Unseen = false;
        if (to != null)
        {
            to._children.Insert(Math.Clamp(index, 0, to._children.Count), this);
            to._changes++;
            if (to._born && !_born) BeBorn();
        }
        Sync();
    }

    // Everybody has been created before anybody is enabled, so that hooks can rely on each other.
    private void BeBorn()
    {
        CreateAll();
        SetBorn();
    }

    private void CreateAll()
    {
        for (var i = 0; i < _components.Count; i++) _components[i].Create();
        for (var i = 0; i < _children.Count; i++) _children[i].CreateAll();
    }

    private void SetBorn()
    {
        _born = true;
        for (var i = 0; i < _components.Count; i++) _components[i].Create();
        for (var i = 0; i < _children.Count; i++) _children[i].SetBorn();
    }
}
