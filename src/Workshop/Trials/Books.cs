using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a server's file says of its players' amounts, for whoever has killed games or servers.</summary>
public sealed class Books(string server) : IDisposable
{
    private readonly Database _database = Database.OpenForReading(Path.Combine(server, "players.db"));

    /// <summary>How many amounts aren't the sum of their ledger.</summary>
    public int Unbalanced => (int)_database.Number("""
        select count(*) from (select player, item, amount from wallet) left join (select player p, item i, sum(change) total from ledger group by player, item)
        on player = p and item = i where amount is not total
        """);

    /// <summary>How often a call has given or taken something.</summary>
    public int Count(RemoteCall call, string item) => (int)_database.Number("select count(*) from ledger where cause = ?1 and item = ?2", call.Name, item);

    public void Dispose() => _database.Dispose();
}
