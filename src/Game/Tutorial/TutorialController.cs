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
public sealed class TutorialController : SceneSingleton<TutorialController>, IGuidedTutorial, IPlayerService
{
    private static readonly Dictionary<string, Type> _steps = typeof(TutorialBase).Assembly.GetTypes()
        .Where(static type => type.IsSubclassOf(typeof(TutorialBase)) && !type.IsAbstract).ToDictionary(static type => type.Name);

    /// <summary>Seen lessons that the server hasn't heard of.</summary>
    private readonly HashSet<int> _untold = [];

    /// <summary>Lessons of pages that went wrong since the player has come in.</summary>
    private readonly HashSet<int> _failed = [];

    private int _currentTutorialIndex;
    private TutorialData? _currentTutorialData;
    private TutorialBase? _currentTutorial;
    private CancellationTokenSource? _run;

    /// <summary>A lesson is under way, or goes on as soon as the player is at home; nothing else opens by itself there.</summary>
    public bool IsBusy => _run is not null;

    public bool IsTutorialActive => _currentTutorial is { IsGuiding: true };

    public bool IsTutorialExist => _currentTutorial is { KeepsInBattle: true };

    /// <summary>The player is about to see his first battle, and nothing before it.</summary>
    public bool IsOpeningBattle => _currentTutorial is ShowBattleTutorial;

    /// <summary>The player is asked for a name, and goes on only with one.</summary>
    public bool IsRenameRequired => _currentTutorial is ProfileTutorial { IsRenameRequired: true };

    private static TutorialCollection Lessons => TutorialCollection.Instance;

    /// <summary>Gives whatever lessons are due. While one runs, the next ones follow by themselves.</summary>
    public void ExecuteTutorialTasks() => ShowTutorials().Go();

    /// <summary>
    /// Gives a lesson that belongs to a page, and not to a level. Nothing happens while another one runs. Whoever leaves it, or doesn't see it to its
    /// end, sees it another time.
    /// </summary>
    public async Task ExecuteFeatureTutorialAsync(int tutorialId, CancellationToken token)
    {
        if (!Lessons.ShowTutorials || _run is not null || _failed.Contains(tutorialId) || UserProfile.Instance.IsTutorialViewed(tutorialId)) return;
        if (Lessons.Tutorials.Find(lesson => lesson.StartOnFeatureOpen && lesson.Id == tutorialId) is not { } lesson) return;
        var run = _run = CancellationTokenSource.CreateLinkedTokenSource(Orders.Instance.Player, token);
        try
        {
            foreach (var step in lesson.Steps) await ShowTutorialStep(step, run.Token);
            SetViewed(lesson.Id);
        }
        catch (LessonLeftException left)
        {
            LogManager.Log($"Lesson {lesson.Id}: {left.Message}");
        }
        catch (Exception error) when (!run.IsCancellationRequested)
        {
            _failed.Add(lesson.Id);
            Tell(lesson.Id, error);
        }
        finally
        {
            if (_run == run) Release();
        }
        // Meanwhile the player may have come further.
        ExecuteTutorialTasks();
    }

    /// <summary>The running lesson begins again from its first step when its present one is over.</summary>
    public void ResetCurrentTutorial() => _currentTutorialData = null;

    void IPlayerService.ResetSession()
    {
        Release();
        _currentTutorialIndex = 0;
        _untold.Clear();
        _failed.Clear();
    }

    protected override void Created() => GameContext.Instance.Put<IGuidedTutorial>(this);

    protected override void Enabled()
    {
        base.Enabled();
        Listen<LevelUpdated>(_ => ExecuteTutorialTasks());
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        Release();
    }

    private async Task ShowTutorials()
    {
        if (!Lessons.ShowTutorials || _run is not null) return;
        var run = _run = CancellationTokenSource.CreateLinkedTokenSource(Orders.Instance.Player);
        try
        {
            while (Lessons.GetTutorial(HomePage.CurrentCampaignLevel, _currentTutorialIndex) is { Tutorial: { } lesson, Index: var index })
            {
                (_currentTutorialData, _currentTutorialIndex) = (lesson, index);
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
                    await WaitAtHome(run.Token);
                    continue;
                }
                if (_currentTutorialData is null) continue;
                _currentTutorialIndex++;
                SetViewed(lesson.Id);
            }
        }
        catch (Exception error) when (!run.IsCancellationRequested)
        {
            // What comes next builds on it, so that waits too.
            _currentTutorialIndex = Lessons.Tutorials.Count;
            Tell(_currentTutorialData?.Id, error);
        }
        finally
        {
            if (_run == run) Release();
        }
    }

    private void Tell(int? lesson, Exception error)
    {
        LogManager.LogError($"Lesson {lesson}: {error.Message}");
        if (error is not OperationCanceledException) Stage.Report(error);
    }

    private async Task WaitAtHome(CancellationToken run)
    {
        _currentTutorial = null;
        await Frames.Until(static () => HomePage.Instance is { } home && TutorialBase.IsViewReady(home), run);
    }

    private async Task ShowTutorialStep(TutorialStep step, CancellationToken run)
    {
        using var current = _currentTutorial = Make(step.AssetReference);
        // A step that hangs on something of its own doesn't hold up the next player.
        await current.ShowTutorial().WaitAsync(run);
        AnalyticsManager.SendTutorialStep(current.TutorialId);
    }

    private static TutorialBase Make(string address)
    {
        if (!Lessons.Templates.TryGetValue(address, out var template) || !_steps.TryGetValue($"{template["Step"]}", out var type))
            throw new InvalidDataException($"{address}: expected a template with a known step.");
        return (TutorialBase)template.ToObject(type, JsonSerializer.CreateDefault())!;
    }

    private void SetViewed(int id)
    {
        UserProfile.Instance.SetViewedTutorial(id);
        _untold.Add(id);
        foreach (var untold in _untold.ToArray()) TellServer(untold).Go();
    }

    private async Task TellServer(int id)
    {
        if (await Orders.Tell(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(id), CallType.NonForceRetry, Orders.Instance.Player) is { IsSuccessful: true }) _untold.Remove(id);
    }

    /// <summary>Whatever runs ends, and the player has everything back.</summary>
    private void Release()
    {
        var (run, step) = (_run, _currentTutorial);
        (_run, _currentTutorial, _currentTutorialData) = (null, null, null);
        step?.Dispose();
        run.CancelLastLoad();
    }
}
