namespace Cowbell.Game.BattleView;

/// <summary>Lessons that lead the player by the hand. While one runs, only what it points at can be used.</summary>
public interface IGuidedTutorial
{
    /// <summary>A step is being shown.</summary>
    bool IsTutorialActive { get; }

    /// <summary>The battle that is being fought belongs to a lesson, whether or not it shows something now: nobody gives it up.</summary>
    bool IsTutorialExist { get; }
}
