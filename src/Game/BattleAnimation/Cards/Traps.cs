using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>
/// What a fighter has laid before the other side: one thing for each such status of his. When one ends because somebody has trodden on it,
/// the nearest flies up under him.
/// </summary>
internal sealed class Traps(GameplayCharacter owner) : Component
{
    private const double Goes = 0.3, Moves = 0.35;

    // From one to the next, so that each can be seen and counted.
    private const float Room = 64;

    private const float Before = 45;

    /// <summary>Beside the ring of a fighter.</summary>
    private const float RingSize = 0.42f;

    private readonly List<(SceneObject Thing, StatusType Status, CardData? Card)> _lying = [];
    private int _standing;

    /// <summary>They belong to the board: whoever falls leaves them there, and they still go off.</summary>
    public static Traps Of(GameplayCharacter owner)
    {
        var board = owner.View.SlotController.Object;
        return board.All<Traps>().FirstOrDefault(one => one.IsOf(owner)) ?? board.Add(new Traps(owner));
    }

    /// <summary>Somebody has trodden on one: it goes off, and that is a deed of its own.</summary>
    public static bool IsSprung(Change change) => change is StatusChange { StatusType: StatusType.Trap, RemoveStatus: true } && change.SubChanges.Any(static below => below is DamageChange);

    /// <summary>Whether a thing is one of them.</summary>
    public bool Has(SceneObject thing) => _lying.Exists(trap => trap.Thing == thing);

    /// <summary>Where one lies that is meant for a slot of the other side: before the feet of whoever stands there, and beside any that lie there already.</summary>
    public Vector2 FindRoom(CharacterSlot slot)
    {
        var place = BeforeFeet(owner, slot);
        while (_lying.Exists(trap => Vector2.Distance(trap.Thing.Position, place) < Room / 2)) place.X += owner.Slot.IsPlayerSlot ? Room : -Room;
        return place;
    }

    /// <summary>What lies there for a while lies where everybody sees it.</summary>
    public static Vector2 BeforeFeet(GameplayCharacter owner, CharacterSlot slot) => owner.View.PlaceOf(slot.Object) - new Vector2(owner.Slot.IsPlayerSlot ? Before : -Before, 0);

    /// <summary>Puts one down without its flight.</summary>
    public void Lay(Flight flight, CardData card)
    {
        if (owner.View.SlotController.GetCharacterSlot(flight.Slot ?? 1, !owner.Slot.IsPlayerSlot) is not { } slot) return;
        var thing = new SceneObject(flight.Thing!, owner.View.SlotController.Object) { Position = FindRoom(slot), Scale = new Vector2(owner.Slot.IsPlayerSlot ? flight.Size : -flight.Size, flight.Size) };
        thing.Add(new Prop { Art = flight.Thing! });
        Lay(thing, flight.Lies!.Value, card);
    }

    /// <summary>Takes over a thing that has landed.</summary>
    /// <param name="card">The one with which he laid it.</param>
    public void Lay(SceneObject thing, StatusType status, CardData? card)
    {
        // From now on fighters walk over it.
        thing.PutOn(BattleLayer.Markers, Missile.InTheAir);
        // One sees whose it is, as with everybody who stands there.
        var ring = new SceneObject("whose", thing) { Scale = new Vector2(RingSize) };
        ring.Add(new Prop { Art = owner.Slot.IsPlayerSlot ? "places/effects/marker-own" : "places/effects/marker-enemy" });
        ring.PutOn(BattleLayer.Markers, Missile.InTheAir - 1);
        _lying.Add((thing, status, card));
        // Where it has landed perhaps nobody stands.
        _standing = 0;
    }

    protected override void Created() => owner.OnStatusChanged += OnStatusChanged;

    protected override void LateUpdate()
    {
        if (_lying.Count == 0) return;
        // They are its owner's work as long as his turn lasts; later they would look as if they had just been thrown.
        if (owner.IsAside)
            foreach (var (thing, _, _) in _lying) thing.Get<Prop>()!.Light = GameplayCharacter.Dusk;
        var standing = 0;
        foreach (var one in owner.View.Characters)
            if (IsMeant(one)) standing++;
        if (standing != _standing) Gather();
        _standing = standing;
    }

