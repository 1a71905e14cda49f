using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.CompilerServices;
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Players;

/// <summary>
/// Those of the computer who live on the arena's ladder, so that the first player has somebody to beat. Each is the same for ever: whoever
/// began higher is stronger. The ladder calls them by numbers below 0.
/// </summary>
internal static class Residents
{
    private const string Prefix = "resident-";

    /// <summary>The levels of the weakest and the strongest animals. When the arena opens, a player's are between them; to the top it takes him months.</summary>
    private const int LowestLevel = 10, HighestLevel = 60;

    /// <summary>By so much the first one would be more than fully grown: so the next ones are, too.</summary>
    private const float Champions = 0.15f;

    private const int MostSpare = 2;

    private static readonly ConditionalWeakTable<ArenaDefinition, ConcurrentDictionary<long, Face>> _faces = [];

    /// <summary>As they stand in rankings among the players.</summary>
    public static IEnumerable<Face> Faces => Enumerable.Range(1, ArenaDefinition.Instance.Residents.Count).Select(static place => Show(-place));

    public static string Id(long holder) => Prefix + (-holder).ToString(CultureInfo.InvariantCulture);

    /// <summary>Null for what no resident is called.</summary>
    public static long? Holder(string? id) =>
        id?.StartsWith(Prefix, StringComparison.Ordinal) == true && long.TryParse(id.AsSpan(Prefix.Length), NumberStyles.None, CultureInfo.InvariantCulture, out var number) && Id(-number) == id ? -number : null;

    /// <summary>What lists show of him. All that he has is his team; the stronger it is, the finer is his frame.</summary>
    public static Face Show(long holder) => _faces.GetOrCreateValue(ArenaDefinition.Instance).GetOrAdd(holder, static holder =>
    {
        var (names, frames, power) = (ArenaDefinition.Instance.Residents, AvatarAssetCollection.Instance.Frames, Face.PowerOf(Team(holder)));
        return new Face(new User
        {
            Id = Id(holder),
            Username = Id(holder),
            DisplayName = names.Count == 0 ? Id(holder) : names[Place(holder) % names.Count],
            Avatar = new UserAvatarData { CharacterId = Team(holder)[0].Id!, FrameId = frames.Count == 0 ? "" : frames[^(1 + Place(holder) * frames.Count / Math.Max(1, names.Count))].Id },
        }, power, power, power);
    });

    /// <summary>Whoever stands most stands in front.</summary>
    public static List<CharacterDynamicData> Team(long holder)
    {
        var count = Math.Max(2, ArenaDefinition.Instance.Residents.Count);
        var height = 1 - Math.Min(1, Place(holder) / (count - 1f));
        // The first ones are a match for those who have played for months: nearly fully grown, and chosen among more animals.
        var (strength, spare) = (Math.Min(1, height + Champions * MathF.Pow(height, 3)), (int)(MostSpare * MathF.Pow(height, 3)));
        return [.. Draw(holder, StageTeamUtility.SelectableSlots + spare).Select(animal => (Data: animal, Own: Train(animal, strength)))
            .OrderByDescending(static animal => CharacterUtility.CalculatePower(animal.Data, animal.Own)).Take(StageTeamUtility.SelectableSlots)
            .OrderByDescending(static animal => animal.Data.BaseStats.Health).Select(static animal => animal.Own)];
    }

    private static int Place(long holder) => (int)((-holder - 1) % Math.Max(1, ArenaDefinition.Instance.Residents.Count));

    private static List<CharacterData> Draw(long holder, int count) => GameTool.PickXRandom(new Rules.Core.Random((int)-holder), CharacterCollection.Instance.GetUserCharacters(), [], count);

    private static CharacterDynamicData Train(CharacterData animal, float strength)
    {
        var level = LowestLevel + (int)MathF.Round((HighestLevel - LowestLevel) * strength);
        return new CharacterDynamicData(animal, userInteracted: true)
        {
            XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(Math.Min(level, UpgradeDefinition.Instance.GetLastLevel(animal))),
            RankLevel = Share(animal.RankUpgrades?.Count ?? 0, 1),
            GearLevel = Share(animal.GearUpgrades?.Count ?? 0, 1),
            Cards = [.. animal.Cards.Select(card => new CardDynamicData { Id = card.Id, Level = card.Levels.Count(data => data.UnlockLevel <= level) - 1 })],
        };

        int Share(int most, int least) => Math.Max(least, (int)MathF.Round(least + (most - least) * strength));
    }
}
