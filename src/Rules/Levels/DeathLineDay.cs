namespace Cowbell.Rules.Levels;

/// <summary>Deals the stops of a day, each with opponents who are as strong as the team that gets on, or a little more.</summary>
public static class DeathLineDay
{
    /// <summary>What a level more or less makes an opponent stronger or weaker.</summary>
    private const double LevelWorth = 1 / 45.0;

    /// <summary>Whoever waits at a stop lets the guest begin; five at once would fell his first one before he has acted.</summary>
    private const int Patient = -16;

    /// <summary>Only he who stands second is in time to act among the guest's own.</summary>
    private const int Hasty = -4;

    /// <summary>A mixed team is a little weaker than the five strongest together, and isn't punished for it; whoever is weaker still meets opponents with this share of their strength.</summary>
    private const double LeastShare = .9;

    /// <param name="owned">All of the player's animals: whoever leaves his best at home doesn't meet much weaker ones.</param>
    /// <param name="team">Those who get on.</param>
    public static List<LevelData> Deal(DeathLineDefinition definition, IEnumerable<CharacterDynamicData> owned, IEnumerable<CharacterDynamicData> team, Core.Random dice)
    {
        CharacterDynamicData[] best = [.. owned.Where(static one => one.GetCharacterData() is not null).OrderByDescending(PowerOf).Take(StageTeamUtility.SelectableSlots)];
        CharacterDynamicData[] riders = [.. team];
        var (models, share) = riders.Average(PowerOf) >= best.Average(PowerOf) * LeastShare ? (riders, 1) : (best, LeastShare);
        var place = dice.Next(definition.LocationIds.Count);
        var crowd = definition.Enemies.Select(CharacterCollection.Instance.GetCharacter).OfType<CharacterData>().ToDictionary(static one => one, static _ => 0);
        return dice.Choose(definition.LevelPacks).Levels.ConvertAll(stop => new LevelData
        {
            LocationId = definition.LocationIds[place++ % definition.LocationIds.Count],
            OpponentStages = [new CharacterStageData([.. ChooseOpponents(crowd, stop.EnemyUpgradeOffsets.Length, dice).Select((one, index) => new CharacterPointerData { SlotId = index + 1, Character = Train(one, models, share, stop, index) })])],
            FirstTimeRewards = definition.Prizes.GetValueOrDefault(stop.Prize) is { Count: > 0 } prizes ? [Add(stop.Bonus, dice.Choose(prizes))] : [],
        });
    }

    private static BankItemList Add(int bonus, BankItemList prize) =>
        new() { Items = [.. (prize.Items ?? []).Select(item => item.Id == BankItemId.XP ? item : new BankItem(item.Id, item.Value * (100 + bonus) / 100))] };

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

    /// <summary>An animal as strong as one of its kind would be among those whom it is measured by, but for what the stop gives it.</summary>
    private static CharacterDynamicData Train(CharacterData data, CharacterDynamicData[] models, double share, DeathLineLevelDef stop, int place)
    {
        var (offset, behind) = (stop.EnemyUpgradeOffsets[place], place / Math.Max(1.0, stop.EnemyUpgradeOffsets.Length - 1));
        var enemy = Raise(data, models, offset);
        enemy.SpeedBoost = place == 1 ? Hasty : Patient;
        enemy.Boost = new() { Health = Lift(static stats => stats.Health), Damage = Lift(static stats => stats.Damage) };
        return enemy;

        // Levels, stars and gear only come whole, and a level adds less to whoever has many: what is missing, or too much, is in the boost.
        int Lift(Func<CharacterPrimaryStat, int> value)
        {
            var own = models.Average(one => Read(value, one) / Read(value, Raise(one.GetCharacterData()!, models, 0)));
            var wanted = share * own * Read(value, Raise(data, models, 0)) * (1 + offset * LevelWorth) * (100 + double.Lerp(value(stop.First), value(stop.Last), behind));
            return (int)Math.Round(wanted / Read(value, Raise(data, models, offset))) - 100;
        }
    }

    /// <summary>An animal with the levels, stars, gear and cards that these have on average.</summary>
    private static CharacterDynamicData Raise(CharacterData data, CharacterDynamicData[] models, int offset)
    {
        var (upgrades, own) = (UpgradeDefinition.Instance, (int)Math.Round(models.Average(static own => own.XPLevel)));
        var animal = new CharacterDynamicData(data, userInteracted: true)
        {
            XP = upgrades.GetAccumulatedCharacterXPForLevel(Math.Clamp(own + offset, 0, upgrades.GetLastLevel(data))),
            RankLevel = Math.Max(data.InitialRank, (int)Math.Round(models.Average(static own => own.RankLevel))),
            GearLevel = (int)Math.Round(models.Average(static own => own.GearLevel)),
        };
        foreach (var (card, index) in animal.Cards!.Select(static (card, index) => (card, index)))
            card.Level = (int)models.Average(own => own.Cards.At(index)?.Level ?? 0);
        return animal;
    }

    private static double PowerOf(CharacterDynamicData one) => CharacterUtility.CalculatePower(one.GetCharacterData()!, one);

    private static double Read(Func<CharacterPrimaryStat, int> value, CharacterDynamicData one) => value(CharacterUtility.CalculateStats(one.GetCharacterData()!, one).Primary);
}
