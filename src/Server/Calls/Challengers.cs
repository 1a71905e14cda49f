using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>Finds somebody of a wanted strength: another player with his best team, or one of the computer's.</summary>
internal static class Challengers
{
    private const int Rings = 3;
    private const int Looked = 8;

    /// <summary>Whoever is weakened further doesn't stand at all.</summary>
    private const int LeastBoost = -90;

    /// <param name="taken">Who has been found already.</param>
    public static BlitzOpponent Find(Player player, long power, IReadOnlyCollection<string> taken, IOtherPlayers others)
    {
        var definition = BlitzDefinition.Instance;
        for (var ring = 0; ring < Rings; ring++)
        {
            var tolerance = (definition.SearchTolerancePercent + ring * definition.ExpansionPercent) / 100;
            var (least, most) = ((long)(power * (1 - tolerance)), (long)(power * (1 + tolerance)));
            // Many are equally strong, so the search begins anywhere among them, and once more from the top.
            foreach (var from in (Place[])[Anywhere(player.Dice, least, most), new Place(new User { Id = PlayerStore.Id(1) }, most)])
                foreach (var place in others.Rankings.Below(Ranking.Team, from, Looked))
                    if (place.Power >= least && place.User.Id != player.Id && !taken.Contains(place.User.Id!) && Lead(place, others) is { } found) return found;
        }
        return Computer(player.Dice, power, taken);
    }

    private static Place Anywhere(Rules.Core.Random dice, long least, long most) =>
        new(new User { Id = PlayerStore.Id(1 + (long)(dice.NextDouble() * PlayerStore.LastKey)) }, least + (long)(dice.NextDouble() * (most - least)));

    private static BlitzOpponent? Lead(Place place, IOtherPlayers others)
    {
        if (others.FindAnimals(place.User.Id) is not { } animals) return null;
        var best = Face.Strongest(animals).Take(Rules.Levels.StageTeamUtility.SelectableSlots).ToList();
        return new BlitzOpponent
        {
            ID = place.User.Id, Name = place.User.DisplayName, TeamPower = best.Sum(animal => animal.Power), Characters = best.ConvertAll(animal => animals.GetUserCharacterData(animal.Id)!),
        };
    }

    /// <summary>One of the nearest, as strong or weak as he has to be: by the levels that everybody sees, and by what still lacks then.</summary>
    public static BlitzOpponent Computer(Rules.Core.Random dice, long power, IReadOnlyCollection<string> taken)
    {
        var near = BotCollection.Instance.Bots.Where(bot => !taken.Contains(bot.ID!)).OrderBy(bot => Math.Abs(Face.PowerOf(bot.Characters) - power)).Take(Rings).ToList();
        var computer = dice.Choose(near);
        var (level, most) = (1, UpgradeDefinition.Instance.XPUpgrades.Count);
        while (level < most)
        {
            var middle = (level + most + 1) / 2;
            if (Face.PowerOf(Train(computer.Characters, middle)) <= power) level = middle;
            else most = middle - 1;
        }
        var (team, next) = (Train(computer.Characters, level), Train(computer.Characters, level + 1));
        // The next level may bring stars and gear to all of them at once: so they get there one by one.
        for (var i = 0; i < team.Count; i++)
        {
            var grown = team.ToList();
            grown[i] = next[i];
            if (Face.PowerOf(grown) <= power) team = grown;
        }
        var boost = Math.Max(LeastBoost, (int)Math.Round(100.0 * power / Face.PowerOf(team) - 100));
        foreach (var animal in team) animal.Boost = new CharacterPrimaryStat { Health = boost, Damage = boost, Armor = boost, Focus = boost, Resistance = boost };
        return new BlitzOpponent { ID = computer.ID, Name = computer.Name, IsBot = true, TeamPower = Face.PowerOf(team), Characters = team };
    }

    /// <summary>The same team when its best animal has this level. Stars, gear and cards keep pace.</summary>
    private static List<CharacterDynamicData> Train(List<CharacterDynamicData> team, int level)
    {
        var best = Math.Max(1, team.Max(static animal => animal.XPLevel));
        return team.ConvertAll(animal =>
        {
            var data = animal.GetCharacterData()!;
            var reached = Math.Clamp(animal.XPLevel * level / best, 1, UpgradeDefinition.Instance.GetLastLevel(data));
            return new CharacterDynamicData
            {
                Id = animal.Id,
                XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(reached),
                RankLevel = Math.Clamp(animal.RankLevel * level / best, 1, data.RankUpgrades?.Count ?? 1),
                GearLevel = Math.Clamp(animal.GearLevel * level / best, 0, data.GearUpgrades?.Count ?? 0),
                Cards = [.. data.Cards.Select(card => new CardDynamicData { Id = card.Id, Level = Math.Max(0, card.Levels.Count(step => step.UnlockLevel <= reached) - 1) })],
            };
        });
    }
}
