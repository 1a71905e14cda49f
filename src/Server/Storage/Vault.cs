using System.Collections.Concurrent;
using System.Threading.Channels;
using Cowbell.Rules.Content;

namespace Cowbell.Server.Storage;

/// <summary>
/// The one file that holds all players. Any number may look at once; changes stand in one line and are flushed together,
/// and nobody is answered before his change is safe.
/// </summary>
internal sealed class Vault : IAsyncDisposable
{
    private const int LongestLine = 4096;
    private const int MostTogether = 256;

    private readonly string _file;
    private readonly GameContent _content;
    private readonly GameClock _clock;
    private readonly Action<string, Notification> _push;
    private readonly Database _database;
    private readonly ConcurrentBag<Reader> _readers = [];
    private readonly Channel<Change> _line = Channel.CreateBounded<Change>(new BoundedChannelOptions(LongestLine) { SingleReader = true });
    private readonly Thread _writer;
    private readonly TaskCompletionSource _closed = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <param name="database">The file's one connection that writes.</param>
    /// <param name="push">Tells a player something now, if he listens.</param>
    public Vault(string file, Database database, GameContent content, GameClock clock, Action<string, Notification> push)
    {
        _file = file;
        _database = database;
        _content = content;
        _clock = clock;
        _push = push;
        _writer = new Thread(WriteAll) { Name = "Vault", IsBackground = true };
        _writer.Start();
    }

    /// <summary>Looks, at one moment of the file.</summary>
    public T Read<T>(Func<PlayerStore, T> look)
    {
        if (!_readers.TryTake(out var reader))
        {
            var database = Database.OpenForReading(_file);
            reader = new Reader(database, new PlayerStore(database, _content, _clock));
        }
        reader.Database.Run("begin");
        try
        {
            return look(reader.Store);
        }
        finally
        {
            reader.Database.Run("commit");
            _readers.Add(reader);
        }
    }

    /// <summary>Changes, wholly or not at all. Done when it is on the disk; whoever is concerned then hears of it.</summary>
    public async Task<T> Write<T>(Func<PlayerStore, T> change)
    {
        var waiting = new Change(store => change(store));
        await _line.Writer.WriteAsync(waiting);
        var result = (T)(await waiting.Done.Task)!;
        foreach (var (userId, notification) in waiting.News) _push(userId, notification);
        return result;
    }

    public async ValueTask DisposeAsync()
    {
        // Whoever closes last puts everything into the one file, and readers can't.
        while (_readers.TryTake(out var reader)) reader.Database.Dispose();
        _line.Writer.TryComplete();
        await _closed.Task;
    }

    private void WriteAll()
    {
        var store = new PlayerStore(_database, _content, _clock);
        var together = new List<Change>(MostTogether);
        // A thread of its own may wait for the line; the pool's threads are for the players.
        while (_line.Reader.WaitToReadAsync().AsTask().GetAwaiter().GetResult())
        {
            while (together.Count < MostTogether && _line.Reader.TryRead(out var change)) together.Add(change);
            WriteTogether(store, together);
            together.Clear();
        }
        _database.Dispose();
        _closed.SetResult();
    }

    private void WriteTogether(PlayerStore store, List<Change> changes)
    {
        try
        {
            _database.Run("begin immediate");
            foreach (var change in changes) WriteOne(store, change);
            _database.Run("commit");
        }
        catch (Exception error)
        {
            // A full disk, a locked file: nothing of it happened, and everybody hears it.
            TryRollBack();
            foreach (var change in changes) change.Done.TrySetException(error);
            return;
        }
        foreach (var change in changes) change.Answer();
    }

    private void WriteOne(PlayerStore store, Change change)
    {
        _database.Run("savepoint one");
        try
        {
            change.Result = change.Do(store);
            change.News = store.TakeNews();
        }
        catch (Exception error)
        {
            change.Error = error;
            store.TakeNews();
            _database.Run("rollback to one");
        }
        _database.Run("release one");
    }

    private void TryRollBack()
    {
        try
        {
            _database.Run("rollback");
        }
        catch (Microsoft.Data.Sqlite.SqliteException)
        {
            // Some failures have ended the transaction already.
        }
    }

    private sealed record Reader(Database Database, PlayerStore Store);

    private sealed class Change(Func<PlayerStore, object?> change)
    {
        public Func<PlayerStore, object?> Do { get; } = change;
        public TaskCompletionSource<object?> Done { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
        public object? Result { get; set; }
        public Exception? Error { get; set; }
        public List<(string UserId, Notification Notification)> News { get; set; } = [];

        public void Answer()
        {
            if (Error is null) Done.TrySetResult(Result);
            else Done.TrySetException(Error);
        }
    }
}
