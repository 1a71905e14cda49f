namespace Cowbell;

/// <summary>Waits that are counted in frames.</summary>
public static class Frames
{
    /// <summary>Goes on in the next frame.</summary>
    public static ValueTask Next(CancellationToken token) => Stage.Current.PollFrames(null, token);

    /// <summary>Goes on in the first frame in which the condition holds; the engine asks once a frame.</summary>
    public static ValueTask Until(Func<bool> condition, CancellationToken token) => Stage.Current.PollFrames(condition, token);

    /// <summary>Goes on as soon as a part of the frame is over, in this frame if it is still to come.</summary>
    public static ValueTask After(FrameStage stage, CancellationToken token) => Stage.Current.PollStage(stage, token);
}

/// <summary>What game code does with tasks that it doesn't await.</summary>
public static class Tasks
{
    /// <summary>Lets a task run by itself. Its errors reach the stage in the same frame; being cancelled is none.</summary>
    public static async void Go(this Task task)
    {
        try { await task; }
        catch (OperationCanceledException) { }
    }
}
