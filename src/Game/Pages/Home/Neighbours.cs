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

    /// <summary>Null before the server has said anything.</summary>
    TimedOrbStatus? Timed { get; }
}

/// <summary>How many orbs have come by themselves, how many there can be, and when the next one comes.</summary>
public sealed record TimedOrbStatus(int Charges, int MaxCharges, long SecondsUntilNext);

/// <summary>What waits behind the doors of home.</summary>
public interface IHomeNews
{
    int UnreadLetters { get; }
    int BlitzPrizes { get; }
    bool HasClaimableAchievement { get; }
    bool HasOpenableOrb { get; }
    event Action? Changed;
}
