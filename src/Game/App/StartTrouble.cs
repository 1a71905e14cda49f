namespace Cowbell.Game.App;

/// <summary>Says that the game could not start, and why.</summary>
public sealed class StartTrouble : Component
{
    private Label _heading = null!, _advice = null!, _fullDisk = null!, _reason = null!;
    private Button _btnRetry = null!, _btnLeave = null!;

    public void Show(Exception trouble, Action retry)
    {
        _btnRetry.Tapped += retry;
        var (isRefused, isFull) = (trouble is StartRefusedException, trouble is IOException failure && failure.IsDiskFull());
        if (isRefused) _heading.Text = trouble.Message;
        else _reason.Text = trouble.Message;
        _btnRetry.Object.Shown = !isRefused;
        _fullDisk.Object.Shown = isFull;
        _advice.Object.Shown = _reason.Object.Shown = !isRefused && !isFull;
    }

    protected override void Created() => _btnLeave.Tapped += Stage.Leave;
}

/// <summary>Nothing is broken, but the game can't be played now.</summary>
/// <param name="reason">In words for the player.</param>
public sealed class StartRefusedException(string reason, Exception? inner = null) : Exception(reason, inner);
