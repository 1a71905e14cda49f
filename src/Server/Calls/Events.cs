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

        return new LevelStartResponse { Characters = team, BattleId = player.Record.BeginBattle(season.Id, request.Level).Id };
    }

    /// <summary>Settles a battle. A lost one is reported too, without a star, and gives nothing; neither does a stage that was won in another battle meanwhile.</summary>
    public static LevelFinishResponse Finish(Player player, LevelFinishRequest request)
    {
        if (player.Record.FindBattle(request) is not { } battle
            || EventLevelCollection.Instance.GetSeason(battle.Campaign) is not { } season || season.Levels.At(battle.Level) is not { } level
            || (request.Star != 0 && (!Winnings.AreClaimedBy(request) || battle.Level != season.CurrentLevel)))
            throw new Refusal(ErrorKeys.BattleNotFound);

        player.Record.Battles.Remove(battle);
        return request.Star == 0 ? new LevelFinishResponse { BattleId = battle.Id } : Winnings.Pay(player, battle, level, season.LevelId, isFirstWin: true);
    }
}
