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

    /// <summary>It hangs so far below the finger: over the cross-hairs it would hide what they say.</summary>
    private const float Hangs = 112;

    /// <summary>How near a finger must come to somebody's middle, unless it touches him.</summary>
    private const float Near = 170;

    /// <summary>So much of the window's height, from above, is the field.</summary>
    private const float Field = 780 / 1080f;

    /// <summary>A quick hand slips a little while it taps.</summary>
    private const double Slip = 0.3;

    private GameplayCharacter? _below;
    private Tween? _carry;
    private bool _isCarried, _isOverOwn, _wasRead;

    // A page may come over the battle by itself or by a key: behind it nobody plays a card.
    protected override void Update()
    {
        if (_isCarried && _view?.UIController.IsCovered == true) PutBack().Go();
    }

    private void Follow(Drag drag)
    {
        switch (drag.Step)
        {
            case DragStep.Begin when IsAllowed && !_isGone:
                _isCarried = true;
                _wasRead = _readAt == Stage.Taps.PressedAt;
                // He has read enough.
                ExplainAtRest(false).Go();
                _carry?.Stop();
                _carry = this.Tween(static (card, scale) => card.Object.Scale = new Vector2(scale), Object.Scale.X, Carried, 0.1);
                Object.PutOn(BattleLayer.Raised, 100);
                _view?.TakeCard(_characterId, CardId);
                Weigh(true);
                break;
            case DragStep.Move when _isCarried:
                var finger = Vector2.Transform(drag.Place, _btnCard.Object.ToScreen);
                Object.Position = Object.Parent!.FromScreen(finger) - Object.Origin + new Vector2(0, Hangs);
                HoldAt(finger);
                break;
            case DragStep.End when _isCarried:
                var hasSlipped = Clock.Real.Now - Stage.Taps.PressedAt < Clock.Ticks(Slip) && IsAtHome(Vector2.Transform(drag.Place, _btnCard.Object.ToScreen));
                LetGo().Go();
                if (hasSlipped) Tap();
                break;
        }
    }

    // Whether a finger lies where the card does in the hand.
    private bool IsAtHome(Vector2 pixel) => Vector2.Abs(Object.Parent!.FromScreen(pixel) - Object.Origin) is var way && way.X < _btnCard.Size.X / 2 && way.Y < _btnCard.Size.Y / 2;

    private async Task LetGo()
    {
        var (target, isOverOwn) = (_below, _isOverOwn);
        PutDown();
        if ((target is not null || isOverOwn) && _view?.UIController.IsCovered == false) await PlayOn(target);
        // It may still be in the hand: nobody was there, or the rules had something against it.
        await PutBack();
    }

    private async Task PutBack()
    {
        PutDown();
        if (!this.Alive() || _isGone) return;
        var (place, scale) = (Object.Position, Object.Scale.X);
        _carry?.Stop();
        _carry = this.Tween((card, left) => (card.Object.Position, card.Object.Scale) = (place * left, new Vector2(1 + (scale - 1) * left)), 1, 0, ReturnTime, Ease.QuadOut);
        if (await _carry.With(Lifetime)) SetDefaultLayer();
    }

    private async Task PlayOn(GameplayCharacter? target)
    {
        if (_view is not { } view) return;
        if (target?.CanBeSelected() == true)
        {
            await Frames.Until(() => !view.UnderAnim || view.GameplayFinished, Lifetime);
            // Whoever hides can't be aimed at, and then it is for nobody else.
            if (await view.SelectTarget(_playerId, _characterId, target.CharacterId) is not { Root: SelectTargetChange }) return;
        }
        await view.SelectCard(_playerId, _characterId, CardId);
    }

    private void PutDown()
    {
        if (!_isCarried) return;
        (_isCarried, _isOverOwn, _below) = (false, false, null);
        if (!_isGone) UpdateCard();
        Weigh(false);
        if (_view.Alive()) _view.PutCardDown();
    }

    // The cross-hairs go to whoever it would strike. For whom of the player's own it is doesn't depend on where it is held.
    // But whose finger came down to read means nothing by letting go, unless it lies on somebody.
    private void HoldAt(Vector2 pixel)
    {
        // A finger that has hardly left the hand has chosen nobody.
        var isOverField = pixel.Y < Stage.Screen.Height * Field;
        var strikes = _card!.Reaches(isOwn: false, _level);
        var below = strikes && isOverField ? FindOpponent(pixel) : null;
        var isOverOwn = below is null && isOverField && _card.Reaches(isOwn: true, _level) && (_wasRead ? IsOnFriend(pixel) : pixel.X < Stage.Screen.Width / 2f);
        if (_below == below && _isOverOwn == isOverOwn) return;
        (_below, _isOverOwn) = (below, isOverOwn);
        _view!.ShowAim(below ?? (isOverOwn && strikes ? _view.AimedAt : null));
        UpdateCard();
    }

    private GameplayCharacter? FindOpponent(Vector2 pixel)
    {
        var opponents = _view!.Characters.FindAll(one => one is { IsDead: false, Ready: true } && one.OwnerId != _playerId);
        return opponents.FindAll(one => one.Covers(pixel)).MaxBy(static one => one.Layer)
            ?? (_wasRead ? [] : opponents).FindAll(one => WayTo(one) < Near * Canvas.ScaleOf(Stage.Screen)).MinBy(WayTo);

        float WayTo(GameplayCharacter one) => Vector2.Distance(one.AimTrans.ScreenPlace, pixel);
    }

    // Where a fallen one stood he can be called back.
    private bool IsOnFriend(Vector2 pixel) => _view!.GetPlayerCharacters().Exists(one => one.Covers(pixel) || one.IsDead && Vector2.Distance(one.AimTrans.ScreenPlace, pixel) < Near * Canvas.ScaleOf(Stage.Screen));
}
