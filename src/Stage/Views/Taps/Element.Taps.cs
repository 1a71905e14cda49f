using System.Numerics;

namespace Cowbell;

// How an element is touched.
public abstract partial class Element
{
    /// <summary>So much further may a pull go sideways.</summary>
    private const float Slant = 3;

    /// <summary>False: taps go through it and all that lies on it.</summary>
    public bool Input { get; set; } = true;

    /// <summary>How much larger than it is seen it is for the finger, on each side.</summary>
    public float Reach { get; set; }

    /// <summary>What of it counts for the finger, in its own units; all of it unless somebody says otherwise.</summary>
    public Func<Vector2, bool>? TakesAt { get; set; }

    /// <summary>Told when a finger went down and up on it.</summary>
    public event Action? Tapped;

    /// <summary>Told with true when a finger rests on it for a while, and with false when that one lets go. It is no tap then.</summary>
    public event Action<bool>? Held;

    /// <summary>Told with true when the mouse comes over it, and with false when it goes.</summary>
    public event Action<bool>? Hovered;

    /// <summary>Told of each step of a drag that began on it.</summary>
    public event Action<Drag>? Dragged;

    /// <summary>Where a finger that has rested on it drags it after all, in its own units; nowhere unless somebody says so.</summary>
    public Func<Vector2, bool>? TornOff { get; set; }

    /// <summary>The only direction in which it can be pulled, also aslant; what goes straight the other way is left to whoever lies below, a list perhaps.</summary>
    public Axis? PulledAlong { get; set; }

    /// <summary>Whether it stops a tap, even if nothing happens then.</summary>
    internal virtual bool Catches => Look != null || Listens;

    /// <summary>Whether a tap is for it and not for something that it lies on.</summary>
    internal virtual bool Listens => Tapped != null || Held != null || Dragged != null;

    /// <summary>Whether it follows a drag in a direction; the nearest that does gets it.</summary>
    internal virtual bool Follows(Vector2 way) => Dragged != null
        && (PulledAlong is not { } axis || MathF.Abs(axis == Axis.Down ? way.Y : way.X) * Slant > MathF.Abs(axis == Axis.Down ? way.X : way.Y));

    /// <summary>A finger came down on it or is no longer on it.</summary>
    internal virtual void PressChanged(bool down, Vector2 place) { }

    internal virtual void DragTo(Drag drag) => Dragged?.Invoke(drag);

    internal virtual void TapNow() => Tapped?.Invoke();

    internal virtual void HoldNow(bool held) => Held?.Invoke(held);

    internal virtual void HoverNow(bool over) => Hovered?.Invoke(over);

    /// <summary>Stops what moves by itself; true when something did.</summary>
    internal virtual bool StopMoving() => false;

    /// <summary>Whether what sticks out of it is neither seen nor touched.</summary>
    internal virtual bool Cuts => Clip;

    /// <summary>Takes a key or text while it has the focus.</summary>
    internal virtual void KeyNow(InputEvent key) { }

    internal bool WaitsForHold => Held != null;

    internal bool Holds(Vector2 place)
    {
        var half = Size / 2 + new Vector2(Reach);
        return MathF.Abs(place.X) <= half.X && MathF.Abs(place.Y) <= half.Y && TakesAt?.Invoke(place) != false;
    }
}

public enum DragStep { Begin, Move, End }

/// <summary>A step of a drag, in the units of the element that follows it.</summary>
/// <param name="Place">Where the finger is.</param>
/// <param name="Way">How far it went since the last step.</param>
/// <param name="Speed">Units a second; at the end, what it was let go with.</param>
public readonly record struct Drag(DragStep Step, Vector2 Place, Vector2 Way, Vector2 Speed);
