namespace Cowbell.Game.App;

/// <summary>Lets the player feel a blow, where he holds something that can shake, unless he has switched it off.</summary>
public sealed class VibrationController : SceneSingleton<VibrationController>
{
    /// <summary>Whether he holds such a thing; without one there is nothing to switch.</summary>
    public bool CanVibrate => Stage.Pulse is not null;

    public void PlayLightVibrate() => Pulse(0.25f, 0.03);

    public void PlayMediumVibrate() => Pulse(0.5f, 0.05);

    public void PlayHeavyVibrate() => Pulse(1, 0.09);

    private void Pulse(float strength, double seconds)
    {
        if (Stage.Pulse is { } shake && GameSettingsUtility.IsVibrateOn) shake(strength, seconds);
    }
}
