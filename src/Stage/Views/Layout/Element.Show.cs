using System.Numerics;

namespace Cowbell;

// How an element comes into view.
public abstract partial class Element
{
    private Tween? _entering;
    private Entrance? _entrance;
    private (Vector2 Position, Vector2 Scale, float Angle, float Opacity) _rest;
    private long _enabledAt;

    /// <summary>The motion with which it appears. With <see cref="Stagger"/> its children have it instead.</summary>
    public Entrance? Show { get; set; }

    /// <summary>Seconds until the motion begins.</summary>
    public float Delay { get; set; }

    /// <summary>Seconds from one child to the next.</summary>
    public float Stagger { get; set; }

    protected override void Enabled()
    {
        _enabledAt = Clock.Frame.Now;
        if (Stagger == 0 && Show != null) Enter(Show, Delay);
        else if (Ground is { Stagger: > 0, Show: { } shared } ground)
            // A child that comes later doesn't wait for turns that are long over.
            Enter(shared, Math.Max(0, ground.Delay + ground.TurnOf(this) * ground.Stagger - (float)Clock.Seconds(_enabledAt - ground._enabledAt)));
    }

    protected override void Disabled() => _entering?.Finish();

    private void Enter(Entrance motion, float delay)
    {
        _entering?.Finish();
        _entrance = motion;
        _rest = (Object.Position, Object.Scale, Object.Angle, Object.Opacity);
        Enter(0);
        _entering = this.Tween(static (element, u) => element.Enter(u), 0, 1, motion.Time, motion.Ease).After(delay);
    }

    private void Enter(float u)
    {
        var (from, left) = (_entrance!, 1 - u);
        Object.Position = _rest.Position + new Vector2(from.X, from.Y) * left;
        Object.Scale = _rest.Scale * Vector2.Lerp(from.Scale, Vector2.One, u);
        Object.Angle = _rest.Angle + from.Rotate * left;
        Object.Opacity = _rest.Opacity * Math.Clamp(from.Opacity + (1 - from.Opacity) * u, 0, 1);
    }

    private int TurnOf(Element child)
    {
        var turn = 0;
        foreach (var sibling in Object.Children)
        {
            if (sibling == child.Object) break;
            if (sibling.Shown) turn++;
        }
        return turn;
    }
}
