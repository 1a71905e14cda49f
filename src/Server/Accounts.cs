using Cowbell.Rules.Content;
using Cowbell.Server.Storage;

namespace Cowbell.Server;

/// <summary>Closes accounts, opens them again and writes letters, also while their server runs: whoever plays notices it.</summary>
public static class Accounts
{
    /// <param name="name">What the player calls himself, or his id.</param>
    /// <returns>The ids of all who are called so. Only one who is alone with his name was changed.</returns>
    public static List<string> SetBanned(string folder, string name, bool isBanned)
    {
        using var players = Open(folder);
        var found = Find(players, name);
        if (found is [var one]) players.Run("update player set banned = ?2 where id = ?1", PlayerStore.Key(one), isBanned);
        return found;
    }

    /// <summary>Sends a letter. What it says was given to a player is given to him now.</summary>
    /// <param name="name">Whom it is for; null for everybody.</param>
    /// <returns>The ids of all who are called so. Only one who is alone with his name has got it.</returns>
    public static List<string> Send(string folder, GameContent content, Letter letter, string? name, TimeProvider clock)
    {
        using var players = Open(folder);
        var found = name is null ? [] : Find(players, name);
        if (name is not null && found.Count != 1) return found;
        var store = new PlayerStore(players, content, new GameClock(clock));
        players.Run("begin immediate");
        if (!store.Send(found.SingleOrDefault(), letter)) throw new FormatException($"{name} is banned: nothing can be given to him now.");
        players.Run("commit");
        return found;
    }

    private static Database Open(string folder)
    {
        var file = Path.Combine(folder, "players.db");
        return File.Exists(file) ? Database.OpenForWriting(file) : throw new FileNotFoundException($"Nobody has played in {folder}: expected players.db there.", file);
    }

    private static List<string> Find(Database players, string name) =>
        players.All("select id from player where id = ?1 or iif(json_valid(record), record ->> '$.DisplayName', null) = ?2", row => PlayerStore.Id(row.GetInt64(0)), PlayerStore.Key(name), name);
}
