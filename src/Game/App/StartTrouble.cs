namespace Cowbell.Game.App;

/// <summary>Says that the game could not start, and why.</summary>
public sealed class StartTrouble : Component
{
    private Label _reason = null!;
    private Button _btnRetry = null!, _btnLeave = null!;

    public void Show(string reason, Action retry)
    {
        _reason.Text = reason;
        _btnRetry.Tapped += retry;
    }

    protected override void Created() => _btnLeave.Tapped += Stage.Leave;
}
