using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Entry;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial;

/// <summary>
/// One step of a lesson: it waits for its moment and then leads the player. Whatever it takes from him meanwhile it takes with
/// `using`, or until <see cref="Running"/> ends, so that he has it back however the step ends.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public abstract partial class TutorialBase : IDisposable
{
    /// <summary>Whoever rests elsewhere for so long has gone his own way.</summary>
    private const double LongestDetour = 4;

    private const float RemarkLine = 360;

    /// <summary>Where a line at the lower edge begins, as a share of the window's height.</summary>
    private const float LineTop = 0.8f;

    /// <summary>How high such a line stands; in a battle names and cards lie below it.</summary>
    private const float AbovePage = 24, AboveCards = 290;

    /// <summary>At a victory two ways on lie beside it.</summary>
    private const float LineAtVictory = 550;

    /// <summary>After so many refusals the server won't change its mind, and the player gets his freedom back.</summary>
    private const int MostRefusals = 2;

    private readonly CancellationTokenSource _running = new();
    private int _guides, _pointers;

    /// <summary>How statistics call it.</summary>
    [JsonProperty("_tutorialId")] public string TutorialId { get; private set; } = "";

    /// <summary>Only what the lesson points at can be used now.</summary>
    public bool IsGuiding => _guides > 0;

    /// <summary>The player is shown something now, whether or not all else answers, too.</summary>
    public bool IsShowing => IsGuiding || _pointers > 0;

    /// <summary>It waits for a moment that may be far, and keeps the player from nothing.</summary>
    public bool IsWaiting { get; private set; }

    /// <summary>Whether the battle in which it takes place can't be given up.</summary>
    public virtual bool KeepsInBattle => false;

    /// <summary>Ends with the step.</summary>
    protected CancellationToken Running => _running.Token;

    protected static NavigationController Navigation => NavigationController.Instance;

    /// <summary>Runs it to its end.</summary>
    public async Task ShowTutorial()
    {
        await WaitBeforeShowTask();
        await ShowTutorialTask();
    }

    public void Dispose()
    {
        _running.Cancel();
        GC.SuppressFinalize(this);
    }

    /// <summary>Ends when the player is where it takes place. Until then he does what he likes.</summary>
    protected virtual Task WaitBeforeShowTask() => Task.CompletedTask;

    /// <summary>Ends when he has done what it wants, by whatever way; at once where that is so already.</summary>
    protected abstract Task ShowTutorialTask();

    /// <summary>Whether a view is on top, at rest, and nothing wants an answer before.</summary>
    internal static bool IsViewReady(UIView? view) =>
        view is { IsFullyVisible: true, IsOpenToLessons: true } && Navigation.CurrentView == view && Navigation.RequestedViewName == UIViewName.None
        && !NoticePopUp.Instance.IsActive && !OverlayScreen.Instance.IsBlockingActive && !SocketManager.IsLineLost;

    /// <summary>Whether the player stands at home, whichever of the two homes that is.</summary>
    internal static bool IsHome => Navigation.CurrentViewName == UIViewName.HomePage && IsViewReady(Navigation.CurrentView);

    /// <summary>On a page with a way home one believes to be free. So its buttons look closed while they are.</summary>
    private static Dimming Calm => Navigation.CurrentView is { ViewType: ViewType.Page, HudData.IsActive: true } and not OrbChamberPage { HasResult: true } ? Dimming.Calm : Dimming.None;

    /// <summary>Whether the player is there, or on his way.</summary>
    protected static bool IsReached(int viewName) => Navigation.RequestedViewName == viewName || Navigation.FindViewInStack(viewName) is not null;

    /// <summary>Waits for something that may take days. Meanwhile the player does what he likes, and other things may open by themselves.</summary>
    protected async Task Wait(Func<bool> condition)
    {
        IsWaiting = true;
        try { await Frames.Until(condition, Running); }
        finally { IsWaiting = false; }
    }

    /// <summary>Until it is disposed the player can't go back, and uses only what he is led to.</summary>
    protected IDisposable Guide() => new Guidance(this, isFree: false);

    /// <summary>Somebody tells something, until the player taps it away.</summary>
    /// <param name="inPassing">Only a line at the lower edge, where another one stands already.</param>
    /// <param name="fromRight">Where the left is what he speaks of.</param>
    protected Task Tell(string speaker, string text, bool dims = true, bool inPassing = false, bool fromRight = false)
    {
        var line = Line(speaker, text, inPassing);
        (line.HighlightBackground, line.ReverseScale) = (dims, fromRight);
        return Tell(line);
    }

    /// <summary>Something worth a word, but no tap: he hears it in passing, and does what he likes.</summary>
    protected Task Remark(string speaker, string text, bool fromRight = false, bool inSky = false) => InPassing(DialogController.Instance.RemarkAsync(speaker, text, Running, fromRight, inSky));

    /// <summary>Somebody who stands on the page says something in passing.</summary>
    /// <param name="mouth">From the page's middle.</param>
    protected Task RemarkFrom(Vector2 mouth, string words)
    {
        var line = Bubble(mouth, words);
        line.WidestLine = RemarkLine;
        return InPassing(DialogController.Instance.RemarkAsync(line, Running));
    }

    private async Task InPassing(Task remark)
    {
        IsWaiting = true;
        try { await remark; }
        finally { IsWaiting = false; }
    }

    /// <summary>
    /// Leads the player along a road, from whichever of its places he is at, until he has reached its end, by whatever way. What is
    /// pointed at is all that answers then, unless it is only recommended; while something else lies above it he is free to deal with that.
    /// </summary>
    /// <exception cref="LessonLeftException">He has settled down elsewhere, or fights.</exception>
    /// <exception cref="OperationCanceledException">The server doesn't do what is asked of it.</exception>
    protected async Task Lead(Func<bool> isReached, params Signpost[] road)
    {
        var refused = Orders.Instance.Refused;
        while (!isReached())
        {
            if (IsRefused()) throw new OperationCanceledException("The server refuses what the lesson is about.");
            if (Array.Find(road, static sign => sign.Find() is not null) is not { } sign)
            {
                if (IsFighting()) throw new LessonLeftException("The player fights first.");
                await Come(() => isReached() || IsFighting() || Array.Exists(road, static sign => sign.Find() is not null), () => Array.Exists(road, static sign => sign.IsOpen()));
                continue;
            }
            var button = sign.Find()!;
            using var guide = new Guidance(this, sign.IsFree);
            using var light = sign.IsFree ? default : HighlightController.Instance.ShowBright([button, .. sign.Others(), .. HudController.Instance.WayToSettings]);
            if (!sign.IsFree) HighlightController.Instance.SetDimming(sign.Dims ? Dimming.Dark : Calm);
            using var pointer = sign.Taps || sign is { Words: not null, Mouth: null, Speaker: null } ? HandController.Instance.ShowHand(button, sign is { Words: not null, Beside: true }) : HandController.Instance.ShowArrow(button);
            using var words = sign.Words is null ? default : DialogController.Instance.ShowDialog(
                sign.Speaker is { } speaker ? LineBeside(button, speaker, sign.Words, sign.InPassing) : sign.Mouth is { } mouth ? Bubble(mouth, sign.Words) : Bubble(button, sign.Words, sign.Beside));
            await Frames.Until(() => isReached() || sign.Find() != button || IsRefused(), Running);
        }

        static bool IsFighting() => Navigation.CurrentViewName == UIViewName.GameplayScreen;

        bool IsRefused() => Orders.Instance.Refused - refused >= MostRefusals;
    }

    /// <summary>Something that the player shall tap.</summary>
    /// <param name="control">Null while it isn't there yet.</param>
    /// <param name="words">What is said beside it.</param>
    /// <param name="dims">Whether everything else gets dark.</param>
    /// <param name="mouth">Where somebody stands who says the words himself, from the page's middle.</param>
    /// <param name="speaker">Who comes to say the words.</param>
    /// <param name="inPassing">Whether that is only a line at the lower edge.</param>
    /// <param name="beside">Whether the words stand at its side, where something is to be seen above it.</param>
    /// <param name="taps">Whether a hand taps on it, where an arrow would lie over something.</param>
    /// <param name="others">What answers as well.</param>
    protected static Signpost At<T>(Func<T, Button?> control, string? words = null, bool dims = true, Vector2? mouth = null, string? speaker = null, bool inPassing = false, bool beside = false, bool taps = false,
        Func<T, IReadOnlyList<Element>>? others = null) where T : UIView => new(
        static () => NavigationController.FindOpen<T>() is not null,
        () => NavigationController.FindOpen<T>() is { } page && IsViewReady(page) && control(page) is { Active: true, Usable: true } button ? button : null,
        () => others is not null && NavigationController.FindOpen<T>() is { } page ? others(page) : [],
        words, dims, mouth, speaker, inPassing, beside, taps);

    protected sealed record Signpost(Func<bool> IsOpen, Func<Button?> Find, Func<IReadOnlyList<Element>> Others, string? Words, bool Dims, Vector2? Mouth, string? Speaker, bool InPassing, bool Beside, bool Taps)
    {
        /// <summary>It only recommends something: all else answers, too.</summary>
        public bool IsFree { get; init; }
    }

    /// <summary>Words beside a control, until the player taps.</summary>
    protected Task TellAt(Element at, string words, bool beside = false) => Tell(Bubble(at, words, beside));

    /// <summary>Somebody who stands on the page says something himself, until the player taps.</summary>
    /// <param name="mouth">From the page's middle.</param>
    protected Task TellFrom(Vector2 mouth, string words) => Tell(Bubble(mouth, words));

    /// <summary>Words at a control, until they are disposed.</summary>
    protected static DialogHandle Say(Element at, string words, bool beside = true) => DialogController.Instance.ShowDialog(Bubble(at, words, beside));

    private async Task Tell(DialogMessageData words)
    {
        using var guide = Guide();
        using var calm = words.HighlightBackground ? default : HighlightController.Instance.ActivateHighlight();
        if (!words.HighlightBackground) HighlightController.Instance.SetDimming(Calm);
        await DialogController.Instance.TellAsync(words, Running);
    }

    private static DialogMessageData Line(string speaker, string words, bool inPassing) =>
        new() { Type = DialogType.TutorialStoryDialog, CharacterId = speaker, Message = words, Voice = DialogController.VoiceOf(words), UseCompactStoryLayout = inPassing, Bottom = Navigation.CurrentViewName == UIViewName.GameplayScreen ? AboveCards : AbovePage, ManualDispose = true };

    /// <summary>Who speaks of something at the left edge stands at the right one, and looks at it. A line at the lower edge goes there only if it would lie on that.</summary>
    private static DialogMessageData LineBeside(Element at, string speaker, string words, bool inPassing)
    {
        var line = Line(speaker, words, inPassing);
        line.IsFlat = inPassing && IsHome;
        if (Navigation.CurrentViewName == UIViewName.WinPage) line.LineWidth = LineAtVictory;
        line.ReverseScale = DialogController.ShareOf(at.Object) < 0.25f && (!inPassing || Vector2.Transform(at.Size / 2, at.Object.ToScreen).Y > Stage.Current.Screen.Height * LineTop);
        return line;
    }

    private static DialogMessageData Bubble(Element at, string words, bool beside = false)
    {
        var isRight = DialogController.ShareOf(at.Object) > 0.55f;
        return new()
        {
            Type = DialogType.TutorialBubbleDialog, Message = words, Voice = DialogController.VoiceOf(words), ManualDispose = true, Target = at.Object, FollowTarget = true,
            Position = beside ? new(isRight ? -at.Size.X / 2 : at.Size.X / 2, 0) : new(0, -at.Size.Y / 2), ReverseScale = isRight, IsBeside = beside,
            Spares = Navigation.CurrentViewName == UIViewName.GameplayScreen && GameplayView.TryGetInstance is { } battle ? [.. BattleWords.FindPlaces(battle)] : [],
        };
    }

    private static DialogMessageData Bubble(Vector2 mouth, string words) => new() { Type = DialogType.TutorialBubbleDialog, Message = words, Voice = DialogController.VoiceOf(words), ManualDispose = true, Position = mouth };

    /// <summary>Waits for the player to come somewhere.</summary>
    /// <param name="isOnHisWay">Whether he can still be expected there.</param>
    /// <exception cref="LessonLeftException">He has settled down elsewhere.</exception>
    protected async Task Come(Func<bool> isThere, Func<bool> isOnHisWay)
    {
        var left = Clock.Real.Time + LongestDetour;
        await Frames.Until(() =>
        {
            if (isOnHisWay() || !IsViewReady(Navigation.CurrentView) || Navigation.CurrentView is LoadingPage) left = Clock.Real.Time + LongestDetour;
            return isThere() || Clock.Real.Time > left;
        }, Running);
        if (!isThere()) throw new LessonLeftException($"{GetType().Name} waited for the player, who is at {Navigation.CurrentView?.Object.Name}.");
    }

    /// <summary>Waits until a page that he enters stands before him, and nothing else.</summary>
    /// <param name="isReady">What else has to be so.</param>
    /// <exception cref="LessonLeftException">He has settled down elsewhere.</exception>
    protected async Task<T> ComeTo<T>(Predicate<T>? isReady = null) where T : UIView
    {
        await Come(() => NavigationController.FindOpen<T>() is { } page && IsViewReady(page) && isReady?.Invoke(page) != false, static () => NavigationController.FindOpen<T>() is not null);
        return NavigationController.FindOpen<T>()!;
    }

    /// <summary>Waits until he stands at home.</summary>
    /// <exception cref="LessonLeftException">He has settled down elsewhere.</exception>
    protected Task ComeHome() => Come(static () => IsHome, static () => false);

    private sealed class Guidance : IDisposable
    {
        private readonly bool _isFree;
        private TutorialBase? _step;

        public Guidance(TutorialBase step, bool isFree)
        {
            (_step, _isFree) = (step, isFree);
            Count(1);
            Pause.Instance.Learn();
        }

        public void Dispose()
        {
            Count(-1);
            _step = null;
        }

        private void Count(int change)
        {
            if (_step is null) return;
            if (_isFree) _step._pointers += change;
            else _step._guides += change;
        }
    }
}

/// <summary>The player has gone his own way. The lesson begins again when he comes home.</summary>
public sealed class LessonLeftException(string reason) : Exception(reason);
