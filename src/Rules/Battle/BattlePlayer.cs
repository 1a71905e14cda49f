using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>One side of a battle: its characters, its seven places, its anger and its waves.</summary>
public sealed class BattlePlayer
{
    public const int SlotCount = 7;
    public const int MaxAnger = 100;
    public const int MaxElixirMana = 10;

    /// <summary>The first cards that fill the bell bring so many equal parts of the level's gift along.</summary>
    private const int GiftParts = 3;

    private readonly GameplayConfigs _configs;
    private readonly int _giftPart;
    private int _gift;

    public BattlePlayer(PlayerData data, GameplayConfigs configs)
    {
        _configs = configs;
        Id = PlayerId.New();
        StringId = data.PlayerId;
        BehaviorType = data.BehaviorType;
        IsAutoPlay = data.IsAutoPlay;
        _gift = Math.Clamp(data.Anger, 0, MaxAnger);
        _giftPart = (_gift + GiftParts - 1) / GiftParts;
        StageData = data.CharacterStages ?? [];
        Elixir = ElixirCollection.Instance.GetElixirData(data.ElixirId);
        for (var slot = 1; slot <= SlotCount; slot++) EmptySlots.Add(slot);
    }

    public PlayerId Id { get; }

    /// <summary>The account's name, as the battle's input gives it.</summary>
    public string? StringId { get; }

    /// <summary>Everybody whom the side has fielded; the fallen stay.</summary>
    public List<BattleCharacter> Characters { get; } = [];

    public PlayerBehaviorType BehaviorType { get; }

    /// <summary>The game plays for a person.</summary>
    public bool IsAutoPlay { get; private set; }

    public bool IsAutomatic => BehaviorType == PlayerBehaviorType.AI || IsAutoPlay;

    /// <summary>Free places, in the order in which they will be given.</summary>
    public List<int> EmptySlots { get; } = new(SlotCount);

    public int Anger { get; private set; }
    public int TurnAnger { get; private set; }
    public List<CharacterStageData> StageData { get; }
    public int CurrentStage { get; private set; }

    /// <summary>The potion that the side carries, until it is used.</summary>
    public ElixirData? Elixir { get; private set; }

    /// <summary>What the side has saved for its potion: one with each of its turns.</summary>
    public int ElixirMana { get; private set; }

    public bool CanUseElixir => Elixir is { } elixir && ElixirMana >= elixir.Mana;

    /// <summary>The opponent at whom the side aims.</summary>
    public BattleCharacter? TargetedCharacter { get; set; }

    public void SetAutoPlay(bool value) => IsAutoPlay = value;

    public List<BattleCharacter> CreateFirstStageCharacters()
    {
        var pointers = StageData[0].Characters!;
        var characters = new List<BattleCharacter>(SlotCount);
        foreach (var pointer in pointers.Take(SlotCount))
        {
            RemoveEmptySlot(pointer.SlotId);
            characters.Add(new BattleCharacter(this, pointer.Character!, pointer.SlotId));
        }

        Characters.AddRange(characters);
        return characters;
    }

    /// <summary>The next wave enters once few enough of this one stand; null while it waits.</summary>
    public CreateCharacterChange? CreateNextStageCharacters(Battle battle)
    {
        if (CurrentStage + 1 >= StageData.Count) return null;
        var alive = GetAliveCharactersCount();
        var next = StageData[CurrentStage + 1];
        var free = SlotCount - alive;
        if (next.MaxAliveCharacters < alive || free < next.Characters!.Count || !AreSlotsCounted(free)) return null;

        CurrentStage++;
        var entered = new List<BattleCharacter>(next.Characters.Count);
        foreach (var pointer in next.Characters)
            if (TakeSlot(pointer.SlotId) is { } slot) entered.Add(new BattleCharacter(this, pointer.Character!, slot));
        Characters.AddRange(entered);
        battle.AddCharacters(entered);
        return new CreateCharacterChange { OwnerId = Id, Characters = entered.ConvertAll(static character => character.Describe()) };
    }

    /// <summary>A helper joins the side; null when there is no place for him.</summary>
    public BattleCharacter? Summon(Battle battle, CharacterPointerData pointer)
    {
        var free = SlotCount - GetAliveCharactersCount();
        if (free <= 0 || !AreSlotsCounted(free) || TakeSlot(pointer.SlotId) is not { } slot) return null;
        var character = new BattleCharacter(this, pointer.Character!, slot);
        Characters.Add(character);
        battle.AddCharacters([character]);
        return character;
    }

    public bool IsSlotEmpty(int slot) => EmptySlots.Contains(slot);

    public bool RemoveEmptySlot(int slot) => EmptySlots.Remove(slot);

