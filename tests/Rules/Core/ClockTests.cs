/*
 * Tests the game's time: the zone's day, the correction by the server, calendars, countdowns, and
 * the separation of accounts that run side by side. A HandClock stands for the device and
 * GameClock builds on it, so the results don't hang on the real time. DateTimePro, DateTimeUtility
 * and TimeHelper read whatever account, catalogue or texts are entered, so those tests enter them
 * first.
 */
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Tests.Core;

public sealed class ClockTests
{
    [Fact]
    public void The_day_begins_at_midnight_of_the_games_zone()
    {
        var clock = new GameClock(new HandClock("2024-03-26T20:29Z"));
        // The offset is in minutes: 210 is 3:30, which turns 20:29Z into 23:59 and puts midnight
        // at 20:30Z.
        clock.SetZoneOffset(210);

        Assert.Equal(new DateTime(2024, 3, 26, 23, 59, 0), clock.ZoneNow);
        Assert.False(clock.IsInSameDay(DateTimeOffset.Parse("2024-03-26T20:29Z"), DateTimeOffset.Parse("2024-03-26T20:31Z")));
        Assert.Equal(DateTimeOffset.Parse("2024-03-26T20:30Z"), clock.NextDay);
    }

    /// <summary>
    /// The device stands at 12:00:00, so the seconds are the whole correction. A time without a
    /// zone is taken as UTC, and 15:30:09+03:30 is 12:00:09Z. Unreadable, empty or null leaves the
    /// device's time as it is.
    /// </summary>
    [Theory]
    [InlineData("Tue, 26 Mar 2024 12:00:05 GMT", 5)]
    [InlineData("2024-03-26 12:00:07", 7)]
    [InlineData("2024-03-26T15:30:09+03:30", 9)]
    [InlineData("half past noon", 0)]
    [InlineData("", 0)]
    [InlineData(null, 0)]
    public void The_server_corrects_the_device(string? serverTime, int seconds)
    {
        var clock = new GameClock(new HandClock("2024-03-26T12:00Z"));
        clock.SetServerTime(serverTime);
        Assert.Equal(DateTimeOffset.Parse("2024-03-26T12:00Z").AddSeconds(seconds), clock.UtcNowOffset);
    }

    [Fact]
    public void Dates_follow_the_calendar_of_the_missions()
    {
        // At 21:00Z the zone's date is already 27 March, which is 8 Farvardin.
        var account = Game.NewAccount("2024-03-26T21:00Z");
        using var _ = account.Enter();

        Assert.Equal("1403/01/08", DateTimeUtility.FormatGameDate(DateTimePro.UnixNow));
        Assert.Equal("1348/10/11", DateTimeUtility.FormatGameDate(0));
        Assert.Equal(31, DateTimeUtility.GetDaysInMonth(DateTimePro.ZoneNow));
        Assert.Equal("فروردین", DateTimeUtility.GetMonthName(DateTimeUtility.GetMonth(DateTimePro.ZoneNow)));
        // 20:29Z on the 26th still falls on the zone's 26 March; the same time on the 25th lies
        // two days back.
        Assert.True(DateTimeUtility.IsYesterday(DateTimeOffset.Parse("2024-03-26T20:29Z")));
        Assert.False(DateTimeUtility.IsYesterday(DateTimeOffset.Parse("2024-03-25T20:29Z")));

        // English texts alone switch to the Gregorian calendar, and the end of this block brings
        // the earlier texts back.
        using (Current.Enter(GameContent.Read(Game.ContentFolder, Language.English)))
        {
            Assert.Equal("2024/03/27", DateTimeUtility.FormatGameDate(DateTimePro.UnixNow));
            Assert.Equal(("27", "March"), DateTimeUtility.SayDay(DateTimePro.ZoneNowOffset));
        }

        // Now the missions' calendar decides, with the first texts in force again, and the change
        // works at once on the entered account.
        account.Catalogue.MissionCollection = new() { CalendarType = CalendarType.Gregorian };
        Assert.Equal("2024/03/27", DateTimeUtility.FormatGameDate(DateTimePro.UnixNow));
    }

    /// <summary>
    /// The full form shows the two greatest units, even a 0 in the second, and seconds alone below
    /// a minute; the brief form shows only the first. Digits count days as hours, so 2 days and 1
    /// hour begin with 49, and hours are left out below one hour. Fractions of a second are cut
    /// off.
    /// </summary>
    [Theory]
    [InlineData("1.00:00:00", "1d and 0h", "1d", "24:00:00")]
    [InlineData("2.01:05:03", "2d and 1h", "2d", "49:05:03")]
    [InlineData("01:59:59", "1h and 59m", "1h", "01:59:59")]
    [InlineData("00:09:07", "9m and 7s", "9m", "09:07")]
    [InlineData("00:00:12.3456789", "12s", "12s", "00:12")]
    public void Countdowns_show_whole_units(string span, string full, string brief, string digits)
    {
        var texts = new DynamicTexts();
        texts.LoadStringTable(new Dictionary<string, string>
        {
            ["Time_Remaining_Day"] = "d", ["Time_Remaining_Hour"] = "h", ["Time_Remaining_Minute"] = "m",
            ["Time_Remaining_Second"] = "s", ["Time_Remaining_Separator"] = " and ",
        });
        using var _ = Current.Enter(texts);
        var time = TimeSpan.Parse(span);

        Assert.Equal((full, brief, digits),
            (TimeHelper.GetRemainingTimeString(time), TimeHelper.GetRemainingTimeShortString(time), TimeHelper.GetRemainingTimeShort(time)));
    }

    [Fact]
    public void Accounts_that_play_at_the_same_time_are_never_mixed_up()
    {
        // Account i owns i coins and its clock stands i seconds past the minute, so a mix-up shows
        // in either number.
        var accounts = Enumerable.Range(0, 16).Select(i =>
        {
            var account = new Account(new(), new GameClock(new HandClock("2024-03-26T12:00Z").Plus(i)));
            account.Wallet["Coin"] = i;
            return account;
        }).ToArray();

        Parallel.For(0, 3200, turn =>
        {
            var i = turn % accounts.Length;
            using var _ = accounts[i].Enter();
            // Giving up the thread between entering and reading invites other turns to come in
            // between.
            Thread.Yield();
            Assert.Equal((i, i), ((int)UserWallet.Instance["Coin"], DateTimePro.UtcNow.Second));
        });
        // Outside of any entered account there is no time to read, so none of the turns has left
        // its account behind.
        Assert.Throws<InvalidOperationException>(() => DateTimePro.UtcNow);
    }
}
