using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Whatever gets from a fighter to whoever a card is meant for: something thrown, lightning, a limb that reaches there.</summary>
internal abstract class Missile(GameplayCharacter caster, Flight flight)
{
    /// <summary>Whence things come that have been up there for long, and where others go.</summary>
    public const string Sky = "sky";

    /// <summary>Whatever flies is seen before everybody: in the middle of the board it would vanish behind heads.</summary>
    public const int InTheAir = 40;

    /// <summary>Above the upper edge of what the camera sees.</summary>
    protected const float OutOfSight = 260;

    /// <summary>How far from above its goal something falls out of the sky.</summary>
    protected const float Slant = 120;

    protected GameplayCharacter Caster => caster;

    protected Flight Flight => flight;

    protected float Side { get; } = caster.Slot.IsPlayerSlot ? 1 : -1;

    protected SceneObject Board => caster.View.SlotController.Object;

    /// <summary>As high as nobody sees.</summary>
    protected float Top => caster.View.SlotController.FightView.Top - OutOfSight;

    /// <summary>Where it leaves him.</summary>
    protected Vector2 Hand => flight.From == Sky ? new Vector2(0, -10_000) : caster.PlaceOf(flight.From ?? ThrownWeapon.Own);

    /// <summary>Goes to a goal that may move meanwhile; the first time from him, then from where it is.</summary>
    public abstract Task Fly(Func<Vector2> goal, float seconds);

    /// <summary>Does what is left to do when it has hit everybody: comes back, sticks there, or flies on.</summary>
    /// <param name="goal">Where it has arrived.</param>
    /// <param name="isMissed">Whoever was there got out of its way.</param>
    /// <param name="wayBack">Seconds that it has to get home.</param>
    public virtual Task End(Func<Vector2> goal, bool isMissed, float wayBack) => Task.CompletedTask;

    /// <summary>Takes it away, however far it got.</summary>
    public virtual void Hide() { }

    protected Task Animate(float seconds, Action<float> move) =>
        caster.Tween((_, u) => move(u), 0, 1, seconds, Ease.Line, Clock.Game).With(caster.View.Lifetime);
}

/// <summary>Lightning from him to one victim, and from there on to the next.</summary>
internal sealed class Lightning(GameplayCharacter caster, Flight flight) : Missile(caster, flight)
{
    private Vector2? _last;

    public override async Task Fly(Func<Vector2> goal, float seconds)
    {
        var to = goal();
        var from = _last ?? (Flight.From == Sky ? new Vector2(to.X - Slant * Side, Top) : Hand);
        _last = to;
        var bolt = new SceneObject("bolt", Board);
        // What creeps along the ground creeps between their legs.
        bolt.PutOn(Flight.Bolt!.Flat < 1 ? BattleLayer.Markers : BattleLayer.Fighters, InTheAir);
        bolt.Add(new Bolt(Flight.Bolt with { Grow = seconds }, from, to));
        await Clock.Game.Delay(seconds, Caster.View.Lifetime);
    }
}
