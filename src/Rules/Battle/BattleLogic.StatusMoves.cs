/*
 * Turns a character's statuses into their opposites, or carries one status over to the caster, and
 * reports either as a tree of changes. FlipStatuses lets PlanFlips work out the whole exchange
 * first, then removes the sources and adds what replaces them. StealStatus goes the other way
 * round: it adds to the caster before it removes from the target. Null means that there is nothing
 * to show.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// Statuses that change sides or turn into their opposites.
public sealed partial class BattleLogic
{
    /// <summary>Turns every status of the target into its opposite, as far as the target can't resist it.</summary>
    public Change? FlipStatuses(BattleCharacter caster, Card? card, BattleCharacter target)
    {
        if (target.IsDead()) return null;
        var (plan, isResisted) = PlanFlips(caster, card, target);
        Change? root = isResisted ? CreateResistMessage(target) : null;
        // The plan is complete by now, so removing can't disturb the loop over target.Statuses.
        // Distinct is needed because one source may stand in the plan several times.
        foreach (var source in plan.Select(static flip => flip.Source).Distinct()) Append(target.RemoveStatus(source));

        // Read between removing and adding: an Immunity that was itself flipped away no longer
        // blocks, and one that the flip brings doesn't block the rest.
        bool isImmune = target.HasStatus(StatusType.Immunity), isDisrupted = target.HasStatus(StatusType.Disrupted);
        foreach (var (source, flipped, value) in plan)
        {
            Battle.InvalidateAfter(source.Data.Type);
            Battle.InvalidateAfter(flipped.Type);
            // The source is already gone, so a blocked opposite is lost and the old status doesn't
            // come back.
            if (flipped.EffectType == StatusEffectType.Negative ? isImmune : isDisrupted) continue;
            var before = target.GetStatusValue(flipped.Type, flipped.Scope);
            if (!target.AddStatus(this, caster, card, flipped, value, source.RemainTurn, ignoreProtection: true)) continue;
            var change = new StatusChange(target.Id, flipped.Type, target.GetStatusValue(flipped.Type, flipped.Scope) - before);
            Append(change.WithEntries(target));
        }

        return root;

        void Append(Change? change)
        {
            if (root is null) root = change;
            else root.Add(change);
        }
    }

    /// <summary>Moves one status from the target to the caster. Blessings can be held on to by resistance.</summary>
    public Change? StealStatus(BattleCharacter caster, Card? card, BattleCharacter target, Status status)
    {
        var data = status.Data;
        if (!target.Statuses.Contains(status)) return null;
        if (data.Singleton && caster.Owner.GetFirstStatus(data.Type) is not null) return null;
        if (data.EffectType == StatusEffectType.Positive && IsStatusResisted(caster, target)) return CreateResistMessage(target);

        var before = caster.GetStatusValue(data.Type, data.Scope);
        // Added first, so that the target keeps his status when the caster doesn't take it.
        if (!caster.AddStatus(this, caster, card, data, status.Value, status.RemainTurn)) return null;
        if (StatusRules.IsIndependent(data.Type))
        {
            // Several of an independent type can stand side by side; the last one is taken as the
            // one just added, and gets the strength and uses of the stolen one.
            var stolen = caster.Statuses.Last(own => own.Data.Type == data.Type);
            stolen.SetStrength(status.Strength);
            stolen.SetRemainingUses(status.RemainingUses);
        }

        var removal = target.RemoveStatus(status)!;
        var isCounted = data.Type == StatusType.Shield || data is StatusChargedData;
        // A caster with a shield of 30 who ends at 80 is shown 50, his gain and not his total.
        var shown = isCounted ? caster.GetStatusValue(data.Type, data.Scope) - before : status.Value;
        var change = new StatusChange(caster.Id, data.Type, shown).WithEntries(caster);
        if (data.Type == StatusType.LockCard) AddLockedCards(change, caster, data.Scope);
        removal.Add(change);
        Battle.InvalidateAfter(data.Type);
        return removal;
    }

    private (List<(Status Source, StatusData Flipped, int Value)> Plan, bool IsResisted) PlanFlips(
        BattleCharacter caster, Card? card, BattleCharacter target)
    {
        var plan = new List<(Status, StatusData, int)>();
        var isResisted = false;
        foreach (var source in target.Statuses)
        {
            if (source.Data.EffectType == StatusEffectType.Other || source.Data.FlipTarget == StatusType.None) continue;
            var flipped = source.Data.FlipTarget.ToStatusData();
            // A flip must lead from positive to negative or back. As planning comes first, a bad
            // mapping throws before the target has lost anything.
            if (flipped.EffectType == source.Data.EffectType || flipped.EffectType == StatusEffectType.Other)
                throw new InvalidOperationException($"Invalid flip mapping: {source.Data.Type} to {flipped.Type}");
            if (flipped.EffectType == StatusEffectType.Negative && IsStatusResisted(caster, target))
            {
                isResisted = true;
                continue;
            }

            flipped.ForFlip(source.Data, source.RemainTurn);
            var unit = source.Data.GetValue();
            // A value of 35 with a unit of 10 makes 3 stacks, and a value of 5 still makes 1. The
            // test of unit also keeps a zero out of the division.
            var stacks = unit >= 1 && source.Data.IsCumulative ? Math.Max(1, source.Value / unit) : 1;
            if (StatusRules.IsIndependent(flipped.Type))
            {
                // Each application of these stands for itself.
                for (var i = 0; i < stacks; i++) plan.Add((source, flipped, flipped.GetCardValue(card?.Level ?? 0)));
                continue;
            }

            var isPerStack = flipped is StatusFixedData or StatusChargedData;
            // Three stacks of 20 give 60, multiplied as long and capped so that the sum can't
            // overflow; other kinds take over the source's value as it is.
            plan.Add((source, flipped, isPerStack ? (int)Math.Min((long)stacks * flipped.GetValue(), int.MaxValue) : source.Value));
        }

        return (plan, isResisted);
    }
}
