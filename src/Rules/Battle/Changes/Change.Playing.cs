using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>How far the screen has come with a change.</summary>
public enum PlayStatus { NotPlayed = 0, Pending = 1, Playing = 2, Completed = 3 }

// How the screen plays a tree, and how it stops: a soft cancel lets what plays finish, a forced one does not.
public abstract partial class Change
{
    private Cancellation? _cancellation;
    private bool _isDisposed;

    public PlayStatus Status { get; set; }

    /// <summary>Whether a change that has begun goes on to its end after a soft cancel.</summary>
    [JsonIgnore] protected virtual bool NoCancelAfterPlay => true;

    private bool HasStarted => Status is PlayStatus.Playing or PlayStatus.Completed;

    public void SetPending()
    {
        if (Status != PlayStatus.NotPlayed) throw new ChangeAlreadyPlayedException(this);
        Status = PlayStatus.Pending;
    }

    /// <summary>Marks the change as playing, until the answer is disposed.</summary>
    public StatusChanger MarkPlaying()
    {
        if (HasStarted) throw new ChangeAlreadyPlayedException(this);
        Status = PlayStatus.Playing;
        return new StatusChanger(this);
    }

    public virtual bool WillChangeBePlayed()
    {
        if (HasStarted) return true;
        for (var ancestor = Parent; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (ancestor.HasStarted) return ancestor.NoCancelAfterPlay && !IsTreeCancelled;
            if (!ancestor.NoCancelAfterPlay) return false;
        }

        return false;
    }

    /// <summary>A change that will never be played counts as done.</summary>
    public virtual bool IsCompleted() => Status == PlayStatus.Completed || !WillChangeBePlayed();

    public bool IsCompletedRecursive(out Change? incompleteChange)
    {
        if (!IsCompleted())
        {
            incompleteChange = this;
            return false;
        }

        foreach (var child in SubChanges)
            if (!child.IsCompletedRecursive(out incompleteChange)) return false;
        incompleteChange = null;
        return true;
    }

    public void InitializeCancellationSources()
    {
        if (_cancellation is not null) return;
        var root = GetRoot();
        if (!root._isDisposed) _cancellation = root._cancellation ??= new Cancellation();
    }

    [JsonIgnore]
    public CancellationToken CancellationToken
    {
        get
        {
            InitializeCancellationSources();
            if (_isDisposed || _cancellation is not { } cancellation) return new CancellationToken(true);
            if (cancellation.Force.IsCancellationRequested) return cancellation.Force.Token;
            if (NoCancelAfterPlay && HasStarted) return CancellationToken.None;
            if (Parent is null) return cancellation.Soft.Token;
            if (NoCancelAfterPlay) return Parent.CancellationToken;
            return GetRoot()._isDisposed ? new CancellationToken(true) : cancellation.Soft.Token;
        }
    }

    [JsonIgnore]
    public bool IsTreeCancelled
    {
        get
        {
            var change = this;
            while (!change._isDisposed && change.Parent is { } parent) change = parent;
            return change._isDisposed || change._cancellation?.Soft.IsCancellationRequested == true;
        }
    }

    public void CancelTree() => GetRoot()._cancellation?.Soft.Cancel();

    public void ForceCancelTree()
    {
        InitializeCancellationSources();
        _cancellation?.Force.Cancel();
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
        if (_isDisposed) return;
        _isDisposed = true;
        // The sources belong to the whole tree, so they end with its root.
        if (Parent is null) _cancellation?.Dispose();
        _cancellation = null;
        foreach (var child in SubChanges) child.Dispose();
    }

    /// <summary>The two ways to stop a tree; a forced stop is a soft one too.</summary>
    private sealed class Cancellation : IDisposable
    {
        public Cancellation() => Soft = CancellationTokenSource.CreateLinkedTokenSource(Force.Token);

        public CancellationTokenSource Force { get; } = new();
        public CancellationTokenSource Soft { get; }

        public void Dispose()
        {
            Soft.Dispose();
            Force.Dispose();
        }
    }
}

/// <summary>Completes its change when it is disposed, on whatever way the screen leaves.</summary>
public readonly struct StatusChanger(Change change) : IDisposable
{
    public void Dispose() => change.Status = PlayStatus.Completed;
}

/// <summary>Somebody tried to play a change a second time.</summary>
public sealed class ChangeAlreadyPlayedException(Change change)
    : InvalidOperationException($"Change {change.GetType().Name} is already played. Status: {change.Status}");
