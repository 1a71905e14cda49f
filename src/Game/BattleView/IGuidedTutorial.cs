namespace Cowbell.Game.BattleView;

/// <summary>Lessons that lead the player by the hand. While one runs, only what it points at can be used.</summary>
public interface IGuidedTutorial
{
    /// <summary>A step is being shown.</summary>
    bool IsTutorialActive { get; }

    /// <summary>A lesson has begun and isn't over, whether or not it shows something now.</summary>
    bool IsTutorialExist { get; }
}
