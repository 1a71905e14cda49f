namespace Cowbell.Rules.Battle.Identifiers;

/// <summary>Numbers the sides, characters and cards of one battle: 1, 2, 3, …</summary>
public sealed class BattleIdentifiers
{
    internal int LastPlayer;
    internal int LastCharacter;
    internal int LastCard;
}
