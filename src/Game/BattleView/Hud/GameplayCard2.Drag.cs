using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleView.Hud;

// A card that the player carries to whoever it is meant for.
public sealed partial class GameplayCard2
{
    private const double ReturnTime = 0.18;

    /// <summary>So small that one sees at whom it is held.</summary>
    private const float Carried = 0.55f;

    /// <summary>How near a finger must come to somebody's middle, unless it touches him.</summary>
    private const float Near = 170;

    private GameplayCharacter? _below;
    private Tween? _carry;
    private bool _isCarried;

    private void Follow(Drag drag)
    {
        switch (drag.Step)
        {
            case DragStep.Begin when IsAllowed:
                _isCarried = true;
                // He has read enough.
                ExplainAtRest(false).Go();
                _carry?.Stop();
                _carry = this.Tween(static (card, scale) => card.Object.Scale = new Vector2(scale), Object.Scale.X, Carried, 0.1);
                Object.PutOn(BattleLayer.Raised, 100);
                break;
            case DragStep.Move when _isCarried:
                var finger = Vector2.Transform(drag.Place, _btnCard.Object.ToScreen);
                Object.Position = Object.Parent!.FromScreen(finger) - Object.Origin;
                HoldAt(FindBelow(finger));
                break;
            case DragStep.End when _isCarried:
                LetGo().Go();
                break;
        }
    }

    private async Task LetGo()
    {
        var target = _below;
        PutDown();
        if (target is not null) await PlayOn(target);
        if (!this.Alive() || _isGone) return;
        // It is still in the hand: nobody was there, or the rules had something against it.
        var (place, scale) = (Object.Position, Object.Scale.X);
        _carry?.Stop();
        _carry = this.Tween((card, left) => (card.Object.Position, card.Object.Scale) = (place * left, new Vector2(1 + (scale - 1) * left)), 1, 0, ReturnTime, Ease.QuadOut);
        if (await _carry.With(Lifetime)) SetDefaultLayer();
    }

    private async Task PlayOn(GameplayCharacter target)
    {
        if (_view is not { } view) return;
        if (target.CanBeSelected())
        {
            await Frames.Until(() => !view.UnderAnim || view.GameplayFinished, Lifetime);
            // Whoever hides can't be aimed at, and then it is for nobody else.
            if (await view.SelectTarget(_playerId, _characterId, target.CharacterId) is not { Root: SelectTargetChange }) return;
        }
        await view.SelectCard(_playerId, _characterId, CardId);
    }

    private void PutDown()
    {
        _isCarried = false;
        HoldAt(null);
    }

    private void HoldAt(GameplayCharacter? character)
    {
        if (_below == character) return;
        if (_below.Alive()) _below.Slot.SetTargetActive(false);
        _below = character;
        character?.Slot.SetTargetActive(true);
    }

    private GameplayCharacter? FindBelow(Vector2 pixel)
    {
        var meant = _view!.Characters.FindAll(one => one is { IsDead: false, Ready: true } && _card!.Reaches(one.OwnerId == _playerId, _level));
        return meant.FindAll(one => one.Covers(pixel)).MaxBy(static one => one.Layer)
            ?? meant.FindAll(one => WayTo(one) < Near * Canvas.ScaleOf(Stage.Screen)).MinBy(WayTo);

        float WayTo(GameplayCharacter one) => Vector2.Distance(one.AimTrans.ScreenPlace, pixel);
    }
}
