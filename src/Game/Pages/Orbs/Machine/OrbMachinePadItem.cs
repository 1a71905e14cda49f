using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>
/// A pad on which one of an orb's prizes lands. The page fills <see cref="RewardLayout"/> and says when it shall come;
/// the gift shoots up out of the pad, falls back on it and settles.
/// </summary>
public sealed class OrbMachinePadItem : Component
{
    private const float LaunchDelay = 0.05f, TravelDuration = 0.4f, SettleDuration = 0.3f;
    private const float LaunchScale = 0.25f, LaunchStretch = 1.4f, GrowPeak = 1.14f, GrowPeakTime = 0.75f;
    private const double LeapDuration = 0.42;
    private const float Arc = 150, UsualScale = 1.2f, RareScale = 1.4f;

    private Row _rewardLayout = null!;
    private Label _txtName = null!;
    private SceneObject _beam = null!, _pool = null!, _rays = null!, _bursts = null!, _name = null!;
    private OrbMachineGuest _guest = null!;
    private Sequence? _sequence;
    private Tween? _flight;
    private float _size = UsualScale;

    /// <summary>Where the page puts what came out: `pad.RewardLayout.Fill&lt;GameItemView, BankItem&gt;(…)`.</summary>
    public Row RewardLayout => _rewardLayout;

    /// <summary>Seconds from its beam to a gift that touches it.</summary>
    internal static float FlightDuration => LaunchDelay + TravelDuration;

    /// <summary>Seconds from its beam to a gift that lies still.</summary>
    public float RevealDuration => LaunchDelay + TravelDuration + SettleDuration;

    /// <summary>What lies on it or is about to.</summary>
    public IEnumerable<GameItemView> Rewards => _rewardLayout.Object.Children.Where(static child => child.Shown).Select(static child => child.Get<GameItemView>()).OfType<GameItemView>();

    /// <summary>Told when a gift is announced, so many seconds before it comes.</summary>
    internal event Action<OrbMachinePadItem, float>? Announced;

    /// <summary>It throws, and the gift lands on it.</summary>
    internal event Action<OrbMachinePadItem>? Thrown, Landed;

    /// <summary>Who rises on it, if its gift brings a new friend.</summary>
    internal OrbMachineGuest Guest => _guest;

    /// <summary>The pad that was drawn, counted from the left.</summary>
    internal int Number { get; set; }

    /// <summary>Gold where it holds something rare; the machine says so before anybody sees it.</summary>
    internal bool IsRare { get; set; }

    /// <summary>Lets its gift come after a time.</summary>
    public void Reveal(float delay)
    {
        HideEffects();
        // Almost nothing, but drawn: so its pictures are there when it flies.
        _rewardLayout.Object.Scale = new Vector2(0.001f);
        IsRare = false;
        Announced?.Invoke(this, delay);
        if (IsRare)
            foreach (var reward in Rewards) Element.Of(reward.Object)!.Tone = Stage.Views.Style.Tones["saffron"];
        _size = IsRare ? RareScale : UsualScale;
        _sequence = new Sequence(this).Mark(delay, ShowBeam).Mark(delay + LaunchDelay, Launch).Mark(delay + LaunchDelay + TravelDuration, Land);
        _sequence.Play(Clock.Game);
    }

    /// <summary>Takes everything away from it.</summary>
    public void Clear()
    {
        HideEffects();
        _guest.Leave();
        foreach (var reward in _rewardLayout.Object.Children.ToArray()) reward.Destroy();
    }

    /// <summary>A star behind whoever stands on it.</summary>
    internal void Celebrate() => Effect.Play("orb-star", _bursts, new Vector2(0, -150), scale: 1.5f);

