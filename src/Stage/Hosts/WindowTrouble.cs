using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>
/// Tells the player why there is no window. The window library doesn't come back from a failure, it crashes;
/// so the program ends while the library is still speaking of it.
/// </summary>
internal static class WindowTrouble
{
    private static bool _open;

    public static unsafe void Watch()
    {
        _open = false;
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetTraceLogCallback(&Hear);
    }

    /// <summary>From now on it only reports.</summary>
    public static void Opened() => _open = true;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void Hear(int level, sbyte* text, sbyte* values)
    {
        var message = Logging.GetLogMessage((IntPtr)text, (IntPtr)values);
        if (_open || !message.StartsWith("GLFW: Error", StringComparison.Ordinal))
        {
            Console.Error.WriteLine(message);
            return;
        }
        Console.Error.WriteLine($"The window can't be opened. {message[(message.LastIndexOf("Description: ", StringComparison.Ordinal) + "Description: ".Length)..]}");
        if (OperatingSystem.IsLinux())
            Console.Error.WriteLine("""
                It needs a graphical session (the variable DISPLAY names it) and OpenGL. On Debian and Ubuntu OpenGL comes with:
                  apt-get install libgl1 libglx-mesa0 libgl1-mesa-dri
                Without a monitor, a virtual screen does: apt-get install xvfb, then put `xvfb-run -a` before the command.
                """);
        Environment.Exit(1);
    }
}