    /// <summary>The living character in the lowest slot.</summary>
    public BattleCharacter? GetFirstCharacter()
    {
        BattleCharacter? first = null;
        foreach (var character in Characters)
            if (!character.IsDead() && (first is null || character.SlotId < first.SlotId)) first = character;
        return first;
    }

    /// <summary>The living character in the highest slot.</summary>
    public BattleCharacter? GetLastCharacter()
    {
        BattleCharacter? last = null;
        foreach (var character in Characters)
            if (!character.IsDead() && (last is null || character.SlotId > last.SlotId)) last = character;
        return last;
    }

    public int GetAliveCharactersCount()
    {
        var alive = 0;
        foreach (var character in Characters)
            if (!character.IsDead()) alive++;
        return alive;
    }

    public bool IsDead()
    {
        foreach (var character in Characters)
            if (!character.IsDead()) return false;
        return true;
    }

    /// <summary>Three stars, less one for everybody lost in any wave; one at least.</summary>
    public int GetStarCount() => Math.Max(1, 3 - (Characters.Count - GetAliveCharactersCount()));

    public int GetTotalCharacters() => CountStageCharacters(0);

    /// <summary>Those who stand, and those of waves still to come.</summary>
    public int GetRemainingCharacters() => GetAliveCharactersCount() + CountStageCharacters(CurrentStage + 1);

    /// <summary>Whom the other side may aim at: nobody hidden, unless all who stand are.</summary>
    public void GetSelectableTargetCharacters(List<BattleCharacter> targets)
    {
        targets.Clear();
        foreach (var character in Characters)
            if (!character.IsDead() && !character.HasStatus(StatusType.Stealth)) targets.Add(character);
        if (targets.Count > 0) return;
        foreach (var character in Characters)
            if (!character.IsDead()) targets.Add(character);
    }

    /// <summary>The target nearest to the place of the last one.</summary>
    public static BattleCharacter? SuggestTargetCharacter(List<BattleCharacter> selectable, BattleCharacter? previousTarget)
    {
        var place = previousTarget?.SlotId ?? 0;
        BattleCharacter? nearest = null;
        foreach (var character in selectable)
            if (nearest is null || Math.Abs(character.SlotId - place) < Math.Abs(nearest.SlotId - place)) nearest = character;
        return nearest;
    }

    /// <summary>The first such status on the whole character that anybody of the side holds.</summary>
    public Status? GetFirstStatus(StatusType type)
    {
        foreach (var character in Characters)
            if (character.GetStatus(type, StatusScope.Character) is { } status) return status;
        return null;
    }

    /// <summary>Adds anger as far as the turn's and the meter's limits allow; returns how much.</summary>
    public int ChargeAnger(int amount)
    {
        amount = Math.Min(amount, Math.Min(_configs.MaxAngerPerTurn - TurnAnger, MaxAnger - Anger));
        if (amount < 1) return 0;
        TurnAnger += amount;
        var part = Math.Min(_giftPart, _gift);
        _gift -= part;
        amount = Math.Min(amount + part, MaxAnger - Anger);
        Anger += amount;
        return amount;
    }

    public void ChargeElixir() => ElixirMana = Elixir is null ? ElixirMana : Math.Min(ElixirMana + 1, MaxElixirMana);

    public void UseElixir() => (ElixirMana, Elixir) = (ElixirMana - (Elixir?.Mana ?? 0), null);

    public void ResetTurnAnger() => TurnAnger = 0;

    public void ResetAnger() => Anger = 0;

    public CreatePlayerData GetCreatePlayerData() => new()
    {
        OwnerStringId = StringId,
        OwnerId = Id,
        BehaviorType = BehaviorType,
        IsAutoPlay = IsAutoPlay,
        ElixirId = Elixir?.Id,
        CharactersData = Characters.ConvertAll(static character => character.Describe()),
    };

    /// <summary>The wanted place, or the first free one.</summary>
    private int? TakeSlot(int wanted)
    {
        if (RemoveEmptySlot(wanted)) return wanted;
        if (EmptySlots.Count == 0)
        {
            LogManager.LogError("No EmptySlot Found!");
            return null;
        }

        var slot = EmptySlots[0];
        EmptySlots.RemoveAt(0);
        return slot;
    }

    private bool AreSlotsCounted(int free)
    {
        if (EmptySlots.Count == free) return true;
        LogManager.LogError($"EmptySlots not match: {free} {EmptySlots.Count}");
        return false;
    }

    private int CountStageCharacters(int firstStage)
    {
        var count = 0;
        for (var stage = firstStage; stage < StageData.Count; stage++) count += StageData[stage]?.Characters?.Count ?? 0;
        return count;
    }
}
