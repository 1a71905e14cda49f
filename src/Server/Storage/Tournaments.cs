using Cowbell.Rules.Json;
using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>What somebody has reached in a tournament.</summary>
/// <param name="Board">He plays for a place among those on the same one.</param>
/// <param name="Claimed">The milestones whose prizes he has taken, by their places in the event's list.</param>
internal sealed record Score(int Board, long Points, List<int> Claimed);

/// <summary>Somebody on a board, and his place there once it is final.</summary>
internal sealed record Contestant(User User, long Points, long? Place);

/// <summary>The points of all players in tournaments, in boards that fill one after the other.</summary>
internal sealed class Tournaments(Database database)
{
    /// <summary>Null for whoever hasn't scored.</summary>
    public Score? Find(string tournament, string id) =>
        database.All("select board, points, claimed from score where player = ?1 and event = ?2",
            row => new Score(row.GetInt32(0), row.GetInt64(1), Kept.Read<List<int>>(row.GetString(2)) ?? []), PlayerStore.Key(id), tournament).SingleOrDefault();

    /// <summary>Whoever scores for the first time comes to the newest board, or begins the next one.</summary>
    public void Add(string tournament, string id, long points, long now, int boardSize)
    {
        if (database.Run("update score set points = points + ?3, at = ?4 where player = ?1 and event = ?2", PlayerStore.Key(id), tournament, points, now) > 0) return;
        var board = Math.Max(1, LastBoard(tournament));
        if (database.Number("select count(*) from score where event = ?1 and board = ?2", tournament, board) >= boardSize) board++;
        database.Run("insert into score(player, event, board, points, at) values(?1, ?2, ?3, ?4, ?5)", PlayerStore.Key(id), tournament, board, points, now);
    }

    public void Claim(string tournament, string id, List<int> claimed) =>
        database.Run("update score set claimed = ?3 where player = ?1 and event = ?2", PlayerStore.Key(id), tournament, Serialization.Serialize(claimed));

    /// <summary>0 where nobody has scored.</summary>
    public long LastBoard(string tournament) => database.Number("select coalesce(max(board), 0) from score where event = ?1", tournament);

    /// <summary>Who plays on a board, the best first. Of equals, whoever had his points first.</summary>
    public List<Contestant> Board(string tournament, long board) => database.All("""
        select f.user, s.player, s.points, s.place from score s join face f on f.player = s.player
        where s.event = ?1 and s.board = ?2 order by s.points desc, s.at, s.player
        """, Read, tournament, board);

    /// <summary>The place is final.</summary>
    public void Settle(string tournament, string id, long place) =>
        database.Run("update score set place = ?3 where player = ?1 and event = ?2", PlayerStore.Key(id), tournament, place);

    /// <summary>The last tournament in which somebody got a place, and that place.</summary>
    public (string Tournament, long Place)? Latest(string id) =>
        database.All("select event, place from score where player = ?1 and place is not null order by at desc limit 1", row => ((string, long)?)(row.GetString(0), row.GetInt64(1)), PlayerStore.Key(id)).SingleOrDefault();

    /// <summary>Forgets some of the scores that are older than this; whether there may be more of them.</summary>
    public bool Clear(DateTimeOffset before, int most) => database.Run(
        "delete from score where (player, event) in (select player, event from score where at < ?1 order by at limit ?2)", before.ToUnixTimeSeconds(), most) == most;

    private static Contestant Read(SqliteDataReader row) => new(Kept.ReadFace(row, 0, row.GetInt64(1)), row.GetInt64(2), row.IsDBNull(3) ? null : row.GetInt64(3));
}
