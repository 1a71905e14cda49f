namespace Cowbell.Rules.Core;

/// <summary>
/// What the running code acts for: its battle, its account, its catalogue. The owner enters it, and whatever
/// the code inside asks of <c>X.Instance</c> or another static member is answered by the one that was entered.
/// So a server plays many battles, and a test many games, at the same time.
/// </summary>
/// <remarks>
/// It belongs to the thread. What <see cref="Enter"/> returns can't be kept across an await: the compiler refuses it,
/// since the code might go on elsewhere. Enter again after the await.
/// </remarks>
public static class Current
{
    /// <summary>
    /// Where to look when nothing was entered. A running game finds here what belongs to its stage, so that a page
    /// needn't enter anything. Set once, at the program's start.
    /// </summary>
    public static Func<Type, object?>? Elsewhere { get; set; }

    /// <summary>The one in progress; an error when there is none.</summary>
    public static T Get<T>() where T : class => Find<T>() ?? throw new InvalidOperationException(
        $"No {typeof(T).Name} is in progress here: its owner has to enter it before it calls this.");

    public static T? Find<T>() where T : class => Slot<T>.Value ?? (T?)Elsewhere?.Invoke(typeof(T));

    /// <summary>Until the answer is disposed, <paramref name="value"/> is the one in progress on this thread.</summary>
    public static Entered<T> Enter<T>(T value) where T : class
    {
        var before = Slot<T>.Value;
        Slot<T>.Value = value;
        return new Entered<T>(before);
    }

    private static class Slot<T> where T : class
    {
        [ThreadStatic] internal static T? Value;
    }

    /// <summary>Goes back to whatever was in progress before.</summary>
    public readonly ref struct Entered<T>(T? before) : IDisposable where T : class
    {
        private readonly T? _before = before;

        public void Dispose() => Slot<T>.Value = _before;
    }
}
