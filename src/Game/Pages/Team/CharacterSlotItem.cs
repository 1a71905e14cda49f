namespace Cowbell.Game.Pages.Team;

/// <summary>A place in a team, with whoever stands on it. A level's guest stays where he is.</summary>
public sealed class CharacterSlotItem : Component
{
    private SceneObject _emptyPanel = null!, _selectedPanel = null!, _characterPanel = null!, _guestLock = null!;
    private Button _btnSelect = null!;
    private Figure _characterSkeleton = null!;
    private Action<CharacterSlotItem>? _selectCallback;

    /// <summary>Its place, counted from 0.</summary>
    public int Index { get; set; }

    public int SlotId => Index + 1;

    public Button SelectButton => _btnSelect;

    public bool IsGuest { get; private set; }

    /// <summary>Null while nobody stands here.</summary>
    public CharacterData? Data { get; private set; }

    public CharacterDynamicData? DynamicData { get; private set; }

    /// <summary>The tile that he came from; a guest has none.</summary>
    public CharacterItem? CharacterItem { get; private set; }

    public bool IsEmpty => !IsGuest && Data is null;

    public void SetItemData(CharacterItem? item, Action<CharacterSlotItem> selectCallback)
    {
        (IsGuest, CharacterItem, DynamicData) = (false, item, item?.DynamicData);
        SetCharacterData(item?.Data, selectCallback);
    }

    public void SetGuestData(CharacterPointerData guest)
    {
        (IsGuest, CharacterItem, DynamicData) = (true, null, guest.Character);
        SetCharacterData(guest.GetCharacterData(), null);
        SetSelectionActive(false);
    }

    /// <summary>Only shows somebody, or nobody.</summary>
    public void SetCharacterData(CharacterData? data, Action<CharacterSlotItem>? selectCallback)
    {
        (Data, _selectCallback) = (data, selectCallback);
        _guestLock.Shown = IsGuest;
        _emptyPanel.Shown = data is null;
        _characterPanel.Shown = data is not null;
        if (data is null) return;
        _characterSkeleton.SetCharacter(data);
        _characterSkeleton.Begin("Idle");
    }

    public void SetSelectionActive(bool active) => _selectedPanel.Shown = active;

    protected override void Created() => _btnSelect.Tapped += ExecuteSelectSlot;

    private void ExecuteSelectSlot() => _selectCallback?.Invoke(this);
}
