namespace Cowbell.Game.Economy.Bank;

/// <summary>Lets one in at a time, in the order in which they came: `using var _ = await block.Lock();`</summary>
/// <param name="abortOnBlock">Whoever finds it taken is cancelled instead of waiting.</param>
public sealed class ExclusiveBlock(bool abortOnBlock)
{
    private readonly Queue<TaskCompletionSource> _tasks = [];

    public bool AbortOnBlock { get; } = abortOnBlock;

    public bool IsLocked { get; private set; }

    public async Task<Handle> Lock()
    {
        if (IsLocked)
        {
            if (AbortOnBlock) throw new OperationCanceledException("Somebody else is at it.");
            var turn = new TaskCompletionSource();
            _tasks.Enqueue(turn);
            await turn.Task;
        }
        IsLocked = true;
        return new Handle(this);
    }

    // Handed on directly: nobody can slip in while others wait.
    private void Release()
    {
        if (_tasks.TryDequeue(out var next)) next.SetResult();
        else IsLocked = false;
    }

    /// <summary>Lets the next one in when it is disposed.</summary>
    public readonly record struct Handle(ExclusiveBlock Block) : IDisposable
    {
        public void Dispose() => Block.Release();
    }
}
