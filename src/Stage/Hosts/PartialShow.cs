using System.Runtime.InteropServices;

namespace Cowbell;

/// <summary>
/// Shows parts of what was drawn, and leaves the drawing as it is, to go on with. What Linux draws without a graphics card can do so,
/// where a whole picture takes a hundred times as long.
/// </summary>
internal sealed class PartialShow
{
    private const string Library = "libGL.so.1", Extension = "GLX_MESA_copy_sub_buffer";

    /// <summary>The question who makes the pixels, and what those call themselves that do it on the processor.</summary>
    private const uint Renderer = 0x1F01;
    private static readonly string[] _processors = ["llvmpipe", "softpipe", "swrast", "Software Rasterizer"];

    private readonly CopyPart _copy;
    private readonly nint _display, _window;

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate void CopyPart(nint display, nint window, int left, int bottom, int width, int height);

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate nint Ask();

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate nint AskForExtensions(nint display, int screen);

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate nint AskForFunction([MarshalAs(UnmanagedType.LPStr)] string name);

    [UnmanagedFunctionPointer(CallingConvention.Cdecl)]
    private delegate nint AskForName(uint what);

    private PartialShow(CopyPart copy, nint display, nint window) => (_copy, _display, _window) = (copy, display, window);

    /// <summary>For the window that is being drawn on; null where the system can't.</summary>
    public static PartialShow? Find()
    {
        // Some graphics cards can do it, too, and need none of the care that is taken of the processor.
        var renderer = Marshal.PtrToStringUTF8(Get<AskForName>("glGetString")?.Invoke(Renderer) ?? 0) ?? "";
        if (!_processors.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase))) return null;
        if (FindDisplay() is not (var display and not 0) || Get<Ask>("glXGetCurrentDrawable")?.Invoke() is not ({ } window and not 0)) return null;
        var known = Marshal.PtrToStringUTF8(Get<AskForExtensions>("glXQueryExtensionsString")?.Invoke(display, 0) ?? 0);
        if (known?.Split(' ').Contains(Extension) != true || Get<AskForFunction>("glXGetProcAddressARB")?.Invoke("glXCopySubBufferMESA") is not ({ } copy and not 0)) return null;
        return new PartialShow(Marshal.GetDelegateForFunctionPointer<CopyPart>(copy), display, window);
    }

    /// <summary>The game's line to the system that shows its window; 0 where there is none of this kind.</summary>
    public static nint FindDisplay() => Get<Ask>("glXGetCurrentDisplay")?.Invoke() ?? 0;

    private static T? Get<T>(string name) where T : Delegate =>
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad(Library, out var library) && NativeLibrary.TryGetExport(library, name, out var place)
            ? Marshal.GetDelegateForFunctionPointer<T>(place) : null;

    /// <summary>Counted from the window's lower left corner.</summary>
    public void Show(int left, int bottom, int width, int height) => _copy(_display, _window, left, bottom, width, height);
}
