using Cowbell.Game.BattleView;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services.Online;

namespace Cowbell.Game.Pages.Online;

/// <summary>The way through the pages of a live match: team, search, battle, result, and the next match.</summary>
public static class OnlineBattleFlow
{
    /// <summary>Under which the player's profile keeps his team.</summary>
    public const string TeamGroup = "OnlineTeam";

    private const int TeamSize = 5;
    private const double ErrorTime = 3.5;

    private static OnlineBattleService Service => OnlineBattleService.Instance;

    private static List<CharacterPointerId> KeptTeam => [.. UserProfile.Instance.GetGroupCharacters(TeamGroup) ?? []];

    /// <summary>To the team page, or back into a match that still runs.</summary>
    public static async Task OpenOnlineAsync()
    {
        if (Service.State == OnlineBattleState.Searching) return;
        try
        {
            if (await Service.TryResumeAsync()) await FindMatchAsync();
            else await NavigationController.Instance.NavigateToViewAsync(UIViewName.SelectTeamPage, CreateTeamSelectionData());
        }
        catch (Exception error)
        {
            LogManager.LogError($"Online: {error.Message}");
            ShowError(ErrorKeys.OnlineBattleUnavailable);
        }
    }

    public static SelectTeamPageData CreateTeamSelectionData() => new()
    {
        LevelType = LevelType.Online, SelectedCharacters = KeptTeam, RequiredCharacterCount = TeamSize, OnReadyAsync = PrepareAsync, OnReadyCompletedAsync = FindMatchAsync,
    };

    /// <summary>Keeps the team, and takes a place in the queue with it.</summary>
    public static async Task<bool> PrepareAsync(List<CharacterPointerId> team, CancellationToken token)
    {
        if (await Service.TryResumeAsync(token)) return true;
        var saved = await NetworkCaller.Invoke(() => RemoteCalls.SaveOnlineTeam.Ask(new OnlinePrepareRequest { Team = team }), CallType.ForceCancel, token, silent: true);
        if (!saved.IsSuccessful) return false;
        UserProfile.Instance.SetCharacters(TeamGroup, [.. team]);
        if (await Service.PrepareAsync(team, token)) return true;
        ShowError(ErrorKeys.OnlineBattleUnavailable);
        return false;
    }

    public static Task FindMatchAsync() => NavigationController.Instance.NavigateToViewAsync(UIViewName.MatchMakingPopUp);

    /// <summary>Another match with the same team.</summary>
    public static async Task NewMatchAsync()
    {
        var team = KeptTeam;
        await ReturnToTeamSelectionAsync();
        if (team.Count != TeamSize) return;
        bool isReady;
        using (OverlayScreen.Instance.ShowWaiting(Service.Lifetime)) isReady = await PrepareAsync(team, default);
        if (isReady) await FindMatchAsync();
    }

    public static async Task ReturnToTeamSelectionAsync()
    {
        await Service.LeaveAsync();
        await NavigationController.Instance.NavigateToViewAsync(UIViewName.SelectTeamPage, CreateTeamSelectionData(), clearStack: true);
    }

    /// <summary>Out of a match that isn't over: he gives it up, or doesn't wait for the line any more.</summary>
    public static async Task LeaveMatchAsync()
    {
        await Service.LeaveAsync();
        await NavigationController.Instance.NavigateBackToViewAsync(UIViewName.OnlineBattleHomePage);
    }

    /// <summary>A reason without words of its own is told as "not available".</summary>
    public static void ShowError(string key) =>
        OverlayScreen.Instance.ShowError(Words(key), ErrorTime);

    /// <summary>How the match has ended for the player, with what the server said last of it.</summary>
    public static Task<bool> ShowResult(GameResultState state) => ShowResult(new OnlineResultPageData(state, Service.Latest?.Players ?? Service.Bootstrap?.Players ?? [], Service.Latest?.TeamResults ?? []) { Streak = CountStreak(state) });

    /// <summary>Nobody knows how it has ended.</summary>
    /// <param name="reason">The key of a text; without words of its own it is told as "not available".</param>
    public static Task<bool> ShowConnectionFailure(string reason) =>
        ShowResult(new OnlineResultPageData(GameResultState.Draw, Service.Latest?.Players ?? Service.Bootstrap?.Players ?? [], [], IsDisconnected: true, reason));

    private static Task<bool> ShowResult(OnlineResultPageData result) => NavigationController.Instance.NavigateToViewAsync(UIViewName.OnlineResultPage, result);

    /// <summary>How many matches the player has won in a row, with this one. It is kept where he plays.</summary>
    private static int CountStreak(GameResultState state)
    {
        if (state == GameResultState.Draw) return 0;
        var key = $"OnlineStreak {GameServerManager.Instance.Session?.UserId}";
        var streak = state == GameResultState.Win ? Preferences.Instance.GetInt(key) + 1 : 0;
        Preferences.Instance.Set(key, streak);
        return streak;
    }

    internal static string Words(string key) => DynamicTexts.Instance.GetText(key, DynamicTexts.GetText(ErrorKeys.OnlineBattleUnavailable));
}
