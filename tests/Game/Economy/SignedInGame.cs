using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.Net;

namespace Cowbell.Game.Tests.Economy;

/// <summary>A game in which "user-1" plays, with a server that the test answers for.</summary>
internal sealed class SignedInGame : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;
    private readonly ScriptedServer _door = new();
    private readonly NetGame _game;

    public SignedInGame()
    {
        _door.Status = _door.Status with { Connection = _door.Status.Connection! with { Port = _door.Port } };
        _game = new NetGame(_folder, _door.Port);
        Assert.True(_game.Enter());
        Do(() => GameContext.Instance.Put<IConnection>(Server));
    }

    public HandConnection Server { get; } = new();

    public void Do(Action action)
    {
        using (_game.Stage.Enter()) action();
        _game.Stage.Advance(0.1);
    }

    public T Ask<T>(Func<T> question)
    {
        using var _ = _game.Stage.Enter();
        return question();
    }

    /// <param name="call">Which one of this name, from 0.</param>
    public void Answer(string name, int call, object answer)
    {
        Server.Of(name)[call].Answer.SetResult(answer);
        _game.Stage.Advance(0.1);
    }

    public void Dispose()
    {
        _game.Dispose();
        _door.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
