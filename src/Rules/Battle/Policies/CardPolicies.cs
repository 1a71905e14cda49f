/*
 * Limits that judge from the battle's history whether a card may be played now. Uses are matched
 * by the card's identifier in this battle, not by its definition. The two usage limits share one
 * count and differ in which plays they count; the two cooldowns look for the last use and measure
 * what came after it, in turns or in cards. CanUse only reads the battle and doesn't look at
 * Scope, which AppliesTo handles.
 */
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Policies;

/// <summary>The card can be played only so often.</summary>
public abstract class MaxUsagePolicy : CardPolicyData
{
    public int MaxUses { get; set; }

    public override bool CanUse(BattleLogic logic, CardId cardId)
    {
        var uses = 0;
        foreach (var played in logic.Battle.BattleHistory)
            if (played.Card.Id == cardId && Counts(logic, played)) uses++;
        // With a MaxUses of 2 the card passes after no use or one, and is refused after the
        // second. Zero refuses it from the start.
        return uses < MaxUses;
    }

    protected abstract bool Counts(BattleLogic logic, HistoryData played);
}

public sealed class MaxUsagePerMatchPolicy : MaxUsagePolicy
{
    public override CardPolicyType Type => CardPolicyType.MaxUsagePerMatch;

    protected override bool Counts(BattleLogic logic, HistoryData played) => true;
}

public sealed class MaxUsagePerTurnPolicy : MaxUsagePolicy
{
    public override CardPolicyType Type => CardPolicyType.MaxUsagePerTurn;

    protected override bool Counts(BattleLogic logic, HistoryData played) => played.TurnNo == logic.Battle.TurnNo;
}

/// <summary>Some turns must pass after the card's last use.</summary>
public sealed class TurnCooldownPolicy : CardPolicyData
{
    public override CardPolicyType Type => CardPolicyType.TurnCooldown;
    public int Amount { get; set; }

    public override bool CanUse(BattleLogic logic, CardId cardId)
    {
        var last = logic.Battle.BattleHistory.FindLastIndex(played => played.Card.Id == cardId);
        // With an Amount of 2, a card used in turn 5 is refused in turns 5 and 6 and passes in
        // turn 7. One that was never used has index -1 and must pass before the list is read.
        return last < 0 || logic.Battle.TurnNo - logic.Battle.BattleHistory[last].TurnNo >= Amount;
    }
}

/// <summary>Some other cards must be played after the card's last use.</summary>
public sealed class CardCooldownPolicy : CardPolicyData
{
    /// <summary>Which cards count.</summary>
    public enum CardCooldownType { AnyCard = 0, PlayerCard = 1, CharacterCard = 2, SpecificPlayerCard = 3 }

    public override CardPolicyType Type => CardPolicyType.CardCooldown;
    public CardCooldownType CardType { get; set; }

    /// <summary>The definition that <see cref="CardCooldownType.SpecificPlayerCard"/> waits for.</summary>
    public string? CardId { get; set; }

    public int Amount { get; set; }

    public override bool CanUse(BattleLogic logic, CardId cardId)
    {
        var history = logic.Battle.BattleHistory;
        var last = history.FindLastIndex(played => played.Card.Id == cardId);
        // For an undefined type Counts would accept no play, and any Amount above zero would block
        // the card for good. Such a type therefore sets no limit.
        if (last < 0 || !Enum.IsDefined(CardType)) return true;

        // Whoever played the card last; his plays or his side's are the ones that count.
        var owner = history[last].Caster;
        var count = 0;
        // Starts behind the last use, so that this use doesn't count itself. With an Amount of 2
        // and AnyCard, the history X, A, B lets X be played again, while X, A doesn't.
        for (var i = last + 1; i < history.Count; i++)
            if (Counts(history[i], owner)) count++;
        return count >= Amount;
    }

    /// <summary>
    /// CardId here is the definition's id, so any card of that definition counts if the same side
    /// played it.
    /// </summary>
    private bool Counts(HistoryData played, BattleCharacter owner) => CardType switch
    {
        CardCooldownType.AnyCard => true,
        CardCooldownType.PlayerCard => played.Caster.Owner == owner.Owner,
        CardCooldownType.CharacterCard => played.Caster == owner,
        CardCooldownType.SpecificPlayerCard => played.Caster.Owner == owner.Owner && played.Card.Data.Id == CardId,
        _ => false,
    };
}
