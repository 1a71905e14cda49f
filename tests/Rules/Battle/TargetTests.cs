using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>Whom a card reaches, and when it may be played.</summary>
public sealed class TargetTests
{
    /// <param name="Hit">Who is reached when A of "A B C" aims at E of "D E F G", B and F having fallen.</param>
    public sealed record Case(string Hit, ConditionData[] Conditions, params FilterData[] Filters)
    {
        public override string ToString() => string.Join(" ", Conditions.Select(condition => condition.Type.ToString()).Concat(Filters.Select(filter => filter.Type.ToString())));
    }

    private static readonly Case[] _cases =
    [
        new("ABCDEFG", []),
        new("ACDEG", [new ConditionAlive()]),
        new("BF", [new ConditionAlive { IsAlive = false }]),
        new("ABC", [new ConditionAlly()]),
        new("A", [new ConditionSelf()]),
        new("E", [new ConditionCardSelectedTarget()]),
        new("F", [new ConditionBehindCardSelectedTarget()]),
        new("FG", [new ConditionBehindCardSelectedTarget { AcceptAll = true }]),
        new("D", [new ConditionFrontCardSelectedTarget()]),
        new("C", [new ConditionBehindSelf { Offset = 2 }]),
        new("", [new ConditionFrontSelf()]),
        new("B", [new ConditionMirror()]),
        new("AD", [new ConditionFirstAliveInTeam()]),
        new("CG", [new ConditionLastAliveInTeam()]),
        new("A", [new ConditionLastAttackerInTeam()]),
        new("BF", [new ConditionLastDeadInTeam()]),
        new("", [new ConditionAnger()]),
        new("G", [new ConditionTag { Tags = [new RoleTag { Tag = "Guard" }] }]),
        new("DE", [new ConditionAlly { IsAlly = false }], new FilterFirst { Amount = 2 }),
        new("GED", [new ConditionAlly { IsAlly = false }, new ConditionAlive()], new FilterSortByHP()),
        new("DEG", [new ConditionAlly { IsAlly = false }, new ConditionAlive()], new FilterSortByHP { Descending = true }),
        new("GDE", [new ConditionAlly { IsAlly = false }, new ConditionAlive()], new FilterSortBySpeed { Descending = true }),
    ];

    public static TheoryData<Case> Cases => new(_cases);

    [Theory, MemberData(nameof(Cases))]
    public void Conditions_and_filters_choose(Case test)
    {
        // The effect tells whom it reached, without changing anybody.
        var ability = new AbilityData { TargetConditions = test.Conditions, TargetFilters = test.Filters, Effects = [new Pointer()] };
        using var ring = new Ring(
            [[Ring.Fighter("A", a => a.Cards = [Ring.Card("A-1", ability)], speed: 200), Ring.Fighter("B"), Ring.Fighter("C")]],
            [[Ring.Fighter("D"), Ring.Fighter("E"), Ring.Fighter("F"), Ring.Fighter("G", g => (g.Tags, g.BaseStats.Speed) = ([new RoleTag { Tag = "Guard" }], 110))]]);
        foreach (var (index, damage) in new[] { (1, 1000), (5, 1000), (4, 100), (6, 200) })
            ring.Logic.DamageCharacter(ring.Logic.Battle.Characters[index], damage, true, true, true, ring.Me);

        var root = ring.Play(target: ring.Logic.Battle.Characters[4]).Root!;
        Assert.Equal(test.Hit, string.Concat(root.GetSubChangesOfType<DestroyChange>(false).Select(change => ring.Logic.Battle.FindCharacter(change.TargetId)!.Data.Id)));
    }

    /// <summary>C's bar is the fuller one whenever both are ready, but chance says who begins.</summary>
    [Fact]
    public void The_friend_whose_turn_is_next_is_the_one_that_players_see()
    {
        var first = new HashSet<string>();
        for (var seed = 0; seed < 10; seed++)
        {
            var ability = new AbilityData { TargetConditions = [new ConditionAlly(), new ConditionSelf { IsSelf = false }], TargetFilters = [new FilterSortByTurn(), new FilterFirst()], Effects = [new Pointer()] };
            using var ring = new Ring([[Ring.Fighter("A", a => a.Cards = [Ring.Card("A-1", ability)], speed: 200), Ring.Fighter("B"), Ring.Fighter("C", speed: 103)]], [[Ring.Fighter("D")]], seed);
            var seen = ring.Opening;
            for (var turn = 0; turn < 8; turn++)
            {
                var (isMine, strip) = (ring.Active == ring.Me, seen.Root!.GetSubChangesOfType<TurnsChange>(true).Last().Turns!);
                seen = ring.Play();
                if (!isMine) continue;
                var next = strip.First(one => one.PlayerId == ring.Me.Owner.Id && one.CharacterId != ring.Me.Id).CharacterId;
                Assert.Equal(next, seen.Root!.GetSubChangesOfType<DestroyChange>(true).Single().TargetId);
                first.Add(ring.Logic.Battle.FindCharacter(next)!.Data.Id);
            }
        }

        Assert.Equal(2, first.Count);
    }

