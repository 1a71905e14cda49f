namespace Cowbell.Server.Calls;

/// <summary>The stages of an event's season, one after the other, each won once.</summary>
internal static class Events
{
    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.StartEvent, Start);
        calls.Change(RemoteCalls.FinishEvent, Finish);
    }

    public static LevelStartResponse Start(Player player, EventStartRequest request)
    {
        var all = EventLevelCollection.Instance;
        if (!all.IsUnlocked()) throw new Refusal(ErrorKeys.RequireProfileLevel, all.UnlockLevel);
        var season = all.GetSeason(request.Season) ?? throw Refusal.Field("Season", "a season", request.Season);
        var level = season.Levels.At(request.Level) ?? throw Refusal.Field("Level", $"0 to {season.Levels?.Count - 1}", request.Level);
        if (request.Level != season.CurrentLevel || !season.CanContinue()) throw new Refusal(ErrorKeys.LevelIsLocked);
        var team = Teams.Ready(player, season.TeamKey, level);

        player.Record.EventBattle = OpenBattle.Begin(season.Id, request.Level);
        return new LevelStartResponse { Characters = team, BattleId = player.Record.EventBattle.Id, FinalWallet = player.Ledger.FinalWallet };
    }

    /// <summary>Settles the player's battle. A lost one is reported too, without a star, and gives nothing.</summary>
    public static LevelFinishResponse Finish(Player player, LevelFinishRequest request)
    {
        if (player.Record.EventBattle is not { } battle || battle.Id != request.BattleId || battle.Campaign != request.Campaign || battle.Level != request.Level
            || (request.Star != 0 && !Winnings.AreClaimedBy(request))
            || EventLevelCollection.Instance.GetSeason(battle.Campaign) is not { } season || season.Levels.At(battle.Level) is not { } level)
            throw new Refusal(ErrorKeys.BattleNotFound);

        player.Record.EventBattle = null;
        return request.Star == 0 ? new LevelFinishResponse { BattleId = battle.Id } : Winnings.Pay(player, battle, level, season.LevelId, isFirstWin: true);
    }
}
