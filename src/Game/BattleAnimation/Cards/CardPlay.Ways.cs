using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using SkiaSharp;

namespace Cowbell.Game.BattleAnimation.Cards;

// His way to whoever he hits, and back.
internal sealed partial class CardPlay
{
    /// <summary>From the feet of somebody to those of whoever strikes him, in a fighter's units: so far that one sees both. Whoever takes hold of him stands nearer.</summary>
    private const float Reach = 410, Grip = 330;

    /// <summary>Nearer than this is whoever has come to strike.</summary>
    private const float AtHand = 480;

    /// <summary>How far he runs beyond the last one.</summary>
    private const float Beyond = 250;

    /// <summary>Half of what he needs to be seen whole there, snout and tail.</summary>
    private const float Wide = 230;

    // Half a digit on the screen; the thick of a fighter, and the upper edge of his bars, in his own units.
    private const float Digit = 45, HalfWidth = 130, Height = 400, BarHeight = 620;

    /// <summary>So far below a striker's feet lies what would look like a number of his own.</summary>
    private const float AtFeet = 65;

    /// <summary>Below somebody's own layer lies the light that makes him stand out, and below that whoever made room.</summary>
    private const int BelowLight = 3;

    /// <summary>From this share of his way on he is there.</summary>
    private const float Arrived = 0.97f;

    private const double DashTime = 0.13, AimTime = 0.1;
    private const float AimedAt = 0.6f;

    private SceneObject? _goal;
    private GameplayCharacter? _opponent;
    private Tween? _dash;
    private readonly List<(Effect Effect, long Since)> _bursts = [];

    private bool FromRight => !_caster.Slot.IsPlayerSlot;

    private float Direction => FromRight ? -1 : 1;

    private GameplayCharacter? FirstTarget =>
        _view.GetCharacter(_hits.Length > 0 ? _hits[0].TargetId : (_change as PlayCardChange)?.TargetId ?? _caster.CharacterId);

    /// <summary>Where his motion takes him; his own place where it takes him nowhere.</summary>
    private SceneObject FindGoal()
    {
        if (_motion.Goes == Course.ToTarget && FirstTarget is { } target && target != _caster) return HasCome(target) ? _caster.Slot.Object : StandBefore(target);
        return _motion.Goes == Course.ThroughRow && _hits.Length > 0 ? RunPastAll() : _caster.Slot.Object;
    }

    // Whoever strikes back at somebody who still stands before him needn't go anywhere: else the two would change places, and nobody knew who is hit.
    private bool HasCome(GameplayCharacter target) =>
        target is { Acts: true, Figure.Actor.Way: > 0.9f } && Vector2.Distance(_view.PlaceOf(target.AimTrans), _view.PlaceOf(_caster.AimTrans)) < AtHand * _caster.Slot.Object.Scale.Y;

    private SceneObject StandBefore(GameplayCharacter target)
    {
        _goal?.Destroy();
        _opponent = target;
        // One blow may hit several: he stands before them all.
        var slot = target.Slot.Object;
        var ahead = StruckWith(target).Max(one => (slot.Position.X - one.Slot.Object.Position.X) * Direction) / slot.Scale.X;
        return _goal = new SceneObject("goal", slot) { Position = new Vector2(-(ahead + (_motion.Steps.Any(static step => step.Forces != null) ? Grip : Reach)) * Direction, 0) };
    }

    /// <summary>Each blow is for one, and they come one after the other.</summary>
    private bool StrikesInTurn => _motion.Steps.Any(static step => step.Hit > 0);

    /// <summary>Everybody whom the same blow hits as him, and he.</summary>
    private IEnumerable<GameplayCharacter> StruckWith(GameplayCharacter target) =>
        StrikesInTurn ? [target] : _meant.Where(one => one.OwnerId != _caster.OwnerId && Array.Exists(_hits, hit => hit.TargetId == one.CharacterId)).Append(target);

