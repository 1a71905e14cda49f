using System.Globalization;

namespace Cowbell.Server.Calls;

/// <summary>An event in one week, from its first day's midnight to its last day's end.</summary>
internal sealed record Tournament(BlitzEventDefinition Event, DateTimeOffset Start)
{
    private const int Week = 7;

    /// <summary>Its last minutes belong to battles that have been begun: nobody loses one because the clock strikes.</summary>
    private static readonly TimeSpan _lastBattles = TimeSpan.FromMinutes(10);

    public string Id { get; } = string.Create(CultureInfo.InvariantCulture, $"blitz_{Event.Id}_{Start:yyyyMMdd}");

    public long StartTime => Start.ToUnixTimeSeconds();

    /// <summary>Nobody begins a battle any more.</summary>
    public long EndTime => (Close - _lastBattles).ToUnixTimeSeconds();

    /// <summary>Nobody scores any more, and the places are final.</summary>
    public DateTimeOffset Close => Start.AddDays((Event.EndDay - Event.StartDay + Week) % Week + 1);

    public bool HasBegun => DateTimePro.UnixNow >= StartTime;
    public bool IsOpen => HasBegun && DateTimePro.UnixNow < EndTime;
    public bool IsOver => DateTimePro.UnixNow >= Close.ToUnixTimeSeconds();

    /// <summary>Of each event the next one, the one that runs or ran last, and the one before that.</summary>
    public static IEnumerable<Tournament> All(DateTimeOffset today) =>
        from entry in BlitzDefinition.Instance.Events.OfType<BlitzEventDefinition>()
        where BlitzDefinition.Instance.ActiveEvents.Contains(entry.Id)
        let last = today.AddDays(-((today.DayOfWeek - entry.StartDay + Week) % Week))
        from weeks in (int[])[1, 0, -1]
        select new Tournament(entry, last.AddDays(weeks * Week));

    /// <summary>One in which the player can do something now, or a refusal that it is over.</summary>
    public static Tournament Find(string? id) =>
        All(DateTimePro.Today).FirstOrDefault(tournament => tournament.Id == id && tournament is { HasBegun: true, IsOver: false }) ?? throw new Refusal(ErrorKeys.BlitzEventEnded);
}
