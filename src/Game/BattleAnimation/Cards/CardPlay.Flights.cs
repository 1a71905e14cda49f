using System.Numerics;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

// What leaves his hand, and how it gets to whoever it is meant for.
internal sealed partial class CardPlay
{
    /// <summary>How high above the ground things land on somebody, and how far before him or over him what misses.</summary>
    private const float ChestHeight = 110, Short = 90, OverHead = 130;

    private void PlayThrow(CardStep step, Flight flight, Change[] changes)
    {
        if (flight.Turns > 0) Spectacle.PlaySound("throw", _caster.AimTrans);
        var targets = TouchedBy(changes).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToArray();
        if (flight.Slot is { } number && (step.Hit is null || targets.Length == 0) && _view.SlotController.GetCharacterSlot(number, FromRight) is { } slot)
            // What lies there for a while lies before his feet, where everybody sees it.
            _flights.Add(Fly(step, flight, changes, () => _view.PlaceOf(slot.Object) - new Vector2(flight.Fuse > 0 ? Short / 2 * Direction : 0, 0), height: 0));
        else if (targets.Length > 0)
            foreach (var (target, his) in SpreadThrows(flight, changes, targets)) _flights.Add(Fly(step, flight, his, () => BodyOf(target)));
        // With nobody to hit it flies all the same, and falls short of whoever he looks at.
        else if (!flight.Each && FirstTarget is { } one && _view.SlotController.GetCharacterSlot(one.Slot.Id, FromRight) is { } facing)
            _flights.Add(Fly(step, flight, changes, () => _view.PlaceOf(facing.Object) - new Vector2(Short * Direction, 0), height: 0));
    }

    /// <summary>Who gets one of the things that fly, and what it brings: everything for him, and for those nearest to him who get none.</summary>
    private IEnumerable<(GameplayCharacter, Change[])> SpreadThrows(Flight flight, Change[] changes, GameplayCharacter[] targets)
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

    /// <param name="height">Of the goal above the ground.</param>
    private async Task Fly(CardStep step, Flight flight, Change[] changes, Func<Vector2> goal, float height = ChestHeight)
    {
        var landing = Clock.Game.Now + Clock.Ticks(flight.Duration + flight.Fuse);
        Forestall(changes, lead => Clock.Game.Until(landing - Clock.Ticks(lead), _view.Lifetime).AsTask()).Go();
        var hits = changes.OfType<DamageChange>().ToArray();
        var isMissed = hits.Length > 0 && Array.TrueForAll(hits, static hit => hit.IsDodged);
        // Nothing follows somebody who ducks: it goes over him.
        if (isMissed && goal() is var aimed) goal = () => aimed - new Vector2(0, step.Burst is null ? OverHead : 0);
        if (flight.Effect is { } ray) _view.ShowEffect(ray, _caster.PlaceOf(flight.From ?? ThrownWeapon.Own), FeetOf(_caster), ThrownWeapon.InTheAir, FromRight, goal());
        var weapon = flight.Thing is null ? null : new ThrownWeapon(_caster, flight, _hand);
        try
        {
            if (weapon is null) await Clock.Game.Delay(flight.Duration, _view.Lifetime);
            else await weapon.Fly(goal);
            if (flight.Fuse > 0) await Clock.Game.Delay(flight.Fuse, _view.Lifetime);
            var place = goal();
            if (step.Burst != null) _view.ShowEffect(step.Burst, place, place + new Vector2(0, height), ThrownWeapon.InTheAir, FromRight);
            if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, weapon?.Object ?? _caster.AimTrans);
            PlayImpact(step, changes);
            if (weapon is null) return;
            if (flight.Back) await Return(weapon, flight);
            else if (isMissed && step.Burst is null) await weapon.FlyOn();
            else if (flight.Sticks > 0)
            {
                weapon.Stick(goal).Go();
                weapon = null;
            }
        }
        finally { weapon?.Hide(); }
    }

    private async Task Return(ThrownWeapon weapon, Flight flight)
    {
        if (flight.ImpactPause > 0) await Clock.Game.Delay(flight.ImpactPause, _view.Lifetime);
        Spectacle.PlaySound("throw", weapon.Object);
        await weapon.FlyBack();
        if (flight.CatchSound is { } caught) Spectacle.PlaySound(caught, _caster.AimTrans);
    }

    // A body that has faded away has no middle any more.
    private Vector2 BodyOf(GameplayCharacter character) =>
        character.IsDead ? _view.PlaceOf(character.Slot.Object) - new Vector2(0, 60) : _view.PlaceOf(character.AimTrans);
}
