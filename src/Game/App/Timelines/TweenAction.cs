namespace Cowbell.Game.App.Timelines;

/// <summary>
/// A clip that leads a value of a thing from where it finds it: once, in loops, or there and back. When the whole sequence has ended,
/// the value is as it was before, unless it shall stay.
/// </summary>
/// <param name="at">The value at a share of the way, 0 to 1, given what was there before.</param>
internal sealed class TweenAction<T>(Func<T> get, Action<T> set, Func<T, float, T> at) : Clip
{
    private T _before = default!;

    public Ease Ease { get; init; } = Ease.CircInOut;

    public TweenLoop Loop { get; init; } = new(1);

    public bool ResetAfterFinished { get; init; } = true;

    protected override void Begin() => _before = get();

    protected override void Play(double time) => set(at(_before, Ease.At(Loop.Share(Length <= 0 ? 1 : time / Length))));

    protected override void Leave()
    {
        if (ResetAfterFinished) set(_before);
    }
}

/// <summary>How often a clip goes its way within its time, and whether every second way leads back.</summary>
public readonly record struct TweenLoop(int Count, bool AndBack = false)
{
    internal float Share(double share)
    {
        var ways = share * Math.Max(1, Count);
        var done = Math.Min((int)ways, Math.Max(1, Count) - 1);
        var way = (float)(ways - done);
        return AndBack && done % 2 == 1 ? 1 - way : way;
    }
}
