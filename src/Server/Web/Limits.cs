using System.Threading.RateLimiting;
using Cowbell.Rules.Wire;
using Microsoft.AspNetCore.Http;

namespace Cowbell.Server.Web;

/// <summary>How much one may ask at once: plenty for any game, too little to stop the others.</summary>
internal sealed class Limits : IDisposable
{
    private readonly PartitionedRateLimiter<string> _calls = Bucket(most: 1000, perSecond: 200);
    private readonly PartitionedRateLimiter<string> _newcomers = Bucket(most: 500, perSecond: 1);

    public static ApiError TooMany { get; } = new()
    {
        StatusCode = StatusCodes.Status429TooManyRequests, ServerErrorMessage = "Too many requests", RichMessage = new RichString(ErrorKeys.TooManyRequests),
    };

    /// <summary>For calls over HTTP. Those over the socket wait for each other anyway.</summary>
    public bool MayCall(string userId) => _calls.AttemptAcquire(userId).IsAcquired;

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
