using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Battle;

/// <summary>Two saved teams that meet. Game and server make the same battle of it; the server keeps it until the battle is reported.</summary>
/// <param name="Seed">Never 0: then the screen would draw one of its own.</param>
public sealed record Duel(List<CharacterPointerData> Attackers, List<CharacterPointerData> Defenders, int Seed)
{
    /// <summary>A team whose members stand in the order of their list.</summary>
    public static List<CharacterPointerData> Line(IEnumerable<CharacterDynamicData> team) =>
        [.. team.Select(static (character, place) => new CharacterPointerData { SlotId = place + 1, Character = character })];

    /// <summary>The seed of a battle of which game and server know only the name.</summary>
    public static int SeedOf(string match)
    {
        var hash = 2166136261u;
        foreach (var letter in match) hash = (hash ^ letter) * 16777619;
        return (int)(hash >> 1) | 1;
    }

    /// <summary>What it begins with; the screen adds where and what for.</summary>
    public GameplayData CreateInput() => new()
    {
        RandomSeed = Seed,
        PlayerData = new PlayerData { PlayerId = GameplayDataBuilder.PlayerSide, BehaviorType = PlayerBehaviorType.PlayerInput, CharacterStages = [new(Attackers)] },
        OpponentData = new PlayerData { PlayerId = GameplayDataBuilder.OpponentSide, BehaviorType = PlayerBehaviorType.AI, CharacterStages = [new(Defenders)] },
    };
}
