using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>The workshop's light: it goes dark when the machine works, and what shines out of the slit says what is coming.</summary>
public sealed class OrbMachineLight : OrbMachineComponent
{
    public static readonly SKColor Violet = new(0xFFD9C0FF), Gold = new(0xFFFFC23D), Rose = new(0xFFFF7AB8), Turquoise = new(0xFF3FE0D0);

    private static readonly SKColor _darkness = new(0xFF1B0F24);
    private const int Steps = 8;

    private Prop _night = null!, _slit = null!;
    private Prop? _halo, _rays;
    private Tween? _dimming, _shining, _coloring;
    private float _shine, _flare;

    /// <summary>Dims the whole room but the machine.</summary>
    public void Dim(float share, double seconds, Ease ease = Ease.QuadOut)
    {
        _dimming?.Stop();
        _dimming = this.Tween((light, night) => light._night.Object.Opacity = night, _night.Object.Opacity, share, seconds, ease, Clock.Game);
    }

    /// <summary>Lets more or less of the light through the slit.</summary>
    public void Shine(float share, double seconds)
    {
        _shining?.Stop();
        _shining = this.Tween((light, shine) => light._shine = shine, _shine, share, seconds, Ease.Line, Clock.Game);
    }

    /// <summary>Gives the light and all that it falls on another colour.</summary>
    public void Color(SKColor color, double seconds)
    {
        var (from, night) = (_slit.Tint, _night.Tint);
        var dark = color == Violet ? _darkness : Mix(SKColors.Black, color, 0.33f);
        _coloring?.Stop();
        // Each colour is a filter of its own; a few steps are enough.
        _coloring = this.Tween((light, step) =>
        {
            var share = MathF.Round(step) / Steps;
            light._slit.Tint = light._halo!.Tint = light._rays!.Tint = Mix(from, color, share);
            light._night.Tint = Mix(night, dark, share);
        }, 0, Steps, seconds, Ease.Line, Clock.Game);
    }

    /// <summary>More comes through the slit for a moment.</summary>
    public void Flare() => this.Tween(static (light, flare) => light._flare = flare, 0.5f, 0, 0.35, Ease.QuadOut, Clock.Game);

    /// <summary>The lamp fails for a moment, twice.</summary>
    public void Flicker()
    {
        _dimming?.Stop();
        _dimming = this.Tween((light, u) => light._night.Object.Opacity = u is > 0 and < 0.25f or > 0.45f and < 0.6f ? 0.18f : 0, 0, 1, 0.4, Ease.Line, Clock.Game);
    }

    protected override void Created()
    {
        var behind = Machine.Body["@light"];
        _rays = Lay("rays", behind, 1.9f);
        _halo = Lay("halo", behind, 2.6f);
        Color(Violet, 0);
        _night.Object.Opacity = 0;
    }

    protected override void Update()
    {
        var flicker = 0.93f + 0.07f * (float)Math.Sin(Clock.Game.Time * 23);
        _slit.Object.Opacity = (_shine + _flare) * flicker;
        _halo!.Object.Opacity = (_shine + _flare) * 0.9f;
        _rays!.Object.Opacity = _shine * 0.55f * flicker;
        _rays.Object.Angle = (float)(Clock.Game.Time * 14 % 360);
        _rays.Object.Scale = new Vector2(1.3f + 0.8f * _shine);
    }

    private static Prop Lay(string picture, SceneObject below, float scale) =>
        new SceneObject(picture, below) { Position = new Vector2(960, 560), Scale = new Vector2(scale) }.Add(new Prop { Art = $"story/machine-light/{picture}", Zoom = 0.5f });

    private static SKColor Mix(SKColor from, SKColor to, float share) => new(
        (byte)(from.Red + (to.Red - from.Red) * share), (byte)(from.Green + (to.Green - from.Green) * share), (byte)(from.Blue + (to.Blue - from.Blue) * share));
}
