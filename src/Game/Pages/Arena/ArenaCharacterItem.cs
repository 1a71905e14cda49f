namespace Cowbell.Game.Pages.Arena;

/// <summary>An animal among those from whom a team is made. Whoever has a place in it is ticked off.</summary>
public class ArenaCharacterItem : Component
{
    private Button _button = null!;
    private SceneObject? _selection;
    private Action<ArenaCharacterItem>? _selected;

    /// <summary>Null for an empty place.</summary>
    public CharacterDynamicData? Character { get; private set; }

    /// <summary>Its place in the team, counted from 0; −1 for one of those who can be chosen.</summary>
    public int Slot { get; private set; }

    public void SetItemData(CharacterDynamicData? character, int slot, Action<ArenaCharacterItem> selected, bool isSelected = false)
    {
        (Character, Slot, _selected) = (character, slot, selected);
        _button.Usable = !isSelected;
        if (_selection is not null) _selection.Shown = isSelected;
        Show(character?.GetCharacterData());
    }

    protected virtual void Show(CharacterData? data)
    {
        if (data is not null) Object.Below<BattleView.Info.CharacterSummaryView>()!.SetData(data, Character);
    }

    protected override void Created() => _button.Tapped += () => _selected?.Invoke(this);
}

/// <summary>A locker of the team, with whoever stands in it.</summary>
public sealed class ArenaTeamSlot : ArenaCharacterItem
{
    private Figure _figure = null!;
    private Label _level = null!, _empty = null!;

    protected override void Show(CharacterData? data)
    {
        _empty.Object.Shown = data is null;
        _figure.Object.Shown = _level.Object.Shown = data is not null;
        _empty.Text = DynamicTexts.GetText("Arena_EmptySlot").WithParams($"{Slot + 1}");
        if (data is null) return;
        _level.Text = $"{Character!.XPLevel + 1}";
        if (_figure.SetCharacter(data)) _figure.Begin("Idle");
    }
}
