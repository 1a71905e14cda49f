using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>A limb of his own that reaches all the way to whoever it is meant for, and comes back: his bill, his tail. It may bring somebody along.</summary>
internal sealed class ReachingLimb : Missile
{
    private const float PullTime = 0.2f, WayBack = 0.45f;

    private readonly Limb _limb;
    private readonly GameplayCharacter? _victim;

    /// <param name="victim">Whom it brings along.</param>
    public ReachingLimb(GameplayCharacter caster, Flight flight, GameplayCharacter? victim) : base(caster, flight)
    {
        _victim = victim;
        caster.Figure.Actor.Show(flight.Limb!, false);
        var thing = new SceneObject(flight.Limb!, Board);
        thing.PutOn(BattleLayer.Fighters, InTheAir);
        _limb = thing.Add(new Limb(flight.Thing!) { Size = flight.Size });
    }

    public override Task Fly(Func<Vector2> goal, float seconds) => Stretch(goal, seconds, u => Flight.Progress.At(u));

    public override async Task End(Func<Vector2> goal, bool isMissed, float wayBack)
    {
        if (Flight.ImpactPause > 0) await Stretch(goal, Flight.ImpactPause, static _ => 1);
        if (Flight.Pulls > 0 && !isMissed && _victim is { } victim)
        {
            await Stretch(goal, PullTime, u =>
            {
                Move(victim, u);
                return 1;
            });
            GoBack(victim).Go();
        }
        await Stretch(goal, wayBack, static u => 1 - Ease.QuadIn.At(u));
    }

    public override void Hide()
    {
        _limb.Object.Destroy();
        if (Caster.Alive()) Caster.Figure.Actor.Show(Flight.Limb!, true);
    }

    private Task Stretch(Func<Vector2> goal, float seconds, Func<float, float> reach) => Animate(seconds, u =>
    {
        var (from, to) = (Hand, goal());
        // So that the middle of the curve is as high as it should be, and its top where it should be.
        var lift = new Vector2(0, Flight.ArcHeight * 8 / 3);
        (_limb.From, _limb.To, _limb.Reach) = (from, to, reach(u));
        _limb.Bend = (Vector2.Lerp(from, to, 1 / 3f) - lift * (1 - Flight.ApexPosition), Vector2.Lerp(from, to, 2 / 3f) - lift * Flight.ApexPosition);
    });

    // Only his body goes: his place and his bars stay where they are.
    private void Move(GameplayCharacter victim, float share) =>
        victim.Figure.Object.Position = new Vector2(-Side * Flight.Pulls * Ease.QuadOut.At(share) / victim.Slot.Object.Scale.Y, 0);

    private async Task GoBack(GameplayCharacter victim)
    {
        try
        {
            // The fallen lie where they are until they are gone.
            if (victim.IsDead) await Frames.Until(() => !victim.IsDead || !victim.Object.Shown, victim.Lifetime);
            else await victim.Tween((one, u) => Move(one, 1 - u), 0, 1, WayBack, Ease.QuadInOut, Clock.Game).With(victim.Lifetime);
        }
        finally { victim.Figure.Object.Position = Vector2.Zero; }
    }
}
