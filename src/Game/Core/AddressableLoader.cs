namespace Cowbell.Game.Core;

/// <summary>
/// Holds an asset that a record names by address. The first who asks loads it, everybody after him gets the same one;
/// <see cref="Dispose"/> gives it back.
/// </summary>
public abstract class AddressableLoader<TRef, T> : IDisposable
    where TRef : AssetReference<T>
    where T : class
{
    private AssetHandle<T>? _handle;
    private string? _loadedRuntimeKey;

    protected abstract TRef? AssetReference { get; set; }

    public bool IsValid() => AssetReference?.RuntimeKeyIsValid() == true;

    /// <summary>The asset; null where none is named. Cancelling ends the wait, not the load.</summary>
    public Task<T?> LoadAsset(CancellationToken token)
    {
        token.ThrowIfCancellationRequested();
        // Whoever asks while it is still on its way waits for the same load.
        if (!IsValid() || _handle is null or { Status: AssetStatus.Failed } || _loadedRuntimeKey != AssetReference!.RuntimeKey)
        {
            Release();
            if (!IsValid())
                return Task.FromResult<T?>(null);
            _loadedRuntimeKey = AssetReference!.RuntimeKey;
            _handle = Assets.Instance.Load(AssetReference);
        }
        return AwaitAssetAsync(_handle, token);
    }

    public virtual void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    private void Release()
    {
        var handle = _handle;
        (_handle, _loadedRuntimeKey) = (null, null);
        handle?.Release();
    }

    private static Task<T?> AwaitAssetAsync(AssetHandle<T> handle, CancellationToken token)
    {
        if (handle.IsDone)
            return handle.Status == AssetStatus.Failed ? Task.FromException<T?>(handle.Error!) : Task.FromResult(handle.Result);
        var source = new TaskCompletionSource<T?>();
        var registration = token.Register(() => source.TrySetCanceled(token));
        handle.Completed += done =>
        {
            registration.Dispose();
            if (done.Status == AssetStatus.Failed) source.TrySetException(done.Error!);
            else source.TrySetResult(done.Result);
        };
        return source.Task;
    }
}
