using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Data;

/// <summary>
/// Moves stored records between the game, the device and the server. A record takes over all of what came, or nothing.
/// Definitions are kept on the device, so that they travel once; the player's own records aren't, but for the wallet of a game that pays by itself.
/// </summary>
[Kept("For servers that take a player's word for what he has; ours never does.", nameof(Set))]
[Kept("A copy is replaced, and never taken away.", nameof(DeleteCache))]
public sealed class StorageApi : IStorageApi
{
    private const int Done = 200, Failed = 400;

    private readonly ObjectCache _cache = new(Path.Combine(Preferences.Instance.Folder, "object-cache", GameConnection.CacheRealm));
    private readonly Dictionary<string, Task> _loads = [];
    private readonly Dictionary<string, Task<Response>> _saves = [];

    /// <summary>A fresh one, for the realm of the current connection.</summary>
    public static void Install() => GameContext.Instance.Put<IStorageApi>(new StorageApi());

    /// <summary>Takes over the device's copy, where the server has said something else than the game came with. Each is read once.</summary>
    public async Task<Response> Load(IStorageObject obj)
    {
        if (!IsKept(obj)) return Response.Success(Done);
        obj.SetState(StorageObjectState.Loading);
        var name = ObjectCache.NameOf(obj);
        if (!_loads.TryGetValue(name, out var load)) _loads[name] = load = Restore(obj, name);
        try
        {
            await load;
            obj.SetState(StorageObjectState.Loaded);
            return Response.Success(Done);
        }
        catch (Exception error)
        {
            LogManager.LogError($"{obj.ObjectName} {obj.Key}: {error.Message}");
            obj.SetState(StorageObjectState.Failed);
            return Response.Error(error.Message, Failed);
        }
    }

    public Task<Response> Save(IStorageObject obj)
    {
        if (!IsKept(obj)) return Task.FromResult(Response.Success(Done));
        var name = ObjectCache.NameOf(obj);
        return _loads.ContainsKey(name)
            ? _saves[name] = Write(obj, name, _saves.GetValueOrDefault(name))
            : Task.FromResult(Response.Error("Object not loaded yet!", Failed));
    }

    /// <summary>Fetches the server's value. An empty answer means that it says the same.</summary>
    public async Task<Response> Get(IStorageObject obj)
    {
        obj.SetState(StorageObjectState.Loading);
        try
        {
            var request = new GetStorageRequest(obj.Version, obj.Key);
            var call = RemoteCalls.Fetch(obj);
            var response = await IConnection.Instance.RPC<StorageObjectResponse>(call.Name, request, call.IsCompressed, encrypt: obj is IEncryptedObject);
            // Emptied meanwhile: it is another player's now.
            if (obj is StorageObject { State: StorageObjectState.Pending }) return Response.Error("The player has left.", Failed);
            // A friend's server that is older than this game doesn't know all that is defined here: there the game's own stands.
            if (!response.IsSuccessful && !(response.IsRefusal && obj is IDefinitionObject)) return Fail(response.ServerErrorMessage is { Length: > 0 } reason ? reason : $"{response.RichMessage}");
            if (response.Result?.Value?["Value"] is JObject { HasValues: true } members)
            {
                await Apply(members, obj);
                if (obj is UserWallet) BankApi.Complete();
                await Save(obj);
            }
            obj.SetState(StorageObjectState.Synced);
            return Response.Success(Done);
        }
        catch (Exception error)
        {
            return Fail(error.Message);
        }

        Response Fail(string reason)
        {
            LogManager.Log($"ReadError: {obj.GetEndpoint}  {reason}");
            obj.SetState(StorageObjectState.Failed);
            return Response.Error(reason, Failed);
        }
    }

    public async Task<Response> Set(IUserStorageObject obj) => obj.ReadOnly
        ? Response.Success(Done)
        : await IConnection.Instance.RPC<StorageObjectResponse>(obj.SetEndpoint, new SetStorageRequest<IUserStorageObject>(obj, obj.Version, obj.Key));

    /// <summary>Forgets the device's copy.</summary>
    public bool DeleteCache(IStorageObject obj)
    {
        _cache.Delete(ObjectCache.NameOf(obj));
        return true;
    }

    private static bool IsKept(IStorageObject obj) => obj is IDefinitionObject || (obj is UserWallet && GameConfigs.Instance.Bank != BankKind.Online);

    /// <summary>One after the other, each with what the record holds when its turn comes.</summary>
    private async Task<Response> Write(IStorageObject obj, string name, Task<Response>? earlier)
    {
        if (earlier is not null) await earlier;
        try
        {
            await _cache.Write(name, Serialization.Serialize(obj));
            return Response.Success(Done);
        }
        catch (Exception error)
        {
            LogManager.LogError($"Cannot Write File: {obj.GetType().Name} {error.Message}");
            return Response.Error(error.Message, Failed);
        }
    }

    private async Task Restore(IStorageObject obj, string name)
    {
        if (await _cache.Read(name) is not { } text) return;
        try
        {
            var members = Serialization.Deserialize<JObject>(text)!;
            if (obj is IDefinitionObject && Serialization.Deserialize<StorageMetadata>(members)!.Version == obj.Version) return;
            await Apply(members, obj);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            LogManager.LogWarning($"{obj.ObjectName} {obj.Key}: {error.Message}");
            _cache.PutAside(name);
        }
    }

    /// <summary>Reads everything onto a record that nobody uses first: half a value is refused whole.</summary>
    private static async Task Apply(JObject members, IStorageObject obj)
    {
        await Outside.Run(() =>
        {
            Serialization.Populate(members, Activator.CreateInstance(obj.GetType())!);
            return Task.CompletedTask;
        }, obj.ObjectName);
        Serialization.Populate(members, obj);
    }
}
