using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>What a won battle gives, wherever it was fought.</summary>
internal static class Winnings
{
    private const int MostStars = 3;

    /// <summary>Whether a report can be that of a won battle.</summary>
    public static bool AreClaimedBy(LevelFinishRequest request) => request is { Star: >= 1 and <= MostStars, Duration: >= 0 };

    /// <summary>Pays a won battle, and lets the player go on where it was the furthest that he could fight.</summary>
    /// <param name="level">Null for one that gives nothing any more.</param>
    /// <param name="progress">The amount that counts how far he has come there; null where something else does.</param>
    public static LevelFinishResponse Pay(Player player, OpenBattle battle, LevelData? level, string? progress, bool isFirstWin)
    {
        var prizes = level is null ? [] : Draw(player, level, isFirstWin);
        player.Ledger.Give(prizes.Where(static prize => !BankDef.Instance.IsPaidByGame(prize.Id)));
        if (progress is not null && player.Ledger[progress] == battle.Level) player.Ledger.Set(progress, battle.Level + 1);
        var levelUpEnergy = CampaignEnergy.PayLevelUps(player);
        return new LevelFinishResponse
        {
            Prizes = prizes,
            BattleId = battle.Id,
            XP = prizes.Find(prize => prize.Id == BankItemId.XP)?.Value ?? 0,
            LevelUpEnergy = levelUpEnergy,
        };
    }

    /// <summary>Pays a level that was won before, so many times.</summary>
    public static List<List<BankItem>> PayAgain(Player player, LevelData level, int times)
    {
        var runs = Enumerable.Range(0, times).Select(_ => Draw(player, level, isFirstWin: false)).ToList();
        foreach (var run in runs) player.Ledger.Give(run);
        return runs;
    }

    public static long XPOf(List<List<BankItem>> runs) => runs.SelectMany(static run => run).Where(static prize => prize.Id == BankItemId.XP).Sum(static prize => prize.Value);

    /// <summary>The first win's own, what every win gives, and one that is drawn.</summary>
    private static List<BankItem> Draw(Player player, LevelData level, bool isFirstWin)
    {
        var prizes = new List<BankItem>();
        if (isFirstWin) prizes.AddRange((level.FirstTimeRewards ?? []).SelectMany(group => group?.Items ?? []));
        prizes.AddRange(level.GuaranteedRewards?.Items ?? []);
        if (level.RandomRewards?.Items is { Length: > 0 } drawn) prizes.Add(player.Dice.Choose(drawn));
        return Aggregator.Aggregate(prizes.Select(Growth.MakeUseful));
    }
}
