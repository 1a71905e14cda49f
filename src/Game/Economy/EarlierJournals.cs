using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Economy;

/// <summary>
/// What games before this one have written down of battles and orbs, under names that held the port of their server. It may have another one by now, so nobody
/// found it any more. The player's own moves into his journals when he comes in.
/// </summary>
internal static class EarlierJournals
{
    private const string KeyPrefix = "Tavarune.Pending.", Victories = ".Victories", Fighting = ".Fighting";

    /// <summary>Whether a preference is somebody's who may still come in.</summary>
    public static bool IsOne(string key) => key.StartsWith(KeyPrefix, StringComparison.Ordinal);

    public static void TakeOver()
    {
        if (GameServerManager.Instance.Session is not { } session) return;
        TakeOrbs(session.UserId);
        var (preferences, account) = (Preferences.Instance, $".{GameConnection.CacheRealm}.{session.UserId}");
        foreach (var key in preferences.Keys.Where(IsOne))
            try
            {
                if (key.EndsWith(account, StringComparison.Ordinal)) Take<LevelFinishRequest>(key, static report => new()
                {
                    LevelType = LevelType.Event, MatchId = report.Campaign, LevelId = report.Level, StarCount = report.Star, Duration = report.Duration, BattleId = report.BattleId,
                    State = report.Star > 0 ? GameResultState.Win : GameResultState.Lose,
                });
                else if (key.EndsWith(account + Victories, StringComparison.Ordinal)) Take<FinishGamePopUpData>(key, static victory => victory);
                else if (key.EndsWith(account + Fighting, StringComparison.Ordinal))
                {
                    if (preferences.GetBool(key)) BattleJournal.KeepPaid(new FinishGamePopUpData());
                    preferences.Delete(key);
                }
            }
            catch (JsonException error)
            {
                LogManager.LogError($"{key} can't be read: {error.Message}");
            }

        void Take<T>(string key, Func<T, FinishGamePopUpData> read)
        {
            foreach (var battle in Serialization.Deserialize<List<T>>(preferences.GetString(key)) ?? []) BattleJournal.Keep(read(battle));
            preferences.Delete(key);
        }
    }

    /// <summary>Of several files the last one counts: what was opened before, the server keeps until the player has seen it.</summary>
    private static void TakeOrbs(string player)
    {
        var folder = new DirectoryInfo(Path.Combine(Preferences.Instance.Folder, "orb-operations"));
        if (!folder.Exists) return;
        var own = Path.Combine(folder.FullName, $"{Journal.Account}.json");
        foreach (var file in folder.EnumerateFiles($"{player}-*-{Journal.Clean(GameConnection.CacheRealm)}.json").OrderByDescending(static file => file.LastWriteTimeUtc))
            if (File.Exists(own)) file.Delete();
            else file.MoveTo(own);
    }
}
