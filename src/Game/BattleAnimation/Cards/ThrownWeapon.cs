using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Something that has left a fighter's hand: at first as he held it and as large as it was there, then wherever its flight takes it.</summary>
internal sealed class ThrownWeapon : Missile
{
    /// <summary>What a flight calls the thing in his hand.</summary>
    public const string Own = "weapon";

    // How much of it stays outside whoever it hits with its tip.
    private const float Outside = 0.8f;

    // What finds nobody flies on for so long a share of its time.
    private const float Beyond = 0.6f;

    private const float HighBack = 210;

    private readonly SceneObject _thing;
    private readonly float _reach;
    private Vector2 _from, _place, _heading;
    private bool _isUnderWay, _isHis;

    /// <summary>Takes it out of his hand.</summary>
    public ThrownWeapon(GameplayCharacter caster, Flight flight, Handful hand) : base(caster, flight)
    {
        var actor = caster.Figure.Actor;
        var own = flight.Thing == Own;
        var picture = own ? hand.Picture : flight.Thing;
        var size = own ? actor.Species.Anatomy.Scale * caster.Slot.Object.Scale.Y * (picture is null ? 1 : Actor.SpriteScale) : flight.Size;
        _from = _place = Hand;
        _thing = new SceneObject(flight.Thing!, Board) { Position = _from, Scale = new Vector2(size * Side, size), Angle = own ? AngleInHand : 0 };
        _thing.PutOn(BattleLayer.Fighters, InTheAir);
        var prop = _thing.Add(picture is null ? new Prop { Sprite = actor.Loose(Own) } : new Prop { Art = picture });
        if (flight.Tip is { } tip && prop.Sprite is { } sprite) _reach = Outside * size * ReachOf(sprite, tip);
        if (own) hand.PutAway();
        if (own && flight.Back) actor.Show(Own, false);
        _isHis = true;
    }

    private float AngleInHand => Caster.Figure.Actor.AngleOf(Bone.Weapon) * Side;

    public override async Task Fly(Func<Vector2> goal, float seconds)
    {
        if (_isUnderWay || !Flight.Sky)
        {
            if (_isUnderWay) _from = _place;
            await Travel(Flight, _from, goal, seconds, _isUnderWay ? 1 : Flight.Growth);
            _isUnderWay = true;
            return;
        }

        // Half of its time it rises, the other half it falls.
        _isUnderWay = true;
        var half = seconds / 2;
        var straight = Flight with { ArcHeight = 0 };
        if (Flight.From == Sky) await Clock.Game.Delay(half, Caster.View.Lifetime);
        else await Travel(straight with { Progress = Ease.QuadOut }, _from, () => new Vector2(_from.X + (goal().X - _from.X) * 0.2f, Top), half, Flight.Growth);
        _from = new Vector2(goal().X - Slant * Side, Top);
        await Travel(straight with { Progress = Ease.QuadIn }, _from, goal, half);
    }

    public override async Task End(Func<Vector2> goal, bool isMissed, float wayBack)
    {
        if (Flight.Back)
        {
            if (Flight.ImpactPause > 0) await Clock.Game.Delay(Flight.ImpactPause, Caster.View.Lifetime);
            Spectacle.PlaySound("throw", _thing);
            await FlyBack(wayBack);
            if (Flight.CatchSound is { } caught) Spectacle.PlaySound(caught, Caster.AimTrans);
        }
        else if (isMissed) await FlyOn();
        else if (Flight.Lies is { } status)
        {
            _isHis = false;
            Traps.Of(Caster).Lay(_thing, status, Caster.FindCard(Caster.LastPlayedCardId));
        }
        else if (Flight.Sticks > 0)
        {
            _isHis = false;
            Stick(goal).Go();
        }
    }

    /// <summary>What was to come back is in his hand again.</summary>
    public override void Hide()
    {
        if (_isHis) Remove();
    }

    private void Remove()
    {
        _thing.Destroy();
        if (Flight is { Back: true, Thing: Own } && Caster.Alive()) Caster.Figure.Actor.Show(Own, true);
    }

    // Past whoever got out of its way, until it is gone.
    private async Task FlyOn()
    {
        var to = _place;
        var angle = _thing.Angle;
        await Animate(Flight.Duration * Beyond, u =>
        {
            SetPose(Flight.EvaluatePosition(_from, to, 1 + Beyond * u), Flight.Tip is null ? angle + Side * Flight.EvaluateAngle(0, Beyond * u) : null, 1);
            _thing.Opacity = Math.Min(1, 3 * (1 - u));
        });
    }

    // Into his hand, wherever that is by then; it arrives as he holds it. For what he catches in the air it comes from high above.
    private Task FlyBack(float seconds) =>
        Travel(Flight with { ArcHeight = Flight.Caught is null ? -Flight.ArcHeight : HighBack, Progress = Flight.Caught is null ? Ease.QuadIn : Ease.SineInOut },
            _thing.Position, () => Hand, seconds, 1 / Flight.Growth, isCaught: true);

    // It goes along with whoever it hit.
    private async Task Stick(Func<Vector2> goal)
    {
        await Animate(Flight.Sticks, u =>
        {
            _thing.Position = goal() - _heading * _reach;
            _thing.Opacity = Math.Min(1, 4 * (1 - u));
        });
        Remove();
    }

    private async Task Travel(Flight path, Vector2 from, Func<Vector2> goal, float seconds, float growth = 1, bool isCaught = false)
    {
        var (scale, angle) = (_thing.Scale, _thing.Angle);
        await Animate(seconds, u =>
        {
            var turn = Side * path.EvaluateAngle(0, 1);
            if (isCaught) turn += MathF.IEEERemainder(AngleInHand - angle - turn, 360);
            _thing.Scale = scale * (1 + (growth - 1) * u);
            SetPose(path.EvaluatePosition(from, goal(), u), path.Tip is null ? angle + turn * u : null, u);
        });
    }

    // Without an angle its tip goes ahead, and is what arrives in the end.
    private void SetPose(Vector2 place, float? angle, float share)
    {
        var way = place - _place;
        _place = place;
        if (angle is { } turned) _thing.Angle = turned;
        else if (way != default)
        {
            _heading = Vector2.Normalize(way);
            _thing.Angle = MathF.Atan2(way.Y, way.X) * (180 / MathF.PI) - (Side < 0 ? 180 - Flight.Tip!.Value : Flight.Tip!.Value);
        }
        _thing.Position = place - _heading * _reach * share;
    }

    // From where it is held to its foremost corner, in its drawing.
    private static float ReachOf(Sprite sprite, float tip)
    {
        var ahead = new Vector2(MathF.Cos(tip * MathF.PI / 180), MathF.Sin(tip * MathF.PI / 180));
        var (frame, origin) = (sprite.Frame, sprite.Origin);
        return Math.Max(ahead.X * (frame.Left - origin.X), ahead.X * (frame.Right - origin.X)) + Math.Max(ahead.Y * (frame.Top - origin.Y), ahead.Y * (frame.Bottom - origin.Y));
    }
}
