namespace Cowbell.Game.Tutorial.Highlight;

/// <summary>Somebody's wish that the screen be dimmed, and what may be seen meanwhile; disposing it, or any copy of it, ends the wish.</summary>
public readonly record struct HighlightHandle(int Id) : IDisposable
{
    public bool IsValid() => Id > 0;

    public void Dispose()
    {
        if (IsValid()) HighlightController.TryGetInstance?.DisposeHandle(this);
    }
}
