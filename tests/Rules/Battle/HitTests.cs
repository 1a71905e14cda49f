/*
 * Checks what a blow costs the one it falls on, and which messages and changes it leaves behind.
 * The table of cases sends a raw hit of 100 straight into DamageCharacter, so only the defences of
 * the struck side count. The other tests play whole cards through Ring, where accuracy, critical
 * hits, counter strikes and deaths come in as well. Expected numbers rest on Ring's plain fighter
 * and on the settings of its catalogue.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>What softens a hit, and in which order: dodge, block, armour, shield, death-proof.</summary>
public sealed class HitTests
{
    /// <param name="Hurt">Hit points that 100 damage takes.</param>
    public sealed record Case(string Name, int Hurt, string[] Says, Action<CharacterStat>? Stats = null, StatusData[]? Holds = null, bool Ignores = false, int Health = 1000, int Left = 0)
    {
        public override string ToString() => Name;
    }

    /// <summary>
    /// Left counts the statuses still held after the hit, so 0 means that none of the given ones
    /// remains. Order shows in the numbers: a block of 30% makes 100 into 70 and armour 20 makes
    /// that 50, while armour first would end at 56. Armour 90 still lets 25 through, because
    /// MinDamageAfterArmor is 0.25. With armour 30 and a shield of 50, 100 - 30 - 50 leaves 20.
    /// </summary>
    private static readonly Case[] _cases =
    [
        new("plain", 100, []),
        new("armour takes its number", 70, [], stats => stats.Armor = 30),
        new("armour leaves its share", 25, [], stats => stats.Armor = 90),
        new("a dodge takes all", 0, ["DodgeToast"], stats => stats.DodgeChance = 100),
        new("an evade is a dodge that is used up", 0, ["DodgeToast"], Holds: [new StatusEvade()]),
        new("a block takes a share", 70, ["BlockToast30"], stats => stats.BlockChance = 100),
        new("block before armour", 50, ["BlockToast30"], stats => (stats.BlockChance, stats.Armor) = (100, 20)),
        new("a deflect blocks all", 0, ["DeflectToast100"], Holds: [new StatusDeflect()]),
        new("a minor deflect blocks half", 50, ["DeflectToast50"], Holds: [new StatusMinorDeflect()]),
        new("the full deflect goes first", 0, ["DeflectToast100"], Holds: [new StatusMinorDeflect(), new StatusDeflect()], Left: 1),
        new("nothing helps against a hit that ignores it", 100, [], stats => (stats.DodgeChance, stats.BlockChance, stats.Armor) = (100, 100, 50), [new StatusEvade(), new StatusDeflect()], Ignores: true, Left: 2),
        new("the stunned neither dodge nor block", 100, [], stats => (stats.DodgeChance, stats.BlockChance) = (100, 100), [new StatusStun()], Left: 1),
        new("a shield takes what armour left", 20, [], stats => stats.Armor = 30, [new StatusShield { Value = 50 }]),
        new("a shield that is thick enough stays", 0, [], Holds: [new StatusShield { Value = 130 }], Left: 1),
        new("death-proof leaves one", 9, ["DeathProof"], Holds: [new StatusDeathProof()], Health: 10),
        new("death-proof waits for a deadly hit", 0, ["DeflectToast100"], Holds: [new StatusDeflect(), new StatusDeathProof()], Health: 10, Left: 1),
        new("nobody loses more than he has", 10, [], Health: 10),
    ];

    public static TheoryData<Case> Cases => new(_cases);

    [Theory, MemberData(nameof(Cases))]
    public void Each_defence_in_its_turn(Case test)
    {
        using var ring = Ring.Duel(foe: foe =>
        {
            // Stats runs first and Health last, so the hit points of the case hold whatever Stats
            // sets.
            test.Stats?.Invoke(foe.BaseStats);
            foe.BaseStats.Health = test.Health;
        });
        // Given in the order of the case: one case lays the minor deflect before the full one, and
        // the full one must still be used first.
        foreach (var status in test.Holds ?? []) ring.Give(ring.Foe, status);

        var change = ring.Logic.DamageCharacter(ring.Foe, 100, test.Ignores, test.Ignores, test.Ignores, ring.Me)!;

        Assert.Equal(test.Hurt, test.Health - ring.Foe.HP);
        Assert.Equal(test.Hurt, change.Damage);
        Assert.Equal(test.Says, Ring.Messages(change));
        Assert.Equal(test.Left, ring.Foe.Statuses.Count);
    }

    [Fact]
    public void A_miss_comes_before_everything()
    {
        // With both a sure miss and a sure dodge, only the miss may speak first. Unchanged hit
        // points on both sides also show that a miss sets off no counter strike.
        using var ring = Ring.Duel(me => me.BaseStats.Accuracy = Ring.Never, foe => foe.BaseStats.DodgeChance = 100);
        ring.Give(ring.Foe, new StatusCounterAttack());
        Assert.Equal("MissToast", Ring.Messages(ring.Play().Root)[0]);
        Assert.Equal((1000, 1000), (ring.Me.HP, ring.Foe.HP));
    }

    [Fact]
    public void A_critical_hit_says_so()
    {
        using var ring = Ring.Duel(me => me.BaseStats.CritChance = 100);
        Assert.Equal("CriticalHitToast150", Ring.Messages(ring.Play().Root)[0]);
        // A strike of 100 at CritDamage 150 takes 150.
        Assert.Equal(850, ring.Foe.HP);
    }

    [Fact]
    public void Whoever_is_hit_strikes_back_once_for_each_charge_and_nobody_answers_that()
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, new StatusCounterAttack());
        ring.Give(ring.Me, new StatusCounterAttack());

        // Both hold a charge, but my card sets off only the foe's. His answer takes 100 from me
        // and must leave my own charge unused, or there would be a second change here.
        var counter = Assert.Single(ring.Play().Root!.GetSubChangesOfType<CounterAttackChange>(true));

        Assert.Equal(ring.Foe.Id, counter.CasterId);
        Assert.Equal((900, 900), (ring.Me.HP, ring.Foe.HP));
        Assert.Empty(ring.Foe.Statuses);
        Assert.Single(ring.Me.Statuses);
    }

    [Fact]
    public void The_first_to_fall_is_talked_about_once()
    {
        // Speed 500 against 100 gives me both turns, and Three keeps the side standing after two
        // deaths, so that the second blow can still be played.
        using var ring = new Ring([[Ring.Fighter("Me", speed: 500)]], [[Ring.Fighter("One", Frail), Ring.Fighter("Two", Frail), Ring.Fighter("Three")]]);
        var first = ring.Play().Root!;
        var second = ring.Play().Root!;

        Assert.Equal([typeof(DialogChange), typeof(DestroyChange)], first.GetSubChangesOfType<DamageChange>(true).First().SubChanges.Select(change => change.GetType()));
        Assert.Equal([typeof(DestroyChange)], second.GetSubChangesOfType<DamageChange>(true).First().SubChanges.Select(change => change.GetType()));

        static void Frail(CharacterData fighter) => fighter.BaseStats.Health = 1;
    }

    [Fact]
    public void Damage_is_rounded_to_the_even_neighbour_after_weakness_was_raised()
    {
        using var ring = Ring.Duel(me =>
        {
            me.BaseStats.Damage = 25;
            me.Cards = [Ring.Card("half", Ring.OnTarget(new EffectDamage { Value = 50 }))];
        });
        ring.Play();
        // 50% of 25 is 12.5, which goes to the even 12; rounding halves up would take 13.
        Assert.Equal(1000 - 12, ring.Foe.HP);
    }
}
