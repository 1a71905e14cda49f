using System.Numerics;

namespace Cowbell.Game.Pages.LineUp;

/// <summary>The hand that carries an animal between chest and stage. Let go over a place, it stays there; anywhere else it goes back into the chest.</summary>
public sealed class SelectCharacterDragController : Component
{
    private SceneObject _hand = null!;
    private Figure _dangling = null!;

    /// <summary>Whoever is in the air.</summary>
    public CharacterItem? DraggingItem { get; private set; }

    /// <summary>The place below him.</summary>
    public CharacterSlot? HoveredSlot { get; private set; }

    /// <summary>The place at a point of the window.</summary>
    public Func<Vector2, CharacterSlot?> FindSlot { get; set; } = static _ => null;

    public void Lift(CharacterItem item)
    {
        DraggingItem?.SetAway(false);
        DraggingItem = item;
        item.SetAway(true);
        _dangling.SetCharacter(item.Data);
        _dangling.Begin("Idle");
        _hand.Shown = true;
        Sounds.Instance.Play("card-draw");
    }

    /// <param name="item">Whom the finger holds; steps of a drag that has lifted nobody change nothing.</param>
    public void Follow(CharacterItem? item, DragStep step, Vector2 pixel)
    {
        if (item is null || item != DraggingItem) return;
        _hand.Position = _hand.Parent!.FromScreen(pixel);
        var below = step == DragStep.End ? null : FindSlot(pixel);
        if (step == DragStep.End)
        {
            _hand.Shown = false;
            DraggingItem = null;
            if (HoveredSlot is { } slot) slot.SetCharacter(item);
            else item.SetAway(false);
            Sounds.Instance.Play(HoveredSlot is null ? "back" : "equip");
        }
        HoveredSlot?.SetHovered(false);
        HoveredSlot = below;
        below?.SetHovered(true);
    }
}
