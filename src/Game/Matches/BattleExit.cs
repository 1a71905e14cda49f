using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Matches;

/// <summary>The ways out of a battle's result.</summary>
internal static class BattleExit
{
    private static NavigationController Navigation => NavigationController.Instance;

    /// <summary>Leaves the result and the battle behind it. From a campaign it leads to the map, wherever the battle was begun.</summary>
    public static Task<bool> Leave(FinishGamePopUpData result) => result switch
    {
        { LevelType: LevelType.Campaign } when result.Counts() && Navigation.FindViewInStack(UIViewName.ChapterPage) is not null => Navigation.NavigateBackToViewAsync(UIViewName.ChapterPage),
        { LevelType: LevelType.Campaign } when result.Counts() && LevelCollection.Instance.GetCampaign(result.MatchId) is { } campaign =>
            Navigation.NavigateToViewAsync(UIViewName.ChapterPage, campaign, clearStack: true),
        _ => Navigation.NavigateBack(2),
    };

    /// <summary>Shows a view over the result and waits until the player has left it.</summary>
    public static async Task Visit(int viewName, object data, CancellationToken token)
    {
        if (Navigation.CanOpen(viewName) && await Navigation.NavigateToViewAsync(viewName, data))
            await Frames.Until(() => Navigation.FindViewInStack(viewName) is null, token);
    }

    /// <summary>Whether the server knows of the battle: it doesn't of one that is only told again, or tried out.</summary>
    public static bool Counts(this FinishGamePopUpData result) => !result.IsHistoryReplay && result.LevelType switch
    {
        // These two have no battle of their own on the server, only the day's progress.
        LevelType.Challenge => result.MatchId is { Length: > 0 },
        LevelType.DeathLine => true,
        _ => result.BattleId is { Length: > 0 },
    };
}
