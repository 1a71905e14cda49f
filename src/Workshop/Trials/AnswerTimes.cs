using System.Collections.Concurrent;
using System.Diagnostics;
using Cowbell.Server;
using Cowbell.Server.Players;

namespace Cowbell.Workshop.Trials;

/// <summary>How long many answers took, in ms.</summary>
public sealed record AnswerTime(double Median, double Percentile99)
{
    public static AnswerTime Of(IEnumerable<double> times) =>
        times.Order().ToList() is { Count: > 0 } all ? new AnswerTime(all[all.Count / 2], all[all.Count * 99 / 100]) : new AnswerTime(0, 0);
}

/// <summary>Takes the time while a trial's players ask a server.</summary>
internal sealed class AnswerTimes
{
    private readonly ConcurrentBag<(string Question, double MS)> _times = [];

    public Dictionary<string, AnswerTime> ByQuestion =>
        _times.GroupBy(static time => time.Question, static time => time.MS).ToDictionary(static question => question.Key, AnswerTime.Of);

    /// <summary>Whoever asks once in so many seconds waits for the next time.</summary>
    /// <param name="since">A timestamp of <see cref="Stopwatch"/>.</param>
    public static Task Rest(long since, int seconds = 1) =>
        TimeSpan.FromSeconds(seconds) - Stopwatch.GetElapsedTime(since) is { Ticks: > 0 } left ? Task.Delay(left, TimeProvider.System) : Task.CompletedTask;

    public async Task<T> Take<T>(string question, Task<T> answer)
    {
        var start = Stopwatch.GetTimestamp();
        var result = await answer;
        _times.Add((question, Stopwatch.GetElapsedTime(start).TotalMilliseconds));
        return result;
    }

    public void Clear() => _times.Clear();
}
