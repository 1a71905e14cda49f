using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Data;

/// <summary>Brings sets of records up to date. Pages hand it to <see cref="NetworkCaller"/> as the call to make.</summary>
[Kept("The first page loads records itself, and tells how far it is.", nameof(LoadAllStorageObjects), nameof(SyncStorageObjects))]
public sealed class StorageObjectController : SceneSingleton<StorageObjectController>
{
    private const double PatienceForOthers = 3;
    private const double Patience = 5;
    private const string Failure = "failed to sync storage object";

    /// <summary>Reads every record's copy on the device.</summary>
    public static Task LoadAllStorageObjects()
    {
        var storage = Current.Get<IStorageApi>();
        return Task.WhenAll(DataInstaller.Instance.StorageObjects.Select(storage.Load));
    }

    /// <summary>Fetches what doesn't agree with the server yet.</summary>
    public Task<ApiResponse> SyncStorageObjects(params StorageObject?[] storageObjects) => Sync(storageObjects, anew: false);

    /// <summary>Fetches all of them anew.</summary>
    public Task<ApiResponse> ReSyncStorageObjects(params StorageObject?[] storageObjects) => Sync(storageObjects, anew: true);

    private async Task<ApiResponse> Sync(StorageObject?[] records, bool anew)
    {
        var synced = await Task.WhenAll(records.OfType<StorageObject>().Select(record => Sync(record, anew)));
        return Array.TrueForAll(synced, done => done) ? ApiResponse.Success() : ApiResponse.Error(Failure);
    }

    // The record's state tells how it went, also where somebody else is fetching it.
    private async Task<bool> Sync(StorageObject record, bool anew)
    {
        if (!anew && await IsSynced(record, PatienceForOthers)) return true;
        Current.Get<IStorageApi>().Get(record).Go();
        return await IsSynced(record, Patience);
    }

    private async Task<bool> IsSynced(StorageObject record, double seconds)
    {
        var end = Clock.Real.Time + seconds;
        if (IsMoving(record)) await Frames.Until(() => !IsMoving(record) || Clock.Real.Time >= end, Lifetime);
        return record.State == StorageObjectState.Synced;
    }

    private static bool IsMoving(StorageObject record) => record.State is StorageObjectState.Pending or StorageObjectState.Loading;
}
