/*
 * Runs a daily series of battles whose state lives in the player's DeathLine record. Board deals
 * the levels and sets the current one to 0. Start then marks the day as lost before each battle,
 * and Finish takes that mark away, moves to the next level and pays. Finish therefore accepts a
 * win only after Start, and the two take turns until the levels run out.
 */
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Calls;

/// <summary>The train that runs once a day, with one team, for as long as it wins.</summary>
internal static class DeathLine
{
    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.SetDeathLineCharacters, Board);
        calls.Change(RemoteCalls.SetDeathLineLevelStarted, Start);
        calls.Change(RemoteCalls.SetDeathLineLevelFinished, Finish);
    }

    /// <summary>Takes the team on board and deals the stops of the day.</summary>
    public static JObject Board(Player player, DeathLineRequest request)
    {
        var line = player.Record.DeathLine;
        if (!line.IsUnlocked()) throw new Refusal(ErrorKeys.RequireProfileLevel, GameConfigs.Instance.DeathLineUnlockLevel);
        if (line.IsTodayDataReady()) throw new Refusal(ErrorKeys.DeathLineHasLeft);
        // Dealing needs level packs, enemies and locations, so a definition with any of these
        // lists missing or empty is refused before the record changes.
        if (Catalogue.Instance.DeathLineDefinition is not { LevelPacks.Count: > 0, Enemies.Count: > 0, LocationIds.Count: > 0 } definition) throw new Refusal(ErrorKeys.FeatureNotReady);
        var team = Teams.Check(player, request.Characters);
        if (team.Count == 0) throw new Refusal(ErrorKeys.CharacterNotSelected);

        line.SetUserCharacters(team);
        line.Levels = DeathLineDay.Deal(definition, player.Record.Characters.Characters!, team.Select(one => player.Record.Characters.GetUserCharacterData(one.CharacterId)!), player.Dice);
        line.SetCurrentLevel(0, setLoseTime: false);
        line.LastPlayTS = DateTimePro.UnixNow;
        return JObject.FromObject(line, Serialization.Serializer);
    }

    /// <summary>From here on the day is lost, until the battle is reported won.</summary>
    public static DeathLineStartResponse Start(Player player, LevelStartRequest request)
    {
        var line = player.Record.DeathLine;
        // CurrentLevel equals the count once the last level is won: with 3 levels the indexes are
        // 0 to 2, and at 3 there is nothing left to start.
        if (line.GetLevels() is not { } levels || !line.CanContinueToday() || line.CurrentLevel >= levels.Count) throw new Refusal(ErrorKeys.DeathLineHasLeft);
        if (request.Level != line.CurrentLevel) throw Refusal.Field("Level", $"{line.CurrentLevel}", request.Level);
        // The level stays the same; only the time of loss is set, which Finish looks for.
        line.SetCurrentLevel(line.CurrentLevel, setLoseTime: true);
        return new DeathLineStartResponse { LevelId = line.CurrentLevel, Characters = line.Characters, LevelData = levels[line.CurrentLevel] };
    }

    /// <summary>Settles a won battle, also one that went on past midnight.</summary>
    public static LevelFinishResponse Finish(Player player, LevelFinishRequest request)
    {
        var line = player.Record.DeathLine;
        if (line.LastLoseTS == 0 || request.Level != line.CurrentLevel || !Winnings.AreClaimedBy(request) || line.Levels.At(line.CurrentLevel) is not { } level)
            throw new Refusal(ErrorKeys.BattleNotFound);
        // Moving on before paying makes a repeated report fail, because its level no longer
        // matches the current one. The level to pay for was fetched above, under the old index.
        line.SetCurrentLevel(line.CurrentLevel + 1, setLoseTime: false);
        return Winnings.Pay(player, OpenBattle.Begin("", request.Level), level, progress: null, isFirstWin: true);
    }
}
