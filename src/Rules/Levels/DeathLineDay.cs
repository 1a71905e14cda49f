namespace Cowbell.Rules.Levels;

/// <summary>Deals the stops of a day, each with opponents who are a little below or above the player's best.</summary>
public static class DeathLineDay
{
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
        return [.. stop.EnemyUpgradeOffsets.Zip(crowd, (offset, data) => Train(data, best, offset)).Select(static (enemy, index) => new CharacterPointerData { SlotId = index + 1, Character = enemy })];
    }

    /// <summary>An animal as far as the player's own are on average, but for its level.</summary>
    private static CharacterDynamicData Train(CharacterData data, CharacterDynamicData[] best, int offset)
    {
        var (upgrades, level) = (UpgradeDefinition.Instance, (int)Math.Round(best.Average(static own => own.XPLevel)) + offset);
        var enemy = new CharacterDynamicData(data, userInteracted: true)
        {
            XP = upgrades.GetAccumulatedCharacterXPForLevel(Math.Clamp(level, 0, upgrades.GetLastLevel(data))),
            RankLevel = Math.Max(data.InitialRank, (int)best.Average(static own => own.RankLevel)),
            GearLevel = (int)best.Average(static own => own.GearLevel),
            // Whoever waits at a stop lets the guest begin; five at once would fell his first one before he has acted. Then they strike harder, and stand longer.
            SpeedBoost = -16,
            Boost = new() { Health = 25, Damage = 50 },
        };
        foreach (var (card, index) in enemy.Cards!.Select(static (card, index) => (card, index)))
            card.Level = (int)best.Average(own => own.Cards.At(index)?.Level ?? 0);
        return enemy;
    }
}
