namespace Cowbell.Rules.Player;

/// <summary>The animals that a player owns.</summary>
public sealed partial class UserCharacterCollection : UserStorageObject
{
    public static UserCharacterCollection Instance => Account.Instance.Characters;

    public override string ObjectName => "user_character_collection";

    public List<CharacterDynamicData>? Characters { get; set; }
    public int CharacterCount => Characters?.Count ?? 0;

    public CharacterDynamicData? GetUserCharacterData(string? characterId) => Characters?.Find(character => character.Id == characterId);

    /// <summary>False when there is no such character or it is already here.</summary>
    public bool AddCharacter(string characterId, bool userInteracted)
    {
        if (GetUserCharacterData(characterId) is not null || CharacterCollection.Instance.GetCharacter(characterId) is not { } data) return false;
        // With the stars that it has from birth: else its owner would pay for one that gives nothing.
        (Characters ??= []).Add(new CharacterDynamicData(data, userInteracted) { RankLevel = data.InitialRank });
        return true;
    }

    /// <summary>The player's record of a character. Those that are free for everybody join when they are first asked for.</summary>
    public CharacterDynamicData? IsCharacterUnlocked(string characterId)
    {
        if (GetUserCharacterData(characterId) is { } owned) return owned;
        if (CharacterCollection.Instance.GetCharacter(characterId) is not { IsLocked: false, RequiresVisualUpdate: false }) return null;
        AddCharacter(characterId, userInteracted: true);
        return GetUserCharacterData(characterId);
    }

    public void UpdateCharacterData(CharacterDynamicData data)
    {
        Characters ??= [];
        var index = Characters.FindIndex(character => character.Id == data.Id);
        if (index < 0) Characters.Add(data);
        else Characters[index] = data;
    }

    public void SetUserInteractsWithCharacter(string characterId)
    {
        if (GetUserCharacterData(characterId) is { } owned) owned.UserInteracted = true;
    }

    /// <summary>Whoever was there when a team was chosen is new no longer, chosen or not.</summary>
    public void GreetEverybody() => Characters?.ForEach(static character => character.UserInteracted = true);

    /// <summary>Whether somebody new hasn't been greeted yet.</summary>
    public bool IsNotifExistForAnyCharacter() => Characters?.Exists(character => !character.UserInteracted) == true;

    public List<CharacterDynamicData> FindCharacters(IReadOnlyList<TagData>? tags) => Characters?.FindAll(character => character.HasAnyTag(tags)) ?? [];
    public List<CharacterDynamicData> FindCharacters(TagData tag) => FindCharacters([tag]);

    public CardDynamicData? GetUserCardData(string cardId) =>
        Characters?.SelectMany(character => character.Cards ?? []).FirstOrDefault(card => card.Id == cardId);

    public int GetUserCardLevel(string cardId) => GetUserCardData(cardId)?.Level ?? 0;
}
