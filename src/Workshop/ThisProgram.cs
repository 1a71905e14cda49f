namespace Cowbell.Workshop;

/// <summary>The workshop as a process of its own, for whatever is to be killed. Tests have it beside them, too.</summary>
internal static class ThisProgram
{
    public static string File { get; } = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Cowbell.Workshop.exe" : "Cowbell.Workshop");
}