    private SceneObject RunPastAll()
    {
        var victims = TouchedBy(_hits).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToArray();
        _opponent = victims.MaxBy(static one => one.Slot.CharacterLayer)!;
        var slots = victims.Select(static one => one.Slot.Object).ToArray();
        var scale = slots.Average(static slot => slot.Scale.Y);
        var last = slots.MaxBy(slot => slot.Position.X * Direction)!.Position.X;
        // Where there is no room behind the last one, he stops before him: beyond the edge nobody would see who strikes.
        var (left, right) = _view.SlotController.InSight;
        var beyond = last + Beyond * scale * Direction;
        last = beyond - Wide * scale > left && beyond + Wide * scale < right ? beyond : last - Reach * scale * Direction;
        return _goal = new SceneObject("goal", _view.SlotController.Object)
        {
            Position = new Vector2(last, slots.Max(static slot => slot.Position.Y)), Scale = new Vector2(scale),
        };
    }

    // Away from home he is drawn above everybody whom he strikes: one has to see first who it is.
    private void StepForward()
    {
        if (_opponent is null) return;
        // That he answers would lie over whom he strikes.
        if (_change.Parent is CounterAttackChange) _caster.Hud.Hush(DashTime);
        _caster.Object.PutOn(BattleLayer.Fighters, StruckWith(_opponent).Max(static one => one.Slot.CharacterLayer) + 1);
        LetWait(_opponent);
        MakeRoom(_opponent, Body(FeetOf(_opponent), _opponent), Body(_view.PlaceOf(_goal!), _opponent));
    }

    /// <summary>Whoever stands before a body is drawn behind it, unless the card hits him at the same time, and nobody's bars lie over it but those of one.</summary>
    private void MakeRoom(GameplayCharacter whose, params ReadOnlySpan<SKRect> bodies)
    {
        foreach (var one in _view.Characters)
        {
            var (own, bars) = (Body(StandOf(one), one), BarsOf(one));
            (one.Behind, one.BarsInTheWay) = (null, false);
            if (one == whose || one == _caster) continue;
            var isMeant = _meant.Contains(one);
            var isPassed = _motion.Goes == Course.ThroughRow && isMeant;
            // Whoever goes from one to the next hits them one by one.
            var isHit = isMeant && _motion.Goes != Course.ToTarget;
            foreach (var body in bodies)
            {
                if (!isHit && one.Layer > _caster.Layer && own.IntersectsWith(body)) one.Behind = whose.Layer - BelowLight;
                one.BarsInTheWay |= !isPassed && SKRect.Inflate(body, 40, 0).IntersectsWith(bars);
            }
        }
    }

    /// <summary>Over whoever is meant lie no bars of those who aren't, from the first moment, also when something is thrown at him.</summary>
    private void Uncover()
    {
        foreach (var one in _view.Characters)
            foreach (var target in _meant)
                one.BarsInTheWay |= one.IsAside && one.Slot.CharacterLayer > target.Slot.CharacterLayer && BarsOf(one).IntersectsWith(Body(FeetOf(target), target));
    }

    // With the icons that stand on them.
    private static SKRect BarsOf(GameplayCharacter whose)
    {
        var feet = StandOf(whose);
        return SKRect.Create(feet.X - 70, feet.Y - BarHeight * whose.Slot.Object.Scale.Y - 50, 140, 110);
    }

    private static SKRect Body(Vector2 feet, GameplayCharacter whose)
    {
        var scale = whose.Slot.Object.Scale.Y;
        return new SKRect(feet.X - HalfWidth * scale, feet.Y - Height * scale, feet.X + HalfWidth * scale, feet.Y);
    }

