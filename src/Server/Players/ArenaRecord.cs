namespace Cowbell.Server.Players;

/// <summary>For what a team in the arena is kept.</summary>
internal static class ArenaRole
{
    public const string Attack = "Attack", Defense = "Defense";
}

/// <summary>What a player does in the arena. His place stands on the ladder.</summary>
public sealed class ArenaRecord
{
    /// <summary>By role; the places of both count from 0.</summary>
    public Dictionary<string, List<CharacterPointerId>> Teams { get; set; } = [];

    public ArenaOffer? Offer { get; set; }

    /// <summary>The battle that he is in, with both teams as they were when it began.</summary>
    public ArenaMatchDTO? Match { get; set; }

    /// <summary>How the last one ended. Its teams are forgotten.</summary>
    public ArenaMatchDTO? LastMatch { get; set; }

    /// <summary>0 for whoever has never had a place.</summary>
    public int BestRank { get; set; }

    /// <summary>His own animals as they are now, in the order of their places.</summary>
    public List<CharacterDynamicData> GetTeam(Player player, string role) => Line(player.Record.Characters, Teams.GetValueOrDefault(role) ?? []);

    public static List<CharacterDynamicData> Line(UserCharacterCollection animals, List<CharacterPointerId> team) =>
        [.. team.OrderBy(member => member.SlotId).Select(member => animals.GetUserCharacterData(member.CharacterId)).OfType<CharacterDynamicData>()];
}

/// <summary>Whom a player may fight next.</summary>
/// <param name="Rank">The place from which he was offered them.</param>
public sealed record ArenaOffer(string Version, List<ArenaRival> Rivals, int Rank);

/// <summary>Somebody with the place that he had when he was offered.</summary>
public sealed record ArenaRival(string Id, int Rank);
