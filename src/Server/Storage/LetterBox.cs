using System.Globalization;
using Cowbell.Rules.Json;
using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>All letters. One to everybody is kept once, and beside it who has opened it.</summary>
internal sealed class LetterBox(Database database, GameClock clock)
{
    private const long Everybody = 0;
    private const string Own = "select l.id, l.content, o.read, o.claimed from letter l left join opened o on o.letter = l.id and o.player = ?1 where l.player in (0, ?1) and l.expires > ?2 and ";

    /// <summary>The number of the newest letter.</summary>
    public long Newest => database.Number("select coalesce(max(id), 0) from letter");

    /// <param name="id">The player; null for everybody.</param>
    public void Send(string? id, Letter letter)
    {
        var message = letter.Seal(clock.UnixNow);
        database.Run("insert into letter(player, expires, content) values(?1, ?2, ?3)", id is null ? Everybody : PlayerStore.Key(id), message.ExpiresAt, Serialization.Serialize(message));
    }

    /// <summary>A player's letters that were sent before this one, the newest first.</summary>
    public List<InboxMessageData> Before(string letter, string id, long now, int most) =>
        [.. database.All(Own + "l.id < ?3 order by l.id desc limit ?4", Read, PlayerStore.Key(id), now, Number(letter) ?? long.MaxValue, most).OfType<InboxMessageData>()];

    /// <summary>One of a player's own; null when it is gone or somebody else's.</summary>
    public InboxMessageData? Find(string? letter, string id, long now) => database.All(Own + "l.id = ?3", Read, PlayerStore.Key(id), now, Number(letter)).SingleOrDefault();

    /// <summary>Notes that he has read it, or taken its prizes.</summary>
    public void Keep(InboxMessageData letter, string id) => database.Run("insert into opened values(?1, ?2, ?3, ?4) on conflict do update set read = ?3, claimed = ?4",
        PlayerStore.Key(id), Number(letter.Id), letter.ReadAt, letter.TransactionState == InboxTransactionState.Claimed);

    /// <summary>Who got a letter after this one; null for everybody.</summary>
    public List<string?> ReceiversAfter(long letter) =>
        database.All("select distinct player from letter where id > ?1", row => row.GetInt64(0) is Everybody ? null : PlayerStore.Id(row.GetInt64(0)), letter);

    /// <summary>What a clock has dated that had forgotten the year is as good as new.</summary>
    /// <returns>Whether the clock knows the year by now.</returns>
    public bool MendDates()
    {
        if (clock.UnixNow < PlayerRecord.Beginning) return false;
        database.Run("""
            update letter set expires = expires - (content ->> '$.SentAt') + ?1, content = json_set(content, '$.SentAt', ?1, '$.ExpiresAt', (content ->> '$.ExpiresAt') - (content ->> '$.SentAt') + ?1)
            where expires < ?2
            """, clock.UnixNow, PlayerRecord.Beginning);
        return true;
    }

    /// <summary>Throws some away that have expired; whether there may be more of them.</summary>
    public bool Clear(DateTimeOffset now, int most)
    {
        MendDates();
        var old = database.All("select id from letter where expires <= ?1 limit ?2", row => row.GetInt64(0), now.ToUnixTimeSeconds(), most);
        foreach (var letter in old)
        {
            database.Run("delete from opened where letter = ?1", letter);
            database.Run("delete from letter where id = ?1", letter);
        }
        return old.Count == most;
    }

    private static InboxMessageData? Read(SqliteDataReader row)
    {
        if (Kept.Read<InboxMessageData>(row.GetString(1)) is not { } letter) return null;
        return letter with
        {
            // Of equal length, so that they have the same order as texts.
            Id = row.GetInt64(0).ToString("D10", CultureInfo.InvariantCulture),
            ReadAt = row.IsDBNull(2) ? 0 : row.GetInt64(2),
            TransactionState = !row.IsDBNull(3) && row.GetBoolean(3) ? InboxTransactionState.Claimed : letter.TransactionState,
        };
    }

    private static long? Number(string? letter) => long.TryParse(letter, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : null;
}
