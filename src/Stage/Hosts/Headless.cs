using System.Diagnostics;
using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// Plays a stage without a window: time moves by hand, the finger goes where a script puts it, and <see cref="Picture"/> shows
/// what a player would see. Errors of the game come out of the call that played the frame.
/// </summary>
public class Headless : IDisposable
{
    public Headless(int width = 1920, int height = 1080) : this(new Stage(), width, height) { }

    public Headless(Stage stage, int width = 1920, int height = 1080)
    {
        Stage = stage;
        using (stage.Enter()) stage.Screen.Resize(width, height);
    }

    public Stage Stage { get; }

    public void Advance(double seconds) => Stage.Advance(seconds);

    /// <summary>Asks the game something, or has it do something, as its own code would.</summary>
    public T Ask<T>(Func<T> question)
    {
        using var _ = Stage.Enter();
        return question();
    }

    /// <summary>Plays until a task is over.</summary>
    public T Play<T>(Func<Task<T>> act, double patience = 120)
    {
        var task = Ask(act);
        Until(() => task.IsCompleted, patience);
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Plays until something is so.</summary>
    public void Until(Func<bool> condition, double patience = 120)
    {
        // The game's time flies here, a server's doesn't: on a busy machine its answer would always be late.
        var (end, begun) = (Stage.FrameTime.Time + patience, Stopwatch.GetTimestamp());
        for (; !Ask(condition); Advance(1 / 60.0))
            if (Stage.FrameTime.Time > end && Stopwatch.GetElapsedTime(begun).TotalSeconds > patience / 3) throw new TimeoutException($"It didn't happen in {patience} seconds. {Ask(Describe)}");
    }

    /// <summary>Taps an object that is shown, by its name.</summary>
    public void Tap(string name) => Tap(Shown(name).ScreenPlace);

    /// <summary>Taps a place of the window.</summary>
    public void Tap(Vector2 place)
    {
        Do(new InputEvent(InputKind.Move, place), new InputEvent(InputKind.Press, place));
        Do(new InputEvent(InputKind.Release, place));
    }

    /// <summary>Draws the finger from one place to another within a time.</summary>
    public void Drag(Vector2 from, Vector2 to, double seconds = 0.2)
    {
        Do(new InputEvent(InputKind.Move, from), new InputEvent(InputKind.Press, from));
        var steps = Math.Max(2, (int)Math.Round(seconds * 60));
        for (var i = 1; i <= steps; i++) Do(new InputEvent(InputKind.Move, Vector2.Lerp(from, to, i / (float)steps)));
        Do(new InputEvent(InputKind.Release, to));
    }

    public void Press(Key key)
    {
        Do(new InputEvent(InputKind.Key, Key: key));
        Do(new InputEvent(InputKind.KeyUp, Key: key));
    }

    public void Type(string text) => Do(new InputEvent(InputKind.Text, Text: text));

    /// <summary>An object by name, if a player could see it now.</summary>
    public SceneObject? Seen(string name) => Seen(Stage.Root, name);

    /// <summary>What a player would see now.</summary>
    public SKImage Picture()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Stage.Screen.Width, Stage.Screen.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.Clear(SKColors.Black);
        Stage.Draw(surface.Canvas);
        Stage.ThrowErrors();
        return surface.Snapshot();
    }

    /// <summary>The same in a file: PNG, or smaller as JPEG where its name says so.</summary>
    public void Save(string file)
    {
        using var picture = Picture();
        using var packed = file.EndsWith(".jpg", StringComparison.OrdinalIgnoreCase) ? picture.Encode(SKEncodedImageFormat.Jpeg, 88) : picture.Encode(SKEncodedImageFormat.Png, 100);
        using var stream = File.Create(file);
        packed.SaveTo(stream);
    }

    public virtual void Dispose()
    {
        Stage.Dispose();
        GC.SuppressFinalize(this);
    }

    private static SceneObject? Seen(SceneObject thing, string name)
    {
        foreach (var child in thing.Children)
        {
            if (!child.Active || child.Opacity <= 0) continue;
            if (child.Name == name) return child;
            if (Seen(child, name) is { } found) return found;
        }
        return null;
    }

    /// <summary>Where it stands, for whoever waits in vain.</summary>
    protected virtual string Describe() => "";

    private SceneObject Shown(string name) => Seen(name) ?? throw new InvalidOperationException(
        $"'{name}' can't be tapped: {(Stage.Root.Find(name) is null ? "there is no object of that name" : "it is there but not shown")}.");

    private void Do(params ReadOnlySpan<InputEvent> happenings)
    {
        foreach (var happening in happenings) Stage.Input.Add(happening);
        Stage.Advance(1 / 60.0);
    }
}
