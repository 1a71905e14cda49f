using Cowbell.Game.Pages.Tower;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Highlight;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>Everything that anybody in the game says goes through here: story lines, bubbles in battle, hints, tips.</summary>
public sealed class DialogController : SceneSingleton<DialogController>
{
    private const double RemarkTime = 2, ReadingALetter = 0.07;

    /// <summary>Over a map one speaks in its sky: below lie the levels with their names. Elsewhere buttons lie at the lower edge.</summary>
    private const float Sky = 194, AboveButtons = 156;

    private readonly List<OpenDialog> _dialogs = [];
    private Canvas _canvas = null!;
    private int _lastId;

    private sealed record OpenDialog(DialogHandle Handle, DialogPanel Panel, HighlightHandle Highlight)
    {
        public TaskCompletionSource Over { get; } = new();
    }

    public bool IsDialogActive => _dialogs.Count > 0;

    /// <summary>Shows a dialog. The handle is empty where another one is worth more.</summary>
    /// <param name="tapped">Told when the player taps on it. Without this, taps go through it.</param>
    public DialogHandle ShowDialog(DialogMessageData data, Action? tapped = null)
    {
        data.ApplyTimedGameplayRules();
        if (IsDialogActive)
        {
            if (data.IgnoreIfAnotherDialogExist) return default;
            if (data.Singleton || _dialogs[^1].Panel.Data.Singleton) DisposeAllDialogs();
        }
        var panel = Make(data);
        if (data.IsOptional && panel is CharacterDialogPanel { IsInTheWay: true })
        {
            panel.Object.Destroy();
            return default;
        }
        if (tapped is not null) panel.TakeTaps(tapped);
        // What is said in passing stays below whatever the player opens meanwhile.
        if (data.IsTimedGameplay) panel.PutOn(UILayer.Pages, -1);
        else panel.PutOn(UILayer.Tutorial, 1);

        var highlight = !data.HighlightBackground ? default
            : data.UnmaskSprite is { } bright ? HighlightController.Instance.UnmaskSprite(bright)
            : HighlightController.Instance.ActivateHighlight();
        var dialog = new OpenDialog(new DialogHandle(++_lastId), panel, highlight);
        _dialogs.Add(dialog);
        Play(dialog).Go();
        return dialog.Handle;
    }

    /// <summary>Says something and waits until the player has tapped it away.</summary>
    public async Task TellAsync(DialogMessageData data, CancellationToken token)
    {
        data.ManualDispose = data.AsksForTap = true;
        using var words = ShowDialog(data);
        await HighlightController.Instance.WaitForTap(token);
        Pause.Instance.Listen();
    }

    /// <summary>Seconds after which a line goes that nobody has to tap away.</summary>
    public static double TimeToRead(string text) => RemarkTime + text.Length * ReadingALetter;

    /// <summary>The recorded voice of a line is named like its text, as in battles; where nobody has recorded one the line is only read.</summary>
    public static SoundName VoiceOf(string words) => DynamicTexts.Instance.FindKey(words) is { } key ? new SoundName(key) : default;

    /// <summary>Somebody steps before the page and says a line.</summary>
    public Task TellAsync(string speaker, string words, CancellationToken token, bool onRight = false) => TellAsync(new DialogMessageData
    {
        Type = DialogType.StoryDialog, Message = words, CharacterId = speaker, HighlightBackground = true, ReverseScale = onRight,
    }, token);

    /// <summary>Says a line that keeps the player from nothing. It goes when he has had time to read it, or when he goes on.</summary>
    /// <param name="fromRight">In the sky of a map; else on the left.</param>
    /// <param name="inSky">High up there, too, where somebody stands below.</param>
    public Task RemarkAsync(string speaker, string text, CancellationToken token, bool fromRight = false, bool inSky = false) => RemarkAsync(new DialogMessageData
    {
        Type = DialogType.TutorialStoryDialog, CharacterId = speaker, Message = text, Voice = VoiceOf(text), UseCompactStoryLayout = true, Top = fromRight || inSky ? Sky : null, Bottom = AboveButtons, ManualDispose = true, ReverseScale = fromRight, IsFlat = !fromRight && !inSky && NavigationController.Instance.CurrentViewName == UIViewName.HomePage,
        FlatPlace = HomePageOld.Instance is null ? null : HomePageOld.LinePlace,
    }, token);

