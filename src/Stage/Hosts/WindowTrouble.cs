using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>
/// Tells the player why there is no window. The window library doesn't come back from a failure, it crashes;
/// so the program ends while the library is still speaking of it. Once there is one, nothing that is refused ends the game.
/// </summary>
internal static partial class WindowTrouble
{
    private const uint Stop = 0x10, RightToLeft = 0x180000;


    private static bool _open, _told;
    private static volatile bool _refused;

    /// <summary>What X11 says about an order that it didn't carry out.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct Refusal
    {
        public int Kind;
        public nint Display;
        public nuint Thing, Number;
        public byte Error, Order, Suborder;
    }

    public static unsafe void Watch()
    {
        _open = false;
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetTraceLogCallback(&Hear);
    }

    /// <summary>From now on it only reports.</summary>
    public static unsafe void Opened()
    {
        _open = true;
        // A picture can always meet a window that has just become smaller, and by itself the system's library ends the program for it.
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libX11.so.6", out var library) && NativeLibrary.TryGetExport(library, "XSetErrorHandler", out var set))
            _ = ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, Refusal*, int>, nint>)set)(&Refused);
    }

    /// <summary>Whether the system has refused something since the last question, so that the picture may be incomplete.</summary>
    public static bool TakeRefusal()
    {
        if (!_refused) return false;
        _refused = false;
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe int Refused(nint display, Refusal* refusal)
    {
        _refused = true;
        if (!_told) Console.Error.WriteLine($"The window's system refused an order (error {refusal->Error}, order {refusal->Order}.{refusal->Suborder}); the game goes on. More of them aren't reported.");
        _told = true;
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void Hear(int level, sbyte* text, sbyte* values)
    {
        var message = Logging.GetLogMessage((IntPtr)text, (IntPtr)values);
        if (_open || !message.StartsWith("GLFW: Error", StringComparison.Ordinal))
        {
            Console.Error.WriteLine(message);
            return;
        }
        End(message[(message.LastIndexOf("Description: ", StringComparison.Ordinal) + "Description: ".Length)..]);
    }

    /// <summary>Tells why there is nothing to draw on, and ends the program.</summary>
    public static Exception End(string reason)
    {
        Console.Error.WriteLine($"The window can't be opened. {reason}");
        if (OperatingSystem.IsLinux())
            Console.Error.WriteLine("""
                It needs a graphical session (the variable DISPLAY names it) and OpenGL. On Debian and Ubuntu OpenGL comes with:
                  apt-get install libgl1 libglx-mesa0 libgl1-mesa-dri
                Without a monitor, a virtual screen does: apt-get install xvfb, then put `xvfb-run -a` before the command.
                """);
        // There a game has no console, and whoever started it would see nothing at all.
        if (OperatingSystem.IsWindows())
            _ = MessageBoxW(0, $"""
                زنگوله روی این رایانه باز نمی‌شود، چون کارت گرافیکش OpenGL 3.3 ندارد. شاید با نصب درایور تازه‌ی کارت گرافیک درست شود.

                Cowbell needs a graphics card with OpenGL 3.3. A new driver for it may help.

                {reason}
                """, "زنگوله", Stop | RightToLeft);
        Environment.Exit(1);
        return new InvalidOperationException(reason);
    }

    [LibraryImport("user32.dll", StringMarshalling = StringMarshalling.Utf16)] private static partial int MessageBoxW(nint owner, string text, string title, uint kind);
}
