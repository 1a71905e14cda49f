using System.Globalization;

namespace Cowbell.Server.Calls;

/// <summary>The tournaments of the week, by the calendar. Playing them comes with their pages.</summary>
internal static class BlitzEvents
{
    private const int Week = 7;

    public static void AddTo(CallTable calls) => calls.Read(RemoteCalls.GetActiveBlitzEvents, (_, _) => Get());

    public static BlitzEventsResponse Get()
    {
        var now = DateTimePro.UnixNow;
        var events = BlitzDefinition.Instance.Events.OfType<BlitzEventDefinition>()
            .Where(entry => BlitzDefinition.Instance.ActiveEvents.Contains(entry.Id)).Select(Next).OrderBy(entry => entry.StartTime).ToLookup(entry => entry.StartTime <= now);
        return new BlitzEventsResponse { ServerTime = now, Events = [.. events[true]], UpcomingEvents = [.. events[false]] };
    }

    /// <summary>The one that runs now, else the one that comes: from its first day's midnight to its last day's end.</summary>
    private static BlitzEventSummary Next(BlitzEventDefinition definition)
    {
        var today = DateTimePro.Today;
        var days = (definition.EndDay - definition.StartDay + Week) % Week + 1;
        var since = (today.DayOfWeek - definition.StartDay + Week) % Week;
        var start = today.AddDays(since < days ? -since : Week - since);
        return new BlitzEventSummary
        {
            ID = string.Create(CultureInfo.InvariantCulture, $"blitz_{definition.Id}_{start:yyyyMMdd}"),
            Name = definition.Id,
            StartTime = start.ToUnixTimeSeconds(),
            EndTime = start.AddDays(days).ToUnixTimeSeconds(),
        };
    }
}
