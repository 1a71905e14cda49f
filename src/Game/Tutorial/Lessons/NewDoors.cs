using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Calls the player from a victory to the village, where a prize waits for him.</summary>
public sealed class BackToHomePageTutorial : WinStep
{
    protected override string Words => DynamicTexts.GetText("NavigateToHomeTutorial");

    protected override bool IsDue => DailyMissionController.ClaimableCount > 0;

    protected override string Goal => DynamicTexts.GetText("Victory_ToTasks");

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.DailyTaskPage, clearStack: true);
}

/// <summary>What is finished is paid, which raises the player's level and opens doors.</summary>
public sealed class DailyTaskGearTutorial : TutorialBase
{
    protected override Task WaitBeforeShowTask() => Come(static () => IsHome || IsViewReady(DailyTaskPage.Instance), static () => DailyTaskPage.Instance is not null);

    protected override async Task ShowTutorialTask()
    {
        if (DailyMissionController.ClaimableCount < 1) return;
        await Lead(static () => DailyMissionController.ClaimableCount < 1 && DailyTaskPage.Instance is not { IsPaying: true },
            AtHome(static page => page.DailyTaskButton, DynamicTexts.GetText("Tutorial_Step8_Dialog1"), "Boss"),
            AtLevelPrizes(),
            AtPrizes());
        await TakeLevelPrizes();
    }
}

/// <summary>Harder fights wait behind a door that has just opened.</summary>
public sealed class ChallengesTutorial : TutorialBase
{
    protected override Task ShowTutorialTask() => Remark("Boss", DynamicTexts.GetText("Tutorial_Step8_Dialog2"));
}