    private bool IsOf(GameplayCharacter one) => one == owner;

    private bool IsMeant(GameplayCharacter one) => one is { IsDead: false, Ready: true } && one.OwnerId != owner.OwnerId;

    // Before somebody who has fallen they would wait for nobody: they slide to those who still stand.
    private void Gather()
    {
        var slots = owner.View.SlotController.SlotsOf(isPlayer: !owner.Slot.IsPlayerSlot)
            .Select(slot => (Place: BeforeFeet(owner, slot), IsTaken: owner.View.Characters.Exists(one => one.Slot == slot && IsMeant(one)))).ToArray();
        if (!Array.Exists(slots, static slot => slot.IsTaken)) return;
        var lies = _lying.ConvertAll(static trap => trap.Thing.Position);
        for (var i = 0; i < lies.Count; i++)
        {
            var from = lies[i];
            if (slots.MinBy(WayTo).IsTaken) continue;
            var to = slots.Where(static slot => slot.IsTaken).MinBy(WayTo).Place;
            lies.RemoveAt(i);
            while (lies.Exists(place => Vector2.Distance(place, to) < Room / 2)) to.X += owner.Slot.IsPlayerSlot ? Room : -Room;
            lies.Insert(i, to);
            _lying[i].Thing.Tween((one, left) => one.Position = Vector2.Lerp(to, from, left), 1, 0, Moves, Ease.QuadOut, Clock.Game);

            float WayTo((Vector2 Place, bool IsTaken) slot) => Vector2.Distance(slot.Place, from);
        }
    }

    protected override void Destroyed() => _lying.ForEach(static trap => trap.Thing.Destroy());

    private void OnStatusChanged(StatusChange status)
    {
        if (!status.RemoveStatus || !_lying.Exists(trap => trap.Status == status.StatusType)) return;
        var struck = status.GetSubChangesOfType<DamageChange>(recursive: false).Select(hit => owner.View.GetCharacter(hit.TargetId)).FirstOrDefault();
        if (struck != null) Spring(struck);
        // Whatever took them away, none lies there without its status.
        if (status.Entries is { } left) Clear(_lying.Count - left.Length);
        else if (struck is null) Clear(1);
    }

    /// <summary>With which card the one was laid on which somebody treads.</summary>
    public CardData? FindCard(GameplayCharacter struck) => _lying.Count > 0 ? FindNearest(struck).Card : null;

    private (SceneObject Thing, StatusType Status, CardData? Card) FindNearest(GameplayCharacter struck)
    {
        var feet = owner.View.PlaceOf(struck.Slot.Object);
        return _lying.MinBy(trap => Vector2.Distance(trap.Thing.Position, feet));
    }

    private void Spring(GameplayCharacter struck)
    {
        var (feet, nearest) = (owner.View.PlaceOf(struck.Slot.Object), FindNearest(struck));
        _lying.Remove(nearest);
        nearest.Thing.Destroy();
        owner.View.ShowEffect("rocket-blast", feet, feet, struck.Layer + Effect.AboveBody, fromRight: struck.Slot.IsPlayerSlot);
        Spectacle.PlaySound("explosion", struck.AimTrans);
        struck.Hud.Explain(StatusCollection.GetMetadata(nearest.Status)!.Title, owner.Stage.Views.Style.HueOf("pomegranate.light"), isLong: true);
    }

    // The newest first.
    private void Clear(int count)
    {
        for (; count > 0 && _lying.Count > 0; count--)
        {
            var thing = _lying[^1].Thing;
            _lying.RemoveAt(_lying.Count - 1);
            thing.Tween(static (one, left) =>
            {
                one.Opacity = left;
                if (left == 0) one.Destroy();
            }, 1, 0, Goes, Ease.Line, Clock.Game);
        }
    }
}
