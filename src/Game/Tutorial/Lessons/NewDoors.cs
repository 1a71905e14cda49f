using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Calls the player from a victory to the village, where a prize waits for him.</summary>
public sealed class BackToHomePageTutorial : WinStep
{
    protected override string Words => DynamicTexts.GetText("NavigateToHomeTutorial");

    protected override bool IsDue => DailyMissionController.ClaimableCount > 0;

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.DailyTaskPage, clearStack: true);

    protected override bool BringsFromHome => false;
}

/// <summary>What is finished is paid, which raises the player's level and opens doors.</summary>
public sealed class DailyTaskGearTutorial : TutorialBase
{
    protected override Task WaitBeforeShowTask() => Come(static () => IsHome || IsViewReady(DailyTaskPage.Instance), static () => DailyTaskPage.Instance is not null);

    protected override async Task ShowTutorialTask()
    {
        if (IsPaid())
        {
            if (Door.To(UIViewName.ChallengePage).IsOpen) await TellOfChallenges();
            return;
        }
        await Lead(static () => IsPaid() && DailyTaskPage.Instance is not { IsPaying: true } && !LevelUpController.HasPendingLevelUpReward,
            AtHome(static page => page.DailyTaskButton, DynamicTexts.GetText("Tutorial_Step8_Dialog1"), "Boss"),
            AtLevelPrizes(),
            AtPrizes(DynamicTexts.GetText("Tutorial_Step8_Dialog1")));
        var board = await ComeTo<DailyTaskPage>();
        board.Choose(DailyTaskType.PlayChallenge);
        await RemarkFrom(new(-440, -148), DynamicTexts.GetText("Tutorial_Step8_Dialog2"));

        static bool IsPaid() => DailyMissionController.ClaimableCount < 1;
    }

    // Whoever has fetched his prize already hears it before the house itself, and then stands at the gate again.
    private async Task TellOfChallenges()
    {
        await ShowHouse(HomePageItem.Challenge);
        using (HighlightController.Instance.ShowBright([HomePage.Instance!.ButtonTo(UIViewName.ChallengePage)]))
            await Tell("Boss", DynamicTexts.GetText("Tutorial_Step8_Dialog2"));
        await ShowHouse(HomePageItem.Campaign);
    }
}
