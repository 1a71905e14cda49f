using System.Numerics;

namespace Cowbell.Game.App;

/// <summary>How something comes and goes. A slide is named by the way it travels, in or out.</summary>
[Flags]
public enum UIAnimationBehaviour { None = 0, SlideDown = 1, SlideUp = 2, SlideRight = 4, SlideLeft = 8, Fade = 16, Scale = 32 }

/// <summary>
/// Lets a panel come and go. What is called back half-way goes back the way it came, and whoever waited for the first motion
/// hears that it wasn't finished.
/// </summary>
public class AnimatedPopUp : Component
{
    private const float SmallestScale = 0.85f;

    private Tween? _motion;
    private float _shown = 1;
    private Vector2 _away;
    private UIAnimationBehaviour _behaviour;

    /// <summary>How it comes; nothing for the way that its kind usually does.</summary>
    public UIAnimationBehaviour? EnableBehaviour { get; set; }

    /// <summary>How it goes.</summary>
    public UIAnimationBehaviour? DisableBehaviour { get; set; }

    public float EnableTime { get; set; } = 0.26f;

    public float DisableTime { get; set; } = 0.14f;

    public Ease EnableEase { get; set; } = Ease.BackOut;

    public Ease DisableEase { get; set; } = Ease.QuadIn;

    public bool IsUnderAnimation => _motion is { Running: true };

    /// <summary>True from the beginning of its coming to the beginning of its going.</summary>
    public bool IsEnable { get; private set; }

    protected virtual UIAnimationBehaviour UsualEnable => UIAnimationBehaviour.Fade | UIAnimationBehaviour.Scale;

    protected virtual UIAnimationBehaviour UsualDisable => UIAnimationBehaviour.Fade | UIAnimationBehaviour.Scale;

    /// <summary>Switches it on and lets it come. True when it stands, false when something else came between.</summary>
    public Task<bool> Enable()
    {
        var moving = Object.Active && IsUnderAnimation;
        if (IsEnable && Object.Active && !moving) return Task.FromResult(true);
        CancelLastAnim();
        IsEnable = true;
        if (!moving) Begin(EnableBehaviour ?? UsualEnable, coming: true);
        Object.Shown = true;
        return Move(1, EnableTime, EnableEase);
    }

    /// <summary>Lets it go and switches it off. True when it is gone.</summary>
    public async Task<bool> Disable()
    {
        var moving = IsUnderAnimation;
        CancelLastAnim();
        IsEnable = false;
        if (!Object.Active)
        {
            Object.Shown = false;
            return true;
        }
        if (!moving) Begin(DisableBehaviour ?? UsualDisable, coming: false);
        if (!await Move(0, DisableTime, DisableEase)) return false;
        if (this.Alive()) Gone();
        return true;
    }

    /// <summary>Stops where it is. True when something was moving.</summary>
    public bool CancelLastAnim()
    {
        var moved = IsUnderAnimation;
        _motion?.Stop();
        return moved;
    }

    /// <summary>Called when it has gone.</summary>
    protected virtual void Gone() => Object.Shown = false;

    // Switched off from above, it is at rest when it is seen again.
    protected override void Disabled()
    {
        CancelLastAnim();
        IsEnable = false;
        Show(1);
    }

    private void Begin(UIAnimationBehaviour behaviour, bool coming)
    {
        _behaviour = behaviour;
        var way = new Vector2(
            behaviour.HasFlag(UIAnimationBehaviour.SlideRight) ? 1 : behaviour.HasFlag(UIAnimationBehaviour.SlideLeft) ? -1 : 0,
            behaviour.HasFlag(UIAnimationBehaviour.SlideDown) ? 1 : behaviour.HasFlag(UIAnimationBehaviour.SlideUp) ? -1 : 0);
        // Grounds are painted for the widest window, and stick out of a smaller one.
        _away = way * new Vector2(Canvas.WidestWidth, Canvas.UsualHeight) * (coming ? -1 : 1);
        Show(coming ? 0 : 1);
    }

    private Task<bool> Move(float to, float seconds, Ease ease)
    {
        if (_behaviour == UIAnimationBehaviour.None) Show(to);
        seconds *= Math.Clamp(Math.Abs(to - _shown), 0, 1);
        _motion = this.Tween(static (panel, value) => panel.Show(value), _shown, to, seconds, ease);
        return _motion.AsTask();
    }

    private void Show(float shown)
    {
        _shown = shown;
        Object.Position = _away * (1 - shown);
        Object.Scale = new Vector2(_behaviour.HasFlag(UIAnimationBehaviour.Scale) ? SmallestScale + (1 - SmallestScale) * shown : 1);
        Object.Opacity = _behaviour.HasFlag(UIAnimationBehaviour.Fade) ? Math.Clamp(shown, 0, 1) : 1;
    }
}
