/*
 * Turns one raw hit into lost HP and the DamageChange that tells of it. TakeDamage passes the
 * damage from stage to stage, each working on what the one before left. Dodging, blocking and the
 * shield write their messages and status changes into the same result, and use up statuses as they
 * go, so a call can't serve as a preview.
 */
using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What softens a hit, in this order: dodging it, blocking a part, armour, a shield, and being proof against death.
public sealed partial class BattleCharacter
{
    /// <summary>Takes a hit; null when there is none to take.</summary>
    public DamageChange? TakeDamage(BattleLogic logic, int damage, bool ignoreArmor, bool ignoreDodge, bool ignoreBlock)
    {
        // A hit of 0 goes on, and can still use up Evade or a deflecting status.
        if (damage < 0) return null;

        // Both rolls are made even where nobody cares for them, so that a battle's random numbers stay in step.
        var isDodged = logic.IsRandomApply(GetDodgeChance());
        // Evade is used up even if the roll alone would have dodged.
        var evade = GetStatus(StatusType.Evade, StatusScope.Character);
        if ((isDodged || evade is not null) && !ignoreDodge) return Dodge(evade);

        var isBlocked = logic.IsRandomApply(GetBlockChance());
        var deflect = Guard;
        // A hit that ignores blocks leaves the deflecting status unspent.
        isBlocked = !ignoreBlock && (isBlocked || deflect is not null);
        var change = new DamageChange { TargetId = Id, IsBlocked = isBlocked };
        if (isBlocked) damage -= Block(damage, deflect, change);
        if (!ignoreArmor) damage = SoftenByArmor(logic, damage);
        if (damage < 0) return change;

        damage -= AbsorbByShield(damage, change);
        if (damage <= 0) return change;

        if (HP > 0 && damage >= HP && GetStatus(StatusType.DeathProof, StatusScope.Character) is { } deathProof)
        {
            // With 30 HP, a hit of 50 becomes 29 and leaves 1.
            damage = HP - 1;
            var toast = Toast("DeathProof");
            toast.Add(ConsumeStatus(deathProof));
            change.Add(toast);
        }

        // Force keeps what exceeds the remaining HP: 50 against 30 HP gives a Force of 50, but 30
        // lost.
        change.Force = damage;
        damage = Math.Min(damage, HP);
        HP -= damage;
        change.AddDamage(damage);
        return change;
    }

    /// <summary>
    /// Armour can't push damage below a share of the hit: 100 against 80 armour, with a share of
    /// 0.25, does 25 and not 20.
    /// </summary>
    public int SoftenByArmor(BattleLogic logic, int damage) => Math.Max(damage - Stats.Armor, (int)(logic.Configs.MinDamageAfterArmor * damage));

    private Status? Guard => GetStatus(StatusType.Deflect, StatusScope.Character) ?? GetStatus(StatusType.MinorDeflect, StatusScope.Character);

    /// <summary>A short text over this character, for its side.</summary>
    public MessageChange Toast(string message, string value = "") => new(Owner.Id, Id, message, value, ToastColor.Orange);

    private DamageChange Dodge(Status? evade)
    {
        var change = new DamageChange { TargetId = Id, IsDodged = true };
        var toast = Toast("DodgeToast");
        if (evade is not null) toast.Add(ConsumeStatus(evade));
        change.Add(toast);
        return change;
    }

    private int Block(int damage, Status? deflect, DamageChange change)
    {
        // The status's percentage replaces the character's own, and fractions are dropped: 25 % of
        // 50 blocks 12.
        var percent = deflect?.Data is StatusDeflect data ? data.BlockPercent : Stats.BlockAmount;
        var blocked = (int)(percent / 100f * damage);
        // Used up even when less than 1 is blocked and no toast appears.
        var used = deflect is null ? null : ConsumeStatus(deflect);
        if (blocked < 1)
        {
            change.Add(used);
            return blocked;
        }

        var toast = Toast(deflect is null ? "BlockToast" : "DeflectToast", blocked.ToString(CultureInfo.InvariantCulture));
        toast.Add(used);
        change.Add(toast);
        return blocked;
    }

    private int AbsorbByShield(int damage, DamageChange change)
    {
        if (GetStatus(StatusType.Shield, StatusScope.Character) is not { Value: > 0 } shield) return 0;
        // A shield of 40 takes 25 and keeps 15; against 60 it takes 40, is removed, and lets 20
        // through.
        var absorbed = Math.Min(shield.Value, damage);
        shield.Value -= absorbed;
        if (shield.Value < 1) _statuses.Remove(shield);
        change.Add((shield.Value < 1
            ? new StatusChange(Id, StatusType.Shield)
            : new StatusChange(Id, StatusType.Shield, -absorbed)).WithEntries(this));
        return absorbed;
    }
}
