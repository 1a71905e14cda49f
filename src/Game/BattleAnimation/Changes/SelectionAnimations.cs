using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>Somebody takes a card in his hand, or puts it back: he gets ready, and whoever it can reach is marked.</summary>
public sealed class SelectCardAnimation : AnimationHandler<SelectCardChange>
{
    private GameplayCharacter? _lastReadyCharacter;

    public override ChangeType Type => ChangeType.SelectCard;

    protected override async Task Show(GameplayView view, SelectCardChange change)
    {
        foreach (var one in view.Characters)
        {
            one.Slot.SetTargetActive(false);
            one.SetPreviewEffect(null);
        }

        // The rules also tell that a played card is out of the hand; then he is busy with it.
        var character = change.CardId == CardId.Null() ? null : view.GetCharacter(change.CharacterId);
        if (character != _lastReadyCharacter) MakeLastCharacterIdle();
        character?.PlayAnimation(AnimationType.Ready).Go();
        _lastReadyCharacter = character;

        if (change.CasterId != view.PlayerId) return;
        foreach (var id in change.PossibleTargets ?? []) (await FindCharacter(view, id, change)).Slot.SetTargetActive(true);
    }

    private void MakeLastCharacterIdle()
    {
        if (_lastReadyCharacter.Alive() && _lastReadyCharacter.AnimationController.CurrentState == AnimationType.Ready)
            _lastReadyCharacter.PlayAnimation(AnimationType.Idle).Go();
    }
}

/// <summary>A side aims at somebody.</summary>
public sealed class SelectTargetAnimation : AnimationHandler<SelectTargetChange>
{
    public override ChangeType Type => ChangeType.SelectTarget;

    protected override async Task Show(GameplayView view, SelectTargetChange change)
    {
        if (change.CasterId != view.PlayerId)
        {
            // Whom an opponent hits is seen with his card. Before that, somebody in the corner would look as if he were the one.
            view.UIController.HideTarget(change.CasterId);
            return;
        }
        var aim = view.GetPresentationTarget(change);
        if (change.Parent is SwitchTurnChange) aim = view.AimWell(aim);
        var target = view.GetCharacter(aim) ?? await FindCharacter(view, change.TargetId, change);
        foreach (var one in view.Characters) one.HideAim();
        // Where the game chooses for the player, it is the same with his own.
        if (change.Parent is SwitchTurnChange && view.IsAutoPlay(view.PlayerId))
        {
            view.UIController.HideTarget(change.CasterId);
            return;
        }
        target.SetAimState(true);
        // The rules' own aim comes with a turn, a player's by itself.
        if (change.Parent is null && !view.IsAutoPlay(view.PlayerId)) Spectacle.PlaySound("tab");
        view.UIController.SetTurnTarget(target.CharacterId);
        foreach (var card in view.Cards) card.UpdateCard();
        view.UIController.SetOpponentPanel(target);
    }
}
