namespace Cowbell.Rules.Definitions;

public enum CardPolicyScope { AI = 0, Player = 1, All = 2 }

public enum CardPolicyType { MaxUsagePerMatch = 0, MaxUsagePerTurn = 1, TurnCooldown = 2, CardCooldown = 3 }

/// <summary>A limit on how often a card may be played.</summary>
public abstract class CardPolicyData
{
    public abstract CardPolicyType Type { get; }

    /// <summary>Whom the limit binds: the computer, a person, or both.</summary>
    public CardPolicyScope Scope { get; set; }
}
