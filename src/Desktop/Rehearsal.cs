using Cowbell.Rules.Content;

namespace Cowbell.Desktop;

/// <summary>
/// Plays a battle that nobody sees while the player looks at his first page: what runs for the first time is slow, and would hold up the
/// blows of his own.
/// </summary>
internal sealed class Rehearsal : IDisposable
{
    private const int Speed = 3;

    private readonly Task _work;
    private volatile bool _ended;

    public Rehearsal(GameContent content) => _work = Task.Run(() => Play(content));

    public void Wait() => _work.Wait();

    public void Dispose()
    {
        _ended = true;
        Wait();
    }

    private void Play(GameContent content)
    {
        try
        {
            using var battle = new UnseenBattle(content, () => UnseenBattle.Crowd(content, seed: 1), Speed);
            foreach (var _ in battle.Play(every: 0.5))
                if (_ended) return;
        }
        catch (Exception error)
        {
            // The player's own battles may well go on.
            Console.Error.WriteLine($"The rehearsal: {error}");
        }
    }
}
