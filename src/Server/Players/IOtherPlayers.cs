using Cowbell.Server.Storage;

namespace Cowbell.Server.Players;

/// <summary>The other players, for a rule that concerns more than the one who calls.</summary>
internal interface IOtherPlayers
{
    /// <summary>Whoever is found by a rule that changes may be changed, too: all are kept together, or none. Enter his account for what his own records decide.</summary>
    Player? Find(string? id);

    /// <summary>Puts a letter or a notice before a player, or before everybody for null. What it says is given, he gets with it.</summary>
    /// <returns>False where there is nobody to whom something could be given.</returns>
    bool Send(string? id, Letter letter);

    /// <summary>Only his animals, which is quicker.</summary>
    UserCharacterCollection? FindAnimals(string? id);

    /// <summary>Only those who hold his place in the arena; empty for whoever has left.</summary>
    List<CharacterDynamicData> FindDefense(string? id);

    /// <summary>Removes a player and everything of his.</summary>
    void Delete(Player player);

    Rankings Rankings { get; }
    Tournaments Tournaments { get; }
    Ladder Ladder { get; }

    /// <summary>Also his own.</summary>
    LetterBox Letters { get; }
}
