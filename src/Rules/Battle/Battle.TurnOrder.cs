using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// Who acts next. Everybody's speed fills a bar, step by step; a full bar is a turn, and a turn costs a full bar.
// Turns are worked out ahead, so that players see who comes; whatever changes speeds or bars drops what was foreseen.
public sealed partial class Battle
{
    private const int MaxTurnProjectionSteps = 100000;

    private readonly List<BattleCharacter> _ready = [];
    private int[] _bars = [];
    private int[] _speeds = [];
    private long _lastTurnId;
    private bool _isTurnPaid;

    /// <summary>The coming turns, as far as they are worked out.</summary>
    public List<TurnEntry> TurnCharacters { get; } = [];

    /// <summary>The number under which the current turn was foreseen.</summary>
    public long ActiveTurnId { get; private set; }

    public UpdateSpeedChange UpdateSpeedBars(Random random, int minimumTurnCount)
    {
        PrepareTurnCharacters(random, minimumTurnCount, null);
        return new UpdateSpeedChange { CharacterSpeeds = ApplySpeedUpdates(TurnCharacters[0]) ?? DescribeSpeeds() };
    }

    /// <summary>Passes the turn to the next character and charges its cards.</summary>
    public BattleCharacter SwitchTurn(Random random)
    {
        TurnNo++;
        SetActionTime();
        TurnEndTs = LastActionTime + TurnSeconds;
        ResetPlayersTurnAnger();
        var character = GetNextTurnCharacter(random);
        PreviousTurnMana = character.GetCardsMana();
        character.ChargeMana();
        ActiveCharacter = character;
        _isTurnPaid = false;
        ActivePlayerId = character.Owner.Id;
        return character;
    }

    /// <summary>Pays for the running turn.</summary>
    public void UseTurn(BattleCharacter character)
    {
        character.UseSpeed();
        _isTurnPaid |= character == ActiveCharacter;
    }

    /// <summary>Works out turns ahead until there are enough of them. Nobody's real bar changes.</summary>
    /// <param name="pendingActiveCharacter">Whose turn is running, and not yet paid for.</param>
    public void PrepareTurnCharacters(Random random, int minimumTurnCount, BattleCharacter? pendingActiveCharacter)
    {
        RemoveEntriesOfTheDead();
        if (TurnCharacters.Count >= minimumTurnCount) return;

        ReadBars();
        if (pendingActiveCharacter is not null) _bars[pendingActiveCharacter.Index] -= BattleCharacter.FullSpeedBar;
        foreach (var entry in TurnCharacters)
        {
            if (entry.SpeedUpdates is { } updates)
                foreach (var update in updates) _bars[FindCharacter(update.CharacterId)!.Index] = update.Speed;
            _bars[entry.Character.Index] -= BattleCharacter.FullSpeedBar;
        }

        while (TurnCharacters.Count < minimumTurnCount)
        {
            StepUntilSomebodyIsReady();
            if (_ready.Count > 1) ListUtility.Shuffle(_ready, random);
            var snapshot = DescribeBars();
            foreach (var character in _ready)
            {
                TurnCharacters.Add(CreateTurnEntry(character, snapshot));
                snapshot = null;
                _bars[character.Index] -= BattleCharacter.FullSpeedBar;
            }
        }
    }

    /// <summary>Forgets the foreseen turns whose step has not come yet.</summary>
    public void InvalidateProjectedTurns()
    {
        var first = TurnCharacters.FindIndex(static entry => entry.SpeedUpdates is not null);
        if (first >= 0) TurnCharacters.RemoveRange(first, TurnCharacters.Count - first);
    }

    /// <summary>Speeds are read when turns are foreseen, so a status that changes them makes these turns wrong.</summary>
    public void InvalidateAfter(StatusType changed)
    {
        if (changed is StatusType.SpeedUp or StatusType.SpeedDown) InvalidateProjectedTurns();
    }

    /// <summary>Whoever got a full bar by a card acts next.</summary>
    public void ForceUpdateTurnCharacters(BattleCharacter newCharacter)
    {
        // The bar of a running turn is still full until the turn is paid for.
        var isPaid = _isTurnPaid || newCharacter != ActiveCharacter;
        if (newCharacter.Speed < (isPaid ? 1 : 2) * BattleCharacter.FullSpeedBar) return;
        InvalidateProjectedTurns();
        var index = TurnCharacters.FindIndex(entry => entry.Character == newCharacter);
        var entry = index < 0 ? CreateTurnEntry(newCharacter, null) : TurnCharacters[index];
        if (index >= 0) TurnCharacters.RemoveAt(index);
        TurnCharacters.Insert(0, entry);
    }

    /// <summary>Whoever was ready and has been thrown back waits anew.</summary>
    public void PutOff(BattleCharacter character)
    {
        if (character != ActiveCharacter && character.Speed < BattleCharacter.FullSpeedBar) TurnCharacters.RemoveAll(entry => entry.Character == character && entry.SpeedUpdates is null);
    }

    /// <summary>The less, the sooner he acts: his place among the foreseen turns, and behind all of these how much his bar lacks.</summary>
    public int GetWait(BattleCharacter character)
    {
        var place = TurnCharacters.FindIndex(entry => entry.Character == character);
        return place >= 0 ? place : TurnCharacters.Count + Math.Max(0, BattleCharacter.FullSpeedBar - character.Speed);
    }

