namespace Cowbell.Game.Pages.Home;

// What the first pages ask of the rest of the game. Whoever can answer puts himself into the game's context;
// until then they do without.

/// <summary>The lessons that lead a new player, and the tours of what opens later.</summary>
public interface ITutorials
{
    /// <summary>A lesson runs or is about to.</summary>
    bool IsBusy { get; }

    /// <summary>Tours are given, and the lessons of the first days are over.</summary>
    bool AreToursGiven { get; }

    /// <summary>Somebody may have another account.</summary>
    void ResetTutorialController();

    /// <summary>Begins whatever lesson is due.</summary>
    void ExecuteTutorialTasks();

    /// <summary>Shows the player a part of his home, until he has seen it or the token ends.</summary>
    /// <param name="tutorialId">The number under which it is noted that he has.</param>
    Task ShowTourAsync(int tutorialId, HomePage home, CancellationToken token);
}

/// <summary>Orbs that were opened, and who came out of them.</summary>
public interface IOrbs
{
    /// <summary>An opening whose outcome the player hasn't seen: its orb, or "" where only the server knows. Null where there is none.</summary>
    string? UnseenOrb { get; }

    Task<bool> RefreshAsync();

    /// <summary>Greets those who have joined, one by one.</summary>
    Task ShowRecruitmentAsync();

    /// <summary>Whether one that the shop gives could be opened now.</summary>
    bool HasOpenableSupplyOrb { get; }
}

/// <summary>The player's letters.</summary>
public interface IInbox
{
    int UnreadCount { get; }
    event Action? Changed;
}

/// <summary>Prizes of blitz events that wait to be fetched.</summary>
public interface IBlitzPrizes
{
    int ClaimableCount { get; }
    event Action? Updated;
}
