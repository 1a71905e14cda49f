using System.Diagnostics;

namespace Cowbell.Rules.Core;

/// <summary>The game's log. Players get none; a developer sees it in the debugger, and what went wrong in the workshop's terminal too.</summary>
public static class LogManager
{
    public static void Log(string text) => Trace.WriteLine(text);
    public static void LogWarning(string text) => Trace.WriteLine(text, "Warning");
    public static void LogError(string text) => Trace.WriteLine(text, "Error");
}
