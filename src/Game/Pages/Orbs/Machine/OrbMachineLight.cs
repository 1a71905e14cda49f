using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// The workshop's light: it goes dark when the machine works, and what shines out of the slit says what is coming.
/// The dark room is a picture of its own, and who stands aside is shaded by himself: a soft shade over the whole window would take as long as half a battle.
/// </summary>
public sealed class OrbMachineLight : OrbMachineComponent
{
    public static readonly SKColor Violet = new(0xFFD9C0FF), Green = new(0xFFC4F0B4), Red = new(0xFFFFBFA0), Blue = new(0xFFB4E2FF);
    public static readonly SKColor Gold = new(0xFFFFC23D), Rose = new(0xFFFF8A4A), Turquoise = new(0xFF3FE0D0);

    private const int Steps = 12;
    private const float Near = 420, PadHeight = 900;

    private static readonly SKColor _darkness = new(0xFF120A20);
    private static readonly Vector2 _middle = new(960, 560);

    private readonly List<Prop> _outer = [];
    private Prop _slit = null!;
    private Prop? _glow, _rays;
    private Tween? _dimming, _shining, _coloring;
    private SKColor _colored;
    private float _shine, _flare, _dark;

    /// <summary>Its colour as long as nothing rare is coming.</summary>
    public SKColor Plain
    {
        get;
        set
        {
            field = value;
            Color(value, 0);
        }
    } = Violet;

    /// <summary>Dims the whole room but the machine's heart.</summary>
    public void Dim(float share, double seconds, Ease ease = Ease.QuadOut)
    {
        _dimming?.Stop();
        _dimming = this.Tween(static (light, dark) => light.Shade(dark), _dark, share, seconds, ease, Clock.Game);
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
        var (from, before) = (_slit.Tint, _colored);
        var colored = color == Plain ? before.WithAlpha(0) : Mix(_darkness, color, 0.5f).WithAlpha(120);
        _coloring?.Stop();
        _coloring = this.Tween((light, share) =>
        {
            share = MathF.Round(share * Steps) / Steps;
            light._slit.Tint = light._glow!.Tint = light._rays!.Tint = Mix(from, color, share);
            light._colored = before.Alpha == 0 ? colored.WithAlpha((byte)(colored.Alpha * share)) : Mix(before, colored, share);
            light.Shade(light._dark);
        }, 0, 1, seconds, Ease.Line, Clock.Game);
    }

    /// <summary>More comes through the slit for a moment.</summary>
    public void Flare() => this.Tween(static (light, flare) => light._flare = flare, 0.5f, 0, 0.35, Ease.QuadOut, Clock.Game);

    /// <summary>The lamp fails for a moment, twice.</summary>
    public void Flicker()
    {
        _dimming?.Stop();
        _dimming = this.Tween(static (light, u) => light.Shade(u is > 0 and < 0.25f or > 0.45f and < 0.6f ? 0.25f : 0), 0, 1, 0.4, Ease.Line, Clock.Game);
    }

    protected override void Created()
    {
        _glow = Machine.Body["glow"].Get<Prop>();
        _rays = new SceneObject("rays", Machine.Body["@light"]) { Position = _middle }.Add(new Prop { Art = "story/machine-light/rays", Zoom = 0.5f });
        foreach (var prop in Machine.Body.Object.All<Prop>())
            if (PictureIndex.Default[prop.Art] is [{ Frame: var frame }] && frame.MidY < PadHeight && Vector2.Distance(new Vector2(frame.MidX, frame.MidY), _middle) > Near) _outer.Add(prop);
        Machine.Room.Night.Below<Prop>()!.Prepare();
        Color(Plain, 0);
    }

    protected override void Update()
    {
        // Its rays reach over the whole machine, which trembles meanwhile.
        if (_shine + _flare > 0 && !Stage.MayGlide()) return;
        var flicker = 0.93f + 0.07f * (float)Math.Sin(Clock.Game.Time * 23);
        _slit.Object.Opacity = (_shine + _flare) * flicker;
        _rays!.Object.Opacity = (_shine + _flare) * 0.6f * flicker;
        _rays.Object.Angle = (float)(Clock.Game.Time * 14 % 360);
        _rays.Object.Scale = new Vector2(1 + 0.4f * _shine);
    }

    private void Shade(float dark)
    {
        _dark = dark;
        var (day, night, shade) = Machine.Room;
        (day.Shown, night.Opacity) = (dark < 1, dark);
        shade.Color = _colored.WithAlpha((byte)(_colored.Alpha * dark));
        // Each tint is a filter that is kept, so a few have to do.
        var share = MathF.Round(dark * Steps) / Steps;
        var aside = Tints.Of(Mix(SKColors.White, Mix(_darkness, SKColors.White, 0.4f), share * 0.8f));
        Machine.Show.ShadeGoat(aside);
        foreach (var prop in _outer) prop.Filter = aside;
    }

    private static SKColor Mix(SKColor from, SKColor to, float share) => new(
        (byte)(from.Red + (to.Red - from.Red) * share), (byte)(from.Green + (to.Green - from.Green) * share), (byte)(from.Blue + (to.Blue - from.Blue) * share),
        (byte)(from.Alpha + (to.Alpha - from.Alpha) * share));
}
