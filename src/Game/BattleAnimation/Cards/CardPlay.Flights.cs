using System.Numerics;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

// What leaves him, and how it gets to whoever it is meant for.
internal sealed partial class CardPlay
{
    /// <summary>Where things land whose goal is no body.</summary>
    private const string Ground = "ground";

    /// <summary>How high above the ground things land on somebody, and how far before him or over him what misses.</summary>
    private const float ChestHeight = 110, Short = 90, OverHead = 130;

    /// <summary>Where something arrives, and what it brings there.</summary>
    /// <param name="Height">Of the goal above the ground.</param>
    /// <param name="Layer">Of whoever may stand there, if it isn't meant for one alone: what bursts there shan't hide him.</param>
    private sealed record Stop(Change[] Changes, Func<Vector2> Goal, float Height, GameplayCharacter? Victim = null, int Layer = Missile.InTheAir - Effect.AboveBody);

    private void PlayThrow(CardStep step, Flight flight, Change[] changes)
    {
        if (flight.Turns > 0 && flight.Thing != null) Spectacle.PlaySound("throw", _caster.AimTrans);
        var targets = TouchedBy(changes).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToArray();
        if (flight.To == Missile.Sky)
            _flights.Add(Fly(step, flight, new Stop(changes, () => new Vector2(_caster.PlaceOf(flight.From!).X, _view.SlotController.FightView.Top), 0)));
        else if (flight.Slot is { } number && (step.Hit is null || targets.Length == 0) && _view.SlotController.GetCharacterSlot(number, FromRight) is { } slot)
        {
            var place = flight.Lies != null ? Traps.Of(_caster).FindRoom(slot) : flight.Fuse > 0 ? Traps.BeforeFeet(_caster, slot) : _view.PlaceOf(slot.Object);
            _flights.Add(Fly(step, flight, new Stop(changes, () => place, 0, Layer: slot.CharacterLayer)));
        }
        else if (targets.Length > 0)
        {
            var stops = SpreadThrows(flight, changes, targets).Select(his => MakeStop(step, flight, his.Target, his.Changes));
            if (flight.Chain > 0) _flights.Add(Fly(step, flight, FindWay(stops)));
            else foreach (var stop in stops) _flights.Add(Fly(step, flight, stop));
        }
        // With nobody to hit it flies all the same: the second thing to where somebody could stand, the first falls short of whoever he looks at.
        else if ((!flight.Each || _hits.Length > 0) && flight.Chain == 0 && FirstTarget is { } one && _view.SlotController.GetCharacterSlot(one.Slot.Id + (step.Hit > 1 ? 1 : 0), FromRight) is { } facing)
            _flights.Add(Fly(step, flight, new Stop(changes, () => _view.PlaceOf(facing.Object) - new Vector2(step.Hit > 1 ? 0 : Short * Direction, 0), 0)));
    }

