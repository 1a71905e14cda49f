using Cowbell.Rules.Json;
using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>By what players are ranked: a column and its index, and the column's name in the counts.</summary>
internal sealed record Ranking
{
    public static readonly Ranking Collection = new("collection"), Team = new("team");

    private Ranking(string column)
    {
        const string select = "select user, player, ", from = " from face where ";
        Own = $"{select}{column}{from}player = ?1";
        Below = $"{select}{column}{from}{column} <= ?1 and ({column} < ?1 or player > ?2) order by {column} desc, player limit ?3";
        Above = $"{select}{column}{from}{column} >= ?1 and ({column} > ?1 or player < ?2) order by {column}, player desc limit ?3";
        // Whole steps above his, then those above him in his own, then his equals, of whom the smaller number comes first.
        Rank = $"""
            select 1 + (select coalesce(sum(players), 0) from tally where kind = '{column}' and step > ?1 >> 8)
                + (select count(*) from face where {column} > ?1 and {column} < ((?1 >> 8) + 1) << 8)
                + (select count(*) from face where {column} = ?1 and player < ?2)
            """;
    }

    internal string Own { get; }
    internal string Below { get; }
    internal string Above { get; }
    internal string Rank { get; }
}

/// <summary>Where somebody stands in a ranking.</summary>
internal sealed record Place(User User, long Power);

/// <summary>Lists of players by their power. They open no records, and know every change as soon as it is kept.</summary>
internal sealed class Rankings(Database database)
{
    public void Keep(Face face) => database.Run("""
        insert into face(player, user, collection, team, defense) values(?1, ?2, ?3, ?4, ?5)
        on conflict do update set user = ?2, collection = ?3, team = ?4, defense = ?5 where user <> ?2 or collection <> ?3 or team <> ?4 or defense <> ?5
        """, Key(face.User.Id), Serialization.Serialize(face.User), face.CollectionPower, face.TeamPower, face.DefensePower);

    /// <summary>Null for whoever isn't ranked.</summary>
    public Place? Find(Ranking ranking, string id) => database.All(ranking.Own, Read, Key(id)).SingleOrDefault();

    /// <summary>Those who come after a place, or from the top.</summary>
    public List<Place> Below(Ranking ranking, Place? place, int most) =>
        database.All(ranking.Below, Read, place?.Power ?? long.MaxValue, place is null ? 0 : Key(place.User.Id), most);

    /// <summary>Those who come before a place, in the order of the list.</summary>
    public List<Place> Above(Ranking ranking, Place place, int most)
    {
        var places = database.All(ranking.Above, Read, place.Power, Key(place.User.Id), most);
        places.Reverse();
        return places;
    }

    /// <summary>Counted from 1.</summary>
    public long Rank(Ranking ranking, Place place) => database.Number(ranking.Rank, place.Power, Key(place.User.Id));

    private static long? Key(string? id) => Residents.Holder(id) ?? PlayerStore.Key(id);

    private static Place Read(SqliteDataReader row) => new(Kept.ReadFace(row, 0, row.GetInt64(1)), row.GetInt64(2));
}
