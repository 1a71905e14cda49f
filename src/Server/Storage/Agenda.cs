namespace Cowbell.Server.Storage;

/// <summary>Does a part of what is due, and says how far it came; null when that was all.</summary>
/// <param name="due">The midnight for which it is done. After a pause that isn't now.</param>
/// <param name="upto">How far the last part came, from 0; <see cref="Agenda.Everybody"/> when a clock that was set back comes to a midnight for which all is done.</param>
internal delegate long? Portion(PlayerStore store, DateTimeOffset due, long upto);

/// <summary>
/// What is due by the clock. The vault's writer does it in small portions between the players' calls, and notes in the same transaction how far it is:
/// killed in the middle, it goes on there, and nobody is forgotten or served twice.
/// </summary>
internal sealed class Agenda : IAsyncDisposable
{
    /// <summary>A server sleeps while nobody plays. What was due longer ago is let go.</summary>
    private const int MostDaysMissed = 7;

    /// <summary>Behind the last player.</summary>
    public const long Everybody = long.MaxValue;

    private static readonly TimeSpan _glance = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan _restAfterFailure = TimeSpan.FromMinutes(1);

    private readonly Vault _vault;
    private readonly GameClock _clock;
    private readonly ServerLog _log;
    private readonly Dictionary<string, (Portion Work, bool ComesAgain)> _duties = [];
    private readonly CancellationTokenSource _closing = new();
    private readonly Task _watch;

    /// <param name="watches">Whether it looks at the clock by itself. Who moves the clock by hand has it done himself: both at once would begin the next midnight's work, too.</param>
    public Agenda(Vault vault, GameClock clock, ServerLog log, bool watches = true)
    {
        _vault = vault;
        _clock = clock;
        _log = log;
        Features.AddTo(this);
        _watch = watches ? Watch() : Task.CompletedTask;
    }

    /// <summary>Has something done once for each day, when it has ended.</summary>
    /// <param name="name">Under this name the file notes how far it is: it stays as it is.</param>
    /// <param name="comesAgain">Whether it is done once more when the clock steps back over the midnight for which it was done. Only for what knows by itself who was served.</param>
    public void AtDaysEnd(string name, Portion work, bool comesAgain = false) => _duties.Add(name, (work, comesAgain));

    public async ValueTask DisposeAsync()
    {
        await _closing.CancelAsync();
        await _watch;
        _closing.Dispose();
    }

    /// <summary>Looks every second and needs no timer for midnight: clocks are set, and machines sleep.</summary>
    private async Task Watch()
    {
        while (!_closing.IsCancellationRequested)
        {
            var pause = await DoWhatIsDue() ? _glance : _restAfterFailure;
            await Task.Delay(pause, TimeProvider.System, _closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    /// <summary>Does all that is due now; whether nothing failed.</summary>
    public async Task<bool> DoWhatIsDue()
    {
        var isDone = true;
        foreach (var name in _duties.Keys)
            try
            {
                while (!_closing.IsCancellationRequested && _vault.Read(store => IsDue(store.FindDue(name))) && await _vault.Write(store => Work(store, name))) { }
            }
            catch (Exception error)
            {
                _log.Write($"Agenda, {name}: {error}");
                isDone = false;
            }
        return isDone;
    }

    /// <summary>Whether there is something to do or to set right: beyond the next midnight nothing can be due but for a clock that was ahead.</summary>
    private bool IsDue(long? at) => at is not { } due || due <= _clock.UnixNow || due > _clock.NextDay.ToUnixTimeSeconds();

    /// <summary>One portion; whether there may be more.</summary>
    private bool Work(PlayerStore store, string name)
    {
        var next = _clock.NextDay;
        if (store.FindDue(name) is not { } at || at > next.ToUnixTimeSeconds())
        {
            store.KeepDue(name, next.ToUnixTimeSeconds());
            return false;
        }
        at = Math.Max(at, next.AddDays(-MostDaysMissed).ToUnixTimeSeconds());

        var (work, comesAgain) = _duties[name];
        var due = _clock.ToZoneTime(DateTimeOffset.FromUnixTimeSeconds(at));
        var reached = work(store, due, store.FindServed(name, at));
        store.KeepServed(name, at, reached ?? (comesAgain ? 0 : Everybody));
        if (reached is null) store.KeepDue(name, new DateTimeOffset(due.Date.AddDays(1), due.Offset).ToUnixTimeSeconds());
        return true;
    }
}
