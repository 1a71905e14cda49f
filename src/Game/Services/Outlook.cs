using System.Globalization;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>Once a day, when nobody else wants the player at home, he hears what is near: a season that is about to begin, or an honour that lacks little.</summary>
public sealed class Outlook : SceneSingleton<Outlook>, IPlayerService
{
    private const string LastTold = "OutlookTold";
    private const int NearDays = 7;
    private const double NearlyThere = 0.95, ReadingTime = 4;

    private bool _isDue;

    /// <summary>Somebody whose season is over waits for the next one.</summary>
    private static string? Season
    {
        get
        {
            var all = EventLevelCollection.Instance;
            if (!all.IsUnlocked() || !all.Running.All(static season => season.IsCompleted) || all.Next is not { Start: { } start } next) return null;
            var days = (int)Math.Round((start - DateTimePro.Today).TotalDays);
            return days > NearDays ? null : days > 1 ? DynamicTexts.GetText("Outlook_Season").WithParams(next.Title, $"{days}") : DynamicTexts.GetText("Outlook_SeasonTomorrow").WithParams(next.Title);
        }
    }

    private static string? Honour => AchievementController.Instance.Achievements
        .Where(static honour => honour is { IsClaimable: false, IsCompleted: false, Target: > 0 } && honour.Progress >= honour.Target * NearlyThere).MaxBy(static honour => (double)honour.Progress / honour.Target) is { } near
        ? DynamicTexts.GetText("Outlook_Honour").WithParam(DynamicTexts.GetText<AchievementData>(near.Id!, "Achievement_$_Desc").WithParam(near.Target.ToString("N0", CultureInfo.InvariantCulture))) : null;

    void IPlayerService.OnLoggedIn() => _isDue = true;

    void IPlayerService.ResetSession() => _isDue = false;

    /// <summary>A new day has begun.</summary>
    void IPlayerService.FollowServer() => _isDue = true;

    protected override void Update()
    {
        // On a slow server he is at home before his honours are.
        if (!_isDue || AchievementController.Instance.Achievements.Count == 0 || !Visit.IsOpenToNews) return;
        _isDue = false;
        var today = string.Create(CultureInfo.InvariantCulture, $"{GameServerManager.Instance.Session?.UserId} {DateTimePro.Today:yyyy-MM-dd}");
        if (Preferences.Instance.GetString(LastTold) == today || (Season ?? Honour) is not { } words) return;
        Preferences.Instance.Set(LastTold, today);
        OverlayScreen.Instance.ShowMessage(words, ReadingTime);
    }
}
