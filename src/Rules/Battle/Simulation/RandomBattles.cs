namespace Cowbell.Rules.Battle.Simulation;

/// <summary>Battles between any characters at equal strength.</summary>
public static class RandomBattles
{
    /// <summary>Everybody, but for the stand-in that is shown for characters of newer builds, and those who fight with another's cards: they are the same fighter with another face.</summary>
    public static List<CharacterData> GetFighters() =>
        [.. CharacterCollection.Instance.Characters.Where(static character => character.Id != CharacterData.FallbackVisualId
            && Array.TrueForAll(character.Cards, card => card.Id.StartsWith(character.Id + "-", StringComparison.Ordinal)))];

    /// <param name="characterLevel">Counted from 1, as players do. Cards are as good as that level allows.</param>
    public static GameplayData Create(Random random, int teamSize, int characterLevel) => new()
    {
        RandomSeed = random.Next(),
        PlayerData = CreateSide(random, "Player", PlayerBehaviorType.PlayerInput, teamSize, characterLevel),
        OpponentData = CreateSide(random, "Opponent", PlayerBehaviorType.AI, teamSize, characterLevel),
    };

    private static PlayerData CreateSide(Random random, string id, PlayerBehaviorType behavior, int teamSize, int characterLevel)
    {
        var team = GameTool.PickXRandom(random, GetFighters(), [], teamSize);
        var places = team.Select((character, index) => new CharacterPointerData { SlotId = index + 1, Character = Train(character, characterLevel) });
        return new PlayerData { PlayerId = id, BehaviorType = behavior, CharacterStages = [new([.. places])] };
    }

    private static CharacterDynamicData Train(CharacterData character, int level) => new(character, userInteracted: true)
    {
        RankLevel = character.InitialRank,
        XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(level - 1),
        Cards = [.. character.Cards.Select(card => new CardDynamicData { Id = card.Id, Level = card.Levels.Count(data => data.UnlockLevel <= level) - 1 })],
    };
}
