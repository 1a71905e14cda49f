using System.Diagnostics;

namespace Cowbell.Desktop;

/// <summary>Where the time goes between the start of the process and the first page that the player sees; the picture before it comes earlier.</summary>
internal sealed class StartTimes
{
    private readonly bool _told;
    private readonly DateTimeOffset _began;
    private double _last;

    public StartTimes(bool told)
    {
        _told = told;
        using var process = Process.GetCurrentProcess();
        _began = process.StartTime;
        Note("runtime");
    }

    public void Note(string what)
    {
        var now = (TimeProvider.System.GetLocalNow() - _began).TotalMilliseconds;
        if (_told) Command.Print(what, now - _last, "ms");
        _last = now;
    }

    public void End()
    {
        if (_told) Command.Print("start", _last, "ms");
    }
}
