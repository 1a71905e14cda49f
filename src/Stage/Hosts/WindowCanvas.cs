using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Cowbell;

/// <summary>The window's own pixels as something to draw on; made anew whenever the window changes its size.</summary>
internal sealed class WindowCanvas : IEasel, IDisposable
{
    private const uint Rgba8 = 0x8058;
    private const int FramesOfTrust = 30;

    /// <summary>What isn't shown any more is kept up to here, to be used again. By itself the drawing library would keep 256 MB, which without a graphics card is the game's own memory.</summary>
    private const long MostKept = 64 << 20;

    private static readonly Action? _hurry = FindFlush();

    private readonly GRGlInterface _gl;
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;
    private readonly PartialShow? _partial = PartialShow.Find();
    private readonly List<SKRectI> _parts = [];
    private int _resumed;
    private bool _isDrawn, _isKept;

    public WindowCanvas()
    {
        _gl = GRGlInterface.Create() ?? throw WindowTrouble.End("The window has no OpenGL that can be drawn with.");
        Context = GRContext.CreateGl(_gl) ?? throw WindowTrouble.End("OpenGL is there but refuses to draw.");
        Context.SetResourceCacheLimit(MostKept);
    }

    public GRContext Context { get; }

    public bool Keeps => _partial is not null;

    public SKCanvas Begin()
    {
        Prepare();
        (_isDrawn, _isKept) = (true, false);
        _surface!.Canvas.Clear(SKColors.Black);
        return _surface.Canvas;
    }

    public SKCanvas Resume(IReadOnlyList<SKRectI> parts, out bool isEmpty)
    {
        Prepare();
        isEmpty = !_isKept;
        (_isDrawn, _isKept) = (true, _partial is not null);
        _parts.Clear();
        // Some systems forget what lay behind another window.
        if (isEmpty || parts.Count == 0 || ++_resumed % FramesOfTrust == 0) _parts.Add(new SKRectI(0, 0, _target!.Width, _target.Height));
        else _parts.AddRange(parts);
        return _surface!.Canvas;
    }

    /// <summary>
    /// Begins anew after the window has changed its size. Its pixels get the new one only when they are swapped: parts shown of the old ones would
    /// stand in the wrong place, or lie outside of them.
    /// </summary>
    public void Renew()
    {
        if (_partial is not null) Raylib.SwapScreenBuffer();
        Forget();
    }

    private void Prepare()
    {
        // The window library speaks with OpenGL too, when the window changes.
        Context.ResetContext();
        var (width, height) = (Math.Max(1, Raylib.GetRenderWidth()), Math.Max(1, Raylib.GetRenderHeight()));
        if (_surface is not null && _target!.Width == width && _target.Height == height) return;
        Forget();
        _target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
        _surface = SKSurface.Create(Context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException($"The window's picture of {width}×{height} can't be drawn on.");
    }

    // The pixels of what was drawn so far are made while the rest is still being drawn: without a graphics card a tenth of a frame.
    public void HandOver()
    {
        if (_hurry is null) return;
        Context.Flush();
        _hurry();
    }

    /// <summary>Shows what was drawn, if anything was.</summary>
    public void Show()
    {
        if (!_isDrawn) return;
        _isDrawn = false;
        Context.Flush();
        // What was swapped belongs to the system: nothing is left of it to go on with.
        if (!_isKept) Raylib.SwapScreenBuffer();
        else foreach (var part in _parts) _partial!.Show(part.Left, _target!.Height - part.Bottom, part.Width, part.Height);
    }

    public void Dispose()
    {
        Forget();
        Context.PurgeResources();
        Context.GetResourceCacheUsage(out var left, out var bytes);
        // The drawing library holds two small tables of its own to the end.
        if (bytes > 100_000) Console.Error.WriteLine($"{left} pictures with {bytes} bytes were never given back to the graphics memory; such a one crashes the game when the collector finds it.");
        Context.Dispose();
        _gl.Dispose();
    }

    private void Forget()
    {
        _surface?.Dispose();
        _target?.Dispose();
        (_surface, _target, _isKept) = (null, null, false);
    }

    // The drawing library gives OpenGL its orders, but leaves it to the end of the frame to tell it to begin.
    private static Action? FindFlush()
    {
        var library = OperatingSystem.IsWindows() ? "opengl32.dll" : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL" : "libGL.so.1";
        return NativeLibrary.TryLoad(library, out var gl) && NativeLibrary.TryGetExport(gl, "glFlush", out var flush) ? Marshal.GetDelegateForFunctionPointer<Action>(flush) : null;
    }
}
