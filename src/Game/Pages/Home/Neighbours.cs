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