    private void StepBack()
    {
        foreach (var one in _meant) one.IsInDanger = one.IsHelped = one.Waits = one.IsRead = false;
        // Whoever strikes back at him meanwhile has made room for himself. Bars come back with the next turn: until then one sees whom he has hit.
        if (!_view.Characters.Exists(one => one.Acts && one != _caster)) foreach (var one in _view.Characters) one.Behind = null;
        _opponent = null;
        _goal?.Destroy();
        if (_caster.Alive()) _caster.SetDefaultLayer();
    }

    // From one blow to the next he jumps over to whoever gets it.
    private async Task GoOnToNext(CardStep step)
    {
        if (_motion.Goes != Course.ToTarget) return;
        // A blow is read until the next one lands.
        foreach (var one in _meant) one.IsRead = one is { Waits: true, IsInDanger: false };
        var next = _motion.Steps.SkipWhile(one => one != step).Skip(1).FirstOrDefault(one => GetDamage(one.Hit ?? 0) != null);
        if (next is null || _view.GetCharacter(GetDamage(next.Hit ?? 0)!.TargetId) is not { } target || target == _opponent) return;
        await Approach(next, DashTime);
        // What he said would hang over the last one's number.
        DialogController.TryGetInstance?.Hush();
        // Whoever was hit steps back behind the next one, and what burst behind him would lie before him.
        foreach (var (burst, since) in _bursts)
        {
            if (burst.Since != since) continue;
            burst.FadeOut(DashTime / 2);
            burst.PutBehind();
        }
        _bursts.Clear();
        var actor = _caster.Figure.Actor;
        var from = actor.Away;
        _caster.AnimationController.SetTarget(StandBefore(target));
        var to = actor.Away;
        actor.Away = from;
        StepForward();
        // Nor would the number itself stay readable where he stands now, and at his feet one would take it for his.
        var own = SKRect.Inflate(Body(_view.PlaceOf(_goal!), target), Digit, Digit);
        own.Bottom += AtFeet;
        foreach (var one in _meant)
            if (one != target && own.Contains(FeetOf(one).X, FeetOf(one).Y)) one.Hud.Hush(DashTime);
        _dash?.Stop();
        _dash = _caster.Tween((_, u) => actor.Away = Spot.Between(from, to, u), 0, 1, DashTime, Ease.QuadInOut, Clock.Game);
    }

    // Drawn towards him as the blow comes, let go after it.
    private async Task Aim(Bone bone)
    {
        var figure = _caster.Figure;
        (figure.PulledBy, figure.PulledBone) = (FirstTarget?.AimTrans, bone);
        try
        {
            await Approach(_motion.Steps[0], AimTime);
            await Pull(0, AimedAt, AimTime);
            await Clock.Game.Delay(AimTime, _playing);
            await Pull(AimedAt, 0, 2 * AimTime);
        }
        finally { figure.PulledBy = null; }

        Task Pull(float from, float to, double seconds) =>
            figure.Tween(static (one, weight) => one.PullWeight = weight, from, to, seconds, Ease.QuadOut, Clock.Game).With(_playing);
    }

    // Whoever runs through a row hits each as he passes, whatever the frame rate.
    private async Task DamageAll(CardStep step)
    {
        var waiting = TouchedBy(_hits).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToList();
        var figure = _caster.Figure;
        while (waiting.Count > 0)
        {
            await Frames.After(FrameStage.Motions, _playing);
            if (figure.Actor.Way == 0) continue;
            var feet = _view.SlotController.Object.FromScreen(Vector2.Transform(figure.Actor.Here.Feet, figure.Object.ToScreen));
            var front = feet.X + Reach / 3 * _caster.Slot.Object.Scale.Y * Direction;
            // Before whoever has no room behind him he stops, and that is his blow.
            var arrives = figure.Actor.Way > Arrived;
            foreach (var passed in waiting.FindAll(one => arrives || (front - one.Slot.Object.Position.X) * Direction >= 0))
            {
                waiting.Remove(passed);
                PlayImpact(step, _hits.Where(hit => hit.TargetId == passed.CharacterId));
            }
        }
    }
}
