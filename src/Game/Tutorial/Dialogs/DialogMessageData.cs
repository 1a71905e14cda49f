using System.Numerics;
using Cowbell.Rules.Levels;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>What kind of dialog it is; decides which panel shows it.</summary>
public enum DialogType
{
    CharacterDialog = 0, StoryDialog = 1, ItemTip = 2, BubbleDialog = 3, MiniHintDialog = 4, TutorialBubbleDialog = 5, TutorialStoryDialog = 6,
}

/// <summary>Something to be said: who, where, how long, and what happens to everything else meanwhile.</summary>
public sealed class DialogMessageData
{
    public DialogMessageData() { }

    /// <summary>One of the texts of a written line, with its voice.</summary>
    public DialogMessageData(DialogData line)
    {
        var key = line.GetMessageKey();
        Message = DynamicTexts.Read(key);
        (Duration, ManualDispose) = (line.DialogDuration, line.ManualDispose);
        if (line is not CharacterDialogData spoken) return;
        CharacterId = spoken.CharacterId;
        // Whoever wants to come along says how many of his shards are lacking.
        if (Message.Contains('$', StringComparison.Ordinal) && CharacterCollection.Instance.GetCharacter(CharacterId) is { } speaker) Message = Message.WithParam($"{Growth.CountLackingShards(speaker, UserWallet.Instance)}");
        Voice = spoken.GetVoiceKey(key);
    }

    public DialogType Type { get; set; }

    /// <summary>In the player's language.</summary>
    public string Message { get; set; } = "";

    /// <summary>The sound of the line, if somebody has recorded it.</summary>
    public SoundName Voice { get; set; }

    /// <summary>Seconds that it stays; longer where the voice needs more.</summary>
    public float Duration { get; set; }

    /// <summary>It stays until its handle is disposed.</summary>
    public bool ManualDispose { get; set; }

    /// <summary>Said in passing while a battle goes on, however fast that runs.</summary>
    public bool IsTimedGameplay { get; set; }

    /// <summary>Way from the target, in units of the interface.</summary>
    public Vector2 Position { get; set; }

    /// <summary>It says itself that a tap anywhere goes on.</summary>
    public bool AsksForTap { get; set; }

    /// <summary>Where a bubble points to: anything in the world or on a page.</summary>
    public SceneObject? Target { get; set; }

    public bool FollowTarget { get; set; }

    /// <summary>Longer texts of a bubble break into several lines.</summary>
    public float WidestLine { get; set; } = 620;

    /// <summary>The speaker stands on the right.</summary>
    public bool ReverseScale { get; set; }

    /// <summary>A bubble that hangs below what it points to.</summary>
    public bool IsBelow { get; set; }

    /// <summary>A bubble at the side of what it points to.</summary>
    public bool IsBeside { get; set; }

    /// <summary>A story line that leaves the rest of the page in sight.</summary>
    public bool UseCompactStoryLayout { get; set; }

    /// <summary>How wide such a line is.</summary>
    public float LineWidth { get; set; } = 716;

    /// <summary>Such a line as low and flat as it can be: at home the signs of the houses hang right above it.</summary>
    public bool IsFlat { get; set; }

    /// <summary>How far from the page's left and lower edge a flat line stands, where its usual place is taken.</summary>
    public Vector2? FlatPlace { get; set; }

    /// <summary>How high above the page's lower edge such a line stands, where buttons lie below it.</summary>
    public float Bottom { get; set; } = 24;

    /// <summary>How far below the upper edge it stands instead.</summary>
    public float? Top { get; set; }

    /// <summary>Dims everything behind it.</summary>
    public bool HighlightBackground { get; set; }

    /// <summary>What stays bright meanwhile.</summary>
    public Prop? UnmaskSprite { get; set; }

    /// <summary>The speaker, where the panel shows him.</summary>
    public string? CharacterId { get; set; }

    /// <summary>Closes all others, and is closed by the next one.</summary>
    public bool Singleton { get; set; }

    /// <summary>What must be seen meanwhile, in pixels of the window: the bubble takes the side of its target where it hides the least of it.</summary>
    public IReadOnlyList<SKRect> Spares { get; set; } = [];

    /// <summary>Rather not said than hide something of that.</summary>
    public bool IsOptional { get; set; }

    /// <summary>How much room whoever speaks takes, in pixels of the window, where the target is only a point.</summary>
    public SKRect? Frame { get; set; }

    /// <summary>Not worth interrupting anybody.</summary>
    public bool IgnoreIfAnotherDialogExist { get; set; }

    /// <summary>What is said in passing never holds anything up.</summary>
    public void ApplyTimedGameplayRules()
    {
        if (!IsTimedGameplay) return;
        Type = DialogType.CharacterDialog;
        ManualDispose = HighlightBackground = Singleton = false;
    }
}

/// <summary>Lines that are written once and said in many ways.</summary>
public static class DialogLines
{
    /// <summary>One of the texts of a line.</summary>
    public static string GetMessageKey(this DialogData line) => line.Messages[Stage.Current.Dice.Next(line.Messages.Length)];

    /// <summary>Throws the dice for a line that is only said now and then.</summary>
    public static bool CanShow(this CharacterDialogDataWithChance line) => Stage.Current.Dice.Next(100) < line.ShowChance;
}
