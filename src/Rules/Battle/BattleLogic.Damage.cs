/*
 * Applies hits, heals, drains and counter-attacks, and returns their outcomes as changes for the
 * caller to pass on, or null when nothing happened. DamageCharacter adds up in Battle.TurnDamage
 * what a caster did to a target, and RegisterDrain only notes a claim on it. ResolveDrains turns
 * the claims into heals through SumUpDrains, which empties both lists, so it has to run after the
 * hits that it should count.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Battle;

// Hit points change here and nowhere else: by hits, heals, drains, and by striking back.
public sealed partial class BattleLogic
{
    /// <summary>
    /// Filled by SumUpDrains and read right after it; as a field, the list is reused.
    /// </summary>
    private readonly List<(BattleCharacter Caster, double Heal)> _drained = [];
    private int _counterAttackDepth;

    /// <summary>Somebody is striking back right now; nobody strikes back at that.</summary>
    public bool IsCounterAttacking => _counterAttackDepth > 0;

    /// <summary>A chance in percent. From 100 on it is no chance and draws no number; 0 still succeeds once in a hundred.</summary>
    public bool IsRandomApply(int percentage) => percentage > 99 || Random.Next(100) <= percentage;

    /// <summary>The share of all such throws that succeed.</summary>
    internal static double ChanceOf(int percentage) => percentage > 99 ? 1 : Math.Max(0, percentage + 1) / 100.0;

    /// <summary>Hits a character; null when there is nobody to hit.</summary>
    public DamageChange? DamageCharacter(
        BattleCharacter target, int damage, bool ignoreArmor, bool ignoreDodge, bool ignoreBlock, BattleCharacter caster)
    {
        // The fallen are turned away first, so the steps after the second IsDead run only for the
        // hit that kills.
        if (target.IsDead() || target.TakeDamage(this, damage, ignoreArmor, ignoreDodge, ignoreBlock) is not { } change) return null;
        if (change.Damage > 0) RememberDamage(caster, target, change.Damage);
        if (!target.IsDead()) return change;

        Battle.AddDeadCharacter(target);
        if (!Battle.FirstDeath)
        {
            Battle.FirstDeath = true;
            change.Add(new DialogChange(LevelDialogTrigger.FirstDeath));
        }

        change.Add(new DestroyChange { TargetId = target.Id });
        // One entry per owner, even when several of his characters fall.
        if (!_pendingStagePlayers.Contains(target.Owner)) _pendingStagePlayers.Add(target.Owner);
        return change;
    }

    public Change? HealCharacter(BattleCharacter target, int heal)
    {
        if (target.IsDead()) return null;
        if (target.HasStatus(StatusType.HealBlock)) return target.Toast("HealBlockToast");
        var amount = target.GetValidHealAmount(heal);
        // Nothing is left to heal at full health, or when the heal is 0 or less.
        if (amount <= 0) return null;
        target.Heal(amount);
        return new HealChange { TargetId = target.Id, Heal = amount };
    }

    public void RegisterDrain(BattleCharacter caster, BattleCharacter target, int percent) =>
        Battle.PendingDrains.Add(new DrainData(caster, target, percent));

    /// <summary>The holder of a counter-attack plays his reaction card on whoever hit him. It costs him nothing.</summary>
    public Change? CounterAttack(BattleCharacter holder, BattleCharacter attacker, Status status)
    {
        if (holder.IsDead() || attacker.IsDead() || holder.GetReactionCard() is not { } card) return null;
        var root = new CounterAttackChange { CasterId = holder.Id };
        root.Add(holder.ConsumeStatus(status));

        // Whom a card reaches depends on the aim, so both aims point at the attacker during the
        // play and go back afterwards, even when an ability throws.
        var (selected, targeted) = (TargetCharacter, holder.Owner.TargetedCharacter);
        TargetCharacter = holder.Owner.TargetedCharacter = attacker;
        _counterAttackDepth++;
        try
        {
            // Built here instead of through PlayCard, which would spend mana and the holder's
            // turn.
            var play = new PlayCardChange { CasterId = holder.Id, CardId = card.Id, TargetId = attacker.Id, CasterSpeed = holder.Speed };
            PlayAbilityChains(holder, card, attacker, play);
            root.Add(play);
        }
        finally
        {
            (TargetCharacter, holder.Owner.TargetedCharacter) = (selected, targeted);
            _counterAttackDepth--;
        }

        return root;
    }

    private void RememberDamage(BattleCharacter caster, BattleCharacter target, int damage)
    {
        var dealt = Battle.TurnDamage;
        for (var i = 0; i < dealt.Count; i++)
        {
            if (dealt[i].Caster != caster || dealt[i].Target != target) continue;
            // Hits of 30 and 20 by one caster on one target become a single entry of 50, which
            // SumUpDrains looks up.
            dealt[i] = dealt[i] with { Damage = dealt[i].Damage + damage };
            return;
        }

        dealt.Add(new TurnDamageData(caster, target, damage));
    }

    private void ResolveDrains(Change root)
    {
        SumUpDrains();
        foreach (var (caster, heal) in _drained) root.Add(Drain(caster, heal));
    }

    private void ResolveDrains(List<Change> changes)
    {
        SumUpDrains();
        foreach (var (caster, heal) in _drained)
            if (Drain(caster, heal) is { } change) changes.Add(change);
    }

    /// <summary>
    /// The cast drops the fraction, and the cap keeps a huge sum within an int.
    /// </summary>
    private Change? Drain(BattleCharacter caster, double heal) => HealCharacter(caster, (int)Math.Min(heal, int.MaxValue));

    /// <summary>Each caster's share of the damage that he did since the last time.</summary>
    private void SumUpDrains()
    {
        _drained.Clear();
        foreach (var drain in Battle.PendingDrains)
        {
            var dealt = Battle.TurnDamage.Find(damage => damage.Caster == drain.Caster && damage.Target == drain.Target).Damage;
            if (dealt < 1) continue;
            var heal = drain.Percent / 100.0 * dealt;
            // Shares are added before the fraction is dropped: two drains of 25 percent, each on
            // 50 damage, make 12.5 + 12.5 = 25, not 12 + 12.
            var index = _drained.FindIndex(drained => drained.Caster == drain.Caster);
            if (index < 0) _drained.Add((drain.Caster, heal));
            else _drained[index] = (drain.Caster, _drained[index].Heal + heal);
        }

        // Damage is forgotten even where no drain claimed it, so a later drain can't count it.
        Battle.PendingDrains.Clear();
        Battle.TurnDamage.Clear();
    }
}
