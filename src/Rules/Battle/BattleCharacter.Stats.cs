/*
 * Works out a character's current values from its fixed Stats and the statuses it holds. Nothing
 * is stored: the getters read the statuses anew, so a result holds only until those change. Flat
 * bonuses are added as they are, while percentages are netted first and then taken of the base
 * value. GetOffense feeds both damage and focus, GetWeakness feeds resistance, and
 * GetStatsSnapshot sets the results beside the base values.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What a character's values are worth with the statuses that it holds. Shares are raised to the next whole number.
public sealed partial class BattleCharacter
{
    public int GetSpeed()
    {
        var speed = Stats.Speed;
        if (_statuses.Count == 0) return speed;
        return speed + ShareOf(speed, GetStatusValue(StatusType.SpeedUp) - GetStatusValue(StatusType.SpeedDown));
    }

    /// <param name="scope">The card that strikes, or the whole character.</param>
    public int GetDamage(StatusScope scope)
    {
        var damage = Stats.Damage;
        if (_statuses.Count == 0) return damage;
        var stepped = GetStatus(StatusType.SteppedAttackPower, scope) is { Data: StatusSteppedAttackPower steps, Value: var step }
            ? steps.GetStepAttackPower(step)
            : 0;
        // The percentage is of the base damage alone, so flat bonuses aren't scaled: 50 base, 10
        // attack power and 15 percent give 50 + 10 + 8 = 68.
        return damage
            + GetStatusValue(StatusType.AttackPower, scope)
            + stepped
            + (int)MathF.Ceiling(damage * GetOffense(scope) / 100f);
    }

    public int GetFocus()
    {
        var focus = Stats.Focus;
        if (_statuses.Count == 0) return focus;
        return focus + GetStatusValue(StatusType.ExtraFocus) + ShareOf(focus, GetOffense(StatusScope.Character));
    }

    public int GetResistance()
    {
        // Weakness of 25 takes a share of -7.5 from a resistance of 30, which rounds up to -7 and
        // leaves 23.
        var resistance = Stats.Resistance;
        return _statuses.Count == 0 ? resistance : resistance + ShareOf(resistance, -GetWeakness(StatusScope.Character));
    }

    /// <summary>Percent by which hits on the character grow, or shrink when below 0.</summary>
    public int GetWeakness(StatusScope scope) => _statuses.Count == 0
        ? 0
        : GetStatusValue(StatusType.DefenseDown, scope) + GetStatusValue(StatusType.MinorDefenseDown, scope)
            - GetStatusValue(StatusType.DefenseUp, scope) - GetStatusValue(StatusType.MinorDefenseUp, scope);

    public int GetDodgeChance() => HasStatus(StatusType.Stun) ? 0 : Stats.DodgeChance;

    public int GetBlockChance() => HasStatus(StatusType.Stun) ? 0 : Stats.BlockChance;

    /// <summary>
    /// Health is the full value in the first set and the HP left in the second.
    /// </summary>
    public CharacterBattleStatsSnapshot GetStatsSnapshot() => new(new CharacterStat(Stats), new CharacterStat(Stats)
    {
        Health = HP,
        Damage = GetDamage(StatusScope.Character),
        Focus = GetFocus(),
        Resistance = GetResistance(),
        Speed = GetSpeed(),
        DodgeChance = GetDodgeChance(),
        BlockChance = GetBlockChance(),
    });

    private int GetOffense(StatusScope scope) =>
        GetStatusValue(StatusType.OffenseUp, scope) + GetStatusValue(StatusType.MinorOffenseUp, scope)
        - GetStatusValue(StatusType.OffenseDown, scope) - GetStatusValue(StatusType.MinorOffenseDown, scope);

    /// <summary>
    /// Below 0, rounding up goes toward zero: 10 percent of 95 gives 10, but -10 percent gives -9.
    /// </summary>
    private static int ShareOf(int value, int percent) => (int)MathF.Ceiling(percent / 100f * value);
}
