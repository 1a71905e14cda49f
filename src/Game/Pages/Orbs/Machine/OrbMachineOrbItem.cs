using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>The orb between the shells: it breathes, stirs now and then as if something in it wanted out, and glitters.</summary>
public sealed class OrbMachineOrbItem : Component
{
    private const float Pulse = 0.008f, PulseFrequency = 1.2f;

    // How far it grows when it stirs, by how many degrees it trembles, and how often a second stir follows at once.
    private const float KickScale = 0.03f, KickTremble = 1.2f, DoubleKickChance = 0.25f;
    private const double AuraFadeDuration = 0.6;

    private const string DefaultOrb = "story/orb-machine/orb";

    /// <summary>The balls of the shop's orbs are drawn smaller than the one in the machine.</summary>
    private const float BallScale = 1.4f;
    private const double KickTime = 0.12, CalmTime = 0.4, SecondKick = 0.3;

    // The shortest and the longest time from one stir to the next.
    private static readonly Vector2 _kickInterval = new(1.4f, 3);

    private Prop _ball = null!;
    private Effect? _aura;
    private Tween? _kicking;
    private float _kick;
    private double _nextKickTime;
    private bool _isAuraHidden;

    /// <summary>Lies there as an orb of this kind; without a ball of its own it is the machine's.</summary>
    public void SetOrb(string? orbId)
    {
        var ball = $"places/objects/{orbId?.Replace("orb-", "ball-", StringComparison.Ordinal)}";
        var isOwn = orbId is not null && PictureIndex.Default.Has(ball);
        _ball.Art = isOwn ? ball : DefaultOrb;
        _ball.Pivot = _ball.Sprite is { Frame: var frame } ? new SKPoint(frame.MidX, frame.MidY) : null;
        _ball.Object.Scale = new Vector2(isOwn ? BallScale : 1);
    }

    public void ShowAura()
    {
        if (!_isAuraHidden) return;
        _isAuraHidden = false;
        // It begins anew whenever it is switched on.
        _aura!.On = false;
        _aura.On = true;
    }

    public void HideAura()
    {
        _isAuraHidden = true;
        _aura!.FadeOut(AuraFadeDuration);
    }

    /// <summary>Something in it stirs.</summary>
    public void Kick(float strength)
    {
        var dice = Stage.Dice;
        _nextKickTime = Clock.Game.Time + (dice.NextSingle() < DoubleKickChance ? SecondKick : _kickInterval.X + (_kickInterval.Y - _kickInterval.X) * dice.NextSingle());
        _kicking?.Stop();
        KickAndCalm(KickScale * strength * (0.8f + 0.2f * dice.NextSingle())).Go();
    }

    protected override void Created()
    {
        _ball = new SceneObject("ball", Object).Add(new Prop { Zoom = 1 });
        _aura = new SceneObject("aura", Object).Add(new Effect { Name = "orb-aura" });
        SetOrb(null);
    }

    protected override void Enabled()
    {
        _kick = 0;
        _nextKickTime = Clock.Game.Time + _kickInterval.X + (_kickInterval.Y - _kickInterval.X) * Stage.Dice.NextSingle();
    }

    protected override void Update()
    {
        var time = Clock.Game.Time;
        if (time >= _nextKickTime) Kick(1);
        Object.Scale = new Vector2(1 + _kick + Pulse * (float)Math.Sin(2 * Math.PI * PulseFrequency * time));
        Object.Angle = KickTremble * (_kick / KickScale) * (float)Math.Sin(30 * time);
    }

    private async Task KickAndCalm(float strength)
    {
        _kicking = this.Tween((orb, kick) => orb._kick = kick, _kick, strength, KickTime, Ease.SineOut, Clock.Game);
        if (await _kicking) _kicking = this.Tween((orb, kick) => orb._kick = kick, strength, 0, CalmTime, Ease.SineInOut, Clock.Game);
    }
}
