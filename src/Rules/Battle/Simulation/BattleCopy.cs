/*
 * Builds a fresh GameplayData from a caller's input and a given seed, checking on the way down
 * that a battle can be made of it. CopyBattleData sends both sides through CopyPlayerData, which
 * walks stages, pointers and characters down to the cards and makes new objects and lists at each
 * step. A failed check ends the whole copy with an ArgumentException. A field that an initializer
 * doesn't name keeps its default in the copy, so a field the rules start to read must be added
 * here too.
 */
namespace Cowbell.Rules.Battle.Simulation;

/// <summary>Copies a battle's input, as far as the rules read it, so that no run can change another's.</summary>
public static class BattleCopy
{
    /// <summary>
    /// The seed comes from the parameter and source.RandomSeed is not read, so one input can serve
    /// many runs.
    /// </summary>
    public static GameplayData CopyBattleData(GameplayData source, int seed) => new()
    {
        LocationId = source.LocationId,
        LevelType = source.LevelType,
        MatchId = source.MatchId,
        LevelId = source.LevelId,
        PlayerData = CopyPlayerData(source.PlayerData),
        OpponentData = CopyPlayerData(source.OpponentData),
        RandomSeed = seed,
    };

    /// <exception cref="ArgumentException">Something is missing without which there is no battle.</exception>
    public static PlayerData CopyPlayerData(PlayerData? source)
    {
        // Null goes first because the next two checks dereference the source. Only stage 0 must
        // hold a character; a later stage may have an empty list, though not a null one.
        Require(source is not null, "Both sides require player data.");
        Require(source!.CharacterStages is { Count: > 0 }, "Both sides require at least one character stage.");
        Require(
            source.CharacterStages![0]?.Characters is { Count: > 0 },
            "The first character stage on each side requires at least one character.");
        return new PlayerData
        {
            PlayerId = source.PlayerId,
            BehaviorType = source.BehaviorType,
            ElixirId = source.ElixirId,
            Anger = source.Anger,
            CharacterStages = source.CharacterStages.ConvertAll(CopyStage),
        };
    }

    public static CharacterDynamicData CopyCharacterData(CharacterDynamicData source)
    {
        // Comparing with "!= true" lets a null list pass, since the call then yields null. A null
        // entry has to be caught here, before ConvertAll reads card.Id.
        Require(source.Cards?.Contains(null!) != true, "Character card data cannot contain null entries.");
        return new CharacterDynamicData
        {
            Id = source.Id,
            XP = source.XP,
            RankLevel = source.RankLevel,
            GearLevel = source.GearLevel,
            UserInteracted = source.UserInteracted,
            SpeedBoost = source.SpeedBoost,
            CurrentGears = source.CurrentGears?.ToList(),
            Boost = source.Boost is null ? null : source.Boost with { },
            Cards = source.Cards?.ConvertAll(static card => new CardDynamicData { Id = card.Id, Level = card.Level }),
        };
    }

    private static CharacterStageData CopyStage(CharacterStageData? stage)
    {
        Require(stage?.Characters is not null, "Every character stage requires a character list.");
        return new CharacterStageData(stage!.Characters!.ConvertAll(CopyPointer)) { MaxAliveCharacters = stage.MaxAliveCharacters };
    }

    private static CharacterPointerData CopyPointer(CharacterPointerData? pointer)
    {
        Require(pointer?.Character is not null, "Every character pointer requires character data.");
        return new CharacterPointerData { SlotId = pointer!.SlotId, Character = CopyCharacterData(pointer.Character!) };
    }

    private static void Require(bool holds, string message)
    {
        if (!holds) throw new ArgumentException(message);
    }
}
