using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>
/// Lets the window library hear of one thing after the other. It remembers only how keys and buttons stand when it has heard of everything,
/// so a click that was over by then would be none. On Linux its news can be handed to it piece by piece.
/// </summary>
internal sealed unsafe class WindowNews
{
    private const int Moved = 6, Uncovered = 12;

    private readonly Queue<News> _waiting = new();
    private readonly List<News> _portion = [];
    private readonly nint _display;
    private readonly delegate* unmanaged[Cdecl]<nint, int> _count;
    private readonly delegate* unmanaged[Cdecl]<nint, News*, int> _take, _putBack;

    /// <summary>As large as the system's own record of an event, which begins with its kind.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct News
    {
        public int Kind;
    }

    /// <summary>Whether something that lay over the window has gone since somebody set it back; the system may have forgotten what was below.</summary>
    public bool Bared { get; set; }

    public WindowNews()
    {
        _display = PartialShow.FindDisplay();
        if (_display == 0) return;
        var library = NativeLibrary.Load("libX11.so.6");
        _count = (delegate* unmanaged[Cdecl]<nint, int>)NativeLibrary.GetExport(library, "XPending");
        _take = (delegate* unmanaged[Cdecl]<nint, News*, int>)NativeLibrary.GetExport(library, "XNextEvent");
        _putBack = (delegate* unmanaged[Cdecl]<nint, News*, int>)NativeLibrary.GetExport(library, "XPutBackEvent");
    }

    /// <summary>Has the library hear of the next thing that happened; a pointer's way there is part of it.</summary>
    /// <param name="isFirst">Whether the system is asked for news; otherwise only what it told then is handed on.</param>
    /// <returns>False when there was nothing.</returns>
    public bool Next(bool isFirst)
    {
        if (_display == 0)
        {
            if (isFirst) Raylib.PollInputEvents();
            return isFirst;
        }
        News news;
        while (isFirst && _count(_display) > 0)
        {
            _ = _take(_display, &news);
            Bared |= news.Kind == Uncovered;
            _waiting.Enqueue(news);
        }
        _portion.Clear();
        while (_waiting.TryDequeue(out news))
        {
            _portion.Add(news);
            if (news.Kind != Moved) break;
        }
        if (_portion.Count == 0) return false;
        for (var i = _portion.Count - 1; i >= 0; i--)
        {
            news = _portion[i];
            _ = _putBack(_display, &news);
        }
        // As long as something lies there, the library doesn't ask the system for more.
        Raylib.PollInputEvents();
        return true;
    }
}
