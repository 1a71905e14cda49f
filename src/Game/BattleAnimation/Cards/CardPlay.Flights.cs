using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

// What leaves his hand, and how it gets to whoever it is meant for.
internal sealed partial class CardPlay
{
    private const string OwnWeapon = "weapon", Sky = "sky";

    /// <summary>How high above the ground things land on somebody.</summary>
    private const float ChestHeight = 110;

    /// <summary>Above the upper edge of what the camera sees.</summary>
    private const float OutOfSight = 260;

    /// <summary>Whatever flies is seen before everybody: in the middle of the board it would vanish behind heads.</summary>
    private const int InTheAir = 40;

    private void Send(CardStep step, Flight flight, Change[] changes)
    {
        if (flight.Turns > 0) Spectacle.PlaySound("throw", _caster.AimTrans);
        var targets = TouchedBy(changes).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToArray();
        if (flight.Slot is { } number && (step.Hit is null || targets.Length == 0) && _view.SlotController.GetCharacterSlot(number, FromRight) is { } slot)
            _flights.Add(Fly(step, flight, changes, () => _view.PlaceOf(slot.Object)));
        else if (targets.Length > 0)
            foreach (var (target, his) in Share(flight, changes, targets)) _flights.Add(Fly(step, flight, his, () => BodyOf(target)));
        // With nobody to hit it flies all the same, and falls short.
        else if (FirstTarget is { } missed)
            _flights.Add(Fly(step, flight, changes, () => _view.PlaceOf(missed.Slot.Object) - new Vector2(90 * Direction, 0)));
    }

    /// <summary>Who gets one of the things that fly, and what it brings: everything for him, and for those nearest to him who get none.</summary>
    private IEnumerable<(GameplayCharacter, Change[])> Share(Flight flight, Change[] changes, GameplayCharacter[] targets)
    {
        if (!flight.Each) return [(targets[0], changes)];
        var aimed = targets;
        if (flight.Most < targets.Length)
        {
            var byDistance = targets.OrderBy(target => Vector2.Distance(BodyOf(target), BodyOf(_caster))).ToArray();
            aimed = [.. Enumerable.Range(0, flight.Most).Select(i => byDistance[flight.Most == 1 ? 0 : (int)MathF.Round((targets.Length - 1) * i / (flight.Most - 1f))])];
        }
        return aimed.Select(target => (target, Array.FindAll(changes, change => GetterOf(change) == target)));

        GameplayCharacter GetterOf(Change change) => TargetOf(change) is { } id && _view.GetCharacter(id) is { } touched
            ? aimed.MinBy(target => target == touched ? -1 : Vector2.Distance(BodyOf(target), BodyOf(touched)))!
            : aimed[0];
    }

