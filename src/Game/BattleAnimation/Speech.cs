using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation;

/// <summary>What fighters say in passing.</summary>
public static class Speech
{
    /// <summary>After a line so many cards are played before the next one.</summary>
    private const int Silence = 4;

    /// <summary>Says one of his own lines for a moment, if he has one and feels like it. Nobody waits for him.</summary>
    /// <param name="cardId">The card that he plays, for lines that belong to it.</param>
    /// <returns>Whether he says it.</returns>
    public static bool Say(this GameplayCharacter character, CharacterDialogTrigger trigger, string? cardId = null)
    {
        // The battle may have been left while he was busy.
        if (character.Dead) return false;
        var line = character.Data.Dialogs?.Find(line => line.Trigger == trigger && (string.IsNullOrEmpty(line.CardId) || line.CardId == cardId))?.Dialog;
        if (line?.CanShow() != true || character.View.ActionNo < character.View.SilentUntil) return false;
        character.View.SilentUntil = character.View.ActionNo + Silence;
        return character.ShowTimedBattleDialog(line).IsValid();
    }

    /// <summary>Says a line over his head while the battle goes on, unless somebody else is talking.</summary>
    public static DialogHandle ShowTimedBattleDialog(this GameplayCharacter character, DialogData line) => DialogController.Instance.ShowDialog(new DialogMessageData(line)
    {
        Target = character.DialogTrans, FollowTarget = true, ReverseScale = !character.Slot.IsPlayerSlot, IsTimedGameplay = true, IgnoreIfAnotherDialogExist = true,
    });
}
