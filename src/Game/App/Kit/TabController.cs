namespace Cowbell.Game.App.Kit;

/// <summary>Tabs of which one is chosen: the toggles in a row. Each is known by its name, and shows the part that it `opens`.</summary>
public sealed class TabController : Component
{
    private readonly List<Toggle> _tabs = [];

    /// <summary>Told of the tab that was chosen, by name and place.</summary>
    public event Action<string, int>? OnSelectedTabChanged;

    public Toggle? SelectedTab => _tabs.Find(static tab => tab.IsOn);

    public int SelectedIndex => _tabs.FindIndex(static tab => tab.IsOn);

    /// <summary>The place of a tab, −1 where there is none of this name.</summary>
    public int FindTab(string tabName) => _tabs.FindIndex(tab => tab.Object.Name == tabName);

    public void ActivateTab(string tabName) => ActivateTab(FindTab(tabName));

    public void ActivateTab(int index)
    {
        if (index >= 0 && index < _tabs.Count) _tabs[index].IsOn = true;
    }

    public void ActivateTabWithoutNotify(string tabName) => ActivateTabWithoutNotify(FindTab(tabName));

    public void ActivateTabWithoutNotify(int index)
    {
        if (index >= 0 && index < _tabs.Count) _tabs[index].SetSilently(true);
    }

    /// <summary>Takes in tabs that came later than it.</summary>
    public void Gather()
    {
        foreach (var tab in Object.Children.Select(static child => child.Get<Toggle>()).OfType<Toggle>())
        {
            if (_tabs.Contains(tab)) continue;
            _tabs.Add(tab);
            tab.Group ??= nameof(TabController);
            tab.Changed += on =>
            {
                if (on) OnSelectedTabChanged?.Invoke(tab.Object.Name, _tabs.IndexOf(tab));
            };
        }
    }

    protected override void Created() => Gather();
}
