namespace Cowbell.Tests;

/// <summary>The real time, or as far ahead of it as somebody wants to be.</summary>
internal sealed class MovableClock : TimeProvider
{
    public TimeSpan Ahead { get; set; }

    public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + Ahead;
}
