using System.Numerics;

namespace Cowbell.Game.Pages.LineUp;

/// <summary>A place on the stage, with whoever hangs there on his strings.</summary>
public sealed class CharacterSlot : Component
{
    private SceneObject _emptyPanel = null!, _characterParent = null!, _hoverPanel = null!;
    private Label _txtSlot = null!;
    private Figure _characterSkeleton = null!;
    private Button _btnCharacter = null!;
    private SelectCharacterDragController? _hand;

    /// <summary>Counted from 1.</summary>
    public int SlotId { get; private set; }

    public Button SelectButton => _btnCharacter;

    /// <summary>His place in the chest; null while nobody is here.</summary>
    public CharacterItem? CharacterItem { get; private set; }

    public void SetSlot(int id, SelectCharacterDragController dragController)
    {
        (SlotId, _hand, CharacterItem) = (id, dragController, null);
        _txtSlot.Text = $"{id}";
        SetHovered(false);
    }

    /// <summary>Whoever was here goes back into the chest: places are never swapped.</summary>
    public void SetCharacter(CharacterItem? item)
    {
        if (CharacterItem is { } before && before != item) before.SetAway(false);
        CharacterItem = item;
        _emptyPanel.Shown = item is null;
        _characterParent.Shown = item is not null;
        _btnCharacter.Usable = item is not null;
        if (item is null) return;
        item.SetAway(true, atOnce: SelectCharacterPage.Instance is not { IsReady: true });
        _characterSkeleton.SetCharacter(item.Data);
        _characterSkeleton.Begin("Idle");
    }

    public void SetHovered(bool hovered) => _hoverPanel.Shown = hovered;

    public bool Holds(Vector2 pixel)
    {
        var (place, half) = (Object.FromScreen(pixel), Element.Of(Object)!.Size / 2);
        return MathF.Abs(place.X) <= half.X && MathF.Abs(place.Y) <= half.Y;
    }

    protected override void Created()
    {
        _btnCharacter.Tapped += () => CharacterItem?.ShowUpgradePage();
        _btnCharacter.Dragged += drag =>
        {
            if (drag.Step == DragStep.Begin && CharacterItem is { DisableVerticalDrag: false } item)
            {
                // His place in the chest stays closed as long as he is in the air.
                CharacterItem = null;
                SetCharacter(null);
                _hand!.Lift(item);
            }
            _hand!.Follow(_hand!.DraggingItem, drag.Step, Vector2.Transform(drag.Place, _btnCharacter.Object.ToScreen));
        };
    }
}
