/*
 * Gives statuses to characters and holds the rule of resistance, which forecasts, flips and thefts
 * use as well. PlayAbilityStatus checks resistance and singletons, adds the status, and then
 * builds the change that shows it, with locked cards or a toast beneath it where the type asks for
 * them. GetStatusPayload picks the cards under which a trap lies.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// How cards give statuses. Negative ones land when the caster's focus beats the target's resistance; luck has no say.
public sealed partial class BattleLogic
{
    /// <param name="refused">What hasn't come to him, if it is one status.</param>
    public static MessageChange CreateResistMessage(BattleCharacter target, StatusType? refused = null) => target.Toast("ResistToast", refused?.ToString() ?? "");

    /// <summary>
    /// A tie goes to the target: a focus of 20 fails against a resistance of 20, and 21 lands.
    /// Nobody resists his own side.
    /// </summary>
    public bool IsStatusResisted(BattleCharacter caster, BattleCharacter target) =>
        caster.Owner != target.Owner && caster.GetFocus() <= target.GetResistance();

    /// <summary>Gives a status; null when the target doesn't take it.</summary>
    public Change? PlayAbilityStatus(
        BattleCharacter caster, Card? card, StatusData status, BattleCharacter target, bool refreshDuration = false)
    {
        if (status.EffectType == StatusEffectType.Negative && IsStatusResisted(caster, target)) return CreateResistMessage(target, status.Type);
        // Another holder on the same side bars a singleton, but the holder himself may be given it
        // again.
        if (status.Singleton && target.Owner.GetFirstStatus(status.Type) is { } held && held.Target != target) return null;

        var value = card is null ? status.GetValue(0f) : status.GetCardValue(card.Level);
        var before = target.GetStatusValue(status.Type, status.Scope);
        if (!target.AddStatus(this, caster, card, status, value, refreshDuration: refreshDuration)) return null;
        // If the charges go from 2 to 3 though the card gives 2, the change shows 1.
        if (status is StatusChargedData) value = target.GetStatusValue(status.Type, status.Scope) - before;
        Battle.InvalidateAfter(status.Type);

        var change = new StatusChange(target.Id, status.Type, value).WithEntries(target);
        switch (status.Type)
        {
            case StatusType.LockCard:
                AddLockedCards(change, target, status.Scope);
                break;
            case StatusType.LockPreviousTurnCards:
                LockPreviousTurnCards(change, status, value);
                break;
            case StatusType.Assist:
                change.Add(caster.Toast("AssistRequestToast"));
                break;
        }

        return change;
    }

    /// <summary>A new trap lies under some of the other side's cards.</summary>
    public TrapData? GetStatusPayload(BattleCharacter caster, StatusData data)
    {
        if (data is not StatusTrap trap) return null;
        var cards = new List<CardId>();
        // The fallen aren't left out, so their cards can be marked too.
        foreach (var character in Battle.GetNextPlayer(caster.Owner).Characters)
            foreach (var card in character.Cards) cards.Add(card.Id);
        return new TrapData(GameTool.PickXRandom(Random, cards, [], trap.MarkCardCount));
    }

    private static void AddLockedCards(StatusChange change, BattleCharacter holder, StatusScope scope)
    {
        foreach (var card in holder.GetCardsWithScope(scope)) change.Add(new LockCardChange(card.Id, true));
    }

    /// <summary>Locks each card of the turn before on whoever played it.</summary>
    private void LockPreviousTurnCards(StatusChange root, StatusData status, int value)
    {
        // Keeps one StatusChange per character: two cards that he played last turn become two
        // LockCardChanges under the same one.
        var perCharacter = new Dictionary<BattleCharacter, StatusChange>();
        foreach (var played in Battle.BattleHistory)
        {
            if (played.TurnNo != Battle.TurnNo - 1) continue;
            var player = played.Caster;
            // Each padlock has the scope of the card played and lasts as long as the status that
            // caused it.
            var padlock = new StatusLockCard(status.TurnCount, played.Card.GetCardStatusScope());
            if (!player.AddStatus(this, player, played.Card, padlock, value)) continue;
            // Made at the first padlock that is taken, so whoever takes none gets no empty entry.
            if (!perCharacter.TryGetValue(player, out var change))
                root.Add(perCharacter[player] = change = new StatusChange(player.Id, StatusType.LockCard, value).WithEntries(player));
            change.Add(new LockCardChange(played.Card.Id, true));
        }
    }
}
