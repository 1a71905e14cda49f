using System.Globalization;
using Cowbell.Server.Storage;

namespace Cowbell.Server;

/// <summary>Closes accounts and opens them again, also while their server runs: whoever plays notices it with his next call.</summary>
public static class Accounts
{
    /// <param name="name">What the player calls himself, or his id.</param>
    /// <returns>The ids of all who are called so. Only one who is alone with his name was changed.</returns>
    public static List<string> SetBanned(string folder, string name, bool isBanned)
    {
        var file = Path.Combine(folder, "players.db");
        if (!File.Exists(file)) throw new FileNotFoundException($"Nobody has played in {folder}: expected players.db there.", file);
        using var players = Database.OpenForWriting(file);
        var found = players.All("select id from player where id = ?1 or json_extract(record, '$.DisplayName') = ?2", row => row.GetInt64(0), PlayerStore.Key(name), name);
        if (found is [var one]) players.Run("update player set banned = ?2 where id = ?1", one, isBanned);
        return found.ConvertAll(id => id.ToString("x", CultureInfo.InvariantCulture));
    }
}
