/*
 * Card effects that remove, take over, hand out or flip statuses. EffectClearStatus and
 * EffectStealStatus work through a copied selection, so that changes to the target's own list
 * can't disturb their loops. In both, the first Change becomes the root and later ones are added
 * to it; null means that nothing was done. EffectRandomStatus and EffectFlipStatuses leave the
 * work itself to BattleLogic.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle.Effects;

/// <summary>Takes statuses off the target: those of some kinds, or a few at random.</summary>
public sealed class EffectClearStatus : EffectData
{
    public override EffectType Type => EffectType.ClearStatus;
    /// <summary>
    /// True selects by StatusEffectType and Amount, false by StatusTypes alone; the members of the
    /// other way are then ignored.
    /// </summary>
    public bool ClearRandomly { get; set; }

    /// <summary>Which ones chance picks from.</summary>
    public StatusEffectType StatusEffectType { get; set; }

    public int Amount { get; set; }
    /// <summary>
    /// Null or empty selects nothing when ClearRandomly is false.
    /// </summary>
    public List<StatusType>? StatusTypes { get; set; }

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead() || target.Statuses.Count == 0) return null;
        var selected = Select(logic, target);
        // Resistance is asked once for each positive status, and not at all for the others. A
        // resisted one leaves the selection and so stays on the target: of three selected, two of
        // them positive and one of these resisted, two are cleared and resisted is 1.
        var resisted = selected.RemoveAll(status =>
            status.Data.EffectType == StatusEffectType.Positive && logic.IsStatusResisted(caster, target));
        var cleared = Clear(logic, target, selected);
        if (resisted == 0) return cleared;

        var message = BattleLogic.CreateResistMessage(target);
        // The removals go below the message. If every selected status was resisted, cleared is
        // null here.
        message.Add(cleared);
        return message;
    }

    private List<Status> Select(BattleLogic logic, BattleCharacter target)
    {
        // Reversed because Clear walks its list from the end. Statuses A, B, C are selected as C,
        // B, A and removed as A, B, C, while resistance is asked from C to A.
        if (!ClearRandomly) return [.. target.Statuses.Where(status => StatusTypes?.Contains(status.Data.Type) == true).Reverse()];
        var candidates = target.Statuses.Where(status => status.Data.EffectType == StatusEffectType).ToList();
        return GameTool.PickXRandom(logic.Random, candidates, [], Amount);
    }

    private static Change? Clear(BattleLogic logic, BattleCharacter target, List<Status> statuses)
    {
        Change? first = null;
        for (var i = statuses.Count - 1; i >= 0; i--)
        {
            var change = target.RemoveStatus(statuses[i]);
            // Comes after the removal, so the status has already left the target when the battle
            // is told its type.
            logic.Battle.InvalidateAfter(statuses[i].Data.Type);
            if (first is null) first = change;
            else first.Add(change);
        }

        return first;
    }
}

public enum StatusSelection { All = 0, Positive = 1, Negative = 2, Other = 3 }

/// <summary>Takes the target's statuses over to the caster.</summary>
public sealed class EffectStealStatus : EffectData
{
    public override EffectType Type => EffectType.StealStatus;
    public StatusSelection Selection { get; set; }

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        // The caster must live too, since he receives the statuses, and he can't steal from
        // himself.
        if (caster.IsDead() || target.IsDead() || caster == target) return null;
        Change? first = null;
        // Stealing alters the target's statuses, and a List that changes during a foreach over it
        // throws; hence the array.
        foreach (var status in target.Statuses.ToArray())
        {
            if (!CanSteal(status.Data.EffectType)) continue;
            var change = logic.StealStatus(caster, card, target, status);
            if (first is null) first = change;
            else first.Add(change);
        }

        return first;
    }

    /// <summary>
    /// A selection outside the enum steals nothing.
    /// </summary>
    private bool CanSteal(StatusEffectType effectType) => Selection switch
    {
        StatusSelection.All => true,
        StatusSelection.Positive => effectType == StatusEffectType.Positive,
        StatusSelection.Negative => effectType == StatusEffectType.Negative,
        StatusSelection.Other => effectType == StatusEffectType.Other,
        _ => false,
    };
}

/// <summary>Gives the target one of several statuses; chance says which.</summary>
public sealed class EffectRandomStatus : EffectData
{
    public override EffectType Type => EffectType.RandomStatus;
    public List<StatusData> Statuses { get; set; } = [];

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead() || Statuses.Count == 0) return null;
        // Next gives 0 to Count - 1, so each entry is equally likely and a status listed twice has
        // twice the chance. An empty list has to be turned away before this, as it has no entry 0.
        var chosen = Statuses[logic.Random.Next(Statuses.Count)];
        return logic.PlayAbilityStatus(caster, card, chosen, target, refreshDuration: true);
    }
}

/// <summary>Turns the target's statuses into their opposites.</summary>
public sealed class EffectFlipStatuses : EffectData
{
    public override EffectType Type => EffectType.FlipStatuses;

    public override Change? DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target) =>
        logic.FlipStatuses(caster, card, target);
}
