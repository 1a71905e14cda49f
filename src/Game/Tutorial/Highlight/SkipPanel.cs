namespace Cowbell.Game.Tutorial.Highlight;

/// <summary>Covers the screen while a story waits: a tap anywhere goes on, but not one that was meant for what was there before.</summary>
public sealed class SkipPanel : Component
{
    private const double Cooldown = 0.45, Fading = 0.2;

    private Button _skipButton = null!;
    private Slider _imgSkipCooldown = null!;
    private Tween? _cooldown, _fading;

    /// <summary>How often the player has gone on.</summary>
    public int Taps { get; private set; }

    /// <summary>Whether he has gone on since it is there.</summary>
    public bool IsTapped { get; private set; }

    /// <summary>Nothing goes on without a tap.</summary>
    public bool IsNeeded { get; private set; }

    /// <summary>When it went last, by the real clock.</summary>
    public long GoneAt { get; private set; } = long.MinValue;

    /// <param name="isNeeded">Whether it doesn't go on by itself, too.</param>
    public void SetActive(bool state, bool isNeeded = true)
    {
        if (Object.Shown && !state) GoneAt = Clock.Real.Now;
        (Object.Shown, IsNeeded) = (state, isNeeded);
        _imgSkipCooldown.Object.Shown = isNeeded;
        if (!state) return;
        IsTapped = false;
        _cooldown?.Stop();
        _fading?.Stop();
        _imgSkipCooldown.Object.Opacity = 1;
        _cooldown = this.Tween(static (panel, filled) => panel._imgSkipCooldown.Value = filled, 0, 1, Cooldown, Ease.Line);
        _fading = this.Tween(static (panel, opacity) => panel._imgSkipCooldown.Object.Opacity = opacity, 1, 0, Fading, Ease.Line).After(Cooldown);
    }

    protected override void Created() => _skipButton.Tapped += () =>
    {
        if (_cooldown is { Running: true }) return;
        Taps++;
        IsTapped = true;
    };
}
