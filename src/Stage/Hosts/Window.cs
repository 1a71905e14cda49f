using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>Shows a stage to a player: a window with a picture, a mouse that is one finger, and keys.</summary>
public sealed class Window : IDisposable
{
    private readonly Stage stage;
    private readonly WindowCanvas canvas;
    private readonly WindowInput input;
    private readonly List<PosixSignalRegistration> signals = [];
    private readonly ManualResetEventSlim closed = new();
    private volatile bool told;

    /// <summary>Opens it. Without a size it takes most of the monitor.</summary>
    public Window(Stage stage, string title, (int Width, int Height)? size = null)
    {
        this.stage = stage;
        WindowTrouble.Watch();
        // Without AlwaysRun a minimised game stands still, its talk with the server too.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow);
        var (width, height) = size ?? (1280, 720);
        Raylib.InitWindow(width, height, title);
        WindowTrouble.Opened();
        Raylib.SetExitKey(KeyboardKey.Null);
        if (size is null) FillMonitor();

        canvas = new WindowCanvas();
        input = new WindowInput(stage.Input);
        stage.Graphics = canvas.Context;
        stage.Drawing = canvas.Begin;
        stage.Input.Happened += ChangeSize;
        using (stage.Enter()) Sounds.Instance.OpenDevice();
        stage.Clipboard = new WindowClipboard();
        stage.Pulse = static (strength, seconds) =>
        {
            if (Raylib.IsGamepadAvailable(0)) Raylib.SetGamepadVibration(0, strength, strength, (float)seconds);
        };
        foreach (var signal in (PosixSignal[])[PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP])
            signals.Add(PosixSignalRegistration.Create(signal, End));
    }

    /// <summary>Plays until the player closes the window or the game leaves.</summary>
    public void Run()
    {
        var pace = new Pace(Raylib.GetMonitorRefreshRate(Raylib.GetCurrentMonitor()));
        while (!Closing)
        {
            Frame(pace.Step());
            pace.Wait(Gather);
        }
    }

    /// <summary>True when somebody wants an end: the player, the game or the system.</summary>
    public bool Closing => told || stage.Left;

    /// <summary>One frame, from the player's latest doings to the picture on the screen.</summary>
    /// <param name="seconds">The time since the last one.</param>
    public void Frame(double seconds)
    {
        Gather();
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        using (stage.Enter())
        {
            stage.Screen.Resize(width, height);
            stage.Screen.Hidden = Raylib.IsWindowMinimized();
        }
        stage.Frame(Math.Min(seconds, Stage.LongestFrame), seconds);
        // Showing it may take long without a graphics card.
        Gather();
        canvas.Show();
    }

    public void Dispose()
    {
        stage.Dispose();
        stage.Input.Happened -= ChangeSize;
        stage.Drawing = null;
        stage.Graphics = null;
        canvas.Dispose();
        Raylib.CloseWindow();
        closed.Set();
        foreach (var signal in signals) signal.Dispose();
    }

    // The window tells of a wish to close it only until it is asked for news again.
    private void Gather()
    {
        input.Gather();
        if (Raylib.WindowShouldClose()) told = true;
    }

    private static void ChangeSize(InputEvent happening)
    {
        if (happening is { Kind: InputKind.Key, Key: Key.F11 }) Raylib.ToggleBorderlessWindowed();
    }

    private static void FillMonitor()
    {
        var monitor = Raylib.GetCurrentMonitor();
        var (width, height) = (Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        var scale = Math.Min(1, 0.9f * Math.Min(width / 1920f, height / 1080f));
        if (scale * 1920 <= 1280) return;
        var (wide, high) = ((int)(1920 * scale), (int)(1080 * scale));
        Raylib.SetWindowSize(wide, high);
        Raylib.SetWindowPosition((width - wide) / 2, (height - high) / 2);
    }

    // Ctrl+C comes on another thread: the game gets a moment to end in order, then it ends anyway.
    private void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        told = true;
        if (!closed.Wait(TimeSpan.FromSeconds(0.8))) Environment.Exit(130);
    }
}
