using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;

namespace Cowbell.Game.BattleView.Hud;

// The way out of a battle that has ended.
public sealed partial class GameplayUIController
{
    private bool _resultShown;

    public void SetGameFinished(PlayerId winner, int starCount)
    {
        var state = View.CalculateResultState(winner);
        if (Data is { LevelType: LevelType.Campaign, IsHistoryReplay: false, Campaign: { } campaign })
            AnalyticsManager.SendLevelEnd(Data.LevelId + 1, UserWallet.Instance.GetCampaignLevel(campaign.LevelId) + 1,
                state == GameResultState.Win ? starCount : 0, state == GameResultState.Win, Data.LevelType);
        SetGameFinished(state, starCount);
    }

    /// <summary>The first outcome stands; whoever comes later with another is too late.</summary>
    public void SetGameFinished(GameResultState state, int starCount)
    {
        if (_resultShown) return;
        _resultShown = true;
        DialogController.TryGetInstance?.DisposeAllDialogs();
        View.RestoreGameplaySpeed();
        ConfigureGameplaySpeedButton();
        if (Data is { LevelType: LevelType.Campaign, IsHistoryReplay: false }) KeepCampaignResult(state);
        OpenResult(new FinishGamePopUpData
        {
            LevelType = Data.LevelType, MatchId = Data.MatchId, BlitzMatchId = Data.BlitzMatchId, LevelId = Data.LevelId, StarCount = starCount,
            Duration = Data.Duration, BattleId = Data.BattleId, State = state, IsHistoryReplay = Data.IsHistoryReplay, BackAction = NavigateBack,
            Team = [.. (Data.PlayerData?.CharacterStages ?? []).SelectMany(stage => stage.Characters ?? []).Select(fighter => fighter.GetCharacterData()).OfType<CharacterData>()],
        }).Go();
    }

    /// <summary>Leaves the battle.</summary>
    public void NavigateBack() => NavigationController.Instance.NavigateBack().Go();

    /// <summary>Tells the story that belongs to the level, where there is one, and waits until the player has read it.</summary>
    public async Task ShowComic(ComicShowType showType)
    {
        // A battle that is told again, or tried out, has no story.
        if (_data is not { IsHistoryReplay: false, BattleId.Length: > 0 } || ComicPage.Find(_data.LevelType, _data.MatchId, _data.LevelId, showType) is not { } comic) return;
        await BattleExit.Visit(UIViewName.ComicPage, comic, Lifetime);
    }

    private void KeepCampaignResult(GameResultState state)
    {
        var won = state == GameResultState.Win;
        if (won && Data is { Campaign: { } campaign, MatchId: { } match })
            UserLevelResult.Instance.SetResult(Data.LevelId, UserProfile.Instance.GetLevelStarCount(match, Data.LevelId), Data.LevelId < UserWallet.Instance.GetCampaignLevel(campaign.LevelId));
        UserProfile.Instance.SetLevelResult(Data.LevelId, won);
    }

    private async Task OpenResult(FinishGamePopUpData result)
    {
        // A popup that lies over the battle would keep the player in it.
        if (IsCovered) await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.GameplayScreen);
        if (DialogController.TryGetInstance is { } words) await words.Silence(Lifetime);
        Hide();
        foreach (var character in View.Characters) character.Celebrate(character.Slot.IsPlayerSlot == (result.State == GameResultState.Win));
        await View.GameCamera.Travel(View.SlotController.Location.Rest, ZoomDuration);
        // Without the page there is still a way out.
        if (!await NavigationController.Instance.NavigateToViewAsync(ResultPage(result), result)) NavigateBack();
    }

    // A draw counts as lost.
    private static int ResultPage(FinishGamePopUpData result) => (result.LevelType, result.State) switch
    {
        (LevelType.Blitz, GameResultState.Win) => UIViewName.BlitzWinPage,
        (LevelType.Blitz, _) => UIViewName.BlitzLosePage,
        (_, GameResultState.Win) => UIViewName.WinPage,
        _ => UIViewName.LosePage,
    };
}
