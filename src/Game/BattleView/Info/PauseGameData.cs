/*
 * Carries what the pause texts and the pop-up need; the second constructor copies it from the
 * running battle.
 */
namespace Cowbell.Game.BattleView.Info;

/// <summary>What the break tells about the battle.</summary>
public sealed record PauseGameData(string? MatchId, int LevelId, LevelType LevelType, string? BattleId, int RemainingEnemies)
{
    public PauseGameData(GameplayData battle, int remainingEnemies)
        : this(battle.MatchId, battle.LevelId, battle.LevelType, battle.BattleId, remainingEnemies) { }
}
