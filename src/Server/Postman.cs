using Cowbell.Server.Storage;
using Cowbell.Server.Web;

namespace Cowbell.Server;

/// <summary>Tells whoever plays that a letter or a notice has come. He looks for them himself: `server send` writes into the players' file while the server runs.</summary>
internal sealed class Postman : IAsyncDisposable
{
    private static readonly TimeSpan _glance = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _closing = new();
    private readonly Task _round;

    public Postman(Vault vault, Listeners listeners, ServerLog log) => _round = GoRound(vault, listeners, log);

    public async ValueTask DisposeAsync()
    {
        await _closing.CancelAsync();
        await _round;
        _closing.Dispose();
    }

    private async Task GoRound(Vault vault, Listeners listeners, ServerLog log)
    {
        (long Letter, long Notice) last = (long.MaxValue, long.MaxValue);
        var hasBegun = false;
        while (!_closing.IsCancellationRequested)
        {
            try
            {
                // The clock may have been set right since the last time.
                hasBegun = hasBegun || await vault.Write(static store => store.Letters.MendDates());
                var (newest, receivers, notices) = vault.Read(store =>
                    ((store.Letters.Newest, store.NewestNotification), store.Letters.ReceiversAfter(last.Letter), store.NoticesAfter(last.Notice)));
                last = newest;
                foreach (var (player, notice) in notices) listeners.Push(player, notice);
                foreach (var receiver in receivers) listeners.Push(receiver, new Notification { Id = Guid.NewGuid().ToString("N"), Code = NotificationType.LetterReceived });
            }
            catch (Exception error)
            {
                log.Write($"Postman: {error}");
            }
            await Task.Delay(_glance, TimeProvider.System, _closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }
}
