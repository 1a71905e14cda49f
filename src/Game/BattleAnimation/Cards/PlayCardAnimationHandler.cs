/*
 * Turns a change into a card id, the id into a motion, and leaves the playing to a CardPlay made
 * anew for each change.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Plays the card of one place in a fighter's hand, or his answer to an attack.</summary>
public sealed class PlayCardAnimationHandler(GameplayCharacter character, AnimationType type, CardMotions motions) : CharacterAnimationHandler
{
    public override Task Play(GameplayView view, Change change)
    {
        // Any change that plays no card itself counts as his answer, so the id comes from his
        // creation data.
        var card = change switch
        {
            PlayCardChange play => play.CardId,
            DelayedPlayCardChange later => later.CardId,
            _ => character.DataPack.CreateCharacterData.ReactionCardId,
        };
        var created = character.DataPack.CreateCharacterData;
        // An answer is told by its id, not by the kind of change: a PlayCardChange with his
        // reaction card's id counts too, if he has one. An unknown card goes on as a null id.
        var motion = motions.Find(character.FindCard(card)?.Id, change, character, isAnswer: created.HasReactionCard && created.ReactionCardId == card);
        return new CardPlay(view, character, type, motion, change).Play();
    }
}
