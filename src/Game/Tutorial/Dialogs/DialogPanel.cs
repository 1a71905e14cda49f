using System.Numerics;
using Cowbell.Game.App.Audio;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>One dialog on the screen: its text, its voice with the music lowered below it, and its way in and out.</summary>
public abstract class DialogPanel : Component
{
    private static readonly char[] _ends = ['.', '!', '?', '؟', '…'];

    private const double Opening = 0.26, Closing = 0.14;

    private PlayingSound _voiceHandle;
    private IDisposable? _lowered;
    private Tween? _animController;
    private bool _isDisposing;

    /// <summary>It has been closed and is on its way out.</summary>
    public bool Leaving => _isDisposing;

    public DialogMessageData Data { get; private set; } = null!;

    /// <summary>What grows when it opens.</summary>
    public abstract Element Bubble { get; }

    public virtual void SetUp(DialogMessageData data) => Data = data;

    /// <summary>Ends when the dialog has been there long enough; what is closed by hand has no end of its own.</summary>
    public async Task Show()
    {
        await WaitForSpeaker();
        if (_isDisposing) return;
        _animController = Bubble.Tween(static (bubble, shown) => Move(bubble, shown), 0, 1, Opening, Ease.BackOut);
        if (Data.Voice is { Name: not null, Exists: true } voice)
        {
            _voiceHandle = Sounds.Instance.Play(voice.Name);
            _lowered = AudioManager.DuckMusic(-12);
        }
        else if (Data.Type is DialogType.StoryDialog or DialogType.TutorialStoryDialog) Sounds.Instance.Play("tab");
        if (Data.ManualDispose) return;
        if (Data.IsTimedGameplay) await Clock.Real.Delay(Math.Max(Data.Duration, 0), Lifetime);
        else await Clock.Game.Delay(Math.Max(Data.Duration, _voiceHandle.Length), Lifetime);
    }

    /// <summary>Whoever comes along with his words may have to be painted first.</summary>
    protected virtual Task WaitForSpeaker() => Task.CompletedTask;

    /// <summary>A tap on it is meant for it, and for nothing beneath.</summary>
    public void TakeTaps(Action told)
    {
        Element.Of(Object)!.Input = true;
        Bubble.Tapped += told;
    }

    /// <summary>Goes, and takes its voice along.</summary>
    public void Close()
    {
        if (_isDisposing) return;
        _isDisposing = true;
        ReleaseVoice();
        Leave().Go();
    }

    /// <summary>Breaks a text between two sentences, or else into even lines, but into no more than it needs.</summary>
    /// <returns>How wide it is then.</returns>
    protected static float Break(Label label, float widest)
    {
        var (words, height, broken) = (label.Text, label.SizeWithin(widest).Y, label.Text);
        var (tooNarrow, wide) = (0f, widest);
        for (var end = words.IndexOfAny(_ends); end >= 0; end = words.IndexOfAny(_ends, end + 1))
        {
            if (end + 2 >= words.Length || words[end + 1] != ' ') continue;
            label.Text = $"{words[..(end + 1)]}\n{words[(end + 2)..]}";
            if (label.SizeWithin(widest) is var size && size.Y <= height && size.X < wide) (wide, broken) = (size.X + 1, label.Text);
        }
        label.Text = broken;
        if (broken != words) return wide;
        while (wide - tooNarrow > 2)
        {
            var width = (tooNarrow + wide) / 2;
            if (label.SizeWithin(width) is var size && (size.Y > height || size.X > width)) tooNarrow = width;
            else wide = width;
        }
        return wide;
    }

    protected override void Update()
    {
        if (_lowered != null && !_voiceHandle.IsPlaying) EndDialogueVoice();
    }

    protected override void Destroyed() => ReleaseVoice();

    private async Task Leave()
    {
        _animController?.Stop();
        await Bubble.Tween(static (bubble, shown) => Move(bubble, shown), Bubble.Object.Opacity, 0, Closing, Ease.QuadIn);
        Object.Destroy();
    }

    private void ReleaseVoice()
    {
        _voiceHandle.Stop(0);
        EndDialogueVoice();
    }

    // The music is as loud as before.
    private void EndDialogueVoice()
    {
        _lowered?.Dispose();
        _lowered = null;
    }

    private static void Move(Element bubble, float shown)
    {
        bubble.Object.Scale = new Vector2(0.7f + 0.3f * shown);
        bubble.Object.Opacity = Math.Clamp(shown, 0, 1);
    }
}
