using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Where the day's tasks are, and how one of them leads into a battle. Whoever stands before the board already isn't sent home for that.</summary>
public sealed class DailyTaskFinalTutorial : TutorialBase
{
    protected override Task WaitBeforeShowTask() => Come(static () => LevelUpPopUp.Instance is not null || IsAtBoard || IsHome, static () => false);

    private static bool IsAtBoard => IsViewReady(DailyTaskPage.Instance);

    protected override async Task ShowTutorialTask()
    {
        await TakeLevelPrizes();
        await Come(static () => IsAtBoard || IsHome, static () => false);
        await LeadIntoTale(DynamicTexts.GetText("Tutorial_Step2_DailyTask1"), DynamicTexts.GetText("Tutorial_Step2_DailyTask2"),
            DynamicTexts.GetText("Tutorial_Step2_DailyTask3"));
    }
}

/// <summary>From a victory to the task that it has finished.</summary>
public sealed class DailyTaskWinTutorial : WinStep
{
    protected override string? Words => null;

    protected override bool IsDue => Finished.IsThere;

    protected override string Goal => DynamicTexts.GetText("Victory_ToTasks");

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.DailyTaskPage, clearStack: true);
}

/// <summary>A finished task is paid, and may bring a new level. Whoever has gone on from his victory hears of it at home.</summary>
public sealed class DailyTaskTutorial : TutorialBase
{
    protected override async Task ShowTutorialTask()
    {
        if (Finished.IsThere)
        {
            var words = DynamicTexts.GetText("Tutorial_Step5_DailyTask");
            await Lead(static () => !Finished.IsThere, AtHome(static page => page.DailyTaskButton, words, "Boss"), AtPrizes(IsReached(UIViewName.DailyTaskPage) ? words : null));
        }
        await Frames.Until(static () => DailyTaskPage.Instance is not { IsPaying: true }, Running);
        await TakeLevelPrizes();
    }
}

/// <summary>On to the next task that is a battle of the tale, if there is one, for whoever has left before he came there.</summary>
public sealed class DailyTask2Tutorial : TutorialBase
{
    protected override Task ShowTutorialTask() => LeadIntoTale();
}

/// <summary>One of a beginner's first tasks, done and not yet paid.</summary>
file static class Finished
{
    private const int FirstPhase = 1;

    public static bool IsThere => DailyMissionController.Snapshot is { TutorialPhase: <= FirstPhase, ClaimableCount: > 0 };
}
