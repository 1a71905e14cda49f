using System.Globalization;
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

    private readonly string _file = folder.PlayersFile;
    private readonly string _copies = Path.Combine(folder.Path, "copies");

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
            if (saves == Saves.Copy) Replace(FindCopy() ?? throw new InvalidDataException("no copy that can be read"));
            var players = Database.OpenForWriting(_file, flushes);
            if (!IsEmpty(players) || FindCopy() is null) return players;
            players.Dispose();
            throw new InvalidDataException("nobody, though there is a copy with players");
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
            var copyTS = trouble == ServerTrouble.UnreadableSaves && FindCopy() is { } copy ? new DateTimeOffset(File.GetLastWriteTimeUtc(copy)).ToUnixTimeSeconds() : 0;
            throw new ServerFaultException(new ServerFault(trouble, $"{_file}: expected the players' records, found: {error.Message}", folder.Path, copyTS), error);
        }
    }

    /// <summary>Makes the day's copy, unless it is there already.</summary>
    public void CopyOnceADay()
    {
        if (!File.Exists(Today)) Copy();
    }

    /// <summary>Brings the day's copy up to date. Nothing damaged and nothing empty takes its place.</summary>
    public void Copy()
    {
        using var players = Database.OpenForReading(_file);
        if (IsEmpty(players)) return;
        if (players.FindDamage() is { } damage) throw new InvalidDataException($"{_file}: {damage}");
        Directory.CreateDirectory(_copies);
        var (today, part) = (Today, Path.Combine(_copies, "part"));
        File.Delete(part);
        players.CopyTo(part);
        File.Move(part, today, overwrite: true);
        // A day after today was named by a clock that went ahead.
        var kept = 0;
        foreach (var copy in Copies.ToList())
            if (string.CompareOrdinal(copy, today) > 0 || ++kept > Most) File.Delete(copy);
    }

    private static bool IsEmpty(Database players) => players.Number("select exists(select 1 from player)") == 0;

    /// <summary>The newest copy that can be read, or null.</summary>
    private string? FindCopy() => Copies.FirstOrDefault(static copy =>
    {
        try
        {
            using var players = Database.OpenForReading(copy);
            return players.FindDamage() is null && !IsEmpty(players);
        }
        catch (SqliteException)
        {
            return false;
        }
    });

    /// <summary>Puts the file aside, where it can still be looked at, and a copy in its place; without one, everybody begins anew.</summary>
    private void Replace(string? copy)
    {
        var aside = Path.Combine(folder.Path, "aside-" + clock.GetUtcNow().ToString("yyyy-MM-dd-HH-mm-ss", CultureInfo.InvariantCulture));
        Directory.CreateDirectory(aside);
        if (copy is not null) File.Copy(copy, _file + ".new", overwrite: true);
        // What was written last lies beside the file and belongs to it.
        foreach (var part in (string[])["-wal", "-shm", ""])
            if (File.Exists(_file + part)) File.Move(_file + part, Path.Combine(aside, Path.GetFileName(_file) + part), overwrite: true);
        if (copy is not null) File.Move(_file + ".new", _file);
        else if (Directory.Exists(_copies)) Directory.Move(_copies, Path.Combine(aside, "copies"));
    }
}
