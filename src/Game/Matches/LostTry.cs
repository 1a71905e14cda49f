using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.Net;

namespace Cowbell.Game.Matches;

/// <summary>How far the player came at best where he has only lost, and how strong his team was then. It is kept where he plays, until he wins there.</summary>
/// <param name="Way">In percent: so much of all opponents had been brought down.</param>
public sealed record LostTry(int Way, int Power)
{
    public static LostTry? Find(LevelType kind, string? match, int level) =>
        Preferences.Instance.GetString(NameOf(kind, match, level)).Split(' ') is [var way, var power]
        && int.TryParse(way, CultureInfo.InvariantCulture, out var percent) && int.TryParse(power, CultureInfo.InvariantCulture, out var strength) ? new LostTry(percent, strength) : null;

    public static LostTry Of(FinishGamePopUpData battle) => new((int)(battle.Way * 100), battle.Team.Sum(static animal => CharacterUtility.CalculatePower(animal, UserCharacterCollection.Instance.GetUserCharacterData(animal.Id))));

    public static void Forget(FinishGamePopUpData battle) => Preferences.Instance.Delete(NameOf(battle.LevelType, battle.MatchId, battle.LevelId));

    public void Keep(FinishGamePopUpData battle) => Preferences.Instance.Set(NameOf(battle.LevelType, battle.MatchId, battle.LevelId), string.Create(CultureInfo.InvariantCulture, $"{Way} {Power}"));

    private static string NameOf(LevelType kind, string? match, int level) => string.Create(CultureInfo.InvariantCulture, $"LostTry {GameServerManager.Instance.Session?.UserId} {kind} {match} {level}");
}