    public UpdateSpeedChange GenerateUpdateSpeedChange() => new() { CharacterSpeeds = DescribeSpeeds() };

    /// <summary>The current turn and those that follow, for the player to see.</summary>
    public TurnsChange GenerateTurnsChange(int count)
    {
        var active = ActiveCharacter is { } character && !character.IsDead() ? character : null;
        var current = active is null ? 0 : 1;
        var turns = new TurnData[Math.Min(count, current + TurnCharacters.Count)];
        if (active is not null) turns[0] = new TurnData(ActiveTurnId, active.Id, active.Owner.Id);
        for (var i = current; i < turns.Length; i++)
        {
            var entry = TurnCharacters[i - current];
            turns[i] = new TurnData(entry.TurnId, entry.Character.Id, entry.Character.Owner.Id);
        }

        return new TurnsChange
        {
            Turns = turns,
            TargetedCharacterId = ActiveCharacter?.Owner.TargetedCharacter?.Id ?? CharacterId.Null(),
        };
    }

    private BattleCharacter GetNextTurnCharacter(Random random)
    {
        if (TurnCharacters.Count == 0)
        {
            LogManager.LogError("Failed to get next turn character.");
            UpdateSpeedBars(random, 1);
        }

        var entry = TurnCharacters[0];
        ActiveTurnId = entry.TurnId;
        TurnCharacters.RemoveAt(0);
        return entry.Character;
    }

    /// <summary>Fills the real bars as foreseen; answers them if they are still those of everybody alive.</summary>
    private SpeedData[]? ApplySpeedUpdates(TurnEntry entry)
    {
        if (entry.SpeedUpdates is not { } updates) return null;
        entry.SpeedUpdates = null;
        var areAllAlive = true;
        foreach (var update in updates)
        {
            var character = FindCharacter(update.CharacterId)!;
            character.SetSpeed(update.Speed);
            areAllAlive &= !character.IsDead();
        }

        return areAllAlive ? updates : null;
    }

    private TurnEntry CreateTurnEntry(BattleCharacter character, SpeedData[]? speedUpdates) =>
        new(++_lastTurnId, character) { SpeedUpdates = speedUpdates };

    private void RemoveEntriesOfTheDead()
    {
        for (var i = TurnCharacters.Count - 1; i >= 0; i--)
        {
            if (!TurnCharacters[i].Character.IsDead()) continue;
            // Others who became ready in the same step still need its bars.
            if (i + 1 < TurnCharacters.Count) TurnCharacters[i + 1].SpeedUpdates ??= TurnCharacters[i].SpeedUpdates;
            TurnCharacters.RemoveAt(i);
        }
    }

    private void ReadBars()
    {
        if (_bars.Length < Characters.Count)
        {
            _bars = new int[Characters.Count + 7];
            _speeds = new int[_bars.Length];
        }

        foreach (var character in Characters)
        {
            _bars[character.Index] = character.Speed;
            _speeds[character.Index] = character.IsDead() ? 0 : character.GetSpeed();
        }
    }

    private void StepUntilSomebodyIsReady()
    {
        _ready.Clear();
        for (var steps = 1; _ready.Count == 0; steps++)
        {
            if (steps > MaxTurnProjectionSteps)
                throw new BattleStalledException($"No character reached a turn after {MaxTurnProjectionSteps} speed updates.");

            bool isAnybodyAlive = false, isAnybodyFaster = false;
            foreach (var character in Characters)
            {
                if (character.IsDead()) continue;
                isAnybodyAlive = true;
                var speed = _speeds[character.Index];
                isAnybodyFaster |= speed > 0;
                if ((_bars[character.Index] += speed) >= BattleCharacter.FullSpeedBar) _ready.Add(character);
            }

            if (!isAnybodyAlive) throw new BattleStalledException("No living character can take a turn.");
            if (_ready.Count == 0 && !isAnybodyFaster) throw new BattleStalledException("No living character can gain turn speed.");
        }
    }

    /// <summary>The bars of everybody alive, as they will be.</summary>
    private SpeedData[] DescribeBars()
    {
        var bars = DescribeSpeeds();
        for (var i = 0; i < bars.Length; i++) bars[i].Speed = _bars[FindCharacter(bars[i].CharacterId)!.Index];
        return bars;
    }

    /// <summary>The bars of everybody alive, as they are.</summary>
    private SpeedData[] DescribeSpeeds()
    {
        var living = Players[0].GetAliveCharactersCount() + Players[1].GetAliveCharactersCount();
        var speeds = new SpeedData[living];
        living = 0;
        foreach (var character in Characters)
            if (!character.IsDead()) speeds[living++] = new SpeedData(character.Id, character.Speed);
        return speeds;
    }
}

/// <summary>A turn that is foreseen. The first of each step carries everybody's bar after that step.</summary>
public sealed class TurnEntry(long turnId, BattleCharacter character)
{
    public long TurnId { get; } = turnId;
    public BattleCharacter Character { get; } = character;
    public SpeedData[]? SpeedUpdates { get; set; }
}