    private async Task Fly(CardStep step, Flight flight, Change[] changes, Func<Vector2> goal)
    {
        var landing = Clock.Game.Now + Clock.Ticks(flight.Time);
        Forestall(changes, lead => Clock.Game.Until(landing - Clock.Ticks(lead), _view.Lifetime).AsTask()).Go();
        var thing = flight.Thing is null ? null : Loosen(flight);
        if (flight.Effect is { } ray) _view.ShowEffect(ray, Hand(flight), _view.PlaceOf(_caster.Slot.Object), InTheAir, FromRight, goal());
        try
        {
            if (flight.Sky) await Fall(thing, flight, goal);
            else await Travel(thing, flight, Hand(flight), goal, flight.Arc, flight.Time, flight.Back ? Ease.QuadOut : Ease.Line, flight.Growth);
            var place = goal();
            if (step.Burst != null) _view.ShowEffect(step.Burst, place, flight.Slot is null ? place + new Vector2(0, ChestHeight) : place, InTheAir, FromRight);
            if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, thing ?? _caster.AimTrans);
            Land(step, changes);
            if (thing != null && flight.Sticks > 0)
            {
                Stick(thing, goal, flight.Sticks).Go();
                thing = null;
            }
            if (flight.Back) await Travel(thing, flight, place, () => Hand(flight), -flight.Arc, flight.Time, Ease.QuadIn, 1 / flight.Growth, isCaught: true);
        }
        finally
        {
            thing?.Destroy();
            if (flight.Back && _caster.Alive()) _caster.Figure.Actor.Show(OwnWeapon, true);
        }
    }

    // Half of its time it rises from his hand, unless it has been up there for long; the other half it falls out of the sky.
    private async Task Fall(SceneObject? thing, Flight flight, Func<Vector2> goal)
    {
        var (from, top, half) = (Hand(flight), _view.SlotController.FightView.Top - OutOfSight, flight.Time / 2);
        if (flight.From == Sky) await Clock.Game.Delay(half, _view.Lifetime);
        else await Travel(thing, flight, from, () => new Vector2(from.X + (goal().X - from.X) * 0.2f, top), 0, half, Ease.QuadOut, flight.Growth);
        await Travel(thing, flight, new Vector2(goal().X - 120 * Direction, top), goal, 0, half, Ease.QuadIn, 1);
    }

    private async Task Stick(SceneObject thing, Func<Vector2> goal, float seconds)
    {
        await _caster.Tween((_, u) =>
        {
            thing.Position = goal();
            thing.Opacity = Math.Min(1, 4 * (1 - u));
        }, 0, 1, seconds, Ease.Line, Clock.Game).With(_view.Lifetime);
        thing.Destroy();
    }

    private async Task Travel(SceneObject? thing, Flight flight, Vector2 from, Func<Vector2> goal, float arc, float time, Ease ease, float growth, bool isCaught = false)
    {
        if (thing is null)
        {
            await Clock.Game.Delay(time, _view.Lifetime);
            return;
        }
        var (scale, angle, last) = (thing.Scale, thing.Angle, from);
        await _caster.Tween((_, u) =>
        {
            var to = goal();
            var middle = Vector2.Lerp(from, to, flight.Apex) - new Vector2(0, 2 * arc);
            thing.Position = Vector2.Lerp(Vector2.Lerp(from, middle, u), Vector2.Lerp(middle, to, u), u);
            thing.Scale = scale * (1 + (growth - 1) * u);
            if (flight.Tip is { } tip)
            {
                var way = thing.Position - last;
                if (way != default) thing.Angle = MathF.Atan2(way.Y, way.X) * (180 / MathF.PI) - (Direction < 0 ? 180 - tip : tip);
                last = thing.Position;
                return;
            }
            var turn = 360 * flight.Turns * Direction;
            // Whoever catches it has it in his hand as he holds it.
            if (isCaught) turn += MathF.IEEERemainder(AngleInHand - angle - turn, 360);
            thing.Angle = angle + turn * u;
        }, 0, 1, time, ease, Clock.Game).With(_view.Lifetime);
    }

    /// <summary>Takes the thing out of his hand, as it is held and as large as it is there.</summary>
    private SceneObject Loosen(Flight flight)
    {
        var actor = _caster.Figure.Actor;
        var own = flight.Thing == OwnWeapon;
        var picture = own ? _hand.Picture : flight.Thing;
        var size = own ? actor.Species.Anatomy.Scale * _caster.Slot.Object.Scale.Y * (picture is null ? 1 : Actor.SpriteScale) : flight.Size;
        var thing = new SceneObject(flight.Thing!, _view.SlotController.Object)
        {
            Position = Hand(flight), Scale = new Vector2(size * Direction, size), Angle = own ? AngleInHand : 0,
        };
        thing.PutOn(BattleLayer.Fighters, InTheAir);
        thing.Add(picture is null ? new Prop { Sprite = actor.Loose(OwnWeapon) } : new Prop { Art = picture });
        if (own) _hand.PutAway();
        if (flight.Back) actor.Show(OwnWeapon, false);
        return thing;
    }

    private float AngleInHand => _caster.Figure.Actor.AngleOf(Bone.Weapon) * Direction;

    private Vector2 Hand(Flight flight) => flight.From == Sky ? new Vector2(0, -10_000) : PlaceOnHim(flight.From ?? OwnWeapon);

    /// <summary>A bone of his, or a named place of his drawing.</summary>
    private Vector2 PlaceOnHim(string name)
    {
        var figure = _caster.Figure;
        return _view.SlotController.Object.FromScreen(Skeleton.Find(name) is { } bone ? figure.ScreenPlaceOf(bone) : figure.ScreenPlaceOf(name));
    }

    // A body that has faded away has no middle any more.
    private Vector2 BodyOf(GameplayCharacter character) =>
        character.IsDead ? _view.PlaceOf(character.Slot.Object) - new Vector2(0, 60) : _view.PlaceOf(character.AimTrans);
}
