namespace Cowbell.Tests;

/// <summary>Measures what code allocates.</summary>
internal static class Memory
{
    /// <summary>Bytes that an action takes on this thread: the least of several runs, for the runtime itself takes some now and then.</summary>
    public static long TakenBy(Action action) => Enumerable.Range(0, 5).Min(_ =>
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}
