using System.Numerics;

namespace Cowbell;

public enum InputKind { Move, Press, Release, Wheel, Key, KeyUp, Text, Leave }

/// <summary>Keys that the game knows; everything else arrives as text.</summary>
public enum Key { None, Escape, Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab, Space, A, C, V, X, F5, F11 }

/// <summary>One thing that the player did. `Place` is in pixels of the window.</summary>
public readonly record struct InputEvent(InputKind Kind, Vector2 Place = default, float Amount = 0, Key Key = Key.None, bool Control = false, bool Shift = false, string? Text = null);

/// <summary>What the player does, handed out at the start of each frame in the order in which it happened. A mouse is one finger.</summary>
public sealed class Input
{
    private readonly Queue<InputEvent> _coming = new();

    /// <summary>Told of every event; the interface finds out who is meant.</summary>
    public event Action<InputEvent>? Happened;

    /// <summary>Where the pointer is, in pixels of the window.</summary>
    public Vector2 Pointer { get; private set; }

    public bool Pressed { get; private set; }

    public void Add(InputEvent happening) => _coming.Enqueue(happening);

    internal void Play(Stage stage)
    {
        while (_coming.TryDequeue(out var next))
        {
            if (next.Kind is InputKind.Move or InputKind.Press or InputKind.Release) Pointer = next.Place;
            if (next.Kind is InputKind.Press) Pressed = true;
            if (next.Kind is InputKind.Release or InputKind.Leave) Pressed = false;
            // Who fails keeps nobody else from hearing of it.
            foreach (var told in Delegate.EnumerateInvocationList(Happened))
            {
                try { told(next); }
                catch (Exception error) { stage.Report(error); }
            }
        }
    }
}
