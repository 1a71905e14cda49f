using System.Globalization;
using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>A side's anger, 0 to 100 %. When it is full, the bell swings.</summary>
public sealed class AngerController : Component
{
    private const double ChangeDuration = 0.5;
    private const int Full = 100;

    private Slider _angerBarRect = null!;
    private Box _bell = null!, _star = null!, _glow = null!;
    private Image _imgBell = null!;
    private Label _txtAnger = null!;
    private Tween? _filling, _lowAngerAnim, _chargeAngerAnim, _tutorialAngerAnim, _ringing;

    /// <summary>It is the player's own; the opponent's is turned round.</summary>
    public bool Player { get; set; }

    /// <summary>What the side has; the bar may still be on its way there.</summary>
    public int Anger { get; private set; }

    public bool IsAngerReady => Anger >= Full;

    /// <summary>Where nobody of the team can ring it, it isn't there.</summary>
    public void SetRung(bool canBeRung)
    {
        Object.Shown = canBeRung;
        Ring(IsAngerReady);
    }

    public void SetAnger(int anger, double duration = ChangeDuration)
    {
        var before = _angerBarRect.Value;
        Anger = anger;
        _filling?.Stop();
        if (duration <= 0) Show(anger);
        else _filling = this.Tween(static (meter, value) => meter.Show(value), before * Full, anger, duration, Ease.Line, Clock.Game);
        if (duration > 0 && anger > before * Full)
        {
            _chargeAngerAnim?.Finish();
            _chargeAngerAnim = this.Tween(static (meter, u) => meter._bell.Object.Scale = new Vector2(1 + 0.12f * MathF.Sin(u * MathF.PI)), 0, 1, 0.3, Ease.Line);
        }
        Ring(IsAngerReady);
    }

    /// <summary>Says that there isn't enough for a card.</summary>
    public void ShowLowAngerEffect()
    {
        _lowAngerAnim?.Finish();
        _lowAngerAnim = this.Tween(static (meter, u) => meter.Object.Position = new Vector2(8 * MathF.Sin(u * MathF.Tau * 3) * (1 - u), 0), 0, 1, 0.3, Ease.Line);
    }

    /// <summary>Points at it, above the dimmed battle.</summary>
    public void SetTutorialMode(bool state)
    {
        Object.DrawOrder = state ? new DrawOrder((int)BattleLayer.Raised) : null;
        _tutorialAngerAnim?.Stop();
        Object.Scale = Vector2.One;
        if (state) _tutorialAngerAnim = this.Tween(static (meter, scale) => meter.Object.Scale = new Vector2(scale), 1, 1.08f, 0.45, Ease.SineInOut).Loop(andBack: true);
    }

    protected override void Created()
    {
        var tones = Stage.Views.Style.Tones;
        _angerBarRect.FillTone = tones[Player ? "turquoise" : "pomegranate"];
        _star.Tone = tones[Player ? "turquoise" : "pomegranate"];
        _angerBarRect.Mirror = Player;
        // The opponent's bar is shorter: the number of those who are left stands beside it.
        _angerBarRect.Width = Player ? 298 : 224;
        Element.Of(Object)!.Width = Player ? 362 : 288;
        _bell.PutAtEnd(right: !Player, -12);
        _angerBarRect.PutAtEnd(right: Player, 8);
        _txtAnger.X = Player ? 40 : -40;
        SetAnger(0, 0);
    }

    private void Show(float anger)
    {
        _angerBarRect.Value = anger / Full;
        var text = $"{((int)anger).ToString(CultureInfo.InvariantCulture)}%";
        if (_txtAnger.Text != text) _txtAnger.Text = text;
    }

    private void Ring(bool rings)
    {
        rings &= Object.Shown;
        if (rings == _ringing is { Running: true }) return;
        _ringing?.Stop();
        _imgBell.Object.Angle = 0;
        _glow.Object.Opacity = 0;
        if (!rings) return;
        Spectacle.PlaySound("anger");
        _ringing = this.Tween(static (meter, angle) =>
        {
            meter._imgBell.Object.Angle = angle;
            meter._glow.Object.Opacity = 0.4f + 0.4f * MathF.Abs(angle) / 14;
        }, -14, 14, 0.4, Ease.SineInOut).Loop(andBack: true);
    }
}
