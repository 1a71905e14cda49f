using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation;

/// <summary>What fighters say in passing.</summary>
public static class Speech
{
    /// <summary>After a line so many cards are played before the next one.</summary>
    private const int Silence = 4;

    /// <summary>So much higher than his head a bubble hangs: his bars stay in sight.</summary>
    private const float OverBars = 34;

    /// <summary>Says one of his own lines for a moment, if he has one and feels like it. Nobody waits for him.</summary>
    /// <param name="cardId">The card that he plays, for lines that belong to it.</param>
    /// <returns>Whether he speaks now.</returns>
    public static bool Say(this GameplayCharacter character, CharacterDialogTrigger trigger, string? cardId = null) =>
        !character.Dead && (DialogController.Instance.Speaks(character.DialogTrans) || (FindLine(character, trigger, cardId) is { } line && character.ShowTimedBattleDialog(line).IsValid()));

    /// <summary>Keeps one of his own lines for his next turn: whoever speaks while a card is played is taken for its player.</summary>
    public static void SayLater(this GameplayCharacter character, CharacterDialogTrigger trigger)
    {
        if (!character.Dead) character.Remark ??= FindLine(character, trigger, null);
    }

    /// <summary>His turn has come: he says what he kept for it.</summary>
    public static void SayRemark(this GameplayCharacter character)
    {
        if (character is { IsDead: false, Remark: { } line }) character.ShowTimedBattleDialog(line);
        character.Remark = null;
    }

    /// <summary>Says a line over his head while the battle goes on, unless somebody else is talking.</summary>
    public static DialogHandle ShowTimedBattleDialog(this GameplayCharacter character, DialogData line) => DialogController.Instance.ShowDialog(new DialogMessageData(line)
    {
        Target = character.DialogTrans, Position = new(0, -OverBars), FollowTarget = true, ReverseScale = !character.Slot.IsPlayerSlot, IsTimedGameplay = true, IgnoreIfAnotherDialogExist = true,
    });

    private static DialogData? FindLine(GameplayCharacter character, CharacterDialogTrigger trigger, string? cardId)
    {
        var line = character.Data.Dialogs?.Find(line => line.Trigger == trigger && (string.IsNullOrEmpty(line.CardId) || line.CardId == cardId))?.Dialog;
        if (line?.CanShow() != true || character.View.ActionNo < character.View.SilentUntil) return null;
        character.View.SilentUntil = character.View.ActionNo + Silence;
        return line;
    }
}
