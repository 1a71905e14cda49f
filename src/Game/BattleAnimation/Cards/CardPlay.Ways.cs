using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

// His way to whoever he hits, and back.
internal sealed partial class CardPlay
{
    /// <summary>From the feet of somebody to those of whoever strikes him, in a fighter's units.</summary>
    private const float Reach = 330;

    /// <summary>How far he runs beyond the last one.</summary>
    private const float Beyond = 250;

    private const double DashTime = 0.13;

    private SceneObject? _goal;

    private float Direction => FromRight ? -1 : 1;

    private GameplayCharacter? FirstTarget =>
        _view.GetCharacter(_hits.Length > 0 ? _hits[0].TargetId : (_change as PlayCardChange)?.TargetId ?? _caster.CharacterId);

    /// <summary>Where his motion takes him; his own place where it takes him nowhere.</summary>
    private SceneObject FindGoal()
    {
        if (_motion.Goes == Course.ToTarget && FirstTarget is { } target && target != _caster) return StandBefore(target);
        return _motion.Goes == Course.ThroughRow && _hits.Length > 0 ? StandBehindAll() : _caster.Slot.Object;
    }

    private SceneObject StandBefore(GameplayCharacter target)
    {
        _goal?.Destroy();
        return _goal = new SceneObject("goal", target.Slot.Object) { Position = new Vector2(-Reach * Direction, 0) };
    }

    private SceneObject StandBehindAll()
    {
        var slots = TouchedBy(_hits).Select(_view.GetCharacter).OfType<GameplayCharacter>().Select(static one => one.Slot.Object).ToArray();
        var scale = slots.Average(static slot => slot.Scale.Y);
        var last = slots.MaxBy(slot => slot.Position.X * Direction)!.Position.X + Beyond * scale * Direction;
        return _goal = new SceneObject("goal", _view.SlotController.Object)
        {
            Position = new Vector2(last, slots.Average(static slot => slot.Position.Y)), Scale = new Vector2(scale),
        };
    }

    // Away from home he is drawn just above whoever he strikes.
    private void StepForward()
    {
        var layer = _motion.Goes == Course.ThroughRow ? TouchedBy(_hits).Max(id => _view.GetCharacter(id)?.Slot.CharacterLayer ?? 0) : FirstTarget?.Slot.CharacterLayer ?? 0;
        if (_caster.Figure.Actor.Species[_motion.Motion].Markers.Count > 0) _caster.Object.PutOn(BattleLayer.Fighters, layer + 1);
    }

    private void StepBack()
    {
        _goal?.Destroy();
        if (_caster.Alive()) _caster.SetDefaultLayer();
    }

    // From one blow to the next he jumps over to whoever gets it.
    private void GoOnToNext(CardStep step)
    {
        if (_motion.Goes != Course.ToTarget) return;
        var next = _motion.Steps.SkipWhile(one => one != step).Skip(1).Where(static one => one.Hit != null).Select(one => HitOf(one.Hit!.Value)).FirstOrDefault(static hit => hit != null);
        if (next is null || _view.GetCharacter(next.TargetId) is not { } target || _goal?.Parent == target.Slot.Object) return;
        var actor = _caster.Figure.Actor;
        var from = actor.Away;
        _caster.AnimationController.SetTarget(StandBefore(target));
        var to = actor.Away;
        actor.Away = from;
        _caster.Object.PutOn(BattleLayer.Fighters, target.Slot.CharacterLayer + 1);
        _dash?.Stop();
        _dash = _caster.Tween((_, u) => actor.Away = Spot.Between(from, to, u), 0, 1, DashTime, Ease.QuadInOut, Clock.Game);
    }

    private Tween? _dash;

    // Whoever runs through a row hits each as he passes, whatever the frame rate.
    private async Task HitPassed(CardStep step)
    {
        var waiting = TouchedBy(_hits).Select(_view.GetCharacter).OfType<GameplayCharacter>().ToList();
        var figure = _caster.Figure;
        while (waiting.Count > 0)
        {
            await Frames.After(FrameStage.Motions, _playing);
            if (figure.Actor.Way == 0) continue;
            var front = _view.SlotController.Object.FromScreen(Vector2.Transform(figure.Actor.Here.Feet, figure.Object.ToScreen)).X + Reach / 3 * _caster.Slot.Object.Scale.Y * Direction;
            foreach (var passed in waiting.FindAll(one => (front - one.Slot.Object.Position.X) * Direction >= 0))
            {
                waiting.Remove(passed);
                Land(step, _hits.Where(hit => hit.TargetId == passed.CharacterId));
            }
        }
    }
}
