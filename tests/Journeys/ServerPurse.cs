/*
 * Reads and changes a player's rows directly in the server's SQLite file, past the server and the
 * game. Each method opens its own connection through Open and closes it when done, so no state is
 * shared but the player's number. Nothing here tells a game that is already running; it sees a
 * change only when it fetches its data again.
 */
using System.Globalization;
using Cowbell.Rules.Json;
using Cowbell.Server.Players;
using Microsoft.Data.Sqlite;

namespace Cowbell.Journeys.Tests;

/// <summary>A player's amounts in the file of a running server, for tests that need him rich, or poorer than his game believes.</summary>
internal sealed class ServerPurse(string folder, string userId)
{
    /// <summary>
    /// The id is the player's number in hexadecimal: "1F" becomes 31. A prefix such as "0x" isn't
    /// accepted, and a malformed id throws as soon as the object is made.
    /// </summary>
    private readonly long _player = long.Parse(userId, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);

    /// <summary>
    /// Items without a row are missing from the result, not listed with 0.
    /// </summary>
    public Dictionary<string, long> Read()
    {
        using var players = Open();
        using var command = players.CreateCommand();
        command.CommandText = "select item, amount from wallet where player = $player";
        command.Parameters.AddWithValue("$player", _player);
        using var rows = command.ExecuteReader();
        var amounts = new Dictionary<string, long>();
        while (rows.Read()) amounts[rows.GetString(0)] = rows.GetInt64(1);
        return amounts;
    }

    public void Write(IEnumerable<KeyValuePair<string, long>> amounts)
    {
        using var players = Open();
        // All amounts are written or none: if one insert throws, the transaction is disposed
        // without a commit and rolls back.
        using var together = players.BeginTransaction();
        foreach (var (item, amount) in amounts)
        {
            using var command = players.CreateCommand();
            // An amount replaces what is there and isn't added to it: with 40 in the purse,
            // writing 100 leaves 100. Items that aren't named keep their amounts.
            command.CommandText = "insert into wallet values($player, $item, $amount) on conflict do update set amount = $amount";
            command.Parameters.AddWithValue("$player", _player);
            command.Parameters.AddWithValue("$item", item);
            command.Parameters.AddWithValue("$amount", amount);
            command.ExecuteNonQuery();
        }
        together.Commit();
    }

    /// <summary>Gives him points in a tournament.</summary>
    public void Score(string tournament, long points)
    {
        using var players = Open();
        using var command = players.CreateCommand();
        // Points are set, not added, so a second call for the same row replaces the first.
        command.CommandText = "insert into score(player, event, board, points, at) values($player, $event, 1, $points, 0) on conflict do update set points = $points";
        command.Parameters.AddWithValue("$player", _player);
        command.Parameters.AddWithValue("$event", tournament);
        command.Parameters.AddWithValue("$points", points);
        command.ExecuteNonQuery();
    }

    /// <summary>Looks into everything else that the server keeps of him, and changes it. The rules must be entered.</summary>
    public T ChangeRecord<T>(Func<PlayerRecord, T> change)
    {
        using var players = Open();
        using var command = players.CreateCommand();
        command.Parameters.AddWithValue("$player", _player);
        command.CommandText = "select record from player where id = $player";
        // The player must already have a row, as there is nothing to change without one.
        var record = Serialization.Deserialize<PlayerRecord>((string)command.ExecuteScalar()!)!;
        // The change works on the record in memory, which is then written back whole. If it
        // throws, the row stays as it was.
        var found = change(record);
        // The same command is used again, so $player is still bound and only $record has to be
        // added.
        command.CommandText = "update player set record = $record where id = $player";
        command.Parameters.AddWithValue("$record", Serialization.Serialize(record));
        command.ExecuteNonQuery();
        return found;
    }

    /// <summary>How many orders the server has carried out for him.</summary>
    public long CountOperations()
    {
        using var players = Open();
        using var command = players.CreateCommand();
        command.CommandText = "select count(*) from operation where player = $player";
        command.Parameters.AddWithValue("$player", _player);
        // SQLite hands integers over as long, and a count gives 0 when no row matches, so the cast
        // holds for a new player too.
        return (long)command.ExecuteScalar()!;
    }

    private SqliteConnection Open()
    {
        // Without pooling, disposing the connection really closes the file. A pooled one would
        // keep it open, which can stop a test from deleting its folder.
        var players = new SqliteConnection($"Data Source={Path.Combine(ConnectedGame.ServerOf(folder), "players.db")};Pooling=false");
        players.Open();
        return players;
    }
}
