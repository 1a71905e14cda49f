using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation;

/// <summary>How a fighter falls. He is dead when he hits the ground, or after a while whatever his motion does.</summary>
public sealed class FallAnimationHandler(GameplayCharacter character) : CharacterAnimationHandler
{
    private const double Longest = 1.5;

    public override async Task Play(GameplayView view, Change change)
    {
        var down = new TaskCompletionSource();
        Spectacle.PlaySound("death", character.AimTrans);
        character.PlayAnimation(AnimationType.Destroy, marker =>
        {
            if (marker == "Destroy") down.TrySetResult();
        }).Go();
        await Task.WhenAny(down.Task, Clock.Game.Delay(Longest, view.Lifetime).AsTask());
        character.SetDeadState(true);
        if (view.AllowDeathShake) view.GameCamera.Jolt(10, 0.3);
    }
}
