using System.Globalization;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>What an animal's next battle costs, or how long it still rests.</summary>
public sealed class BlitzPrice : Component
{
    private Label _txtCharge = null!, _txtTimer = null!;
    private SceneObject _chargeLayout = null!, _timerPanel = null!;
    private long _cooldownEndTime;

    /// <param name="usage">Nothing is shown for whoever isn't known, or isn't there.</param>
    public void SetUsage(BlitzCharacterUsage? usage)
    {
        Object.Shown = usage is not null;
        _cooldownEndTime = usage?.CooldownEndTime ?? 0;
        _txtCharge.Text = (usage?.Cost ?? 0).ToString(CultureInfo.InvariantCulture);
        Update();
    }

    protected override void Update()
    {
        var remaining = _cooldownEndTime - DateTimePro.UnixNow;
        (_timerPanel.Shown, _chargeLayout.Shown) = (remaining > 0, remaining <= 0);
        if (remaining > 0) _txtTimer.Text = TimeHelper.GetRemainingTimeShort(TimeSpan.FromSeconds(remaining));
    }
}
