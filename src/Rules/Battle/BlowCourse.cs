using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>What becomes of a card's blows at somebody, before any of them is struck: he may dodge or block, and what protects him is used up by them.</summary>
internal sealed class BlowCourse(BattleLogic logic, BattleCharacter caster, BattleCharacter target)
{
    /// <summary>Blows of which less than this share arrives have missed; of one that he blocks most arrives.</summary>
    private const float Enough = 0.5f;

    // Asked for each card and each opponent as soon as a player has the turn.
    [ThreadStatic] private static (Dictionary<Stand, double> Before, Dictionary<Stand, double> Struck, Dictionary<Stand, double> Next) _stands;

    private readonly List<(EffectDamage Blow, int Usual, int Critical, bool IsStunned)> _blows = [];

    /// <summary>How many blows each ability has, and how likely it reaches him at all.</summary>
    private readonly List<(int Blows, double Reach)> _abilities = [];

    /// <summary>How much of each blow is held back by what he has ready, in the order in which it is used up.</summary>
    private readonly int[] _guards = target.HasStatus(StatusType.Deflect) || target.HasStatus(StatusType.MinorDeflect) ? [.. target.Statuses.Where(static status => status.Data is StatusDeflect).OrderBy(static status => status.Data.Type)
        .SelectMany(static status => Enumerable.Repeat(((StatusDeflect)status.Data).BlockPercent, status.Value))] : [];

    private readonly Stand _start = new(0, target.GetStatusValue(StatusType.Evade), 0, target.GetStatusValue(StatusType.Shield), target.HasStatus(StatusType.DeathProof));
    private Stand? _expected;

    /// <summary>What they take from him together, if luck stays out of it.</summary>
    public int Damage => Expected.Taken;

    /// <summary>What he has against them, unless he falls: an answer, or something that lets none of them through.</summary>
    public StatusType Hindrance =>
        Damage >= target.HP ? StatusType.None
        : target.HasStatus(StatusType.CounterAttack) && _blows.Exists(static one => !one.Blow.IgnoreCounterAttack) ? StatusType.CounterAttack
        : Damage > 0 ? StatusType.None
        : target.Owner.GetFirstStatus(StatusType.Sacrifice) is not null ? StatusType.Sacrifice
        : Expected.Evades < _start.Evades ? StatusType.Evade
        : Expected.Shield < _start.Shield ? StatusType.Shield
        : Expected.Guards > _start.Guards ? StatusType.Deflect
        : StatusType.None;

    /// <summary>How often he strikes back.</summary>
    public int Answers => Hindrance == StatusType.CounterAttack ? Math.Min(target.GetStatusValue(StatusType.CounterAttack), _blows.Count(static one => !one.Blow.IgnoreCounterAttack)) : 0;

    private Stand Expected => _expected ?? _start;

    /// <summary>Whatever is added from now on belongs to another ability.</summary>
    /// <param name="reach">How likely it reaches him at all.</param>
    public void Begin(double reach) => _abilities.Add((0, reach));

    /// <param name="isMeant">Where it is for others, only chance brings it to him.</param>
    /// <param name="isStunned">The card has stunned him before: he can't get out of its way.</param>
    public void Add(EffectDamage blow, int usual, int critical, bool isMeant, bool isStunned)
    {
        _blows.Add((blow, usual, critical, isStunned));
        _abilities[^1] = _abilities[^1] with { Blows = _abilities[^1].Blows + 1 };
        if (isMeant) _expected = Expected.Evades > 0 && !blow.IgnoreDodge ? Expected with { Evades = Expected.Evades - 1 } : Strike(Expected, blow, usual, isBlocked: false);
    }

    /// <summary>The share of all outcomes in which he falls where he is expected to, else in which he is hit.</summary>
    public double FindChance()
    {
        var wanted = Damage >= target.HP ? target.HP : Math.Max(1, (int)(Enough * Damage));
        var (stands, struck, next) = _stands.Before is null ? _stands = ([], [], []) : _stands;
        stands.Clear();
        stands[_start] = 1;
        var done = 0;
        foreach (var (blows, reach) in _abilities)
        {
            struck.Clear();
            foreach (var (stand, share) in stands) struck[stand] = share * reach;
            for (var end = done + blows; done < end; done++)
            {
                Strike(struck, _blows[done], next);
                (struck, next) = (next, struck);
            }
            if (reach < 1)
                foreach (var (stand, share) in stands) struck[stand] = struck.GetValueOrDefault(stand) + share * (1 - reach);
            (stands, struck) = (struck, stands);
        }
        var chance = 0.0;
        foreach (var (stand, share) in stands)
            if (stand.Taken >= wanted) chance += share;
        return chance;
    }

    /// <summary>All that one blow can make of how he stands.</summary>
    private void Strike(Dictionary<Stand, double> stands, (EffectDamage Blow, int Usual, int Critical, bool IsStunned) struck, Dictionary<Stand, double> next)
    {
        var (blow, usual, critical, isStunned) = struck;
        next.Clear();
        foreach (var (stand, share) in stands)
        {
            var hits = stand.Taken < target.HP ? share * BattleLogic.ChanceOf(caster.Stats.Accuracy) : 0;
            var dodged = blow.IgnoreDodge ? 0 : stand.Evades > 0 ? hits : hits * BattleLogic.ChanceOf(isStunned ? 0 : target.GetDodgeChance());
            var blocked = blow.IgnoreBlock ? 0 : BattleLogic.ChanceOf(isStunned ? 0 : target.GetBlockChance());
            var isCritical = BattleLogic.ChanceOf(caster.Stats.CritChance);
            Note(stand, share - hits);
            Note(stand with { Evades = Math.Max(0, stand.Evades - 1) }, dodged);
            hits -= dodged;
            Note(Strike(stand, blow, critical, isBlocked: true), hits * isCritical * blocked);
            Note(Strike(stand, blow, critical, isBlocked: false), hits * isCritical * (1 - blocked));
            Note(Strike(stand, blow, usual, isBlocked: true), hits * (1 - isCritical) * blocked);
            Note(Strike(stand, blow, usual, isBlocked: false), hits * (1 - isCritical) * (1 - blocked));
        }

        void Note(Stand stand, double share)
        {
            if (share > 0) next[stand] = next.GetValueOrDefault(stand) + share;
        }
    }

    private Stand Strike(Stand stand, EffectDamage blow, int damage, bool isBlocked)
    {
        if (!blow.IgnoreBlock && stand.Guards < _guards.Length)
        {
            damage -= (int)(_guards[stand.Guards] / 100f * damage);
            stand = stand with { Guards = stand.Guards + 1 };
        }
        else if (isBlocked) damage -= (int)(target.Stats.BlockAmount / 100f * damage);
        if (!blow.IgnoreArmor) damage = target.SoftenByArmor(logic, damage);
        var absorbed = Math.Clamp(damage, 0, stand.Shield);
        damage -= absorbed;
        stand = stand with { Shield = stand.Shield - absorbed };
        if (damage <= 0) return stand;
        return stand.IsProof && stand.Taken < target.HP && stand.Taken + damage >= target.HP
            ? stand with { Taken = target.HP - 1, IsProof = false }
            : stand with { Taken = stand.Taken + damage };
    }

    /// <summary>How he stands between two blows. What he has lost may be more than he had.</summary>
    /// <param name="Guards">How many of those that he had ready are used up.</param>
    private readonly record struct Stand(int Taken, int Evades, int Guards, int Shield, bool IsProof);
}
