using Cowbell.Game.BattleView;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation;

/// <summary>What one fighter does for one of his cards, for an answer, or when he falls.</summary>
public abstract class CharacterAnimationHandler
{
    /// <summary>Ends when the next thing may happen. What he hasn't shown by then of the change, others show.</summary>
    public abstract Task Play(GameplayView view, Change change);
}
