namespace Cowbell.Game.App;

/// <summary>A line that comes, is read, and goes. A new one takes the place of the one before; the same words once more only stay longer.</summary>
public sealed class OverlayText : Component
{
    private const float Rise = 25, Widest = 1400, Ends = 220;
    private const double Fading = 0.2, Fresh = 0.5;

    private Label _errorText = null!;
    private Tween? _playing;
    private double _length, _since;
    private bool _isRead;

    /// <summary>In the middle of what a board at the left leaves of the window; 0 where there is none.</summary>
    public void StandBeside(float board)
    {
        Element.Of(Object)!.X = board / 2;
        _errorText.Most = Math.Min(Widest, Stage.Screen.Width / Canvas.ScaleOf(Stage.Screen) - board - Ends);
    }

    /// <param name="tone">A tone of the stylesheet: what kind of news it is.</param>
    /// <param name="isHeard">False where something else is heard of it.</param>
    public void Show(string text, string tone, double seconds, bool isHeard = true)
    {
        var isThere = Object.Shown && _errorText.Text == text;
        _errorText.Text = text;
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[tone];
        Object.Shown = true;
        if (isHeard && !isThere) Sounds.Instance.Play(tone == "error" ? "error" : "toast");
        (_length, _since, _isRead) = (seconds, Clock.Frame.Time, false);
        PlayFrom(isThere ? Fading : 0);
    }

    /// <summary>The page that it spoke of goes. What was said a moment ago tells why, and stays, unless the player himself has gone on.</summary>
    public void LeavePage()
    {
        if (Object.Shown && (_isRead || Clock.Frame.Time - _since > Fresh)) PlayFrom(_length - Fading);
    }

    /// <summary>Takes it away before its time: what it says no longer matters.</summary>
    public void Hide()
    {
        _playing?.Stop();
        Object.Shown = false;
    }

    protected override void Enabled() => Stage.Input.Happened += Follow;

    protected override void Disabled() => Stage.Input.Happened -= Follow;

    // What he did just now may have called for these very words.
    private void Follow(InputEvent happening) => _isRead |= happening.Kind is InputKind.Press or InputKind.Key && Clock.Frame.Time > _since;

    private void PlayFrom(double time)
    {
        _playing?.Stop();
        _playing = this.Tween(static (line, now) => line.Look(now), (float)time, (float)_length, _length - time, Ease.Line);
        Look(time);
    }

    private void Look(double time)
    {
        var come = (float)Math.Clamp(time / Fading, 0, 1);
        Object.Position = new(0, Rise * (1 - Ease.CubicOut.At(come)));
        Object.Opacity = Math.Min(come, (float)Math.Clamp((_length - time) / Fading, 0, 1));
        if (time >= _length) Object.Shown = false;
    }
}
