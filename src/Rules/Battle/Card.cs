using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Policies;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>One card in a character's hand, with the mana that it has gathered.</summary>
public sealed class Card
{
    private const string PolicyError = "PolicyError";

    private readonly int _index;
    private readonly CardLevelData? _levelData;

    public Card(BattleCharacter owner, CardData data, int level, int index)
    {
        Owner = owner;
        Data = data;
        Level = level;
        _index = index;
        _levelData = data.GetLevelData(level);
        Id = CardId.New();
        RequiredMana = _levelData?.RequiredMana ?? 0;
        // The owner's first turn charges one, so that the card then holds its start mana.
        CurrentMana = Math.Max(0, (_levelData?.StartMana ?? 0) - 1);
        IsAngerCard = Array.Exists(data.TriggerConditions, static condition => condition is ConditionAnger);
    }

    public BattleCharacter Owner { get; }
    public CardData Data { get; }
    public int Level { get; }
    public CardId Id { get; }
    public int RequiredMana { get; }
    public int CurrentMana { get; private set; }

    /// <summary>Playing it takes all of the side's anger.</summary>
    public bool IsAngerCard { get; }

    public AbilityChainData[]? GetAbilityChains() => _levelData?.AbilityChains;

    public void ChargeMana(int amount) => CurrentMana = Math.Min(CurrentMana + amount, GetRequiredMana());

    public void UseMana() => CurrentMana = 0;

    /// <summary>The card's cost, with what a shock adds to it.</summary>
    public int GetRequiredMana() =>
        RequiredMana + (Owner.GetStatus(StatusType.Shock, GetCardStatusScope())?.Data is StatusShock shock ? shock.ManaIncrease : 0);

    /// <summary>Null when the card may be played, else what to tell the player.</summary>
    public MessageChange? CanPlay(BattleLogic logic)
    {
        if (GetRefusal(logic) is not { } refusal) return null;
        var message = new MessageChange(Owner.Owner.Id, refusal);
        return refusal == PolicyError ? message : message.SetCard(Id);
    }

    public bool IsPlayable(BattleLogic logic) => GetRefusal(logic) is null;

    public bool IsPlayableOn(BattleLogic logic, BattleCharacter? target) =>
        IsPlayable(logic) && IsCardTargetConditionMet(logic, target);

    public bool IsCardTargetConditionMet(BattleLogic logic, BattleCharacter? target)
    {
        if (target is null || !ConditionData.IsTargetConditionsMet(logic, Data.TargetConditions, Owner, target)) return false;
        // Whoever locked the owner's aim is out of reach while he has company.
        return Owner.GetStatus(StatusType.LockTarget, StatusScope.Character)?.Card?.Owner != target
            || target.Owner.GetAliveCharactersCount() <= 1;
    }

    /// <summary>It won't be played again in this battle.</summary>
    public bool IsUsedUp(BattleLogic logic) =>
        Array.Exists(Data.UsagePolicies ?? [], policy => policy is MaxUsagePerMatchPolicy && policy.AppliesTo(Owner.Owner) && !policy.CanUse(logic, Id));

    public StatusScope GetCardStatusScope() => _index switch
    {
        0 => StatusScope.Card1,
        1 => StatusScope.Card2,
        2 => StatusScope.Card3,
        _ => throw new ArgumentOutOfRangeException(nameof(_index), _index, "A character has three cards at most."),
    };

    private string? GetRefusal(BattleLogic logic)
    {
        if (IsUsedUp(logic)) return "CardIsUsedUpError";
        if (CurrentMana < GetRequiredMana()) return "NotEnoughManaError";
        if (Owner.GetStatus(StatusType.LockCard, GetCardStatusScope()) is not null) return "CardIsLockedError";
        if (ConditionData.FindUnmetTrigger(logic, Data.TriggerConditions, Owner) is { } unmet) return unmet.TriggerErrorKey;
        return IsCardUsagePolicyMet(logic) ? null : PolicyError;
    }

    private bool IsCardUsagePolicyMet(BattleLogic logic)
    {
        if (Data.UsagePolicies is null) return true;
        foreach (var policy in Data.UsagePolicies)
            if (policy.AppliesTo(Owner.Owner) && !policy.CanUse(logic, Id)) return false;
        return true;
    }
}
