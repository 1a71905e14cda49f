using System.Runtime.InteropServices;

namespace Cowbell;

/// <summary>What makes the pixels on Linux where no graphics card does. It takes every core for itself, and then waits for the game and the screen that share them.</summary>
internal static class Rasterizer
{
    private const string Threads = "LP_NUM_THREADS";

    /// <summary>From how many bytes on a block goes back to the system as soon as nobody needs it.</summary>
    private const int LargeBlock = 1 << 20, LargeBlockSetting = -3;

    /// <summary>So many free bytes stay with the game for its next frame. Each frame takes some megabytes and gives them back: by itself Linux would clear new ones every time.</summary>
    private const int Spare = 16 << 20, SpareSetting = -1;

    /// <summary>All threads together take small blocks from so many places. By itself Linux gives nearly each thread its own, and in each up to <see cref="Spare"/> stays free.</summary>
    private const int Places = 2, PlacesSetting = -8;

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate int Set([MarshalAs(UnmanagedType.LPStr)] string name, [MarshalAs(UnmanagedType.LPStr)] string value, int overwrite);

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate int Choose(int setting, int value);

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate int Trim(nuint rest);

    private static readonly Trim? _trim = Find<Trim>("malloc_trim");

    /// <summary>Has all threads share their small blocks. It counts only before there are more than a few of them.</summary>
    public static void ShareMemory() => Find<Choose>("mallopt")?.Invoke(PlacesSetting, Places);

    /// <summary>
    /// Has pictures that are gone leave the game's memory. By itself Linux stops giving such blocks back once a few have gone, and their places
    /// fill up with small things, so that the next picture needs a new one.
    /// </summary>
    public static void GiveBack()
    {
        if (Find<Choose>("mallopt") is not { } choose) return;
        choose(LargeBlockSetting, LargeBlock);
        choose(SpareSetting, Spare);
    }

    /// <summary>Does the same for the places of smaller ones, which Linux keeps for whoever comes next. It takes some milliseconds, on any thread.</summary>
    public static void Tidy() => _trim?.Invoke(0);

    /// <summary>Leaves a core to the others, where there are enough; before a window opens, and unless the player has set it himself.</summary>
    public static void ShareCores()
    {
        // It reads the system's own variables; what .NET sets stays with .NET.
        var cores = Environment.ProcessorCount;
        Find<Set>("setenv")?.Invoke(Threads, $"{(cores > 2 ? cores - 1 : cores)}", 0);
    }

    /// <summary>Null where there is no such function: not every Linux has them all.</summary>
    private static T? Find<T>(string name) where T : Delegate =>
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out var library) && NativeLibrary.TryGetExport(library, name, out var function) ? Marshal.GetDelegateForFunctionPointer<T>(function) : null;
}
