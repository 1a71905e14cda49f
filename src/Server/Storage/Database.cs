using Microsoft.Data.Sqlite;

namespace Cowbell.Server.Storage;

/// <summary>One connection to the file in which everything is kept, with the commands that it uses all the time.</summary>
internal sealed class Database : IDisposable
{
    private const string Locked = "a file that can only be read";

    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];

    private Database(SqliteConnection connection) => _connection = connection;

    /// <summary>The one connection that writes. A flush for each commit: what was answered survives a power cut.</summary>
    /// <exception cref="InvalidDataException">It isn't the players' file.</exception>
    /// <exception cref="UnauthorizedAccessException">Nobody may write into it.</exception>
    /// <exception cref="NotSupportedException">A newer game has played with it.</exception>
    /// <exception cref="SqliteException">It can't be read, or nothing can be written there.</exception>
    public static Database OpenForWriting(string file, bool flushes = true)
    {
        // What is made beside a locked file is locked, too, and would stay so.
        if (File.Exists(file) && new FileInfo(file).IsReadOnly) throw new UnauthorizedAccessException(Locked);
        var database = Open(file, SqliteOpenMode.ReadWriteCreate);
        try
        {
            database.Run($"pragma synchronous={(flushes ? "full" : "off")}; pragma fullfsync=1;");
            if (SQLitePCL.raw.sqlite3_db_readonly(database._connection.Handle, "main") == 1) throw new UnauthorizedAccessException(Locked);
            Schema.BringUpToDate(database);
            database.Run("pragma journal_mode=wal");
            // What all players touch stays at hand, and what a refused call undoes needs no file.
            database.Run("pragma cache_size=-32768; pragma temp_store=memory;");
            // Changes go to their places in the file when 64 MB of them have come together: by then most were replaced by later ones.
            database.Run("pragma wal_autocheckpoint=16000");
            return database;
        }
        catch
        {
            database.Dispose();
            throw;
        }
    }

    public static Database OpenForReading(string file) => Open(file, SqliteOpenMode.ReadOnly);

    /// <summary>One that lives in memory alone.</summary>
    public static Database Open() => Open(":memory:", SqliteOpenMode.Memory);

    /// <summary>Looks through the whole file, but not at what its texts say; the first thing that is wrong with it, or null.</summary>
    public string? FindDamage() => First<string>("pragma quick_check(1)") is var found && found == "ok" ? null : found ?? "nothing";

    /// <summary>Writes all that is here now into another file. Others may go on writing here.</summary>
    public void CopyTo(string file)
    {
        using var copy = Open(file, SqliteOpenMode.ReadWriteCreate);
        _connection.BackupDatabase(copy._connection);
        copy.Gather();
    }

    /// <summary>Has it be a single file from now on, whoever looks into it: it can be moved and copied as one.</summary>
    public void Gather() => First<string>("pragma journal_mode=delete");

    /// <summary>Runs a command. Its text is kept ready: values go into its ?1, ?2 and so on.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values) => Prepare(sql, values).ExecuteNonQuery();

    /// <summary>The first column of the first row, or null.</summary>
    public T? First<T>(string sql, params ReadOnlySpan<object?> values) where T : class => Prepare(sql, values).ExecuteScalar() as T;

    public long Number(string sql, params ReadOnlySpan<object?> values) => Prepare(sql, values).ExecuteScalar() as long? ?? 0;

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> row, params ReadOnlySpan<object?> values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(row(reader));
        return rows;
    }

    public void Dispose()
    {
        foreach (var command in _commands.Values) command.Dispose();
        _connection.Dispose();
    }

    // Without pooling: a pooled connection goes on reading a file that was deleted.
    private static Database Open(string file, SqliteOpenMode mode)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Mode = mode, Pooling = false }.ToString());
        connection.Open();
        return new Database(connection);
    }

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object?> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            command = _connection.CreateCommand();
#pragma warning disable CA2100 // All texts are constants of this folder; values only ever go into parameters.
            command.CommandText = sql;
#pragma warning restore CA2100
            for (var i = 0; i < values.Length; i++) command.Parameters.Add(new SqliteParameter($"?{i + 1}", null));
            _commands[sql] = command;
        }
        for (var i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
