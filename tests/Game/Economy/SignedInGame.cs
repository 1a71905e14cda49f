/*
 * Signs a player in over the network against a ScriptedServer, then replaces the connection with a
 * HandConnection. From there on requests lie open in Server until Answer or AnswerRecords
 * completes them. These two and Do let 0.1 seconds pass, so that what follows has run before the
 * test looks.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Game.Tests.Net;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Tests.Economy;

/// <summary>A game in which "user-1" plays, with a server that the test answers for.</summary>
internal sealed class SignedInGame : NetGame
{
    private readonly string _folder;
    private readonly ScriptedServer _door;

    public SignedInGame() : this(Directory.CreateTempSubdirectory("cowbell").FullName, new ScriptedServer()) { }

    /// <summary>
    /// The base constructor already needs the folder and the port, so both are made before it and
    /// handed in.
    /// </summary>
    private SignedInGame(string folder, ScriptedServer door) : base(folder, door.Port)
    {
        (_folder, _door) = (folder, door);
        _door.Status = _door.Status with { Connection = _door.Status.Connection! with { Port = _door.Port } };
        // The sign-in needs a server that answers by itself, so the HandConnection may take over
        // only afterwards.
        Assert.True(Enter());
        Do(() => GameContext.Instance.Put<IConnection>(Server));
    }

    public new HandConnection Server { get; } = new();

    public void Do(Action action)
    {
        using (Stage.Enter()) action();
        Advance(0.1);
    }

    /// <param name="call">Which one of this name, from 0.</param>
    public void Answer(string name, int call, object answer)
    {
        Server.Of(name)[call].Answer.SetResult(answer);
        Advance(0.1);
    }

    /// <summary>Lets the player's records come that have been asked for.</summary>
    public void AnswerRecords(long powerCores = 0)
    {
        var records = new StorageObjectResponse { Value = new JObject { ["Value"] = new JObject { ["Wallet"] = new JObject { ["PowerCore"] = powerCores } } } };
        // The copy is needed because an answer can set off new calls, which would change the list
        // during the loop.
        foreach (var call in Server.Calls.Where(static call => call.Payload is GetStorageRequest && !call.Answer.Task.IsCompleted).ToArray()) call.Answer.SetResult(records);
        Advance(0.1);
    }

    public override void Dispose()
    {
        base.Dispose();
        _door.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
