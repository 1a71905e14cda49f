using CharacterItem = Cowbell.Game.Pages.Team.CharacterItem;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>An animal in the stable, with what it costs to take it along.</summary>
public sealed class BlitzCharacterItem : Component
{
    private CharacterItem _tile = null!;
    private BlitzPrice _price = null!;

    public CharacterData Data => _tile.Data;

    /// <summary>Null for an animal that the player doesn't own.</summary>
    public CharacterDynamicData? DynamicData => _tile.DynamicData;

    public BlitzCharacterUsage? Usage { get; private set; }

    public void SetItemData(CharacterData data, CharacterDynamicData? dynamicData, BlitzCharacterUsage? usage, Action<BlitzCharacterItem> selectCallback)
    {
        Usage = dynamicData is null ? null : usage;
        _tile.SetItemData(data, dynamicData, _ => selectCallback(this));
        _price.SetUsage(Usage);
    }
}

/// <summary>A seat in the cart, with whoever sits there.</summary>
public sealed class BlitzCharacterSlotItem : Component
{
    private Button _btnSelect = null!;
    private SceneObject _emptyPanel = null!, _characterPanel = null!, _selectedPanel = null!;
    private Figure _characterSkeleton = null!;
    private Action<BlitzCharacterSlotItem>? _selectCallback;

    public Button SelectButton => _btnSelect;

    /// <summary>The tile that he came from; null while nobody sits here.</summary>
    public BlitzCharacterItem? CharacterItem { get; private set; }

    public void SetItemData(BlitzCharacterItem? item, Action<BlitzCharacterSlotItem> selectCallback)
    {
        (CharacterItem, _selectCallback) = (item, selectCallback);
        (_emptyPanel.Shown, _characterPanel.Shown) = (item is null, item is not null);
        if (item is null) return;
        _characterSkeleton.SetCharacter(item.Data);
        _characterSkeleton.Begin("Idle");
    }

    public void SetSelectionActive(bool active) => _selectedPanel.Shown = active;

    protected override void Created() => _btnSelect.Tapped += () => _selectCallback?.Invoke(this);
}
