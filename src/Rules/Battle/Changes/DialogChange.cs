/*
 * Carries a cue for talk that comes either from the level or from a character in the battle;
 * Trigger tells which of the two it is.
 */
using System.Text;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Battle.Changes;

public enum LogicDialogTrigger { LevelTrigger = 0, Attack = 1, Damage = 2 }

/// <summary>A moment at which the characters may talk.</summary>
public sealed class DialogChange : Change
{
    public DialogChange() { }

    /// <summary>
    /// Trigger keeps its default 0, which is LevelTrigger, and so points the reader to the other
    /// property.
    /// </summary>
    public DialogChange(LevelDialogTrigger levelTrigger) => LevelTrigger = levelTrigger;

    /// <summary>
    /// LevelTrigger keeps its type's default here and says nothing about the cue.
    /// </summary>
    public DialogChange(LogicDialogTrigger trigger, CharacterId target)
    {
        Trigger = trigger;
        Target = target;
    }

    public override ChangeType Type => ChangeType.Dialog;
    public LogicDialogTrigger Trigger { get; set; }
    public LevelDialogTrigger LevelTrigger { get; set; }
    public CharacterId Target { get; set; }

    protected override void AppendPrettyPrintInfo(StringBuilder text) =>
        text.Append($"Trigger: {Trigger} | LevelTrigger: {LevelTrigger} | Target: {Target}");
}
