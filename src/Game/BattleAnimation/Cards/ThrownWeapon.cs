using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Something that has left a fighter's hand: at first as he held it and as large as it was there, then wherever its flight takes it.</summary>
internal sealed class ThrownWeapon
{
    /// <summary>What a flight calls the thing in his hand.</summary>
    public const string Own = "weapon";

    /// <summary>Whence things come that have been up there for long.</summary>
    public const string Sky = "sky";

    /// <summary>Whatever flies is seen before everybody: in the middle of the board it would vanish behind heads.</summary>
    public const int InTheAir = 40;

    /// <summary>Above the upper edge of what the camera sees.</summary>
    private const float OutOfSight = 260;

    /// <summary>How far from above its goal it falls out of the sky.</summary>
    private const float Slant = 120;

    // How much of it stays outside whoever it hits with its tip.
    private const float Outside = 0.8f;

    // What finds nobody flies on for so long a share of its time.
    private const float Beyond = 0.6f;

    private readonly GameplayCharacter _caster;
    private readonly Flight _flight;
    private readonly SceneObject _thing;
    private readonly float _side, _reach;
    private Vector2 _from, _place, _heading;

    /// <summary>Takes it out of his hand.</summary>
    public ThrownWeapon(GameplayCharacter caster, Flight flight, Handful hand)
    {
        (_caster, _flight, _side) = (caster, flight, caster.Slot.IsPlayerSlot ? 1 : -1);
        var actor = caster.Figure.Actor;
        var own = flight.Thing == Own;
        var picture = own ? hand.Picture : flight.Thing;
        var size = own ? actor.Species.Anatomy.Scale * caster.Slot.Object.Scale.Y * (picture is null ? 1 : Actor.SpriteScale) : flight.Size;
        _from = _place = Hand;
        _thing = new SceneObject(flight.Thing!, caster.View.SlotController.Object)
        {
            Position = _from, Scale = new Vector2(size * _side, size), Angle = own ? AngleInHand : 0,
        };
        _thing.PutOn(BattleLayer.Fighters, InTheAir);
        var prop = _thing.Add(picture is null ? new Prop { Sprite = actor.Loose(Own) } : new Prop { Art = picture });
        if (flight.Tip is { } tip && prop.Sprite is { } sprite) _reach = Outside * size * ReachOf(sprite, tip);
        if (own) hand.PutAway();
        if (flight.Back) actor.Show(Own, false);
    }

    public SceneObject Object => _thing;

    private Vector2 Hand => _flight.From == Sky ? new Vector2(0, -10_000) : _caster.PlaceOf(_flight.From ?? Own);

    private float AngleInHand => _caster.Figure.Actor.AngleOf(Bone.Weapon) * _side;

    /// <summary>To a goal that may move meanwhile.</summary>
    public async Task Fly(Func<Vector2> goal)
    {
        if (!_flight.Sky)
        {
            await Travel(_flight, _from, goal, _flight.Duration, _flight.Growth);
            return;
        }

        // Half of its time it rises, the other half it falls.
        var (top, half) = (_caster.View.SlotController.FightView.Top - OutOfSight, _flight.Duration / 2);
        var straight = _flight with { ArcHeight = 0 };
        if (_flight.From == Sky) await Clock.Game.Delay(half, _caster.View.Lifetime);
        else await Travel(straight with { Progress = Ease.QuadOut }, _from, () => new Vector2(_from.X + (goal().X - _from.X) * 0.2f, top), half, _flight.Growth);
        _from = new Vector2(goal().X - Slant * _side, top);
        await Travel(straight with { Progress = Ease.QuadIn }, _from, goal, half);
    }

    /// <summary>Past whoever got out of its way, until it is gone.</summary>
    public async Task FlyOn()
    {
        var to = _place;
        var angle = _thing.Angle;
        await Animate(_flight.Duration * Beyond, u =>
        {
            SetPose(_flight.EvaluatePosition(_from, to, 1 + Beyond * u), _flight.Tip is null ? angle + _side * _flight.EvaluateAngle(0, Beyond * u) : null, 1);
            _thing.Opacity = Math.Min(1, 3 * (1 - u));
        });
    }

    /// <summary>Back into his hand, wherever that is by then; it arrives as he holds it.</summary>
    public Task FlyBack() =>
        Travel(_flight with { ArcHeight = -_flight.ArcHeight, Progress = Ease.QuadIn }, _thing.Position, () => Hand, _flight.Duration, 1 / _flight.Growth, isCaught: true);

    /// <summary>Stays in whoever it hit, and goes along with him.</summary>
    public async Task Stick(Func<Vector2> goal)
    {
        await Animate(_flight.Sticks, u =>
        {
            _thing.Position = goal() - _heading * _reach;
            _thing.Opacity = Math.Min(1, 4 * (1 - u));
        });
        Hide();
    }

    /// <summary>Takes it away; what was to come back is in his hand again.</summary>
    public void Hide()
    {
        _thing.Destroy();
        if (_flight.Back && _caster.Alive()) _caster.Figure.Actor.Show(Own, true);
    }

    private async Task Travel(Flight path, Vector2 from, Func<Vector2> goal, float seconds, float growth = 1, bool isCaught = false)
    {
        var (scale, angle) = (_thing.Scale, _thing.Angle);
        await Animate(seconds, u =>
        {
            var turn = _side * path.EvaluateAngle(0, 1);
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
            _thing.Angle = MathF.Atan2(way.Y, way.X) * (180 / MathF.PI) - (_side < 0 ? 180 - _flight.Tip!.Value : _flight.Tip!.Value);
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

    private Task Animate(float seconds, Action<float> move) =>
        _caster.Tween((_, u) => move(u), 0, 1, seconds, Ease.Line, Clock.Game).With(_caster.View.Lifetime);
}
