using System.Globalization;
using System.Numerics;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>A gear in its place of the recipe.</summary>
/// <param name="Depth">0 for the piece that is wanted, one more for each step down.</param>
/// <param name="Child">What this one is needed for.</param>
public sealed record CraftGearData(GearData GearData, int NeededCount, int Depth, CraftGearData? Child)
{
    public BankItem GetShortcutData() => new(GearData.Id, NeededCount);

    public long Owned => UserWallet.Instance[GearData.Id];
}

/// <summary>A gear of the recipe: how many there are of how many, and whether it can be made.</summary>
public sealed class CraftGearItem : Component
{
    private const float SelectedScale = 1.1f;

    private SceneObject _parent = null!, _selectedPanel = null!;
    private Button _btnSelect = null!;
    private Image _iconLoader = null!, _frameLoader = null!, _parentPanel = null!, _tailPanel = null!;
    private Label _errorPanel = null!, _txtAmount = null!;
    private Action<CraftGearItem>? _selectCallback;
    private Tween? _scaling;

    public CraftGearData? GearData { get; private set; }

    public bool CanCraft { get; private set; } = true;

    public bool HasParents => GearData?.GearData.Parents is { Count: > 0 };

    public void SetItemData(CraftGearData node, Action<CraftGearItem>? callback)
    {
        (GearData, _selectCallback, CanCraft) = (node, callback, true);
        _selectedPanel.Shown = _errorPanel.Object.Shown = _tailPanel.Object.Shown = false;
        _txtAmount.Text = node.Owned < node.NeededCount
            ? string.Create(CultureInfo.InvariantCulture, $"{StringUtility.GetRedText(node.Owned.ToString(CultureInfo.InvariantCulture))}/{node.NeededCount}")
            : string.Create(CultureInfo.InvariantCulture, $"{node.NeededCount} <sprite name=icons/marks/tick>");
        _iconLoader.ShowPicture(GearArt.Icon(node.GearData));
        _frameLoader.ShowPicture(GearArt.Frame(node.GearData));
        _parentPanel.Object.Shown = HasParents;
    }

    /// <summary>A part: it also says whether it can be had.</summary>
    public bool SetChildItemData(CraftGearData node, Action<CraftGearItem> callback)
    {
        SetItemData(node, callback);
        CanCraft = GearCollection.Instance.CanCraftGear(node.GearData.Id, node.NeededCount).CanCraft;
        _errorPanel.Object.Shown = !CanCraft;
        _tailPanel.Object.Shown = HasParents;
        return CanCraft;
    }

    public void SetEquippedMode() => _txtAmount.Text = DynamicTexts.GetText("EquippedTitle");

    /// <summary>Only what it is, for the panel that speaks about it.</summary>
    public void ShowAlone(CraftGearData node)
    {
        SetItemData(node, null);
        _txtAmount.Object.Shown = _parentPanel.Object.Shown = false;
    }

    public void SetSelectState(bool selected)
    {
        _selectedPanel.Shown = selected;
        _errorPanel.Object.Shown = !selected && !CanCraft;
        _scaling?.Stop();
        _scaling = this.Tween(static (item, scale) => item._parent.Scale = new Vector2(scale), _parent.Scale.X, selected ? SelectedScale : 1, 0.15);
    }

    protected override void Created() => _btnSelect.Tapped += SelectItem;

    private void SelectItem() => _selectCallback?.Invoke(this);
}
