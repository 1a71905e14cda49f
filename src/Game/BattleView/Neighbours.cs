using Cowbell.Rules.Definitions;

namespace Cowbell.Game.BattleView;

/// <summary>Lessons that lead the player by the hand. While one runs, only what it points at can be used.</summary>
public interface IGuidedTutorial
{
    /// <summary>A step is being shown.</summary>
    bool IsTutorialActive { get; }

    /// <summary>A lesson has begun and isn't over, whether or not it shows something now.</summary>
    bool IsTutorialExist { get; }
}

/// <summary>What the makers learn about battles.</summary>
public interface IBattleReports
{
    void SendLevelStart(int levelNo, int userLevelNo, LevelType levelType);
    void SendLevelEnd(int levelNo, int userLevelNo, int starCount, bool won, LevelType levelType);
    void SendCharacterUse(string characterId, int level, string cardId);
}
