namespace Cowbell.Game.Pages.Animals;

/// <summary>Whom the roster shows; everybody without it.</summary>
public sealed record CharactersPageData(HashSet<string> CharacterIds);
