/*
 * Brings the player to his first honours, and speaks of them only while one is claimable and none
 * has a tier above zero. The server is asked for them first, since IsDue reads that count. Then
 * the base step offers the detour that GoOn takes from the victory page, and signposts at home and
 * among the achievements lead on until one is claimed.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>What the player has won so often is an honour, which is claimed in the village.</summary>
public sealed class LevelFiveRewardsTutorial : WinStep
{
    private const int WinsToldOf = 5;

    /// <summary>
    /// At level 5 this is said; at 4 or 6 it is null, and the base step points the way without a
    /// speaker.
    /// </summary>
    protected override string? Words => HomePage.CurrentCampaignLevel == WinsToldOf ? DynamicTexts.GetText("Tutorial_Step9_WinPage") : null;

    /// <summary>Whoever has found them by himself needn't be led there.</summary>
    protected override bool IsDue => AchievementController.Instance is { ClaimableCount: > 0 } honours && honours.Achievements.All(static honour => honour.Tier == 0);

    protected override string Goal => DynamicTexts.GetText("AchievementPage_Title");

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.AchievementPage, clearStack: true);

    protected override async Task WaitBeforeShowTask()
    {
        // After a start nobody has counted them yet.
        if (!await AchievementController.Instance.RefreshAsync(CallType.NonForceCancel)) throw new OperationCanceledException("The server doesn't tell what was achieved.");
        await base.WaitBeforeShowTask();
    }

    protected override async Task ShowTutorialTask()
    {
        HomePage.DeferDailyRewardsUntilNextLevel();
        await base.ShowTutorialTask();
        // The base step doesn't tell how it ended, so the state is read again.
        if (!IsDue) return;
        // With 3 claimable now, the signposts stay until 2 are left.
        var honours = AchievementController.Instance.ClaimableCount;
        await Lead(() => AchievementController.Instance.ClaimableCount < honours,
            AtHome(static page => page.AchievementButton, DynamicTexts.GetText("Tutorial_Step9_Achievements"), "Goat"),
            At<AchievementPage>(static page => page.IsReady ? page.FirstClaimableItem?.ClaimButton : null, dims: false) with { IsFree = true });
    }
}
