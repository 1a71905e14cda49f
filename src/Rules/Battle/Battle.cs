using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle;

/// <summary>The whole state of one battle. Only its <see cref="BattleLogic"/> changes it.</summary>
public sealed partial class Battle
{
    private const int TurnSeconds = 10;

    /// <summary>Room for the cards that most battles play.</summary>
    private const int UsualPlays = 32;

    private readonly TimeProvider _clock;

    /// <summary>Builds both sides with their first waves. The input must have passed <see cref="BattleInput.Check"/>.</summary>
    public Battle(GameplayData data, GameplayConfigs configs, TimeProvider clock)
    {
        _clock = clock;
        SetActionTime();
        TurnEndTs = LastActionTime + TurnSeconds;
        AddSide(data.PlayerData!, configs);
        AddSide(data.OpponentData!, configs);
        ActivePlayerId = Players[0].Id;
    }

    public PlayerId ActivePlayerId { get; private set; }

    /// <summary>Whose turn it is; nobody's before the first.</summary>
    public BattleCharacter? ActiveCharacter { get; private set; }

    /// <summary>The local side, then the opponent.</summary>
    public List<BattlePlayer> Players { get; } = [];

    /// <summary>Everybody who ever entered, in that order; the fallen stay.</summary>
    public List<BattleCharacter> Characters { get; } = [];

    public List<Card> Cards { get; } = [];

    /// <summary>The fallen who have not stood up again, in the order of their fall.</summary>
    public List<BattleCharacter> DeadCharacters { get; } = [];

    /// <summary>Every card played so far.</summary>
    public List<HistoryData> BattleHistory { get; } = new(UsualPlays);

    public List<DelayedAction> DelayedActions { get; } = [];

    /// <summary>Who hurt whom how much since drains were last settled.</summary>
    public List<TurnDamageData> TurnDamage { get; } = [];

    public List<DrainData> PendingDrains { get; } = [];

    /// <summary>The active character's mana before this turn charged it, card by card.</summary>
    public int[] PreviousTurnMana { get; private set; } = [];

    /// <summary>Turns begun so far, everybody's counted.</summary>
    public int TurnNo { get; private set; }

    /// <summary>Unix seconds. Shown where turns have an end; nothing here waits for it.</summary>
    public long TurnEndTs { get; private set; }

    public bool FirstDeath { get; set; }
    public int MoveNo { get; private set; }
    public int ActionNo { get; private set; }

    /// <summary>Unix seconds.</summary>
    public long LastActionTime { get; private set; }

    public Card? FindCard(CardId cardId) => Find(Cards, cardId.Id, static card => card.Id.Id);

    public BattleCharacter? FindCharacter(CharacterId characterId) => Find(Characters, characterId.Id, static character => character.Id.Id);

    public BattlePlayer? FindPlayer(PlayerId playerId) => Find(Players, playerId.Id, static player => player.Id.Id);

    /// <summary>The other side.</summary>
    public BattlePlayer GetNextPlayer(BattlePlayer player) => player == Players[0] ? Players[1] : Players[0];

    public void AddCharacters(IReadOnlyList<BattleCharacter> characters)
    {
        if (characters.Count == 0) return;
        InvalidateProjectedTurns();
        Enter(characters);
    }

    public void AddDeadCharacter(BattleCharacter character)
    {
        DeadCharacters.Add(character);
        character.Owner.EmptySlots.Add(character.SlotId);
    }

    public void RemoveDeadCharacter(BattleCharacter character)
    {
        DeadCharacters.Remove(character);
        character.Owner.RemoveEmptySlot(character.SlotId);
    }

    public void AddHistory(BattleCharacter caster, Card card, BattleCharacter? target) =>
        BattleHistory.Add(new HistoryData(caster, card, target, TurnNo));

    public void UpdateMoveNumber(bool isValidAction)
    {
        MoveNo++;
        if (isValidAction) ActionNo++;
    }

    public void ResetPlayersTurnAnger()
    {
        foreach (var player in Players) player.ResetTurnAnger();
    }

    public void SetActionTime() => LastActionTime = _clock.GetUtcNow().ToUnixTimeSeconds();

    private void AddSide(PlayerData data, GameplayConfigs configs)
    {
        var player = new BattlePlayer(data, configs);
        Players.Add(player);
        Enter(player.CreateFirstStageCharacters());
    }

    private void Enter(IReadOnlyList<BattleCharacter> characters)
    {
        foreach (var character in characters)
        {
            character.Index = Characters.Count;
            Characters.Add(character);
            Cards.AddRange(character.Cards);
            if (character.ReactionCard is { } reaction) Cards.Add(reaction);
        }
    }

    // Identifiers count from 1 in the order of entry, so the right one is as a rule where its number says.
    private static T? Find<T>(List<T> items, int id, Func<T, int> getId) where T : class
    {
        if (id > 0 && id <= items.Count && getId(items[id - 1]) == id) return items[id - 1];
        foreach (var item in items)
            if (getId(item) == id) return item;
        return null;
    }
}

/// <summary>One played card.</summary>
public readonly record struct HistoryData(BattleCharacter Caster, Card Card, BattleCharacter? Target, int TurnNo);

/// <summary>The damage that one character did to another since drains were last settled.</summary>
public record struct TurnDamageData(BattleCharacter Caster, BattleCharacter Target, int Damage);

/// <summary>A share of that damage that heals whoever did it.</summary>
public readonly record struct DrainData(BattleCharacter Caster, BattleCharacter Target, int Percent);

/// <summary>The battle can't go on: nobody will ever act again.</summary>
public sealed class BattleStalledException(string message) : InvalidOperationException(message)
{
    /// <summary>What had happened before it came to a stop.</summary>
    public Change? Root { get; set; }
}
