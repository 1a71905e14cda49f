using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>Plays what a card does some turns after it was played: the rocket that was late.</summary>
public sealed class LateCardAnimationHandler(GameplayCharacter character, AnimationType type, CardMotion motion) : CharacterAnimationHandler
{
    public override Task Play(GameplayView view, Change change) => new CardPlay(view, character, type, motion, change).Play();
}
