using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Data;

/// <summary>Brings sets of records up to date. Pages hand it to <see cref="NetworkCaller"/> as the call to make.</summary>
public sealed class StorageObjectController : SceneSingleton<StorageObjectController>
{
    private const double Patience = 5;
    private const string Failure = "failed to sync storage object";

    /// <summary>Fetches all of them anew.</summary>
    public async Task<ApiResponse> ReSyncStorageObjects(params StorageObject?[] storageObjects)
    {
        var synced = await Task.WhenAll(storageObjects.OfType<StorageObject>().Select(Sync));
        return Array.TrueForAll(synced, done => done) ? ApiResponse.Success() : ApiResponse.Error(Failure);
    }

    // The record's state tells how it went, also where somebody else is fetching it.
    private async Task<bool> Sync(StorageObject record)
    {
        Current.Get<IStorageApi>().Get(record).Go();
        var end = Clock.Real.Time + Patience;
        if (IsMoving(record)) await Frames.Until(() => !IsMoving(record) || Clock.Real.Time >= end, Lifetime);
        return record.State == StorageObjectState.Synced;
    }

    private static bool IsMoving(StorageObject record) => record.State is StorageObjectState.Pending or StorageObjectState.Loading;
}
