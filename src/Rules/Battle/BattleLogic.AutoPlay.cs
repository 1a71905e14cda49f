using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle;

// What the game's own player needs. It chooses outside the rules and sends the same requests as a person.
public sealed partial class BattleLogic
{
    public void SetAutoPlay(PlayerId playerId, bool isAutoPlay) => Battle.FindPlayer(playerId)?.SetAutoPlay(isAutoPlay);

    public CharacterId? GetSelectedTarget(PlayerId playerId) => Battle.FindPlayer(playerId)?.TargetedCharacter?.Id;

    /// <summary>The running turn as it stands now, if it is this side's.</summary>
    public SwitchTurnChange? GetBotTurn(PlayerId playerId) =>
        Battle.ActiveCharacter is { } active && active.Owner.Id == playerId && !IsBattleFinished() ? AnnounceTurn(active).Turn : null;

    /// <summary>Gives up an automatic side's turn when it has no card for anybody; null when it has one.</summary>
    public LogicResult? EndUnplayableBotTurn(PlayerId playerId, CharacterId casterId)
    {
        if (Battle.ActiveCharacter is not { } active || active.Id != casterId || !active.Owner.IsAutomatic) return null;
        return GetBotTurn(playerId) is { } turn && !HasMove(turn, active) ? PassTurn(active) : null;
    }

    /// <summary>Moves an automatic side on that has stopped answering. Whoever shows the battle measures how long.</summary>
    public LogicResult? EndStalledBotTurn()
    {
        if (Battle.ActionNo == 0 || Battle.ActiveCharacter is not { } active || !active.Owner.IsAutomatic || IsBattleFinished()) return null;
        LogManager.LogError($"Bot Lock Detects, Force Switch Turn: {Battle.ActionNo} {Battle.LastActionTime}");
        return PassTurn(active);
    }

    /// <summary>Gives a turn up because a record says so; null when it isn't this one's.</summary>
    public LogicResult? RepeatPass(CharacterId casterId) => Battle.ActiveCharacter is { } active && active.Id == casterId && !IsBattleFinished() ? PassTurn(active) : null;

    private LogicResult PassTurn(BattleCharacter active)
    {
        using var scope = Enter();
        Battle.UseTurn(active);
        var result = new LogicResult(null, Battle.ActionNo);
        SwitchTurn(result);
        return result;
    }
}
