namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A dialog that was shown; the empty one, if it wasn't. Any copy of it closes the dialog, and closing it twice does no harm.</summary>
public readonly record struct DialogHandle(int Id) : IDisposable
{
    public bool IsValid() => Id > 0;

    /// <summary>Ends when the dialog is over.</summary>
    public Task ShowTask() => DialogController.TryGetInstance?.ShowTask(this) ?? Task.CompletedTask;

    public void Dispose() => DialogController.TryGetInstance?.DisposeHandle(this);
}
