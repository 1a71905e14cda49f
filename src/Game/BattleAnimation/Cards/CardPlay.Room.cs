using System.Numerics;
using Cowbell.Game.BattleAnimation.Changes;
using Cowbell.Game.BattleView.Characters;
using SkiaSharp;

namespace Cowbell.Game.BattleAnimation.Cards;

// Whoever is struck stands free: one has to see who it is, and by whom, among fourteen who stand close together.
internal sealed partial class CardPlay
{
    /// <summary>In a fighter's units: half of somebody with raised arms, and how far a heavy blow or a fall throws him back.</summary>
    private const float Elbow = 160, Thrown = 450;

    /// <summary>Somebody steps aside by so many of these, also in a fighter's units, towards the player or away from him.</summary>
    private const float Stride = 45;
    private const int Sideways = 9, Nearer = 7, Farther = -2;

    /// <summary>So far before the front row there is still room.</summary>
    private const float BeforeFront = 40;

    /// <summary>From the top of somebody's head to the middle of his bars.</summary>
    private const float ToBars = 45;

    /// <summary>He goes one unit to cover so much less of the place where somebody may fall, and of whoever stands there so much less.</summary>
    private const float Worth = 25, WorthOfBody = 8;

    /// <summary>A step towards his opponents counts like so many others.</summary>
    private const float Inwards = 4;

    /// <summary>Where somebody stands who may have made room.</summary>
    private static Vector2 StandOf(GameplayCharacter one) => one.Slot.Object.Position + (one.IsAside || one.Waits ? one.MakesRoom * one.Slot.Object.Scale.Y : Vector2.Zero);

    private void ClearStage()
    {
        var stage = new List<(SKRect Place, float Worth)>();
        foreach (var foe in _meant)
            if (foe.OwnerId != _caster.OwnerId) TakePlace(stage, foe);
        var front = Front;
        foreach (var one in _view.Characters) one.MakesRoom = stage.Count > 0 && one is { IsAside: true, IsDead: false } ? FindRoom(one, stage, front) : default;
    }

    private float Front => _view.SlotController.SlotsOf(isPlayer: true).Max(static slot => slot.Object.Position.Y);

    /// <summary>Of several who are struck in turn the others hide neither this one nor whoever strikes.</summary>
    private void LetWait(GameplayCharacter struck)
    {
        if (!StrikesInTurn || _meant.Count < 2) return;
        var (stage, front) = (new List<(SKRect Place, float Worth)>(), Front);
        TakePlace(stage, struck);
        // Whoever has had his blow makes room once for all that follow, and lies there if he has fallen: between two of them he would cross whoever strikes.
        var rest = new List<(SKRect Place, float Worth)>(stage);
        foreach (var one in _meant)
            if (one != struck && one.IsInDanger) TakePlace(rest, one);
        foreach (var one in _meant)
        {
            if (one != struck && one is { Waits: true, IsInDanger: false } && one.MakesRoom != default) continue;
            one.Waits = one != struck && !one.IsDead;
            one.MakesRoom = one.Waits ? FindRoom(one, one.IsInDanger ? stage : rest, front) : default;
        }
    }

    // For himself, for his way if he is thrown back, and for whoever comes to him.
    private void TakePlace(List<(SKRect Place, float Worth)> stage, GameplayCharacter foe)
    {
        var scale = foe.Slot.Object.Scale.Y;
        var feet = FeetOf(foe);
        // Whoever is struck back at stands before his own victim.
        if (foe.Figure.Actor.Way > Arrived) feet = new Vector2(_view.PlaceOf(foe.AimTrans).X, FeetOf(_caster).Y);
        var isThrown = Array.Exists(_hits, hit => hit.TargetId == foe.CharacterId && (Kills([hit]) || DamageAnimation.IsHeavy(foe, hit)));
        stage.Add((Around(feet.X, Elbow), WorthOfBody));
        if (isThrown) stage.Add((Around(feet.X + (Elbow + Thrown) / 2 * scale * Direction, (Thrown - Elbow) / 2), Worth));
        if (_motion.Goes != Course.ToTarget) return;
        stage.Add((Around(feet.X - Reach * scale * Direction, Elbow), Worth));

        SKRect Around(float x, float half) => new(x - half * scale, feet.Y - Height * scale, x + half * scale, feet.Y);
    }

    /// <summary>How far somebody steps aside so that he covers least of the stage, in his own units. He stays in sight, and above the hand.</summary>
    private Vector2 FindRoom(GameplayCharacter one, List<(SKRect Place, float Worth)> stage, float front)
    {
        var (feet, scale, (left, right)) = (one.Slot.Object.Position, one.Slot.Object.Scale.Y, _view.SlotController.InSight);
        var ahead = one.Slot.IsPlayerSlot ? 1 : -1;
        var (best, least) = (Vector2.Zero, CostOf(Vector2.Zero));
        for (var y = Farther; y <= Nearer; y++)
            for (var x = -Sideways; x <= Sideways; x++)
            {
                var way = new Vector2(x, y) * Stride;
                var place = feet + way * scale;
                if (y > 0 && place.Y > front + BeforeFront * scale || x != 0 && (place.X - Wide * scale < left || place.X + Wide * scale > right)) continue;
                if (CostOf(way) is var cost && cost < least) (best, least) = (way, cost);
            }
        return best;

        float CostOf(Vector2 way)
        {
            var body = Body(feet + way * scale, one);
            body.Top = Math.Min(body.Top, body.Bottom + (one.Bars.Object.Position.Y + ToBars) * scale);
            var cost = way.Length() * (way.X * ahead > 0 ? Inwards : 1);
            foreach (var (part, worth) in stage) cost += Cover(part) / worth;
            // Before an opponent of his he would look as if he had come to strike him.
            foreach (var other in _view.Characters)
                if (other is { IsDead: false, Acts: false } && other.OwnerId != one.OwnerId) cost += Cover(ReachOf(other)) / Worth;
            return cost;

            // He, and as far before him as somebody stands who strikes him.
            SKRect ReachOf(GameplayCharacter other)
            {
                var (body, reach) = (Body(StandOf(other), other), (AtHand - 2 * HalfWidth) * other.Slot.Object.Scale.Y);
                return ahead < 0 ? body with { Right = body.Right + reach } : body with { Left = body.Left - reach };
            }

            float Cover(SKRect part) => SKRect.Intersect(part, body) is { IsEmpty: false } covered ? covered.Width * covered.Height / (scale * scale) : 0;
        }
    }
}
