using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Highlight;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Calls the player home from the map, where a prize waits for him. He may fight on as long as he likes, and hears it again after each victory.</summary>
public sealed class BackToHomePageTutorial : TutorialBase
{
    [JsonProperty] private readonly string _dialogCharacterId = "Goat";

    protected override Task WaitBeforeShowTask() => Come(
        static () => IsViewReady(HomePage.Instance) || IsViewReady(ChapterPage.Instance),
        static () => WinPage.Instance is not null || ChapterPage.Instance is not null);

    protected override async Task ShowTutorialTask()
    {
        while (!IsOver())
        {
            var level = HomePage.CurrentCampaignLevel;
            using (HandController.Instance.ShowArrow(HudController.Instance.HomeButton))
            {
                await Remark(_dialogCharacterId, DynamicTexts.GetText("NavigateToHomeTutorial"), fromRight: true);
                await Wait(static () => IsOver() || Navigation.CurrentView is not ChapterPage);
            }
            await Wait(() => IsOver() || HomePage.CurrentCampaignLevel > level && IsViewReady(ChapterPage.Instance));
        }

        static bool IsOver() => DailyMissionController.ClaimableCount < 1 || IsHome;
    }
}

/// <summary>What is finished is paid, which raises the player's level and opens doors.</summary>
public sealed class DailyTaskGearTutorial : TutorialBase
{
    protected override Task WaitBeforeShowTask() => ComeHome();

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
            AtPrizes());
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
