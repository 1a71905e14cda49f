/*
 * Opens a second web server on a port that may be taken. Open makes the first try itself, and if
 * that fails with an IOException it leaves GoOnTrying running in the background, with growing
 * pauses, until a try succeeds or the door is disposed. TryOpen sets _web only after a start that
 * worked, so DisposeAsync knows from it whether there is anything to stop.
 */
using Microsoft.AspNetCore.Builder;

namespace Cowbell.Server.Web;

/// <summary>Where other machines come in. While another program holds its port the player does without, and it opens as soon as it can.</summary>
internal sealed class FriendsDoor : IAsyncDisposable
{
    /// <summary>
    /// Doubling from 20 ms gives 40, 80 and so on to 2560; 5120 would be too long, so it stays at
    /// 4000 from there.
    /// </summary>
    private static readonly TimeSpan _firstPause = TimeSpan.FromMilliseconds(20), _lastPause = TimeSpan.FromSeconds(4);

    private readonly Func<WebApplication> _build;
    private readonly CancellationTokenSource _closing = new();
    private Task _opening = Task.CompletedTask;
    private WebApplication? _web;

    private FriendsDoor(Func<WebApplication> build) => _build = build;

    public static async Task<FriendsDoor> Open(Func<WebApplication> build, ServerLog log)
    {
        var door = new FriendsDoor(build);
        // Not awaited, so the caller goes on while the port is still held.
        if (!await door.TryOpen()) door._opening = door.GoOnTrying(log);
        return door;
    }

    public async ValueTask DisposeAsync()
    {
        // The loop must have ended before _web is looked at, or it could still open a server that
        // nobody stops.
        await _closing.CancelAsync();
        await _opening;
        _closing.Dispose();
        if (_web is null) return;
        await _web.StopAsync();
        await _web.DisposeAsync();
    }

    private async Task<bool> TryOpen()
    {
        // Each try builds a new application, as the failed one is disposed.
        var web = _build();
        try
        {
            await web.StartAsync();
            _web = web;
            return true;
        }
        catch (IOException)
        {
            await web.DisposeAsync();
            return false;
        }
    }

    private async Task GoOnTrying(ServerLog log)
    {
        var isTold = false;
        for (var pause = _firstPause; ; pause = pause * 2 < _lastPause ? pause * 2 : _lastPause)
        {
            // Cancelling ends the pause without an exception, so the next line has to ask.
            await Task.Delay(pause, TimeProvider.System, _closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            if (_closing.IsCancellationRequested) return;
            if (await TryOpen()) break;
            // A server that was just killed holds it for a moment only.
            if (isTold || pause < _lastPause / 4) continue;
            // Told once, after the 1280 ms pause, the first of a second or more: about 2.5 seconds
            // in all.
            log.Write("Another program holds the port for friends: nobody can join until it is free.");
            isTold = true;
        }
        if (isTold) log.Write("The port for friends is free: they can join.");
    }
}
