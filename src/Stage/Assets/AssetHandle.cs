namespace Cowbell;

public enum AssetStatus { Loading, Succeeded, Failed }

/// <summary>One user's hold on an asset. The asset goes when the last of them has released it.</summary>
public sealed class AssetHandle<T>
{
    private readonly AssetLoad<T> _load;

    internal AssetHandle(AssetLoad<T> load)
    {
        _load = load;
        load.Users++;
    }

    /// <summary>Told once when the load is over, at once if it is already.</summary>
    public event Action<AssetHandle<T>> Completed
    {
        add
        {
            if (IsDone) value(this);
            else _load.Completed.Add((this, value));
        }
        remove => _load.Completed.Remove((this, value));
    }

    /// <summary>False once it has been released.</summary>
    public bool IsValid { get; private set; } = true;

    public bool IsDone => Status != AssetStatus.Loading;

    public AssetStatus Status => _load.Status;

    public T? Result => IsValid ? _load.Result : default;

    /// <summary>Why it failed.</summary>
    public Exception? Error => _load.Error;

    public void Release()
    {
        if (!IsValid)
            return;
        IsValid = false;
        _load.Users--;
        _load.LeaveIfUnused();
    }
}

/// <summary>The load behind the handles of all who asked for the same asset.</summary>
internal sealed class AssetLoad<T>(Action<T>? discard, Action<object> forget)
{
    private bool _isGone;

    public List<(AssetHandle<T> Handle, Action<AssetHandle<T>> Told)> Completed { get; } = [];

    public AssetStatus Status { get; private set; }
    public T? Result { get; private set; }
    public Exception? Error { get; private set; }
    public int Users { get; set; }

    public async Task Run(Func<Task<T>> start)
    {
        try
        {
            Result = await start();
            Status = AssetStatus.Succeeded;
        }
        catch (Exception error)
        {
            (Error, Status) = (error, AssetStatus.Failed);
            // Whoever asks next tries again.
            forget(this);
        }
        // Those who gave it back meanwhile are told as well: somebody may still wait for them.
        foreach (var (handle, told) in Completed.ToArray())
        {
            try { told(handle); }
            catch (Exception error) { Stage.Current.Report(error); }
        }
        Completed.Clear();
        LeaveIfUnused();
    }

    public void LeaveIfUnused()
    {
        if (Users > 0 || _isGone)
            return;
        forget(this);
        if (Status == AssetStatus.Loading)
            return;
        _isGone = true;
        if (Status == AssetStatus.Succeeded)
            discard?.Invoke(Result!);
        Result = default;
    }
}
