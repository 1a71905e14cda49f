namespace Cowbell.Rules.Player;

/// <summary>A character in a place of a team.</summary>
public abstract class CharacterPointer
{
    public int SlotId { get; set; } = 1;

    public abstract CharacterData? GetCharacterData();
}

/// <summary>The form in which teams are kept: the character by its id.</summary>
public sealed class CharacterPointerId : CharacterPointer
{
    public string? CharacterId { get; set; }

    public override CharacterData? GetCharacterData() => CharacterCollection.Instance.GetCharacter(CharacterId);
}

/// <summary>The form in which battles begin: the character with all its progress.</summary>
public sealed class CharacterPointerData : CharacterPointer
{
    public CharacterPointerData() { }

    /// <summary>Points at the player's own record, not at a copy; at none when he doesn't own the character.</summary>
    public CharacterPointerData(CharacterPointerId pointer)
    {
        SlotId = pointer.SlotId;
        Character = UserCharacterCollection.Instance.GetUserCharacterData(pointer.CharacterId);
    }

    public CharacterDynamicData? Character { get; set; }

    public override CharacterData? GetCharacterData() => Character?.GetCharacterData();
}

/// <summary>One wave of one side.</summary>
public sealed class CharacterStageData
{
    public CharacterStageData() { }

    public CharacterStageData(List<CharacterPointerData> characters) => Characters = characters;

    public List<CharacterPointerData>? Characters { get; set; }

    /// <summary>The next wave enters when no more than this many are alive.</summary>
    public int MaxAliveCharacters { get; set; }
}
