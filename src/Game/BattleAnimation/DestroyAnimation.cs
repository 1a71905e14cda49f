using System.Numerics;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation;

/// <summary>How a fighter falls: he goes down, and the little thing that he always wears jumps off him, rings, and stays where he stood.</summary>
public sealed class DestroyAnimation(GameplayCharacter character) : CharacterAnimationHandler
{
    private const string Charm = "charm";
    private const double Longest = 1.5, Jump = 0.62, Hop = 0.24, Lies = 1.5, Settles = 0.16;
    private const float Growth = 1.9f;

    /// <summary>So far from the edge somebody falls who shall be seen whole.</summary>
    private const float Room = 300;

    /// <summary>On the ground he is so long, in his own units, and half of somebody's bars so wide on the screen.</summary>
    private const float Length = 420, HalfBars = 90;

    /// <summary>Ends when he is on the ground, or after a while whatever his motion does.</summary>
    public override async Task Play(GameplayView view, Change change)
    {
        var down = new TaskCompletionSource();
        Spectacle.PlaySound("death", character.AimTrans);
        LoseCharm(view).Go();
        StayInSight(view);
        ClearBars(view);
        character.PlayAnimation(AnimationType.Destroy, marker =>
        {
            if (marker == "Destroy") down.TrySetResult();
        }).Go();
        await Task.WhenAny(down.Task, Clock.Game.Delay(Longest, view.Lifetime).AsTask());
        if (view.Dead) return;
        character.SetDeadState(true);
        // He is seen lying there, also when his fall was the last thing of a turn.
        view.LastSight = Math.Max(view.LastSight, Clock.Game.Now);
        LieStill().Go();
        character.AnimationController.PlayDeathShake();
    }

    // A blow throws him back; whoever stands at the edge would be gone.
    private void StayInSight(GameplayView view)
    {
        var ((left, right), place) = (view.SlotController.InSight, character.Slot.Object.Position.X);
        var missing = character.Slot.IsPlayerSlot ? Math.Max(0, left + Room - place) : Math.Min(0, right - Room - place);
        if (missing == 0) return;
        var way = new Vector2(missing / character.Slot.Object.Scale.X, 0);
        character.Figure.Tween((figure, u) => figure.Object.Position = way * u, 0, 1, Jump, Ease.QuadOut, Clock.Game);
    }

    // Whoever stands before him has his bars where he will lie.
    private void ClearBars(GameplayView view)
    {
        var (slot, back) = (character.Slot, character.Slot.IsPlayerSlot ? -1 : 1);
        foreach (var one in view.Characters)
        {
            var beside = (one.Slot.Object.Position.X - slot.Object.Position.X) * back;
            one.BarsInTheWay |= one.Slot.CharacterLayer > slot.CharacterLayer && beside > -HalfBars && beside < Length * slot.Object.Scale.Y + HalfBars;
        }
    }

    // His motion takes him away at once, but whoever won wants to see it.
    private async Task LieStill()
    {
        var actor = character.Figure.Actor;
        await Clock.Game.Delay(Settles, character.Lifetime);
        if (!character.IsDead) return;
        actor.Speed = 0;
        try { await Frames.Until(() => !character.IsDead || !character.Object.Shown, character.Lifetime); }
        finally { actor.Speed = 1; }
    }

    private async Task LoseCharm(GameplayView view)
    {
        var (actor, slot) = (character.Figure.Actor, character.Slot);
        var sprite = actor.Loose(Charm);
        if (sprite.Frame.IsEmpty) return;
        var side = slot.IsPlayerSlot ? 1 : -1;
        var size = actor.Species.Anatomy.Scale * slot.Object.Scale.Y;
        var from = view.SlotController.Object.FromScreen(character.Figure.ScreenPlaceOf(Bone.Charm));
        var to = slot.Object.Position + new Vector2(210 * side, -12) * size;
        var charm = new SceneObject(Charm, view.SlotController.Object) { Position = from, Scale = new Vector2(size * side, size) };
        charm.PutOn(BattleLayer.Fighters, slot.CharacterLayer + 3);
        charm.Add(new Prop { Sprite = sprite });
        actor.Show(Charm, false);
        try
        {
            await Fly(from, to, 330 * size, 720, Jump, Growth);
            Spectacle.PlaySound("coin-land", charm);
            await Fly(to, to + new Vector2(40 * size * side, 0), 50 * size, 80, Hop, 1);
            var end = Clock.Game.Now + Clock.Ticks(Lies);
            await Frames.Until(() => Clock.Game.Now >= end || !character.Object.Shown, view.Lifetime);
            await charm.Tween(static (thing, opacity) => thing.Opacity = opacity, 1, 0, 0.3, Ease.Line, Clock.Game);
        }
        finally
        {
            charm.Destroy();
            actor.Show(Charm, true);
        }

        Task Fly(Vector2 start, Vector2 end, float height, float turn, double seconds, float growth)
        {
            var (angle, scale) = (charm.Angle, charm.Scale);
            return charm.Tween((thing, u) =>
            {
                thing.Position = Vector2.Lerp(start, end, u) - new Vector2(0, height * 4 * u * (1 - u));
                thing.Angle = angle + turn * side * u;
                thing.Scale = scale * (1 + (growth - 1) * u);
            }, 0, 1, seconds, Ease.Line, Clock.Game).AsTask();
        }
    }
}
