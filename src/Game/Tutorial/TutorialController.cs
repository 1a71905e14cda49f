using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Lessons;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial;

/// <summary>
/// Gives the lessons, one after the other: whenever the player has come further, the next one for his level. One that fails lets go of
/// everything, and comes again when he signs in the next time.
/// </summary>
public sealed class TutorialController : SceneSingleton<TutorialController>, IPlayerService
{
    private static readonly Dictionary<string, Type> _steps = typeof(TutorialBase).Assembly.GetTypes()
        .Where(static type => type.IsSubclassOf(typeof(TutorialBase)) && !type.IsAbstract).ToDictionary(static type => type.Name);

    /// <summary>What the player has seen and the server hasn't heard of.</summary>
    private readonly HashSet<int> _untold = [];

    /// <summary>Lessons of pages that went wrong since the player has come in.</summary>
    private readonly HashSet<int> _failed = [];

    /// <summary>The levels whose lessons the player has left, the last one at the end.</summary>
    private readonly List<int> _left = [];

    /// <summary>A lesson of the tale went wrong. What comes next builds on it, so that waits for the next start, too.</summary>
    private bool _hasFailed;

    private TutorialData? _currentTutorialData;
    private CancellationTokenSource? _run;

    /// <summary>The running ones. While one waits, a page may give a lesson of its own.</summary>
    private readonly List<TutorialBase> _running = [];

    /// <summary>The player is just coming in, and may have something to read before his first lesson. Until that begins nobody has news for him.</summary>
    public bool IsAwaited { get; set; }

    /// <summary>A lesson is under way, or goes on as soon as the player is at home; nothing else opens by itself there. One that merely waits keeps him from nothing.</summary>
    public bool IsBusy => _running.Exists(static step => !step.IsWaiting) || (_run is not null && _running.Count == 0);

    public bool IsTutorialActive => _running.Exists(static step => step.IsGuiding);

    public bool IsTutorialExist => _running.Exists(static step => step.KeepsInBattle);

    /// <summary>The player is about to see his first battle, and nothing before it.</summary>
    public bool IsOpeningBattle => _running.Exists(static step => step is ShowBattleTutorial);

    /// <summary>A tour invites him to this page, or shows it to him.</summary>
    public bool IsTouring(int page) => _running.Exists(step => step is HouseTutorial house && house.Inside == page || step is ProfileTutorial && page == UIViewName.ProfilePage);

    /// <summary>Somebody eats for the first time, and the lesson leads on from there.</summary>
    public bool IsServingMeal => _running.Exists(static step => step is TrainingTutorial);

    /// <summary>The player is asked for a name, and goes on only with one.</summary>
    public bool IsRenameRequired => _running.Exists(static step => step is ProfileTutorial { IsRenameRequired: true });

    /// <summary>How statistics call what the player is shown now; null while nobody leads him.</summary>
    public string? CurrentStep => _running.Find(static step => step.IsShowing)?.TutorialId;

    /// <summary>What the player is led to collect.</summary>
    public BankItem? Wanted => _running.OfType<AutoWinTutorial>().FirstOrDefault()?.Wanted;

    private static TutorialCollection Lessons => TutorialCollection.Instance;

    /// <summary>Gives whatever lessons are due. While one runs, the next ones follow by themselves.</summary>
    public void ExecuteTutorialTasks()
    {
        IsAwaited = false;
        ShowTutorials().Go();
    }

    /// <summary>
    /// Gives a lesson that belongs to a page, and not to a level, as soon as nothing else leads the player. Whoever leaves it, or doesn't see it to its
    /// end, sees it another time.
    /// </summary>
    public async Task ExecuteFeatureTutorialAsync(int tutorialId, CancellationToken token)
    {
        if (!Lessons.ShowTutorials || _failed.Contains(tutorialId)) return;
        using var run = CancellationTokenSource.CreateLinkedTokenSource(Orders.Instance.Player, token);
        try
        {
            await Frames.Until(() => !IsBusy, run.Token);
            if (Lessons.GetFeatureTutorial(tutorialId) is not { } lesson) return;
            foreach (var step in lesson.Steps) await ShowTutorialStep(step, run.Token);
            SetViewed(lesson.Id);
        }
        catch (LessonLeftException left)
        {
            LogManager.Log($"Lesson {tutorialId}: {left.Message}");
        }
        catch (Exception error) when (!run.IsCancellationRequested)
        {
            _failed.Add(tutorialId);
            Tell(tutorialId, error);
        }
    }

