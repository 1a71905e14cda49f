/*
 * Looks through a battle's input wave by wave and reports the first thing that rules it out. The
 * overloads of FindFault descend from the whole input to a side and then to a wave, and each
 * passes up a reason as text, or null when it finds none. Check turns that text into an exception.
 * The player's side is looked at first, so a fault there hides those of the opponent.
 */
namespace Cowbell.Rules.Battle;

/// <summary>Says why a battle can't be played, before there is one.</summary>
public static class BattleInput
{
    /// <exception cref="BattleInputException">The input can't be played.</exception>
    public static void Check(GameplayData? data)
    {
        if (FindFault(data) is { } fault) throw new BattleInputException(fault);
    }

    /// <summary>The first reason against the input; null when it can be played.</summary>
    public static string? FindFault(GameplayData? data) => data is null
        ? "A battle needs an input."
        : FindFault(data.PlayerData, nameof(data.PlayerData)) ?? FindFault(data.OpponentData, nameof(data.OpponentData));

    private static string? FindFault(PlayerData? side, string name)
    {
        if (side?.CharacterStages is not { Count: > 0 } stages) return $"{name} has no characters: expected one wave at least.";
        // The first wave is reported as wave 1, not 0.
        for (var stage = 0; stage < stages.Count; stage++)
            if (FindFault(stages[stage]) is { } fault) return $"{name}, wave {stage + 1}: {fault}";
        return null;
    }

    private static string? FindFault(CharacterStageData? stage)
    {
        if (stage?.Characters is not { Count: > 0 } characters) return "nobody is in it.";
        // Made anew for each wave, so two waves may use the same slot.
        var slots = new HashSet<int>();
        foreach (var pointer in characters)
        {
            if (pointer?.Character is not { } character) return "a place without a character.";
            // Has to come before the checks of cards and speed, which read the definition;
            // BattleCharacter's constructor relies on it being there, too.
            if (character.GetCharacterData() is not { } definition) return $"there is no character '{character.Id}'.";
            if (pointer.SlotId is < 1 or > BattlePlayer.SlotCount)
                return $"{character.Id} stands in slot {pointer.SlotId}, expected 1 to {BattlePlayer.SlotCount}.";
            if (!slots.Add(pointer.SlotId)) return $"slot {pointer.SlotId} is taken twice, the second time by {character.Id}.";
            if (definition.Cards.Length == 0) return $"{character.Id} has no cards.";
            if (definition.BaseStats.Speed < 1) return $"{character.Id} has speed {definition.BaseStats.Speed} and would never act.";
        }

        return null;
    }
}

/// <summary>The input of a battle can't be played; the message says why.</summary>
public sealed class BattleInputException(string message) : ArgumentException(message);
