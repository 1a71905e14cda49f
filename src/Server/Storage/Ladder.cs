using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>A place on the arena's ladder and who holds it. The computer's have no face: nobody but they knows how they look.</summary>
internal sealed record Seat(int Rank, long Holder, User? Face, long Power)
{
    public string Id => Kept.Id(Holder);
}

/// <summary>The arena's ladder. A rank is a stored number, none is missing, and each is held by one.</summary>
internal sealed class Ladder(Database database)
{
    private const string Seats = "select rank, holder, user, defense from seat left join face on player = holder where ";

    /// <summary>0 for whoever has no place.</summary>
    public int Rank(string id) => (int)database.Number("select rank from seat where holder = ?1", Holder(id));

    /// <summary>Whoever comes begins at the end.</summary>
    public int Enter(string id)
    {
        database.Run("insert into seat select max(rank) + 1, ?1 from seat", Holder(id));
        return Rank(id);
    }

    public List<Seat> Between(long first, long last) => database.All(Seats + "rank between ?1 and ?2 order by rank", Read, first, last);

    public Seat? Find(string id) => database.All(Seats + "holder = ?1", Read, Holder(id)).SingleOrDefault();

    /// <summary>Players by their numbers, not by their ranks: neighbours lie together, and whoever swaps places meanwhile is neither forgotten nor met twice.</summary>
    public List<Seat> After(long player, int most) => database.All(Seats + "holder > ?1 order by holder limit ?2", Read, player, most);

    /// <summary>The lower one has won the higher one's place.</summary>
    public void Swap(string lower, string higher)
    {
        var (from, to) = (Rank(lower), Rank(higher));
        // Rows change one by one, and nobody may have two places in between.
        database.Run("update seat set holder = 0 where rank = ?1", to);
        database.Run("update seat set holder = ?2 where rank = ?1", from, Holder(higher));
        database.Run("update seat set holder = ?2 where rank = ?1", to, Holder(lower));
    }

    /// <param name="latest">Beyond it a battle can only end that was begun while the clock was ahead.</param>
    public bool IsAttacked(string id, long now, long latest) => database.Number("select count(*) from attack where defender = ?1 and until > ?2 and until <= ?3", Holder(id), now, latest) > 0;

    public void BeginAttack(string attacker, string defender, long until) =>
        database.Run("insert into attack values(?1, ?2, ?3) on conflict do update set defender = ?2, until = ?3", Holder(attacker), Holder(defender), until);

    public void EndAttack(string attacker) => database.Run("delete from attack where attacker = ?1", Holder(attacker));

    private static long? Holder(string id) => Residents.Holder(id) ?? PlayerStore.Key(id);

    private static Seat Read(SqliteDataReader row) =>
        new(row.GetInt32(0), row.GetInt64(1), row.IsDBNull(2) ? null : Kept.ReadFace(row, 2, row.GetInt64(1)), row.IsDBNull(3) ? 0 : row.GetInt64(3));
}
