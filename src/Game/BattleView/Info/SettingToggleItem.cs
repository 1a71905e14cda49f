namespace Cowbell.Game.BattleView.Info;

/// <summary>A setting with its switch. A change takes effect at once.</summary>
public sealed class SettingToggleItem : Component
{
    private Toggle _toggleSwitch = null!;
    private Action<bool>? _onChanged;

    public void SetItemData(bool isOn, Action<bool> onChanged)
    {
        _onChanged = onChanged;
        _toggleSwitch.SetSilently(isOn);
    }

    protected override void Created() => _toggleSwitch.Changed += isOn => _onChanged?.Invoke(isOn);
}
