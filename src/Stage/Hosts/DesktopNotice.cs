/*
 * Shows a notice by starting a program that the system brings along, and answers with a bool made
 * from how that program ends. Start picks the program by platform, hides its window and waits a
 * limited time for its exit code; Show runs this through Outside.
 */
using System.ComponentModel;
using System.Diagnostics;

namespace Cowbell;

/// <summary>Notices of the desktop itself. Their texts are arguments of a program, or stand in its environment: no shell reads them as a command.</summary>
internal static class DesktopNotice
{
    /// <summary>
    /// What follows the script on osascript's command line arrives as the list "words", so Start
    /// must pass the title first and the text second.
    /// </summary>
    private const string AppleScript = "on run words\ndisplay notification (item 2 of words) with title (item 1 of words)\nend run";

    /// <summary>
    /// The two variable names must match those Start sets. CreateTextNode keeps a "&lt;" or "&amp;"
    /// in them plain text instead of markup.
    /// </summary>
    private const string PowerShell = """
        $kind = [Windows.UI.Notifications.ToastNotificationManager, Windows.UI.Notifications, ContentType = WindowsRuntime]
        $notice = $kind::GetTemplateContent([Windows.UI.Notifications.ToastTemplateType]::ToastText02)
        $lines = $notice.GetElementsByTagName('text')
        [void]$lines.Item(0).AppendChild($notice.CreateTextNode($env:NOTICE_TITLE))
        [void]$lines.Item(1).AppendChild($notice.CreateTextNode($env:NOTICE_TEXT))
        $kind::CreateToastNotifier('{1AC14E77-02E7-4E5D-B744-2EB1AE5198B7}\WindowsPowerShell\v1.0\powershell.exe').Show([Windows.UI.Notifications.ToastNotification]::new($notice))
        """;

    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(10);

    /// <returns>Whether the system has taken it.</returns>
    public static Task<bool> Show(string title, string text) => Outside.Run(() => Start(title, text), "the desktop's notice");

    private static async Task<bool> Start(string title, string text)
    {
        // Every system but Windows and macOS gets notify-send; its "--" ends the options, so a
        // title like "-5 gold" stays a title.
        var start = OperatingSystem.IsWindows() ? new ProcessStartInfo("powershell.exe", ["-NoProfile", "-NonInteractive", "-Command", PowerShell]) { Environment = { ["NOTICE_TITLE"] = title, ["NOTICE_TEXT"] = text } }
            : OperatingSystem.IsMacOS() ? new ProcessStartInfo("/usr/bin/osascript", ["-e", AppleScript, title, text])
            : new ProcessStartInfo("notify-send", ["--app-name=Cowbell", "--", title, text]);
        (start.CreateNoWindow, start.RedirectStandardOutput, start.RedirectStandardError) = (true, true, true);
        try
        {
            using var program = Process.Start(start)!;
            using var patience = new CancellationTokenSource(_patience);
            await program.WaitForExitAsync(patience.Token).ConfigureAwait(false);
            // A program that ran but failed, say with code 1, gives false without an exception.
            return program.ExitCode == 0;
        }
        catch (Exception error) when (error is Win32Exception or OperationCanceledException)
        {
            // There is no such program here, or nobody answers it.
            return false;
        }
    }
}