    /// <summary>Its gift leaps to a place of the window and is gone there.</summary>
    internal Tween Leap(Vector2 to, double delay)
    {
        HideLights();
        _guest.Leave();
        var gift = _rewardLayout.Object;
        var (from, goal) = (gift.Position, gift.Parent!.FromScreen(to) - gift.Origin);
        return _flight = this.Tween((pad, u) =>
        {
            var scale = pad._size * (1 - 0.7f * u * u);
            gift.Scale = new Vector2(scale);
            gift.Position = Vector2.Lerp(from, goal, u) - new Vector2(0, 4 * Arc * u * (1 - u));
            gift.Opacity = u < 1 ? 1 : 0;
        }, 0, 1, LeapDuration, Ease.SineIn, Clock.Game).After(delay);
    }

    /// <summary>Goes with the pad that was drawn, which gives way under a gift.</summary>
    internal void Follow(SceneObject pad) => Object.Position = Object.Parent!.FromScreen(pad.ScreenPlace) - Object.Origin;

    protected override void Created() => HideEffects();

    protected override void Disabled() => HideEffects();

    private void HideEffects()
    {
        _sequence?.Stop();
        _flight?.Stop();
        HideLights();
        _rewardLayout.Object.Opacity = 1;
        Pose(0, Vector2.One);
    }

    private void HideLights() => (_beam.Opacity, _pool.Opacity, _rays.Opacity, _name.Opacity) = (0, 0, 0, 0);

    private void ShowBeam()
    {
        Thrown?.Invoke(this);
        this.Tween((pad, light) => (pad._beam.Opacity, pad._pool.Opacity) = (light, light), 1, 0, RevealDuration + 0.2, Ease.QuadIn, Clock.Game);
        Effect.Play("orb-steam", _bursts, new Vector2(-90, 0));
        Effect.Play("orb-steam", _bursts, new Vector2(90, 0));
        AudioManager.TryGetInstance?.Play(AudioType.OrbPadSteam);
    }

    private void Launch() => _flight = this.Tween((pad, u) => pad.Fly(u), 0, 1, TravelDuration, Ease.Line, Clock.Game);

    private void Fly(float u)
    {
        var grown = u < GrowPeakTime
            ? LaunchScale + (GrowPeak - LaunchScale) * Ease.QuadOut.At(u / GrowPeakTime)
            : GrowPeak + (1 - GrowPeak) * Ease.SineInOut.At((u - GrowPeakTime) / (1 - GrowPeakTime));
        var stretch = 1 + (LaunchStretch - 1) * Math.Max(0, 1 - u * 2);
        Pose(-4 * Arc * u * (1 - u), grown * new Vector2(1 / stretch, stretch));
    }

    private void Land()
    {
        Landed?.Invoke(this);
        Effect.Play(IsRare ? "orb-star" : "orb-gift", _bursts, Vector2.Zero);
        if (IsRare)
        {
            Effect.Play("orb-rare", Object, Vector2.Zero);
            this.Tween((pad, light) => pad._rays.Opacity = light, 0, 0.8f, 0.3, Ease.QuadOut, Clock.Game);
        }
        ShowName();
        AudioManager.TryGetInstance?.Play(AudioType.OrbRewardAppear);
        _flight = this.Tween((pad, u) => pad.Settle(u), 0, 1, SettleDuration, Ease.Line, Clock.Game);
    }

    /// <summary>Below a single gift stands what it is; of several each would need the place.</summary>
    private void ShowName()
    {
        if (Rewards.ToArray() is not [{ Data.Id: var id }]) return;
        _txtName.Text = DynamicTexts.GetText<BankItem>(id, "$_Title");
        this.Tween(static (pad, seen) => pad._name.Opacity = seen, 0, 1, SettleDuration, Ease.Line, Clock.Game);
    }

    /// <summary>Squashed first, then longer, less each time.</summary>
    private void Settle(float u)
    {
        var swing = MathF.Cos(u * 3 * MathF.PI) * (1 - u) * (1 - u);
        Pose(0, new Vector2(1 + 0.16f * swing, 1 - 0.18f * swing));
    }

    // Whatever its size, it stands on the pad.
    private void Pose(float height, Vector2 scale)
    {
        var gift = _rewardLayout.Object;
        gift.Scale = _size * scale;
        gift.Position = new Vector2(0, height + _rewardLayout.Size.Y / 2 * (1 - _size * scale.Y));
    }
}
