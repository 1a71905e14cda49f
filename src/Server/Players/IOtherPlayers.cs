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

    /// <summary>Only to look: whatever the rule changes, nothing of his is kept.</summary>
    Player? Look(string? id);

    /// <summary>Only his animals, which is quicker.</summary>
    UserCharacterCollection? FindAnimals(string? id);

    /// <summary>Removes a player and everything of his.</summary>
    void Delete(Player player);

    Rankings Rankings { get; }
    Tournaments Tournaments { get; }
    Ladder Ladder { get; }

    /// <summary>Also his own.</summary>
    LetterBox Letters { get; }
}
