using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>What the left button does at a window of Windows, in order. A finger's tap comes as press and release at once, and the window library would forget both.</summary>
internal static unsafe partial class WindowsTaps
{
    private const int Procedure = -4;
    private const uint Pressed = 0x201, Released = 0x202;

    private static readonly Queue<bool> _news = new();
    private static nint _library;

    /// <summary>For the window that is open.</summary>
    public static void Watch() =>
        _library = SetWindowLongPtrW((nint)Raylib.GetWindowHandle(), Procedure, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Hear);

    /// <summary>Whether the button went down; null when nothing more has happened.</summary>
    public static bool? Next() => _news.TryDequeue(out var pressed) ? pressed : null;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint Hear(nint window, uint message, nint word, nint @long)
    {
        if (message is Pressed or Released) _news.Enqueue(message == Pressed);
        return CallWindowProcW(_library, window, message, word, @long);
    }

    [LibraryImport("user32.dll")] private static partial nint SetWindowLongPtrW(nint window, int index, nint value);
    [LibraryImport("user32.dll")] private static partial nint CallWindowProcW(nint procedure, nint window, uint message, nint word, nint @long);
}
