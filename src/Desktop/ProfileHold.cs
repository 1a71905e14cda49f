using Cowbell.Game.App;
using Cowbell.Rules.Core;

namespace Cowbell.Desktop;

/// <summary>Keeps a profile for one game alone: two would write over each other's saves. Whoever gets it has its server, too.</summary>
internal sealed class ProfileHold(string folder) : IDisposable
{
    /// <summary>How long a game that was just killed may keep it.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(2);

    private readonly TaskCompletionSource _taken = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private FileStream? _held;

    /// <summary>Done as soon as the profile is this game's.</summary>
    public Task Taken => _taken.Task;

    /// <exception cref="StartRefusedException">Another game has it.</exception>
    public void Take()
    {
        if (_held is not null) return;
        Directory.CreateDirectory(folder);
        try
        {
            _held = SafeFile.Hold(Path.Combine(folder, "game.lock"), _patience);
        }
        catch (IOException error) when (error.IsHeldElsewhere())
        {
            throw new StartRefusedException("بازی همین حالا در پنجرهٔ دیگری باز است.", error);
        }
        _taken.SetResult();
    }

    public void Dispose() => _held?.Dispose();
}
