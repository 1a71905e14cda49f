using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>Every animal there is.</summary>
[Kept("Cards know by their ids whose they are.", nameof(GetCharacterByCard))]
[Kept("The list itself is open to everybody.", nameof(GetAllCharacters))]
public sealed class CharacterCollection
{
    public static CharacterCollection Instance => Catalogue.Instance.Characters;

    [JsonProperty("_characters")] public List<CharacterData> Characters { get; set; } = [];

    public CharacterData? GetCharacter(string? characterId) => Characters.Find(character => character.Id == characterId);

    /// <summary>Whose card this very object is.</summary>
    public CharacterData? GetCharacterByCard(CardData? card) => card is null
        ? null
        : Characters.Find(character => character.ReactionCard == card || character.Cards.Contains(card));

    public IReadOnlyList<CharacterData> GetAllCharacters() => Characters;

    /// <summary>Those that players can own, and of them those with one of the tags.</summary>
    public List<CharacterData> GetUserCharacters(IReadOnlyList<TagData>? tags = null) =>
        Characters.FindAll(character => !character.IsBotOnly && character.HasAnyTag(tags));
}
