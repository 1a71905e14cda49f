using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.LineUp;

public enum SelectCharacterSource { Tower = 0, DeathLine = 1 }

/// <summary>What a line-up is chosen for.</summary>
public sealed class SelectCharacterData
{
    /// <summary>Who stands in it already.</summary>
    public List<CharacterPointerId>? Characters { get; set; }

    public SelectCharacterSource Source { get; init; }
}

/// <summary>
/// The little theatre in which a line-up is put together: animals are pulled out of the chest onto the stage, and back again.
/// Whoever has opened the page hears the line-up whenever the player leaves it.
/// </summary>
public sealed class SelectCharacterPage : UIView<SelectCharacterData>
{
    /// <summary>Under which the tower's line-up is kept.</summary>
    private const string TowerGroup = "";

    private Scroll _characterItemScroll = null!;
    private Row _layoutParent = null!;
    private CharacterSlot[] _characterSlots = null!;
    private SelectCharacterDragController _dragController = null!;
    private readonly List<CharacterItem> _characterItems = [];

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static SelectCharacterPage? Instance => NavigationController.FindOpen<SelectCharacterPage>();

    /// <summary>While a lesson shows where somebody belongs, no other place takes him.</summary>
    public CharacterSlot? OnlyPlace { get; set; }

    /// <summary>Whether somebody is in the air.</summary>
    public bool IsDragging => _dragController.DraggingItem is not null;

    /// <summary>Whether row and stage stand.</summary>
    public bool IsReady { get; private set; }

    public override void Init()
    {
        IsReady = false;
        _characterItems.Clear();
        // Whoever can come stands first; the page is for choosing them.
        var animals = CharacterCollection.Instance.GetUserCharacters().Select(static data => (Data: data, Owned: UserCharacterCollection.Instance.GetUserCharacterData(data.Id)))
            .OrderBy(static animal => animal.Owned is null).ThenByDescending(static animal => Team.CharacterItem.Joins(animal.Data, animal.Owned)).ThenByDescending(static animal => animal.Owned is null ? 0 : CharacterUtility.CalculatePower(animal.Data, animal.Owned));
        _layoutParent.Fill<CharacterItem, (CharacterData Data, CharacterDynamicData? Owned)>(animals, (item, animal) =>
        {
            item.SetItemData(animal.Data, SaveSelectedCharacters, _dragController);
            _characterItems.Add(item);
        });
        foreach (var (index, slot) in _characterSlots.Index())
        {
            slot.SetSlot(index + 1, _dragController);
            slot.SetCharacter(FindCharacterItem(Data.Characters?.Find(pointer => pointer.SlotId == slot.SlotId)?.CharacterId));
        }
        _characterItemScroll.Position = 0;
        IsReady = true;
    }

    public CharacterItem? FindCharacterItem(string? characterId) => _characterItems.Find(item => item.Data.Id == characterId);

    /// <summary>Where somebody stands on the stage; null while he lies in the chest.</summary>
    public CharacterSlot? GetItemSlot(CharacterItem? item) => item is null ? null : Array.Find(_characterSlots, slot => slot.CharacterItem == item);

    public CharacterSlot? FindEmptySlot() => Array.Find(_characterSlots, static slot => slot.CharacterItem is null);

    public override void RequestNavigateBack()
    {
        if (Leave()) base.RequestNavigateBack();
    }

    public override void RequestNavigateHome()
    {
        if (Leave()) base.RequestNavigateHome();
    }

    protected override void Created()
    {
        base.Created();
        _dragController.FindSlot = pixel => Array.Find(_characterSlots, slot => slot.Holds(pixel) && (OnlyPlace is null || OnlyPlace == slot));
    }

    private bool Leave()
    {
        if (Data.Source == SelectCharacterSource.Tower && Array.TrueForAll(_characterSlots, static slot => slot.CharacterItem is null))
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("CharacterNotSelectedError"));
            return false;
        }
        SaveSelectedCharacters();
        return true;
    }

    private void SaveSelectedCharacters()
    {
        List<CharacterPointerId> team = [.. _characterSlots.Where(static slot => slot.CharacterItem is not null)
            .Select(static slot => new CharacterPointerId { SlotId = slot.SlotId, CharacterId = slot.CharacterItem!.Data.Id })];
        // Whoever only looks at an animal's cards finds his line-up as he left it.
        Data.Characters = team;
        Callback?.Invoke(team);
        if (Data.Source == SelectCharacterSource.Tower && team.Count > 0) UserProfile.Instance.SetCharacters(TowerGroup, team);
    }
}
