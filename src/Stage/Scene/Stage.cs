using System.Diagnostics.CodeAnalysis;
using System.Runtime.ExceptionServices;

namespace Cowbell;

/// <summary>
/// One running game: its objects, clocks, waits, messages and single instances.
/// Many stages may run side by side; code finds its own through <see cref="Current"/>.
/// </summary>
public sealed partial class Stage : IDisposable
{
    [ThreadStatic] private static Stage? _current;

    private readonly List<Exception> _errors = [];
    private object?[] _singles = new object?[32];
    private long[] _missing = new long[32];
    private long _arrivals = 1;

    public Stage()
    {
        _context = new StageContext(this);
        Root = SceneObject.MakeRoot(this);
        Messages = new Messages(this);
    }

    /// <summary>The stage whose frame is being played on this thread.</summary>
    public static Stage Current => _current ?? throw new InvalidOperationException(
        "No stage is playing on this thread. Work started with Outside.Run can't touch the scene; return its result and go on after the await. A test asks from inside: `using (stage.Enter())`, or `Ask` and `Do` of its game.");

    /// <summary>The same, or null where nothing is playing.</summary>
    public static Stage? Playing => _current;

    /// <summary>The object above all others; whatever hangs below it is alive.</summary>
    public SceneObject Root { get; }

    public Messages Messages { get; }

    /// <summary>What the player does: pointer, keys and text, in the order in which it happened.</summary>
    public Input Input { get; } = new();

    public Clipboard Clipboard { get; set; } = new();

    /// <summary>The size of what the player sees.</summary>
    public Screen Screen { get; } = new();

    /// <summary>Chance for looks only; rules draw from their own numbers.</summary>
    public Random Dice { get; set; } = new(1);

    /// <summary>The engine's own log, one line each. Errors of the running game come here when nobody handles <see cref="Failed"/>.</summary>
    public Action<string> Log { get; set; } = Console.Error.WriteLine;

    /// <summary>Told of every error that a hook or a task let through. Without a listener, the frame throws it when it is over.</summary>
    public event Action<Exception>? Failed;

    /// <summary>Makes this the thread's stage until the result is disposed; needed only outside of frames.</summary>
    public Scope Enter() => new(this);

    /// <summary>Notes an error; the game goes on.</summary>
    public void Report(Exception error)
    {
        if (Failed is { } failed) failed(error);
        else _errors.Add(error);
    }

    /// <summary>Ends everything: objects are destroyed, and one last frame lets all waiting methods run their `finally`.</summary>
    public void Dispose()
    {
        using (Enter()) Root.Destroy();
        Frame(0);
    }

    internal T? Single<T>(int slot) where T : class => slot < _singles.Length ? (T?)_singles[slot] : null;

    /// <param name="isMissing">Whether the whole scene was looked through in vain; otherwise the next question does so.</param>
    internal void SetSingle(int slot, object? value, bool isMissing = false)
    {
        if (slot >= _singles.Length)
        {
            Array.Resize(ref _singles, Math.Max(slot + 1, _singles.Length * 2));
            Array.Resize(ref _missing, _singles.Length);
        }
        _singles[slot] = value;
        _missing[slot] = isMissing ? _arrivals : 0;
    }

    /// <summary>Whether a single one was looked for in vain, and nothing has come into the scene since.</summary>
    internal bool IsMissing(int slot) => slot < _missing.Length && _missing[slot] == _arrivals;

    /// <summary>Something has come into the scene, or was switched on.</summary>
    internal void NoteArrival() => _arrivals++;

    internal void ThrowErrors()
    {
        if (_errors.Count == 0) return;
        var all = _errors.ToArray();
        _errors.Clear();
        if (all.Length == 1) ExceptionDispatchInfo.Throw(all[0]);
        throw new AggregateException(all);
    }

    /// <summary>The time in which a stage is its thread's current one.</summary>
    [SuppressMessage("Design", "CA1034", Justification = "Only ever used as `using (stage.Enter())`.")]
    public readonly ref struct Scope : IDisposable
    {
        private readonly Stage? _before;
        private readonly SynchronizationContext? _contextBefore;

        internal Scope(Stage stage)
        {
            _before = _current;
            _contextBefore = SynchronizationContext.Current;
            _current = stage;
            SynchronizationContext.SetSynchronizationContext(stage._context);
        }

        public void Dispose()
        {
            _current = _before;
            SynchronizationContext.SetSynchronizationContext(_contextBefore);
        }
    }
}
