namespace Cowbell.Tests;

/// <summary>The real time, or as far ahead of it as somebody wants to be.</summary>
internal sealed class MovableClock : TimeProvider
{
    public TimeSpan Ahead { get; set; }

    /// <summary>Goes on to a Sunday's noon, in the middle of a tournament.</summary>
    public void GoToSunday()
    {
        var now = GetUtcNow();
        Ahead += now.Date.AddDays((7 - (int)now.DayOfWeek) % 7 + 7).AddHours(9) - now.UtcDateTime;
    }

    public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + Ahead;
}