    /// <summary>Who gets one of the things that fly, and what it brings: everything for him, and for those nearest to him who get none.</summary>
    private IEnumerable<(GameplayCharacter Target, Change[] Changes)> SpreadThrows(Flight flight, Change[] changes, GameplayCharacter[] targets)
    {
        if (!flight.Each && flight.Chain == 0) return [(targets[0], changes)];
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

    private Stop MakeStop(CardStep step, Flight flight, GameplayCharacter target, Change[] changes)
    {
        // Nothing follows somebody who ducks: it goes over him, and what strikes the ground strikes before his feet.
        var isMissed = IsMissed(changes);
        if (flight.To == Ground) return new Stop(changes, () => _view.PlaceOf(target.Slot.Object) - new Vector2(isMissed ? Short * Direction : 0, 0), 0, target);
        if (isMissed && BodyOf(target) is var body) return new Stop(changes, () => body - new Vector2(0, step.Burst is null ? OverHead : 0), ChestHeight, target);
        var beside = flight.Beside * new Vector2(Direction, 1);
        return new Stop(changes, () => (flight.To is { } part && !target.IsDead ? target.PlaceOf(part) : BodyOf(target)) + beside, ChestHeight, target);
    }

    // From the first to whoever is nearest, and so on.
    private static Stop[] FindWay(IEnumerable<Stop> stops)
    {
        var left = stops.ToList();
        var way = new Stop[left.Count];
        for (var i = 0; i < way.Length; i++)
        {
            way[i] = i == 0 ? left[0] : left.MinBy(stop => Vector2.Distance(stop.Goal(), way[i - 1].Goal()))!;
            left.Remove(way[i]);
        }
        return way;
    }

    private async Task Fly(CardStep step, Flight flight, params Stop[] stops)
    {
        var landing = Clock.Game.Now;
        var times = new float[stops.Length];
        for (var i = 0; i < stops.Length; i++)
        {
            times[i] = i > 0 ? flight.Chain : flight.Speed > 0 ? Math.Max(flight.Duration, Vector2.Distance(_caster.PlaceOf(flight.From ?? ThrownWeapon.Own), stops[i].Goal()) / flight.Speed) : flight.Duration;
            landing += Clock.Ticks(times[i] + flight.Fuse);
            var moment = landing;
            Forestall(stops[i].Changes, lead => Clock.Game.Until(moment - Clock.Ticks(lead), _view.Lifetime).AsTask()).Go();
        }

        // Nothing sticks in somebody who falls.
        var missile = Launch(Kills(stops[^1].Changes) ? flight with { Sticks = 0 } : flight, stops[0].Victim);
        try
        {
            for (var i = 0; i < stops.Length; i++)
            {
                await missile.Fly(stops[i].Goal, times[i]);
                if (flight.Fuse > 0) await Clock.Game.Delay(flight.Fuse, _view.Lifetime);
                Land(step, stops[i]);
            }
            var last = stops[^1];
            var wayBack = flight.Caught is { } marker ? await AwaitCatch(marker) : flight.Duration;
            await missile.End(last.Goal, step.Burst is null && IsMissed(last.Changes), wayBack);
        }
        finally
        {
            missile.Hide();
            // Whatever happened to it, nobody waits for it any longer.
            if (flight.Caught != null) GoOn();
        }
    }

    private Missile Launch(Flight flight, GameplayCharacter? victim)
    {
        if (flight.Bolt != null) return new Lightning(_caster, flight);
        // A trap that didn't come to be isn't seen for long.
        if (flight.Lies is { } status && !GetsStatus(status)) flight = flight with { Lies = null, Sticks = 0.5f };
        return flight.Limb is null ? new ThrownWeapon(_caster, flight, _hand) : new ReachingLimb(_caster, flight, victim);
    }

    private void Land(CardStep step, Stop stop)
    {
        var place = stop.Goal();
        // What reached nobody is seen to land all the same.
        if ((step.Burst ?? (stop.Victim is null && step.Flight?.To != Missile.Sky ? "dust" : null)) is { } burst)
            _view.ShowEffect(burst, place, place + new Vector2(0, stop.Height), (stop.Victim?.Layer ?? stop.Layer) + Effect.AboveBody, FromRight);
        if (step.BurstSound is { } sound) Spectacle.PlaySound(sound, stop.Victim?.AimTrans ?? _caster.AimTrans);
        PlayImpact(step, stop.Changes);
    }

    private static bool Kills(IEnumerable<Change> changes) => changes.OfType<DamageChange>().Any(static hit => hit.GetSubChangesOfType<DestroyChange>(recursive: false).Any());

    private static bool IsMissed(Change[] changes)
    {
        var hits = changes.OfType<DamageChange>().ToArray();
        return hits.Length > 0 && Array.TrueForAll(hits, static hit => hit.IsDodged);
    }

    // A body that has faded away has no middle any more.
    private Vector2 BodyOf(GameplayCharacter character) =>
        character.IsDead ? _view.PlaceOf(character.Slot.Object) - new Vector2(0, 60) : _view.PlaceOf(character.AimTrans);
}
