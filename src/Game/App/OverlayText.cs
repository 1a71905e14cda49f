namespace Cowbell.Game.App;

/// <summary>A line that rises, is read, and goes. A new one takes the place of the one before.</summary>
public sealed class OverlayText : Component
{
    private const float Rise = 25;
    private const double Fading = 0.2;

    private Label _errorText = null!;
    private Tween? _rising, _fading;

    /// <param name="tone">A tone of the stylesheet: what kind of news it is.</param>
    /// <param name="isHeard">False where something else is heard of it.</param>
    public void Show(string text, string tone, double seconds, bool isHeard = true)
    {
        _rising?.Stop();
        _fading?.Stop();
        _errorText.Text = text;
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[tone];
        Object.Shown = true;
        if (isHeard) Sounds.Instance.Play(tone == "error" ? "error" : "toast");
        _rising = this.Tween(static (line, y) => line.Object.Position = new(0, y), Rise, -Rise, seconds, Ease.Line);
        Play(seconds).Go();
    }

    /// <summary>Takes it away before its time: what it says no longer matters.</summary>
    public void Hide()
    {
        _rising?.Stop();
        _fading?.Stop();
        Object.Shown = false;
    }

    private async Task Play(double seconds)
    {
        if (!await Fade(0, 1, 0)) return;
        if (await Fade(1, 0, seconds - 2 * Fading)) Object.Shown = false;
    }

    private Tween Fade(float from, float to, double after)
    {
        if (from == 0) Object.Opacity = 0;
        return _fading = this.Tween(static (line, opacity) => line.Object.Opacity = opacity, from, to, Fading, Ease.Line).After(after);
    }
}
