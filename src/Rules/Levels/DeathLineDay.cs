namespace Cowbell.Rules.Levels;

/// <summary>Deals the stops of a day, each with opponents who are a little below or above the player's best.</summary>
public static class DeathLineDay
{
    /// <summary>What a level more or less makes an opponent stronger or weaker.</summary>
    private const double LevelWorth = 1 / 45.0;

    /// <summary>Whoever waits at a stop lets the guest begin; five at once would fell his first one before he has acted.</summary>
    private const int Patient = -16;

    /// <summary>Only he who stands second is in time to act among the guest's own.</summary>
    private const int Hasty = -4;

    /// <param name="owned">All of the player's animals: whoever leaves his best at home doesn't meet weaker ones.</param>
    public static List<LevelData> Deal(DeathLineDefinition definition, IEnumerable<CharacterDynamicData> owned, Core.Random dice)
    {
        CharacterDynamicData[] best = [.. owned.Where(static one => one.GetCharacterData() is not null)
            .OrderByDescending(static one => CharacterUtility.CalculatePower(one.GetCharacterData()!, one)).Take(StageTeamUtility.SelectableSlots)];
        var place = dice.Next(definition.LocationIds.Count);
        var crowd = definition.Enemies.Select(CharacterCollection.Instance.GetCharacter).OfType<CharacterData>().ToDictionary(static one => one, static _ => 0);
        return dice.Choose(definition.LevelPacks).Levels.ConvertAll(stop => new LevelData
        {
            LocationId = definition.LocationIds[place++ % definition.LocationIds.Count],
            OpponentStages = [new CharacterStageData([.. ChooseOpponents(crowd, stop.EnemyUpgradeOffsets.Length, dice).Select((one, index) => new CharacterPointerData { SlotId = index + 1, Character = Train(one, best, stop, index) })])],
            FirstTimeRewards = definition.Prizes.GetValueOrDefault(stop.Prize) is { Count: > 0 } prizes ? [dice.Choose(prizes)] : [],
        });
    }

    /// <summary>A protector in front of others, first of all those who have stood at the fewest stops of the day.</summary>
    private static List<CharacterData> ChooseOpponents(Dictionary<CharacterData, int> crowd, int count, Core.Random dice)
    {
        var waiting = crowd.Keys.ToArray();
        dice.Shuffle(waiting);
        var line = waiting.OrderBy(one => crowd[one]).ToList();
        var first = line.Find(static one => one.IsProtector) ?? line[0];
        List<CharacterData> chosen = [first, .. line.Where(one => one != first).OrderBy(static one => one.IsProtector).Take(count - 1)];
        foreach (var one in chosen) crowd[one]++;
        return chosen;
    }

    /// <summary>An animal as strong as one of its kind would be among the player's best, but for what the stop gives it.</summary>
    private static CharacterDynamicData Train(CharacterData data, CharacterDynamicData[] best, DeathLineLevelDef stop, int place)
    {
        var (offset, behind) = (stop.EnemyUpgradeOffsets[place], place / Math.Max(1.0, stop.EnemyUpgradeOffsets.Length - 1));
        var enemy = Raise(data, best, offset);
        enemy.SpeedBoost = place == 1 ? Hasty : Patient;
        enemy.Boost = new() { Health = Lift(static stats => stats.Health), Damage = Lift(static stats => stats.Damage) };
        return enemy;

        // Levels, stars and gear only come whole, and a level adds less to whoever has many: what is missing, or too much, is in the boost.
        int Lift(Func<CharacterPrimaryStat, int> value)
        {
            var own = best.Average(one => Read(value, one) / Read(value, Raise(one.GetCharacterData()!, best, 0)));
            var wanted = own * Read(value, Raise(data, best, 0)) * (1 + offset * LevelWorth) * (100 + double.Lerp(value(stop.First), value(stop.Last), behind));
            return (int)Math.Round(wanted / Read(value, Raise(data, best, offset))) - 100;
        }
    }

    /// <summary>An animal with the levels, stars, gear and cards that the player's best have on average.</summary>
    private static CharacterDynamicData Raise(CharacterData data, CharacterDynamicData[] best, int offset)
    {
        var (upgrades, own) = (UpgradeDefinition.Instance, (int)Math.Round(best.Average(static own => own.XPLevel)));
        var animal = new CharacterDynamicData(data, userInteracted: true)
        {
            XP = upgrades.GetAccumulatedCharacterXPForLevel(Math.Clamp(own + offset, 0, upgrades.GetLastLevel(data))),
            RankLevel = Math.Max(data.InitialRank, (int)Math.Round(best.Average(static own => own.RankLevel))),
            GearLevel = (int)Math.Round(best.Average(static own => own.GearLevel)),
        };
        foreach (var (card, index) in animal.Cards!.Select(static (card, index) => (card, index)))
            card.Level = (int)best.Average(own => own.Cards.At(index)?.Level ?? 0);
        return animal;
    }

    private static double Read(Func<CharacterPrimaryStat, int> value, CharacterDynamicData one) => value(CharacterUtility.CalculateStats(one.GetCharacterData()!, one).Primary);
}
