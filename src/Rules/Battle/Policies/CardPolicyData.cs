using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Battle.Policies;

/// <summary>Whom a limit binds: the computer (also when it plays for a person), persons, or both.</summary>
public enum CardPolicyScope { AI = 0, Player = 1, All = 2 }

public enum CardPolicyType { MaxUsagePerMatch = 0, MaxUsagePerTurn = 1, TurnCooldown = 2, CardCooldown = 3 }

/// <summary>A limit on how often a card may be played, by what was played before.</summary>
[JsonConverter(typeof(PolicyConverter))]
public abstract class CardPolicyData
{
    public abstract CardPolicyType Type { get; }
    public CardPolicyScope Scope { get; set; }

    public abstract bool CanUse(BattleLogic logic, CardId cardId);

    public bool AppliesTo(BattlePlayer player) => Scope switch
    {
        CardPolicyScope.AI => player.IsAutomatic,
        CardPolicyScope.Player => player.BehaviorType == Definitions.PlayerBehaviorType.PlayerInput,
        _ => true,
    };
}

public sealed class PolicyConverter : KindConverter<CardPolicyData, CardPolicyType>
{
    protected override string MemberName => "PolicyType";
    protected override string KindName => "PolicyType";

    protected override CardPolicyData Create(CardPolicyType kind) => kind switch
    {
        CardPolicyType.MaxUsagePerMatch => new MaxUsagePerMatchPolicy(),
        CardPolicyType.MaxUsagePerTurn => new MaxUsagePerTurnPolicy(),
        CardPolicyType.TurnCooldown => new TurnCooldownPolicy(),
        CardPolicyType.CardCooldown => new CardCooldownPolicy(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No policy has this kind."),
    };
}
