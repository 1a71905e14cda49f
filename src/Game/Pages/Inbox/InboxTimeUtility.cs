/*
 * Turns a number of seconds left into a localized text in its largest fitting unit.
 */
namespace Cowbell.Game.Pages.Inbox;

/// <summary>How long a letter is still there.</summary>
public static class InboxTimeUtility
{
    private const long Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    /// <summary>
    /// Whole-number division drops the rest: 3599 gives 59 minutes, 90000 gives 1 day. Zero and
    /// below count as expired.
    /// </summary>
    public static string Remaining(long seconds) => seconds switch
    {
        <= 0 => DynamicTexts.GetText("Inbox_Expired"),
        < Minute => Fill(DynamicTexts.GetText("Inbox_Seconds"), seconds),
        < Hour => Fill(DynamicTexts.GetText("Inbox_Minutes"), seconds / Minute),
        < Day => Fill(DynamicTexts.GetText("Inbox_Hours"), seconds / Hour),
        _ => Fill(DynamicTexts.GetText("Inbox_Days"), seconds / Day),
    };

    private static string Fill(string text, long value) => text.WithParams($"{value}")!;
}
