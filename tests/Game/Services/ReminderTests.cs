/*
 * Checks the time that GetNotificationFireTime works out from the present, a delay and an optional
 * hour, written as day and time with day 1 as today.
 */
using System.Globalization;
using Cowbell.Game.Services;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Tests.Services;

public sealed class ReminderTests
{
    /// <summary>By the clock of whoever is reminded: never at night, and never for an hour that no day has.</summary>
    [Theory]
    [InlineData("21:30", 0, 20, "2 20:00")]
    [InlineData("08:00", 0, 23, "2 10:00")]
    [InlineData("08:00", 0, 7, "2 10:00")]
    [InlineData("06:00", 0, 9, "1 10:00")]
    [InlineData("09:00", 6, 12, "2 12:00")]
    [InlineData("18:00", 9, null, "2 03:00")]
    [InlineData("18:00", 0, 24, null)]
    public void Reminders_come_when_they_are_welcome(string now, int delayHours, int? hour, string? expected)
    {
        // Without an hour only the delay counts: 18:00 and 9 hours make 03:00 on day 2.
        var definition = new NotificationDef { DelaySeconds = 3600 * delayHours, ScheduleAtSpecificHour = hour is not null, Hour = hour ?? 0 };
        var time = PushNotificationManager.GetNotificationFireTime(definition, DateTime.Parse($"2026-03-01 {now}", CultureInfo.InvariantCulture));
        // An hour of 24 gives no time at all, and null is compared with null.
        Assert.Equal(expected, time?.ToString("d HH:mm", CultureInfo.InvariantCulture));
    }
}
