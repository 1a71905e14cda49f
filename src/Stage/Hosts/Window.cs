using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>Shows a stage to a player: a window with a picture, a mouse that is one finger, and keys.</summary>
public sealed class Window : IDisposable
{
    /// <summary>Seconds after a touch in which something may still come of it.</summary>
    private const double Attention = 0.5;

    private readonly Stage _stage;
    private readonly WindowCanvas _canvas;
    private readonly WindowInput _input;
    private readonly List<PosixSignalRegistration> _signals = [];
    private readonly ManualResetEventSlim _closed = new();
    private volatile bool _told;
    private double _touched;
    private bool _isFull, _isFocused;

    /// <summary>Keeps the game's memory small. The first thing that a game does, before it has others work beside it.</summary>
    public static void SaveMemory() => Rasterizer.ShareMemory();

    /// <summary>Opens it. Without a size it takes most of the monitor.</summary>
    public Window(Stage stage, string title, (int Width, int Height)? size = null)
    {
        _stage = stage;
        WindowTrouble.Watch();
        Rasterizer.ShareCores();
        Rasterizer.GiveBack();
        // Without AlwaysRun a minimised game stands still, its talk with the server too.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow);
        var (width, height) = size ?? (1280, 720);
        Raylib.InitWindow(width, height, title);
        WindowTrouble.Opened();
        Raylib.SetExitKey(KeyboardKey.Null);
        if (size is null) FillMonitor();
        WindowIcon.Show();

        if (OperatingSystem.IsWindows()) WindowsTaps.Watch();
        _canvas = new WindowCanvas();
        _input = new WindowInput(stage.Input);
        stage.Graphics = _canvas.Context;
        stage.Easel = _canvas;
        stage.Input.Happened += ChangeSize;
        using (stage.Enter()) Sounds.Instance.OpenDevice();
        stage.Clipboard = new WindowClipboard();
        stage.Notify = DesktopNotice.Show;
        foreach (var signal in (PosixSignal[])[PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP])
            _signals.Add(PosixSignalRegistration.Create(signal, End));
    }

    /// <summary>Plays until the player closes the window or the game leaves, or until something has come about.</summary>
    public void Run(Func<bool>? until = null)
    {
        var pace = new Pace(Raylib.GetMonitorRefreshRate(Raylib.GetCurrentMonitor()));
        while (!Closing && until?.Invoke() != true)
        {
            Frame(pace.Step());
            // What is waited for often hangs on twenty answers, one after the other: none of them waits for a frame's moment.
            if (until is null) pace.Wait(Gather, Patience);
            else pace.WaitFor(_stage.Outside.HasAnswer);
        }
    }

    // How much longer than usual the player can wait for the next frame, unless he does something.
    private double Patience =>
        _stage.Screen.Hidden || !_isFocused ? 0.1
        : _stage.Rests && _stage.FrameTime.Time - _touched > Attention ? 1 / 60.0
        : 0;

    /// <summary>True when somebody wants an end: the player, the game or the system.</summary>
    public bool Closing => _told || _input.Closing || _stage.Left;

    /// <summary>One frame, from the player's latest doings to the picture on the screen.</summary>
    /// <param name="seconds">The time since the last one.</param>
    public void Frame(double seconds)
    {
        Gather();
        if (_stage.Screen.IsFull != _isFull)
        {
            _isFull = _stage.Screen.IsFull;
            Raylib.ToggleBorderlessWindowed();
        }
        // Another window may have lain over it, and some systems don't remember what was below.
        if (Raylib.IsWindowFocused() != _isFocused || _input.Bared)
        {
            (_isFocused, _input.Bared) = (Raylib.IsWindowFocused(), false);
            _stage.Wake();
        }
        if (_input.Resized || WindowTrouble.TakeRefusal())
        {
            _input.Resized = false;
            _canvas.Renew();
            _stage.Wake();
        }
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        using (_stage.Enter())
        {
            _stage.Screen.Resize(width, height);
            _stage.Screen.Hidden = Raylib.IsWindowMinimized();
            _stage.Screen.Watched = _isFocused && !_stage.Screen.Hidden;
        }
        _stage.Frame(Math.Min(seconds, Stage.LongestFrame), seconds);
        // Showing it may take long without a graphics card.
        Gather();
        _canvas.Show();
    }

    public void Dispose()
    {
        _stage.Dispose();
        _stage.Input.Happened -= ChangeSize;
        _stage.Easel = null;
        _stage.Graphics = null;
        _canvas.Dispose();
        Raylib.CloseWindow();
        _closed.Set();
        foreach (var signal in _signals) signal.Dispose();
    }

    private bool Gather()
    {
        var something = _input.Gather();
        if (something) _touched = _stage.FrameTime.Time;
        return something || Closing;
    }

    private void ChangeSize(InputEvent happening)
    {
        if (happening is { Kind: InputKind.Key, Key: Key.F11 }) _stage.Screen.IsFull = !_stage.Screen.IsFull;
    }

    private static void FillMonitor()
    {
        var monitor = Raylib.GetCurrentMonitor();
        var (width, height) = (Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        // Nothing is left there for a title bar.
        if (height <= Raylib.GetScreenHeight()) return;
        // An eighth of the height is for the title bar and the system's own bar, which on small screens are often enlarged.
        var scale = Math.Min(1, Math.Min(0.96f * width / 1920, 0.88f * height / 1080));
        var (wide, high) = ((int)(1920 * scale), (int)(1080 * scale));
        Raylib.SetWindowSize(wide, high);
        // The system's bar below is the larger of the two.
        Raylib.SetWindowPosition((width - wide) / 2, (height - high) * 2 / 5);
    }

    // Ctrl+C comes on another thread: the game gets time to end in order, also on a busy machine; then it ends anyway.
    private void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        _told = true;
        if (!_closed.Wait(TimeSpan.FromSeconds(4))) Environment.Exit(130);
    }
}
