namespace Cowbell.Game.App;

/// <summary>Remembers whether the game fills the monitor, however the player has chosen it: in the settings or by key.</summary>
public sealed class ScreenController : SceneSingleton<ScreenController>
{
    protected override void Enabled()
    {
        base.Enabled();
        Stage.Screen.IsFull = GameSettingsUtility.IsFullScreen;
        Stage.Screen.Changed += Remember;
    }

    protected override void Disabled()
    {
        base.Disabled();
        Stage.Screen.Changed -= Remember;
    }

    private void Remember()
    {
        if (Stage.Screen.IsFull != GameSettingsUtility.IsFullScreen) GameSettingsUtility.SetFullScreen(Stage.Screen.IsFull);
    }
}
