using System.Globalization;
using Cowbell.Rules.Json;
using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>With what a server begins whose players' file can't be used.</summary>
public enum Saves { Own = 0, Copy = 1, None = 2 }

/// <summary>The file with all players, and its copies for the day on which it can't be read: one for each day on which somebody played. The last three stay.</summary>
internal sealed class PlayersFile(ServerFolder folder, TimeProvider clock)
{
    /// <summary>Answers of SQLite.</summary>
    private const int Damaged = 11, Full = 13, NoDatabase = 26;

    /// <summary>No room for the small file through which those who read it agree: a full disk, with another name.</summary>
    private const int NoRoomBeside = 4874;

    private const int Most = 3;

    /// <summary>A household's file is looked through at each start, which takes some milliseconds. The copies of larger ones are.</summary>
    private const long LongestLookedThrough = 16 << 20;

    private readonly string _file = folder.PlayersFile;
    private readonly string _copies = Path.Combine(folder.Path, "copies");
    private string? _tried;

    /// <summary>The newest ones first.</summary>
    private IEnumerable<string> Copies => Directory.Exists(_copies) ? Directory.EnumerateFiles(_copies, "*.db").OrderDescending(StringComparer.Ordinal) : [];

    private string Today => Path.Combine(_copies, clock.GetUtcNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture) + ".db");

    public static bool IsDiskFull(Exception error) => error switch
    {
        SqliteException failure => failure.SqliteErrorCode == Full || failure.SqliteExtendedErrorCode == NoRoomBeside,
        IOException failure => failure.IsDiskFull(),
        _ => false,
    };

    /// <exception cref="ServerFaultException">It can't be used; whoever plays hears why, and of the newest copy.</exception>
    public Database Open(Saves saves, bool flushes)
    {
        try
        {
            if (saves == Saves.None) Replace(null);
            if (saves == Saves.Copy && !BringBackTorn()) Replace(FindCopy([]) ?? throw new InvalidDataException("no copy that can be read"));
            var players = Database.OpenForWriting(_file, flushes);
            if (new FileInfo(_file).Length > LongestLookedThrough || FindFault(players) is not { } fault || IsBeyondHelp(fault)) return players;
            players.Dispose();
            throw new InvalidDataException(fault.Text);
        }
        catch (UnauthorizedAccessException error)
        {
            throw new ServerFaultException(new ServerFault(ServerTrouble.LockedSaves, $"{_file}: expected a file that can be written, found {error.Message}.", _file), error);
        }
        catch (Exception error) when (error is SqliteException or InvalidDataException or NotSupportedException)
        {
            var trouble = error switch
            {
                NotSupportedException => ServerTrouble.NewerSaves,
                _ when IsDiskFull(error) => ServerTrouble.DiskFull,
                InvalidDataException or SqliteException { SqliteErrorCode: Damaged or NoDatabase } => ServerTrouble.UnreadableSaves,
                _ => ServerTrouble.Other,
            };
            var copyTS = trouble == ServerTrouble.UnreadableSaves && FindCopy(LookThrough(_file)?.Torn ?? []) is { } copy ? new DateTimeOffset(File.GetLastWriteTimeUtc(copy)).ToUnixTimeSeconds() : 0;
            throw new ServerFaultException(new ServerFault(trouble, $"{_file}: expected the players' records, found: {error.Message}", folder.Path, copyTS), error);
        }
    }

    /// <summary>Makes the day's copy, unless it is there already. What has kept it from being made is still there a minute later.</summary>
    public void CopyOnceADay()
    {
        if (File.Exists(Today) || _tried == Today) return;
        _tried = Today;
        Copy();
    }

    /// <summary>Brings the day's copy up to date. Nothing damaged and nothing empty takes its place. Who can't be read and is in no copy either is left out, so that the others have theirs.</summary>
    public void Copy()
    {
        using var players = Database.OpenForReading(_file);
        if (IsEmpty(players)) return;
        var fault = FindFault(players);
        if (fault is not null && !IsBeyondHelp(fault)) throw new InvalidDataException($"{_file}: {fault.Text}");
        Directory.CreateDirectory(_copies);
        var (today, part) = (Today, MakePart());
        players.CopyTo(part);
        if (fault is not null) LeaveOut(fault.Torn, part);
        File.Move(part, today, overwrite: true);
        // A day after today was named by a clock that went ahead.
        var kept = 0;
        foreach (var copy in Copies.ToList())
            if (string.CompareOrdinal(copy, today) > 0 || ++kept > Most) File.Delete(copy);
    }

    /// <summary>What keeps somebody who is in there from playing; null when nothing does. Asked before each start, before each copy, and of each copy.</summary>
    private static Fault? FindFault(Database players)
    {
        if (players.FindDamage() is { } damage) return new Fault(damage, SparesSomebody: false, []);
        if (IsEmpty(players)) return new Fault("nobody", SparesSomebody: true, []);
        var all = players.All("select id, record from player", static row => (Key: row.GetInt64(0), IsTorn: Kept.Read<PlayerRecord>(row.GetString(1)) is null)).ToLookup(static player => player.IsTorn, static player => player.Key);
        return all[true].Any() ? new Fault($"the record of player {PlayerStore.Id(all[true].First())}, which can't be read", all[false].Any(), [.. all[true]]) : null;
    }

    /// <summary>Somebody can play, and for the others there is nothing to go back to.</summary>
    private bool IsBeyondHelp(Fault fault) => fault.SparesSomebody && FindCopy(fault.Torn) is null;

    private static void LeaveOut(IReadOnlyList<long> torn, string copy)
    {
        using var players = Database.OpenForWriting(copy, flushes: false);
        foreach (var player in torn) Schema.DeletePlayer(players, player);
        players.Gather();
    }

    private static Fault? LookThrough(string file)
    {
        try
        {
            using var players = Database.OpenForReading(file);
            return FindFault(players);
        }
        catch (SqliteException error)
        {
            return new Fault(error.Message, SparesSomebody: false, []);
        }
    }

    private static bool IsEmpty(Database players) => players.Number("select exists(select 1 from player)") == 0;

    /// <summary>The newest copy that can be read, or null.</summary>
    /// <param name="torn">Where only some are missing, it has one of them.</param>
    private string? FindCopy(IReadOnlyList<long> torn) => Copies.FirstOrDefault(copy => LookThrough(copy) is null && (torn.Count == 0 || Has(copy, torn)));

    private static bool Has(string copy, IReadOnlyList<long> some)
    {
        using var players = Database.OpenForReading(copy);
        return some.Any(player => players.Number("select count(*) from player where id = ?1", player) != 0);
    }

    /// <summary>Where only some records are torn, each of these players gets back what the newest copy has of him. The others keep what they have earned since.</summary>
    /// <returns>False where the file needs a copy as a whole.</returns>
    private bool BringBackTorn()
    {
        if (LookThrough(_file) is not { Torn: { Count: > 0 } torn }) return false;
        using var players = Database.OpenForWriting(_file);
        players.CopyTo(Path.Combine(MakeAside(), Path.GetFileName(_file)));
        foreach (var copy in Copies.Where(static copy => LookThrough(copy) is null).ToList())
        {
            // It may be older than the latest tables.
            var part = MakePart();
            File.Copy(copy, part);
            using (var grown = Database.OpenForWriting(part, flushes: false)) grown.Gather();
            players.Run("attach ?1 as copy", part);
            players.Run("begin immediate");
            torn = [.. torn.Where(player => !TakeOver(players, player))];
            players.Run("commit");
            players.Run("detach copy");
            File.Delete(part);
        }
        return true;
    }

    /// <summary>
    /// His record goes back to the copy, and with it whatever hangs on it: what he has paid since for something that is gone again, and the answers to it.
    /// All else is sound and stays as it is: his letters and which of them he has emptied, his points, and the gifts of those days.
    /// </summary>
    /// <returns>False where the copy doesn't know him.</returns>
    private static bool TakeOver(Database players, long player)
    {
        if (players.Run("update player set record = c.record from copy.player c where c.id = ?1 and player.id = ?1", player) == 0) return false;
        // What fills up by itself does so again.
        players.Run("""
            delete from main.ledger where player = ?1 and rowid not in (select rowid from copy.ledger where player = ?1)
                and (change < 0 or cause not in (select value from json_each(?2)) or item like ?3 || '%' or exists(select 1 from main.wallet w where w.player = ?1 and w.item = ?3 || ledger.item))
            """, player, Serialization.Serialize(Gifts.All), BankItemId.DuePrefix);
        players.Run("delete from main.wallet where player = ?1", player);
        players.Run("insert into main.wallet select ?1, item, sum(change) from main.ledger where player = ?1 group by item", player);
        players.Run("delete from main.operation where player = ?1", player);
        players.Run("insert into main.operation select * from copy.operation where player = ?1", player);
        players.Run("delete from main.notification where player = ?1 and code in (?2, ?3)", player, (int)NotificationType.DailyTaskUpdate, (int)NotificationType.AchievementUpdate);
        return true;
    }

    /// <summary>A place for a copy that isn't one yet. Nothing may lie beside it that belonged to an earlier one.</summary>
    private string MakePart()
    {
        foreach (var left in Directory.EnumerateFiles(_copies, "part*")) File.Delete(left);
        return Path.Combine(_copies, "part");
    }

    private string MakeAside() => Directory.CreateDirectory(Path.Combine(folder.Path, "aside-" + clock.GetUtcNow().ToString("yyyy-MM-dd-HH-mm-ss", CultureInfo.InvariantCulture))).FullName;

    /// <summary>Puts the file aside, where it can still be looked at, and a copy in its place; without one, everybody begins anew.</summary>
    private void Replace(string? copy)
    {
        var aside = MakeAside();
        if (copy is not null) File.Copy(copy, _file + ".new", overwrite: true);
        // What was written last lies beside the file and belongs to it.
        foreach (var part in (string[])["-wal", "-shm", ""])
            if (File.Exists(_file + part)) File.Move(_file + part, Path.Combine(aside, Path.GetFileName(_file) + part), overwrite: true);
        if (copy is not null) File.Move(_file + ".new", _file);
        else if (Directory.Exists(_copies)) Directory.Move(_copies, Path.Combine(aside, "copies"));
    }

    /// <param name="SparesSomebody">Somebody can play all the same, or begin.</param>
    /// <param name="Torn">Whose records can't be read, where that is all.</param>
    private sealed record Fault(string Text, bool SparesSomebody, IReadOnlyList<long> Torn);
}
