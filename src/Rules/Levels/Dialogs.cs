using Newtonsoft.Json;

namespace Cowbell.Rules.Levels;

public enum LevelDialogTrigger { PreStartBattle = 0, FinishBattleWin = 1, FirstDeath = 2, FinishBattleLose = 3 }

public enum CharacterDialogTrigger { PlayCard = 0, Hit = 1, Death = 2, FriendFalls = 3 }

/// <summary>A spoken line: one of its texts is picked each time.</summary>
public abstract class DialogData
{
    [JsonProperty("_messages")] public string[] Messages { get; set; } = [];
    public bool ManualDispose { get; set; }
    public float DialogDuration { get; set; }
}

/// <summary>A line of a level's story.</summary>
public sealed class CharacterDialogData : DialogData
{
    public string? CharacterId { get; set; }
    public bool IsOpponent { get; set; }
    [JsonProperty("_dialogueAudioOverrides")] public DialogueAudioOverride[]? DialogueAudioOverrides { get; set; }

    /// <summary>The sound of one of its texts: as a rule it is named like the text.</summary>
    public string GetVoiceKey(string messageKey) =>
        Array.Find(DialogueAudioOverrides ?? [], voice => voice.MessageKey == messageKey && !string.IsNullOrEmpty(voice.AudioPlayerKey))?.AudioPlayerKey ?? messageKey;
}

/// <summary>A line that an animal sometimes says in battle.</summary>
public sealed class CharacterDialogDataWithChance : DialogData
{
    public int ShowChance { get; set; } = 100;
}

/// <summary>The voice for one text, where it isn't the one named like the text.</summary>
public sealed class DialogueAudioOverride
{
    public string? MessageKey { get; set; }
    public string? AudioPlayerKey { get; set; }
}

/// <summary>What is said at one moment of a level.</summary>
public sealed class LevelDialogModel
{
    public LevelDialogTrigger Trigger { get; set; }
    public CharacterDialogData[]? Dialogs { get; set; }
}

/// <summary>What an animal says when it plays a card, is hit, falls, or sees the first of its side fall.</summary>
public sealed class CharacterDialogModel
{
    public CharacterDialogTrigger Trigger { get; set; }

    /// <summary>Empty means any card.</summary>
    public string CardId { get; set; } = "";

    public CharacterDialogDataWithChance? Dialog { get; set; }
}
