namespace Cowbell;

/// <summary>
/// A switch: a tap turns it over. Those of one group are turned off by each other; a tab names the part that it opens.
/// </summary>
public sealed class Toggle : Button
{
    private bool _on;

    /// <summary>Told when it was turned over by a tap or by <see cref="IsOn"/>.</summary>
    public event Action<bool>? Changed;

    public bool IsOn
    {
        get => _on;
        set
        {
            if (Turn(value)) Changed?.Invoke(value);
        }
    }

    /// <summary>Of all with the same word, one is on; a tap on that one changes nothing.</summary>
    public string? Group { get; set; }

    /// <summary>What is shown while it is on.</summary>
    public PartName? Opens { get; set; }

    public override LookState State => base.State | (_on ? LookState.On : LookState.None);

    /// <summary>Turns it over without telling anybody.</summary>
    public void SetSilently(bool value) => Turn(value);

    internal override void TapNow()
    {
        if (!Usable) return;
        if (Group == null || !_on) IsOn = !_on;
        base.TapNow();
    }

    protected override void Created()
    {
        base.Created();
        Open();
    }

    private bool Turn(bool value)
    {
        if (_on == value) return false;
        _on = value;
        Open();
        if (_on && Group != null)
            foreach (var other in OthersOfGroup())
                other.IsOn = false;
        return true;
    }

    private void Open()
    {
        if (Opens is not { } part) return;
        // The nearest part of that name: two copies of one view don't open each other's.
        for (var place = Object.Parent; place != null; place = place.Parent)
            if (place.Find(part.Name) is { } found)
            {
                found.Shown = _on;
                return;
            }
    }

    private IEnumerable<Toggle> OthersOfGroup()
    {
        for (var place = Object.Parent; place != null; place = place.Parent)
        {
            var others = place.All<Toggle>().Where(other => other != this && other.Group == Group).ToList();
            if (others.Count > 0) return others;
        }
        return [];
    }
}
