using Cowbell.Rules.Levels;

namespace Cowbell.Server.Players;

/// <summary>What lists show of a player, and by what he is ranked: all his animals together, and the best that can stand in one team.</summary>
/// <param name="DefensePower">That of the team that holds his place in the arena.</param>
public sealed record Face(User User, long CollectionPower, long TeamPower, long DefensePower)
{
    /// <summary>The rules must run for this player.</summary>
    public static Face Of(Player player)
    {
        var powers = Strongest(player).ConvertAll(animal => (long)animal.Power);
        return new Face(new User { Id = player.Id, Username = player.Id, DisplayName = player.Record.DisplayName, Avatar = player.Record.Avatar }, powers.Sum(), powers.Take(StageTeamUtility.SelectableSlots).Sum(), PowerOf(player.Record.Arena.GetTeam(player, ArenaRole.Defense)));
    }

    public static int PowerOf(IEnumerable<CharacterDynamicData> team) => team.Sum(animal => animal.GetCharacterData() is { } data ? CharacterUtility.CalculatePower(data, animal) : 0);

    /// <summary>His animals with their power, the strongest first.</summary>
    public static List<(string Id, int Power)> Strongest(Player player) => Strongest(player.Record.Characters);

    public static List<(string Id, int Power)> Strongest(UserCharacterCollection animals) => [.. (animals.Characters ?? [])
        .Select(animal => (animal.Id!, Power: animal.GetCharacterData() is { } data ? CharacterUtility.CalculatePower(data, animal) : 0))
        .OrderByDescending(animal => animal.Power)];
}
