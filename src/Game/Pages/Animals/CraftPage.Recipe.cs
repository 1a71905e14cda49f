namespace Cowbell.Game.Pages.Animals;

// The recipe in the middle, and the walk through it.
public sealed partial class CraftPage
{
    private const double SelectChildDelay = 0.3, NavigateToDepthDelay = 0.3;

    private SceneObject _panel1 = null!, _panel13 = null!;
    private CraftGearItem _gear1Main = null!, _gear13Main = null!, _gear13Parent1 = null!, _gear13Parent2 = null!, _gear13Parent3 = null!;
    private Image _plan = null!, _parent1Line = null!, _parent2Line = null!, _parent3Line = null!;
    private int _walk;

    /// <summary>What can only be found.</summary>
    private void ShowCraftPanel1(CraftGearData node)
    {
        _gear1Main.SetItemData(node, OnItemSelected);
        SelectGearItem(_gear1Main);
    }

    /// <summary>What can be made, and of what.</summary>
    /// <param name="animate">Whether to walk on to the first part that is missing.</param>
    private async Task ShowCraftPanel3(CraftGearData node, bool animate)
    {
        var walk = _walk;
        _gear13Main.SetItemData(node, OnItemSelected);
        SelectGearItem(_gear13Main);
        var missing = SetParents(node);
        if (!animate || missing is null || node.Owned >= node.NeededCount) return;

        // Taps would cross the page's own walk.
        using var blocked = OverlayScreen.Instance.Block(Showing);
        await Clock.Frame.Delay(SelectChildDelay, Showing);
        if (walk != _walk) return;
        SelectGearItem(missing);
        ShowButtonsOf(missing);
        if (!missing.HasParents) return;
        await Clock.Frame.Delay(NavigateToDepthDelay, Showing);
        if (walk == _walk) SetCraftPanel(missing.GearData!, animate: true);
    }

    /// <returns>The first part that can't be had.</returns>
    private CraftGearItem? SetParents(CraftGearData node)
    {
        var all = new (CraftGearItem Tile, Image Line, string Name)[]
        {
            (_gear13Parent1, _parent1Line, "_parent1Line"), (_gear13Parent2, _parent2Line, "_parent2Line"), (_gear13Parent3, _parent3Line, "_parent3Line"),
        };
        foreach (var (tile, line, _) in all) tile.Object.Shown = line.Object.Shown = false;
        var parts = node.GearData.Parents!;
        var places = parts.Count switch { 1 => all[1..2], 2 => [all[0], all[2]], _ => all };
        CraftGearItem? missing = null;
        foreach (var ((tile, line, name), part) in places.Zip(parts))
            if (!SetGearItem(tile, node, part, line, name)) missing ??= tile;
        return missing;
    }

    /// <returns>Whether the part can be had. One that nobody knows stands in nobody's way.</returns>
    private bool SetGearItem(CraftGearItem tile, CraftGearData node, GearBankItem part, Image line, string lineName)
    {
        if (Gears.FindGearData(part.Id) is not { } gear)
        {
            LogManager.LogError("Gear data not found");
            return true;
        }
        tile.Object.Shown = line.Object.Shown = true;
        var canMake = tile.SetChildItemData(new CraftGearData(gear, (int)part.Value, node.Depth + 1, node), OnItemSelected);
        line.Art = new ArtName($"{(canMake ? "craft" : "craft.missing")}/{lineName}");
        tile.SetSelectState(false);
        return canMake;
    }

    private void OnItemSelected(CraftGearItem item)
    {
        SelectGearItem(item);
        if (item.GearData != _currentRoot && item.HasParents) SetCraftPanel(item.GearData!, animate: false);
        else ShowButtonsOf(item);
    }

    /// <summary>A part is only looked at; the buttons belong to what stands above.</summary>
    private void ShowButtonsOf(CraftGearItem item)
    {
        var isRoot = item.GearData == _currentRoot;
        ShowCraftButton(isRoot && _showCraftButton);
        _equippedPanel.Shown = isRoot && _showEquipped;
        ToneFindButton();
    }

    /// <summary>Its place on the bench is the plan's.</summary>
    private void ShowCraftButton(bool shown) => (_craftLayout.Object.Shown, _plan.Object.Shown) = (shown, !shown);

    /// <summary>Finding is the next step only where nothing else is.</summary>
    private void ToneFindButton() =>
        _btnFind.Tone = Stage.Views.Style.Tones[_craftLayout.Object.Shown || _equippedPanel.Shown || _btnEquip.Object.Shown ? "teal" : "saffron"];

    private void SelectGearItem(CraftGearItem item)
    {
        if (_selectedItem != item) _selectedItem?.SetSelectState(false);
        _selectedItem = item;
        item.SetSelectState(true);
        SetRightPanel(item.GearData!);
        _depthPanel.SetActiveLayer(item.GearData!.Depth);
        _btnFind.Object.Shown = !item.HasParents;
    }

    private void ShowMainAsEquipped()
    {
        _gear1Main.SetEquippedMode();
        _gear13Main.SetEquippedMode();
    }
}
