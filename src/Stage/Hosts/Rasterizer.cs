using System.Runtime.InteropServices;

namespace Cowbell;

/// <summary>What makes the pixels on Linux where no graphics card does. It takes every core for itself, and then waits for the game and the screen that share them.</summary>
internal static class Rasterizer
{
    private const string Threads = "LP_NUM_THREADS";

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate int Set([MarshalAs(UnmanagedType.LPStr)] string name, [MarshalAs(UnmanagedType.LPStr)] string value, int overwrite);

    /// <summary>Leaves a core to the others, where there are enough; before a window opens, and unless the player has set it himself.</summary>
    public static void ShareCores()
    {
        // It reads the system's own variables; what .NET sets stays with .NET.
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libc.so.6", out var library) || !NativeLibrary.TryGetExport(library, "setenv", out var set)) return;
        var cores = Environment.ProcessorCount;
        Marshal.GetDelegateForFunctionPointer<Set>(set)(Threads, $"{(cores > 2 ? cores - 1 : cores)}", 0);
    }
}
