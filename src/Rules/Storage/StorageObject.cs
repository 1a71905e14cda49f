using Newtonsoft.Json;

namespace Cowbell.Rules.Storage;

public enum StorageObjectState { Pending = 0, Loading = 1, Loaded = 2, Synced = 3, Failed = 4 }

public enum ABTestGroup { A = 0, B = 1 }

/// <summary>A named record that the server keeps as a whole.</summary>
public interface IStorageObject
{
    string GetEndpoint { get; }
    string ObjectName { get; }
    ulong Version { get; }
    string? Key { get; }
    bool ReadOnly { get; }
    void SetState(StorageObjectState state);
}

/// <summary>A design table: the same for every player, kept on the device.</summary>
public interface IDefinitionObject : IStorageObject;

/// <summary>A design table that travels encrypted.</summary>
public interface IEncryptedObject : IDefinitionObject;

/// <summary>One of the player's own records.</summary>
public interface IUserStorageObject : IStorageObject
{
    string SetEndpoint { get; }
}

/// <summary>Hears of every change of a stored record. A running game passes it on to its pages; a server has nobody to tell.</summary>
public interface IStorageNews
{
    void Updated(StorageObject record);
}

/// <summary>The base of all stored records: where it comes from, how far it is loaded, and who hears of a change.</summary>
[Kept("The pages fetch what they show themselves.", nameof(EnsureObjectSynced))]
public abstract class StorageObject : IStorageObject
{
    private TaskCompletionSource? _settled;

    public virtual string GetEndpoint => ObjectName;
    public abstract string ObjectName { get; }
    public virtual ulong Version { get; set; }
    public virtual string? Key { get; set; }
    public virtual bool ReadOnly { get; set; }
    public StorageObjectState State { get; private set; }

    public virtual void SetState(StorageObjectState state)
    {
        State = state;
        if (state == StorageObjectState.Synced) PublishSignal();
        if (state is StorageObjectState.Pending or StorageObjectState.Loading) return;
        var settled = _settled;
        _settled = null;
        settled?.TrySetResult();
    }

    /// <summary>Tells everybody on this side that the record has changed.</summary>
    public virtual void PublishSignal() => Current.Find<IStorageNews>()?.Updated(this);

    /// <summary>Keeps the record on the device, as far as the installed storage keeps its kind, without waiting for it.</summary>
    public void Save(bool publishSignal)
    {
        if (Current.Find<IStorageApi>() is not { } storage) return;
        _ = storage.Save(this);
        if (publishSignal) PublishSignal();
    }

    /// <summary>Waits while a load is on its way; true when the record then agrees with the server's.</summary>
    public async Task<bool> EnsureObjectSynced(CancellationToken cancellation)
    {
        while (State is (StorageObjectState.Pending or StorageObjectState.Loading) && !cancellation.IsCancellationRequested)
        {
            _settled ??= new TaskCompletionSource();
            // Whoever stops waiting learns how far it is; that is no error.
            await _settled.Task.WaitAsync(cancellation).ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.SuppressThrowing);
        }
        return State == StorageObjectState.Synced;
    }
}

/// <summary>A design table that the server delivers and the device keeps.</summary>
public abstract class DefinitionObject : StorageObject, IDefinitionObject
{
    public override string GetEndpoint => "get_" + ObjectName;
    public virtual ABTestGroup Group { get; set; }
}

/// <summary>A design table that travels encrypted.</summary>
public abstract class EncryptedObject : DefinitionObject, IEncryptedObject;

/// <summary>One of the player's own records.</summary>
[Kept("For servers that take a player's word for what he has; ours never does.", nameof(Sync))]
public abstract class UserStorageObject : StorageObject, IUserStorageObject
{
    public override string GetEndpoint => "get_" + ObjectName;
    public string SetEndpoint => "set_" + ObjectName;

    /// <summary>Sends the whole record to the server, one version on.</summary>
    public Task<Response> Sync()
    {
        Version++;
        return Current.Get<IStorageApi>().Set(this);
    }
}

/// <summary>What a kept file says about the record in it.</summary>
public sealed record StorageMetadata
{
    [JsonProperty] public string? GetEndpoint { get; init; }
    [JsonProperty] public string? ObjectName { get; init; }
    [JsonProperty] public ulong Version { get; init; }
}
