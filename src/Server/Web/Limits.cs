using System.Net;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;

namespace Cowbell.Server.Web;

/// <summary>How much one may ask at once: plenty for any game, too little to stop the others.</summary>
internal sealed class Limits : IDisposable
{
    /// <summary>A household has a handful. The rest of the places is for the others.</summary>
    private const int MostLinesOfOneAddress = 1000;
    private const int MostSockets = 2000;

    private static readonly TimeSpan _pause = TimeSpan.FromMilliseconds(50);

    private readonly Dictionary<string, int> _lines = [];
    private int _sockets;

    private readonly PartitionedRateLimiter<string> _calls = Bucket(most: 1000, perSecond: 200);
    private readonly PartitionedRateLimiter<string> _newcomers = Bucket(most: 500, perSecond: 1);

    public static ApiError TooMany { get; } = new()
    {
        StatusCode = StatusCodes.Status429TooManyRequests, ServerErrorMessage = "Too many requests", RichMessage = new RichString(ErrorKeys.TooManyRequests),
    };

    public static ApiError Full { get; } = new()
    {
        StatusCode = StatusCodes.Status503ServiceUnavailable, ServerErrorMessage = "No place left", RichMessage = new RichString(ErrorKeys.TooManyRequests),
    };

    /// <summary>Serves a line as long as its address hasn't too many of them.</summary>
    public ConnectionDelegate Count(ConnectionDelegate serve) => async line =>
    {
        var address = $"{(line.RemoteEndPoint as IPEndPoint)?.Address}";
        int held;
        lock (_lines) _lines[address] = held = _lines.GetValueOrDefault(address) + 1;
        try
        {
            if (held <= MostLinesOfOneAddress) await serve(line);
        }
        finally
        {
            lock (_lines)
                if (--_lines[address] == 0) _lines.Remove(address);
        }
    };

    /// <summary>Serves a socket as long as there are places.</summary>
    /// <returns>False where there was none.</returns>
    public async Task<bool> ServeSocket(Func<Task> serve)
    {
        try
        {
            if (Interlocked.Increment(ref _sockets) > MostSockets) return false;
            await serve();
            return true;
        }
        finally
        {
            Interlocked.Decrement(ref _sockets);
        }
    }

    /// <summary>For calls over HTTP.</summary>
    public bool MayCall(string userId) => _calls.AttemptAcquire(userId).IsAcquired;

    /// <summary>For calls over the socket, which are as many: there the next one isn't read before its time has come.</summary>
    public async ValueTask WaitToCall(string userId, CancellationToken stopping)
    {
        while (!MayCall(userId)) await Task.Delay(_pause, TimeProvider.System, stopping);
    }

    /// <summary>For new accounts, by address.</summary>
    public bool MayJoin(string address) => _newcomers.AttemptAcquire(address).IsAcquired;

    public void Dispose()
    {
        _calls.Dispose();
        _newcomers.Dispose();
    }

    private static PartitionedRateLimiter<string> Bucket(int most, int perSecond) => PartitionedRateLimiter.Create<string, string>(key =>
        RateLimitPartition.GetTokenBucketLimiter(key, _ => new TokenBucketRateLimiterOptions
        {
            TokenLimit = most, TokensPerPeriod = perSecond, ReplenishmentPeriod = TimeSpan.FromSeconds(1), QueueLimit = 0, AutoReplenishment = true,
        }));
}