    /// <summary>"A B C" hold a card against "D E": it tells on whom it can be let go, and for whom of its own side it is.</summary>
    [Fact]
    public void A_card_in_the_hand_tells_whom_it_is_for_and_isnt_played()
    {
        var weakest = new AbilityData { TargetConditions = [new ConditionAlly(), new ConditionAlive()], TargetFilters = [new FilterSortByHP(), new FilterFirst()], Statuses = [new StatusShield { Value = 9 }] };
        var self = new AbilityData { TargetConditions = [new ConditionSelf()], Effects = [new EffectDamage { Value = 10 }, new EffectAnger { Value = 5 }] };
        using var ring = new Ring([[Ring.Fighter("A", a => a.Cards = [Ring.Card("wool", weakest), Ring.Card("blow", Ring.Strike(100), self)], speed: 200), Ring.Fighter("B"), Ring.Fighter("C")]], [[Ring.Fighter("D"), Ring.Fighter("E")]]);
        ring.Logic.DamageCharacter(ring.Logic.Battle.Characters[2], 100, true, true, true, ring.Foe);
        Assert.Equal((" on C", "DE on A Damage"), (Ask(0), Ask(1)));
        ring.Give(ring.Logic.Battle.Characters[4], new StatusTaunt());
        Assert.Equal("E on A Damage", Ask(1));
        Assert.Equal((0, ring.Me, 1), (ring.Logic.Battle.ActionNo, ring.Active, ring.Me.Cards[0].CurrentMana));

        string Ask(int card)
        {
            var root = Assert.IsType<SelectCardChange>(ring.Logic.SelectCard(new SelectCardDTO(ring.Me.Owner.Id, ring.Me.Id, ring.Me.Cards[card].Id, Preview: true)).Root);
            return $"{string.Concat(root.PossibleTargets!.Select(Name))} on {string.Join(' ', root.GetSubChangesOfType<PreviewChange>(true).Select(one => $"{Name(one.Target)} {one.Effect}".Trim()))}";
        }

        string Name(CharacterId id) => ring.Logic.Battle.FindCharacter(id)!.Data.Id;
    }

    [Fact]
    public void Random_targets_are_different_ones_of_those_that_fit()
    {
        var picked = new HashSet<string>();
        for (var seed = 0; seed < 30; seed++)
        {
            var ability = new AbilityData { TargetConditions = [new ConditionAlly { IsAlly = false }], TargetFilters = [new FilterRandom { Amount = 2 }], Effects = [new Pointer()] };
            using var ring = new Ring([[Ring.Fighter("A", a => a.Cards = [Ring.Card("A-1", ability)], speed: 200)]], [[Ring.Fighter("D"), Ring.Fighter("E"), Ring.Fighter("F")]], seed);
            var hit = ring.Play().Root!.GetSubChangesOfType<DestroyChange>(false).Select(change => change.TargetId).ToList();
            Assert.Equal(2, hit.Distinct().Count());
            picked.Add(string.Join(" ", hit));
        }

        Assert.Equal(6, picked.Count);
    }

    [Fact]
    public void An_anger_card_needs_a_full_bell_and_empties_it()
    {
        using var ring = Ring.Duel(me =>
        {
            me.Cards = [Ring.Card("ring", Ring.Strike(100)), Ring.Card("talk", Ring.Strike(1), new AbilityData { TargetConditions = [new ConditionSelf()], Effects = [new EffectAnger { Value = 70 }] })];
            me.Cards[0].TriggerConditions = [new ConditionAnger()];
        });
        Assert.Equal("AngerTriggerError", Assert.IsType<MessageChange>(ring.Play(0).Root).Message);
        // A turn gives 50 at most, and the bell holds no more than 100.
        foreach (var anger in new[] { 50, 100, 100 })
        {
            while (ring.Active != ring.Me) ring.Play();
            ring.Play(1);
            Assert.Equal(anger, ring.Me.Owner.Anger);
        }

        while (ring.Active != ring.Me) ring.Play();
        Assert.Equal(0, ring.Play(0).Root!.GetSubChangesOfType<AngerChange>(false).Single().Anger);
    }

    private sealed class Pointer : EffectData
    {
        public override EffectType Type => EffectType.Damage;

        public override Change DoEffect(BattleLogic logic, BattleCharacter caster, Card? card, BattleCharacter target) =>
            new DestroyChange { TargetId = target.Id };
    }
}
