using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>A fighter rests in a pose of his own for as long as he has a status: behind his tray, or with his arms spread.</summary>
internal sealed class Pose
{
    private readonly GameplayCharacter _character;
    private readonly StatusType _status;

    private Pose(GameplayCharacter character, StatusType status) => (_character, _status) = (character, status);

    public static void Keep(GameplayCharacter character, string motion, StatusType status)
    {
        var pose = new Pose(character, status);
        character.AnimationController.SetRest(pose, motion);
        character.OnStatusChanged += pose.Follow;
    }

    private void Follow(StatusChange change)
    {
        if (change.StatusType != _status || !change.RemoveStatus) return;
        _character.OnStatusChanged -= Follow;
        _character.AnimationController.SetRest(this, null);
    }
}
