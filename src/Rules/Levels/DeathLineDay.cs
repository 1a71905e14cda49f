namespace Cowbell.Rules.Levels;

/// <summary>Deals the stops of a day, each with opponents who are a little below or above the player's best.</summary>
public static class DeathLineDay
{
    /// <summary>As many levels give somebody as much again as he began with.</summary>
    private const double OwnWeight = 25;

    /// <summary>At this level of the player's animals the stops' offsets are meant as they stand.</summary>
    private const double Measure = 20;

    /// <param name="owned">All of the player's animals: whoever leaves his best at home doesn't meet weaker ones.</param>
    public static List<LevelData> Deal(DeathLineDefinition definition, IEnumerable<CharacterDynamicData> owned, Core.Random dice)
    {
        CharacterDynamicData[] best = [.. owned.Where(static one => one.GetCharacterData() is not null)
            .OrderByDescending(static one => CharacterUtility.CalculatePower(one.GetCharacterData()!, one)).Take(StageTeamUtility.SelectableSlots)];
        var place = dice.Next(definition.LocationIds.Count);
        return dice.Choose(definition.LevelPacks).Levels.ConvertAll(stop => new LevelData
        {
            LocationId = definition.LocationIds[place++ % definition.LocationIds.Count],
            OpponentStages = [new CharacterStageData(ChooseOpponents(definition, stop, best, dice))],
            FirstTimeRewards = definition.Prizes.GetValueOrDefault(stop.Prize) is { Count: > 0 } prizes ? [dice.Choose(prizes)] : [],
        });
    }

    private static List<CharacterPointerData> ChooseOpponents(DeathLineDefinition definition, DeathLineLevelDef stop, CharacterDynamicData[] best, Core.Random dice)
    {
        var crowd = definition.Enemies.Select(CharacterCollection.Instance.GetCharacter).OfType<CharacterData>().ToArray();
        dice.Shuffle(crowd);
        return [.. stop.EnemyUpgradeOffsets.Zip(crowd, (offset, data) => (offset, data)).Select((enemy, index) => Train(enemy.data, best, enemy.offset, index == 0 ? stop.First : stop.Others)).Select(static (enemy, index) => new CharacterPointerData { SlotId = index + 1, Character = enemy })];
    }

    /// <summary>An animal as far as the player's own are on average, but for its level.</summary>
    private static CharacterDynamicData Train(CharacterData data, CharacterDynamicData[] best, int offset, CharacterPrimaryStat boost)
    {
        var (upgrades, own) = (UpgradeDefinition.Instance, Math.Round(best.Average(static own => own.XPLevel)));
        var level = Math.Clamp((int)own + offset, 0, upgrades.GetLastLevel(data));
        // The higher somebody stands, the less a level adds to him, and at the top there is none left: the rest comes with his boost.
        var rest = Math.Max(1, (1 + offset / (OwnWeight + Measure)) * (OwnWeight + own) / (OwnWeight + level));
        var enemy = new CharacterDynamicData(data, userInteracted: true)
        {
            XP = upgrades.GetAccumulatedCharacterXPForLevel(level),
            RankLevel = Math.Max(data.InitialRank, (int)Math.Round(best.Average(static own => own.RankLevel))),
            GearLevel = (int)Math.Round(best.Average(static own => own.GearLevel)),
            // Whoever waits at a stop lets the guest begin; five at once would fell his first one before he has acted. Then they strike harder, and stand longer.
            SpeedBoost = -16,
            Boost = new() { Health = Lift(boost.Health), Damage = Lift(boost.Damage) },
        };
        foreach (var (card, index) in enemy.Cards!.Select(static (card, index) => (card, index)))
            card.Level = (int)best.Average(own => own.Cards.At(index)?.Level ?? 0);
        return enemy;

        int Lift(int percent) => (int)Math.Round((100 + percent) * rest) - 100;
    }
}
