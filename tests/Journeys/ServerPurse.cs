using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Cowbell.Journeys.Tests;

/// <summary>A player's amounts in the file of a running server, for tests that need him rich, or poorer than his game believes.</summary>
internal sealed class ServerPurse(string folder, string userId)
{
    private readonly long _player = long.Parse(userId, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);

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
        using var together = players.BeginTransaction();
        foreach (var (item, amount) in amounts)
        {
            using var command = players.CreateCommand();
            command.CommandText = "insert into wallet values($player, $item, $amount) on conflict do update set amount = $amount";
            command.Parameters.AddWithValue("$player", _player);
            command.Parameters.AddWithValue("$item", item);
            command.Parameters.AddWithValue("$amount", amount);
            command.ExecuteNonQuery();
        }
        together.Commit();
    }

    /// <summary>How many orders the server has carried out for him.</summary>
    public long CountOperations()
    {
        using var players = Open();
        using var command = players.CreateCommand();
        command.CommandText = "select count(*) from operation where player = $player";
        command.Parameters.AddWithValue("$player", _player);
        return (long)command.ExecuteScalar()!;
    }

    private SqliteConnection Open()
    {
        var players = new SqliteConnection($"Data Source={Path.Combine(ConnectedGame.ServerOf(folder), "players.db")};Pooling=false");
        players.Open();
        return players;
    }
}