    /// <summary>Says something that keeps the player from nothing. It goes when he has had time to read it, when he taps on it, or when he goes on.</summary>
    public async Task RemarkAsync(DialogMessageData data, CancellationToken token)
    {
        var (page, end, isTapped) = (NavigationController.Instance.CurrentView, Clock.Real.Time + TimeToRead(data.Message), false);
        using var words = ShowDialog(data, () => isTapped = true);
        var bubble = FindBubble(words);
        await Frames.Until(() => isTapped || Clock.Real.Time > end || NavigationController.Instance.CurrentView != page, token);
        if (bubble.Alive() && NavigationController.Instance.CurrentView == page) HighlightController.Instance.TakeLateTaps(isTapped, bubble);
    }

    /// <summary>Where something lies across the window: 0 at the left as pages are drawn, 1 at the right. Where they are mirrored, so is this.</summary>
    public static float ShareOf(SceneObject thing)
    {
        var share = thing.ScreenPlace.X / Stage.Current.Screen.Width;
        return Stage.Current.Views.ReadsFromLeft ? 1 - share : share;
    }

    /// <summary>A battle keeps its sides in every language, and what is said there doesn't: this turns it round for whoever stands on the right.</summary>
    public static bool IsReversedFor(bool onRight) => onRight != Stage.Current.Views.ReadsFromLeft;

    /// <summary>Closes whatever is open, the newest first.</summary>
    public void DisposeAllDialogs()
    {
        while (_dialogs.Count > 0) DisposeHandle(_dialogs[^1].Handle);
    }

    /// <summary>What is seen of an open dialog.</summary>
    public Element? FindBubble(DialogHandle handle) => _dialogs.Find(one => one.Handle == handle)?.Panel.Bubble;

    /// <summary>Whether a bubble points there.</summary>
    public bool Speaks(SceneObject target) => _dialogs.Exists(one => one.Panel.Data.Target == target);

    /// <summary>Ends what somebody says in passing where it hides places that must be seen; see <see cref="DialogMessageData.Spares"/>.</summary>
    public void Spare(SceneObject speaker, IReadOnlyList<SKRect> places)
    {
        foreach (var dialog in _dialogs.FindAll(one => one.Panel.Data.IsTimedGameplay && one.Panel.Data.Target == speaker && places.Any(BattleWords.FrameOf(one.Panel.Bubble).IntersectsWith))) DisposeHandle(dialog.Handle);
    }

    /// <summary>Ends what is said in passing.</summary>
    public void Hush()
    {
        foreach (var dialog in _dialogs.FindAll(static one => one.Panel.Data.IsTimedGameplay)) DisposeHandle(dialog.Handle);
    }

    /// <summary>Waits until nothing is left to be seen of dialogs that were closed.</summary>
    public ValueTask Silence(CancellationToken token) => Frames.Until(() => _canvas.Object.Children.Count <= _dialogs.Count, token);

    public void DisposeHandle(DialogHandle handle)
    {
        if (_dialogs.Find(known => known.Handle == handle) is not { } dialog) return;
        _dialogs.Remove(dialog);
        dialog.Highlight.Dispose();
        if (dialog.Panel.Alive()) dialog.Panel.Close();
        dialog.Over.TrySetResult();
    }

    internal Task ShowTask(DialogHandle handle) => _dialogs.Find(known => known.Handle == handle)?.Over.Task ?? Task.CompletedTask;

    protected override void Created() => _canvas = new SceneObject("dialogs", Object).Add<Canvas>();

    private DialogPanel Make(DialogMessageData data)
    {
        // A bubble wants to know at once where its speaker is.
        _canvas.LayOut();
        if (data.Type is not (DialogType.StoryDialog or DialogType.TutorialStoryDialog))
            return Stage.Views.Make<CharacterDialogPanel>(_canvas.Object, panel => panel.SetUp(data));
        // The next line stands where the last one was; two texts in one place can't be read.
        foreach (var child in _canvas.Object.Children.ToArray())
            if (child.Get<StoryDialogPanel>() is { Leaving: true }) child.Destroy();
        return Stage.Views.Make<StoryDialogPanel>(_canvas.Object, panel => panel.SetUp(data));
    }

    private async Task Play(OpenDialog dialog)
    {
        try { await dialog.Panel.Show(); }
        finally
        {
            if (!dialog.Panel.Data.ManualDispose) DisposeHandle(dialog.Handle);
        }
    }
}