    /// <summary>The player has seen a lesson, or one of <see cref="TutorialType"/>, and won't again. If the server doesn't hear of it, it does with the next one.</summary>
    public void SetViewed(int id)
    {
        UserProfile.Instance.SetViewedTutorial(id);
        _untold.Add(id);
        foreach (var untold in _untold.ToArray()) TellServer(untold).Go();
    }

    /// <summary>The running lesson begins again from its first step when its present one is over.</summary>
    public void ResetCurrentTutorial() => _currentTutorialData = null;

    void IPlayerService.ResetSession()
    {
        ReleaseAll();
        IsAwaited = false;
        _hasFailed = false;
        _left.Clear();
        _untold.Clear();
        _failed.Clear();
    }


    protected override void Enabled()
    {
        base.Enabled();
        Listen<LevelUpdated>(_ => ExecuteTutorialTasks());
        if (!Dead) NavigationController.Instance.OnNavigatedToView += HomeTours.Note;
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (NavigationController.TryGetInstance is { } navigation) navigation.OnNavigatedToView -= HomeTours.Note;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ReleaseAll();
    }

    private async Task ShowTutorials()
    {
        if (!Lessons.ShowTutorials || _hasFailed || _run is not null) return;
        var run = _run = CancellationTokenSource.CreateLinkedTokenSource(Orders.Instance.Player);
        try
        {
            while (FindNext(HomePage.CurrentCampaignLevel) is { } lesson)
            {
                var level = HomePage.CurrentCampaignLevel;
                _currentTutorialData = lesson;
                try
                {
                    foreach (var step in lesson.Steps)
                    {
                        await ShowTutorialStep(step, run.Token);
                        if (_currentTutorialData is null) break;
                    }
                }
                catch (LessonLeftException left)
                {
                    LogManager.Log($"Lesson {lesson.Id}: {left.Message}");
                    _left.Remove(lesson.Level);
                    _left.Add(lesson.Level);
                    // He hears of it when he is at home again, or has won another level.
                    await Frames.Until(() => TutorialBase.IsHome || HomePage.CurrentCampaignLevel != level, run.Token);
                    continue;
                }
                if (_currentTutorialData is null) continue;
                SetViewed(lesson.Id);
            }
        }
        catch (Exception error) when (!run.IsCancellationRequested)
        {
            _hasFailed = true;
            Tell(_currentTutorialData?.Id, error);
        }
        finally
        {
            if (_run == run) Release();
        }
    }

    // Those that he has left come after all others, the one that he left last at the end.
    private TutorialData? FindNext(int level)
    {
        TutorialData? next = null;
        for (var (one, index) = Lessons.GetTutorial(level, 0); one is not null; (one, index) = Lessons.GetTutorial(level, index + 1))
            if (next is null || _left.IndexOf(one.Level) < _left.IndexOf(next.Level)) next = one;
        return next;
    }

    private void Tell(int? lesson, Exception error)
    {
        LogManager.LogError($"Lesson {lesson}: {error.Message}");
        if (error is not OperationCanceledException) Stage.Report(error);
    }

    private async Task ShowTutorialStep(TutorialStep step, CancellationToken run)
    {
        using var current = Make(step.AssetReference);
        _running.Add(current);
        // A step that hangs on something of its own doesn't hold up the next player.
        try { await current.ShowTutorial().WaitAsync(run); }
        finally { _running.Remove(current); }
        AnalyticsManager.SendTutorialStep(current.TutorialId);
    }

    private static TutorialBase Make(string address)
    {
        if (!Lessons.Templates.TryGetValue(address, out var template) || !_steps.TryGetValue($"{template["Step"]}", out var type))
            throw new InvalidDataException($"{address}: expected a template with a known step.");
        return (TutorialBase)template.ToObject(type, JsonSerializer.CreateDefault())!;
    }

    private async Task TellServer(int id)
    {
        if (await Orders.Tell(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(id), CallType.NonForceRetry, Orders.Instance.Player) is { IsSuccessful: true }) _untold.Remove(id);
    }

    /// <summary>Whatever runs ends, and the player has everything back.</summary>
    private void ReleaseAll()
    {
        foreach (var step in _running.ToArray()) step.Dispose();
        Release();
    }

    private void Release()
    {
        var run = _run;
        (_run, _currentTutorialData) = (null, null);
        run.CancelLastLoad();
    }
}
