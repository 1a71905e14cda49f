/*
 * Carries out a record's choices through explicit members of IBattleChoices, which can be called
 * only by way of that interface, and hands each on to the view's own methods or to the level
 * controller.
 */
using Cowbell.Game.Core.Battles;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView;

// A battle that is seen again: here the record chooses, and whoever watches can only look.
public sealed partial class GameplayView
{
    Task<LogicResult?> IBattleChoices.SelectCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) => PlayCard(playerId, casterCharacterId, cardId);

    Task<LogicResult?> IBattleChoices.SelectTarget(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId) => Aim(casterPlayerId, casterId, targetId);

    void IBattleChoices.SetAutoPlay(PlayerId playerId, bool isAutoPlay) => _levelController.SetAutoPlay(playerId, isAutoPlay);

    Task IBattleChoices.PassTurn(CharacterId casterId) => Show(_levelController.RepeatPass(casterId));

    Task IBattleChoices.UseElixir(PlayerId playerId) => ThrowElixir(playerId);

    void IBattleChoices.EndRecord()
    {
        // Once the battle has its outcome nothing is left to do; only a record that stops before
        // it gets the message and leads back.
        if (GameplayFinished) return;
        OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("RecordEndsHere"));
        UIController.NavigateBack();
    }
}
