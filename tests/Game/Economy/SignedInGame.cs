using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.Net;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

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

    /// <summary>Lets the player's records come that have been asked for.</summary>
    public void AnswerRecords(long powerCores = 0)
    {
        var records = new StorageObjectResponse { Value = new JObject { ["Value"] = new JObject { ["Wallet"] = new JObject { ["PowerCore"] = powerCores } } } };
        foreach (var call in Server.Calls.Where(static call => call.Payload is GetStorageRequest && !call.Answer.Task.IsCompleted).ToArray()) call.Answer.SetResult(records);
        Wait(0.1);
    }

    public void Wait(double seconds) => _game.Stage.Advance(seconds);

    public void Dispose()
    {
        _game.Dispose();
        _door.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
