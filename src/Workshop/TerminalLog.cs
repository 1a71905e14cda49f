using System.Diagnostics;

namespace Cowbell.Workshop;

/// <summary>Tells in the terminal what goes wrong unseen. Players' games keep that to themselves.</summary>
internal sealed class TerminalLog : TraceListener
{
    public override void Write(string? message) { }

    public override void WriteLine(string? message) { }

    public override void WriteLine(string? message, string? category) => Console.Error.WriteLine($"{category}: {message}");
}
