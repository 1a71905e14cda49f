using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

// What leaves his hand, and how it gets to whoever it is meant for.
internal sealed partial class CardPlay
{
    private const string OwnWeapon = "weapon";

    /// <summary>How high above the ground things land on somebody.</summary>
    private const float ChestHeight = 110;

    private void Send(CardStep step, Flight flight, Change[] changes)
    {
        if (flight.Turns > 0) Spectacle.PlaySound("throw", _caster.AimTrans);
        if (flight.Slot is { } number && _view.SlotController.GetCharacterSlot(number, FromRight) is { } slot)
        {
            _flights.Add(Fly(step, flight, changes, () => _view.PlaceOf(slot.Object), slot.CharacterLayer));
            return;
        }
        var targets = TouchedBy(changes).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToArray();
        // Where nobody can be hit it flies all the same.
        if (targets.Length == 0 && FirstTarget is { } missed) targets = [missed];
        foreach (var target in flight.Each ? targets : targets.Take(1))
        {
            var his = flight.Each ? Array.FindAll(changes, change => TargetOf(change) == target.CharacterId) : changes;
            _flights.Add(Fly(step, flight, his, () => _view.PlaceOf(target.AimTrans), target.Slot.CharacterLayer));
        }
    }

    private async Task Fly(CardStep step, Flight flight, Change[] changes, Func<Vector2> goal, int layer)
    {
        var landing = Clock.Game.Now + Clock.Ticks(flight.Time);
        Forestall(changes, lead => Clock.Game.Until(landing - Clock.Ticks(lead), _view.Lifetime).AsTask()).Go();
        layer = Math.Max(layer, _caster.Slot.CharacterLayer) + 1;
        var thing = flight.Thing is null ? null : Loosen(flight, layer);
        if (flight.Effect is { } ray) _view.ShowEffect(ray, Hand(flight), _view.PlaceOf(_caster.Slot.Object), layer, FromRight, goal());
        try
        {
            await Travel(thing, flight, Hand(flight), goal);
            var place = goal();
            if (step.Burst != null) _view.ShowEffect(step.Burst, place, flight.Slot is null ? place + new Vector2(0, ChestHeight) : place, layer, FromRight);
            if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, thing ?? _caster.AimTrans);
            Land(step, changes);
            if (flight.Back) await Travel(thing, flight, place, () => Hand(flight));
        }
        finally
        {
            thing?.Destroy();
            if (flight.Back && _caster.Alive()) _caster.Figure.Actor.Show(OwnWeapon, true);
        }
    }

    private async Task Travel(SceneObject? thing, Flight flight, Vector2 from, Func<Vector2> goal)
    {
        if (thing is null)
        {
            await Clock.Game.Delay(flight.Time, _view.Lifetime);
            return;
        }
        var (scale, angle) = (thing.Scale, thing.Angle);
        await _caster.Tween((_, u) =>
        {
            thing.Position = Vector2.Lerp(from, goal(), u) - new Vector2(0, flight.Arc * 4 * u * (1 - u));
            thing.Angle = angle + 360 * flight.Turns * u * Direction;
            thing.Scale = scale * (1 + (flight.Growth - 1) * u);
        }, 0, 1, flight.Time, Ease.Line, Clock.Game).With(_view.Lifetime);
    }

    /// <summary>Takes the thing out of his hand, as it is held and as large as it is there.</summary>
    private SceneObject Loosen(Flight flight, int layer)
    {
        var actor = _caster.Figure.Actor;
        var own = flight.Thing == OwnWeapon;
        var size = own ? actor.Species.Anatomy.Scale * _caster.Slot.Object.Scale.Y : flight.Size;
        var thing = new SceneObject(flight.Thing!, _view.SlotController.Object)
        {
            Position = Hand(flight), Scale = new Vector2(size * Direction, size), Angle = own ? actor.AngleOf(Bone.Weapon) * Direction : 0,
        };
        thing.PutOn(BattleLayer.Fighters, layer);
        thing.Add(own ? new Prop { Sprite = actor.Loose(OwnWeapon) } : new Prop { Art = flight.Thing! });
        if (flight.Back) actor.Show(OwnWeapon, false);
        return thing;
    }

    private Vector2 Hand(Flight flight)
    {
        var figure = _caster.Figure;
        return _view.SlotController.Object.FromScreen(flight.From is { } place ? figure.ScreenPlaceOf(place) : figure.ScreenPlaceOf(Bone.Weapon));
    }
}
