namespace Cowbell.Game.App;

/// <summary>Says that the game could not start, and why.</summary>
public sealed class StartTrouble : Component
{
    private Label _heading = null!, _advice = null!, _reason = null!;
    private Button _btnRetry = null!, _btnLeave = null!;

    public void Show(Exception trouble, Action retry)
    {
        _btnRetry.Tapped += retry;
        if (trouble is StartRefusedException) _heading.Text = trouble.Message;
        else _reason.Text = trouble.Message;
        _advice.Object.Shown = _reason.Object.Shown = _btnRetry.Object.Shown = trouble is not StartRefusedException;
    }

    protected override void Created() => _btnLeave.Tapped += Stage.Leave;
}

/// <summary>Nothing is broken, but the game can't be played now.</summary>
/// <param name="reason">In words for the player.</param>
public sealed class StartRefusedException(string reason, Exception? inner = null) : Exception(reason, inner);
