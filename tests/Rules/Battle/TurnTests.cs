using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Battle.Policies;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>How turns pass, waves enter and battles end, also where nobody can act.</summary>
public sealed class TurnTests
{
    /// <summary>What the player reads on a card is what happens when he plays it.</summary>
    [Theory]
    [InlineData(0, null)]
    [InlineData(60, null)]
    [InlineData(60, typeof(StatusMinorDeflect))]
    [InlineData(60, typeof(StatusEvade))]
    public void A_card_foretells_its_damage_and_whether_it_can_be_had(int armor, Type? defence)
    {
        using var ring = Ring.Duel(
            me => (me.Cards[0].UsagePolicies, me.Cards[0].Levels[0].AbilityChains[0].Abilities) = ([new MaxUsagePerMatchPolicy { Scope = CardPolicyScope.All, MaxUses = 1 }], [Ring.Strike(130), Ring.Strike(70)]),
            foe => foe.BaseStats.Armor = armor);
        var card = ring.Me.Cards[0].Id;
        ring.Give(ring.Foe, new StatusDefenseDown());
        if (defence is not null) ring.Give(ring.Foe, (StatusData)Activator.CreateInstance(defence)!);
        var before = ring.Logic.GetCardSnapshot(card)!;
        ring.Play();
        Assert.Equal(new CardSnapshot(IsLocked: false, IsUsedUp: false, 1000 - ring.Foe.HP), before);
        ring.Give(ring.Me, new StatusLockCard());
        Assert.True(ring.Logic.GetCardSnapshot(card) is { IsLocked: true, IsUsedUp: true });
    }

    /// <summary>Whom a card strikes besides depends on the aim; he reads that, too, and whoever has fallen isn't counted.</summary>
    [Fact]
    public void A_card_foretells_whom_it_strikes_besides()
    {
        using var ring = new Ring([[Ring.Fighter("Me", static me => me.Cards[0].Levels[0].AbilityChains[0].Abilities =
        [
            Ring.Strike(100),
            new AbilityData
            {
                TargetConditions = [new ConditionAlly { IsAlly = false }, new ConditionAlive(), new ConditionCardSelectedTarget { IsSelectedTarget = false }],
                TargetFilters = [new FilterFirst { Amount = 1 }], Effects = [new EffectDamage { Value = 60 }],
            },
        ], speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other"), Ring.Fighter("Last")]]);
        var foes = ring.Logic.Battle.Players[1].Characters;
        var card = ring.Me.Cards[0].Id;
        Assert.Equal([new SideBlow(foes[0].Id, 60)], ring.Logic.Foretell(card, foes[2].Id)!.Beside!);
        ring.Logic.DamageCharacter(foes[0], 1000, true, true, true, ring.Me);
        var foretold = ring.Logic.Foretell(card, foes[2].Id)!;
        Assert.Equal([new SideBlow(foes[1].Id, 60)], foretold.Beside!);
        ring.Play(target: foes[2]);
        Assert.Equal([0, 1000 - foretold.Beside![0].Damage, 1000 - foretold.Damage], foes.Select(static foe => foe.HP));
    }

    /// <summary>The chance that he reads beside it is the share of battles in which it comes true.</summary>
    [Theory]
    [InlineData(1000, 0, null, StatusType.None)]
    [InlineData(150, 0, null, StatusType.None)]
    [InlineData(210, 60, null, StatusType.None)]
    [InlineData(150, 0, typeof(StatusDeathProof), StatusType.None)]
    [InlineData(150, 0, typeof(StatusMinorDeflect), StatusType.None)]
    [InlineData(1000, 0, typeof(StatusCounterAttack), StatusType.CounterAttack)]
    [InlineData(150, 0, typeof(StatusSacrifice), StatusType.Sacrifice)]
    [InlineData(1000, 0, typeof(StatusConfused), StatusType.None)]
    [InlineData(150, 0, typeof(StatusStun), StatusType.None)]
    public void A_card_foretells_how_likely_it_does_that(int health, int crits, Type? defence, StatusType hindrance)
    {
        const int Battles = 400;
        var (came, chance) = (0, 0);
        for (var seed = 0; seed < Battles; seed++)
        {
            var (first, isConfused) = (Ring.Strike(100), defence == typeof(StatusConfused));
            // The card itself stuns him before it strikes.
            if (defence == typeof(StatusStun)) first.Statuses = [new StatusStun { TurnCount = 1 }];
            using var ring = new Ring(
                [[Ring.Fighter("Me", me => (me.BaseStats.CritChance, me.BaseStats.Accuracy, me.Cards[0].Levels[0].AbilityChains[0].Abilities) = (crits, 95, [first, Ring.Strike(100)]), speed: 200)]],
                [[Ring.Fighter("Foe", foe => (foe.BaseStats.Health, foe.BaseStats.DodgeChance, foe.BaseStats.BlockChance) = (health, 20, 40)), .. isConfused ? [Ring.Fighter("Other")] : Array.Empty<CharacterData>()]], seed);
            if (defence is not null && first.Statuses.Length == 0) ring.Give(isConfused ? ring.Me : ring.Foe, (StatusData)Activator.CreateInstance(defence)!);
            var forecast = ring.Logic.Foretell(ring.Me.Cards[0].Id, ring.Foe.Id)!;
            Assert.Equal(hindrance, forecast.Hindrance);
            chance = forecast.Chance;
            ring.Play();
            if (forecast.Damage >= health ? ring.Foe.IsDead() : health - ring.Foe.HP >= Math.Max(1, forecast.Damage / 2)) came++;
        }
        Assert.InRange(chance - came * 100 / Battles, -5, 5);
    }

    /// <summary>Two blows at somebody who strikes back as often as he has an answer ready.</summary>
    [Theory]
    [InlineData(1, 100, 0)]
    [InlineData(1, 101, 0)]
    [InlineData(2, 200, 0)]
    [InlineData(2, 201, 0)]
    [InlineData(2, 200, 1)]
    [InlineData(3, 201, 0)]
    public void A_card_foretells_whether_its_owner_falls_by_the_answer(int answers, int health, int shield)
    {
        using var ring = Ring.Duel(me => (me.BaseStats.Health, me.Cards[0].Levels[0].AbilityChains[0].Abilities) = (health, [Ring.Strike(50), Ring.Strike(50)]));
        ring.Give(ring.Foe, new StatusCounterAttack(), answers);
        if (shield > 0) ring.Give(ring.Me, new StatusShield(), shield);
        var (card, aim) = (ring.Me.Cards[0].Id, ring.Foe.Id);
        var foretold = (ring.Logic.GetCardSnapshot(card)!.IsDeadly, ring.Logic.Foretell(card, aim)!.IsDeadly);
        var me = ring.Me;
        ring.Play();
        Assert.Equal((me.IsDead(), me.IsDead()), foretold);
    }

    /// <summary>A card that also strikes whoever plays it says how hard, and whether he falls by it.</summary>
    [Theory]
    [InlineData(151)]
    [InlineData(150)]
    public void A_card_foretells_what_it_costs_its_owner(int health)
    {
        using var ring = Ring.Duel(me => (me.BaseStats.Health, me.Cards[0].Levels[0].AbilityChains[0].Abilities) =
            (health, [Ring.Strike(50), new AbilityData { TargetConditions = [new ConditionSelf()], Effects = [new EffectDamage { Value = 150 }] }]));
        var (card, aim, me) = (ring.Me.Cards[0].Id, ring.Foe.Id, ring.Me);
        var (seen, foretold) = (ring.Logic.GetCardSnapshot(card)!, ring.Logic.Foretell(card, aim)!);
        ring.Play();
        Assert.Equal((150, me.IsDead(), 150, me.IsDead()), (seen.Cost, seen.IsDeadly, foretold.Cost, foretold.IsDeadly));
    }

    /// <summary>Whoever waits for a friend reads how likely he stands up, and nothing of it while all stand.</summary>
    [Fact]
    public void A_card_foretells_how_likely_somebody_stands_up()
    {
        using var ring = new Ring([[Ring.Fighter("Me", static me => me.Cards[0].Levels[0].AbilityChains[0] = new AbilityChainData
        {
            Chance = 30, Abilities = [new AbilityData { TargetConditions = [new ConditionAlly(), new ConditionLastDeadInTeam()], Effects = [new EffectResurrect { Value = 60 }] }],
        }, speed: 200), Ring.Fighter("Friend")]], [[Ring.Fighter("Foe")]]);
        var card = ring.Me.Cards[0].Id;
        var before = ring.Logic.GetCardSnapshot(card)!.Revival;
        ring.Logic.DamageCharacter(ring.Logic.Battle.Players[0].Characters[1], 1000, true, true, true, ring.Foe);
        Assert.Equal((0, 30), (before, ring.Logic.GetCardSnapshot(card)!.Revival));
    }

    [Fact]
    public void Speed_decides_how_often_somebody_acts_and_the_turns_foreseen_come()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 120)]], [[Ring.Fighter("Foe", Tough)]]);
        ring.Me.Owner.SetAutoPlay(true);
        var acted = new Dictionary<BattleCharacter, int> { [ring.Me] = 0, [ring.Foe] = 0 };
        long[] foreseen = [];
        for (var turn = 0; turn < 110; turn++)
        {
            acted[ring.Active]++;
            var turns = ring.Play().Root!.GetSubChangesOfType<TurnsChange>(true).Single().Turns!;
            Assert.Equal(9, turns.Length);
            if (foreseen.Length > 0) Assert.Equal(foreseen[1..], turns[..^1].Select(next => next.TurnId));
            foreseen = [.. turns.Select(next => next.TurnId)];
        }

        Assert.Equal((60, 50), (acted[ring.Me], acted[ring.Foe]));

        static void Tough(CharacterData foe) => (foe.BaseStats.Health, foe.Cards) = (1_000_000, [Ring.Card("Foe-1", Ring.Strike(0))]);
    }

    [Fact]
    public void Who_begins_has_no_better_luck_with_his_first_blow()
    {
        var blows = Enumerable.Range(1, 400).Select(static seed =>
        {
            using var ring = new Ring([[Ring.Fighter("Me", Lucky)]], [[Ring.Fighter("Foe", Lucky)]], seed);
            var isMine = ring.Active == ring.Me;
            ring.Play();
            return (IsMine: isMine, IsCritical: Math.Min(ring.Me.HP, ring.Foe.HP) < 900);
        }).ToLookup(static blow => blow.IsMine, static blow => blow.IsCritical ? 1 : 0);
        Assert.InRange(blows[true].Average(), 0.4, 0.6);
        Assert.InRange(blows[false].Average(), 0.4, 0.6);

        static void Lucky(CharacterData fighter) => fighter.BaseStats.CritChance = 50;
    }

    [Fact]
    public void Mana_grows_by_one_a_turn_and_is_spent_whole()
    {
        using var ring = Ring.Duel(me =>
        {
            me.Cards = [Ring.Card("one", Ring.Strike(0)), Ring.Card("three", Ring.Strike(0))];
            (me.Cards[1].Levels[0].RequiredMana, me.Cards[1].Levels[0].StartMana) = (3, 2);
            me.BaseStats.Speed = 900;
        });
        Assert.Equal([1, 2], ring.Me.GetCardsMana());
        ring.Play();
        Assert.Equal([1, 3], ring.Me.GetCardsMana());
        ring.Play(1);
        Assert.Equal([1, 1], ring.Me.GetCardsMana());
    }

    [Fact]
    public void Bleeding_to_death_as_ones_turn_begins_loses_it()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe", speed: 190), Ring.Fighter("Other", speed: 180)]]);
        ring.Logic.DamageCharacter(ring.Foe, 980, true, true, true, ring.Me);
        ring.Give(ring.Foe, new StatusBleeding { TurnCount = 5 }, caster: ring.Me);
        var turn = ring.Play(target: ring.Logic.Battle.Characters[2]).Root!.GetSubChangesOfType<SwitchTurnChange>(true).Single();
        Assert.Equal("Other", ring.Active.Data.Id);
        Assert.Single(turn.GetSubChangesOfType<DestroyChange>(true));
    }

    [Fact]
    public void The_next_wave_enters_when_the_first_is_down_even_by_bleeding()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe", speed: 190)], [Ring.Fighter("Second"), Ring.Fighter("Third")]]);
        ring.Logic.DamageCharacter(ring.Foe, 880, true, true, true, ring.Me);
        ring.Give(ring.Foe, new StatusBleeding { TurnCount = 5 }, caster: ring.Me);

        var result = ring.Play();

        Assert.False(result.IsFinished);
        Assert.Equal(2, result.Root!.GetSubChangesOfType<CreateCharacterChange>(true).Single().Characters!.Count);
        // Whoever acts next aims at somebody who stands.
        Assert.Equal("Second", ring.Me.Owner.TargetedCharacter!.Data.Id);
        // He has the place of the fallen one, and is now the first of his side.
        Assert.Equal("Second", ring.Foe.Owner.GetFirstCharacter()!.Data.Id);
        Assert.Equal(ring.Me, ring.Active);
    }

    [Theory]
    [InlineData(1000, 1000, "great")]
    [InlineData(500, 1000, "help")]
    [InlineData(1000, 100, "small")]
    public void Whoever_plays_for_a_person_throws_no_card_away(int myHealth, int foesHealth, string expected)
    {
        var great = Ring.Card("great", Ring.Strike(300));
        great.Levels[0].RequiredMana = great.Levels[0].StartMana = 2;
        var help = new AbilityData { TargetConditions = [new ConditionSelf()], Effects = [new EffectHeal { Mode = HealMode.Fixed, Value = 300 }] };
        using var ring = Ring.Duel(me => me.Cards = [Ring.Card("small", Ring.Strike(100)), great, Ring.Card("help", help)]);
        // The last card was the foe's, and aimed at me.
        while (ring.Active != ring.Foe) ring.Play();
        ring.Play();
        ring.Logic.SetAutoPlay(ring.Me.Owner.Id, true);
        ring.Me.Heal(myHealth - ring.Me.HP);
        ring.Foe.Heal(foesHealth - ring.Foe.HP);
        var chosen = new BotPolicy().Choose(new SimulatedTurn(ring.Logic, new GameLog(), new Cowbell.Rules.Core.Random(0)));
        Assert.Equal(expected, ring.Logic.Battle.FindCard(chosen!.Value)!.Data.Id);
    }

    [Fact]
    public void A_turn_that_nobody_can_use_is_paid_and_passes_on()
    {
        // My only card can't reach whoever locked my aim; but he taunts, so I may aim at nobody else.
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe", speed: 190), Ring.Fighter("Other", speed: 20)]]);
        ring.Give(ring.Foe, new StatusTaunt { TurnCount = 9 });
        ring.Give(ring.Me, new StatusLockTarget(), caster: ring.Foe);
        ring.Logic.SetAutoPlay(ring.Me.Owner.Id, true);
        var passed = ring.Logic.EndUnplayableBotTurn(ring.Me.Owner.Id, ring.Me.Id)!;
        Assert.Equal(ring.Foe, ring.Active);

        var next = ring.Play().Root!.GetSubChangesOfType<SwitchTurnChange>(true).ToList();
        Assert.Equal([ring.Me.Id, ring.Foe.Id], next.Select(turn => turn.TurnCharacterId));
        Assert.Equal("TurnWaste", Assert.IsType<MessageChange>(next[1].Parent).Message);
        Assert.Equal(ring.Foe, ring.Active);
        Assert.False(passed.IsFinished);
    }

    [Fact]
    public void A_battle_in_which_nobody_can_ever_act_says_so()
    {
        using var ring = Ring.Duel(foe: foe => foe.Cards[0].UsagePolicies = [new MaxUsagePerMatchPolicy { Scope = CardPolicyScope.All }]);
        ring.Give(ring.Me, new StatusLockCard { TurnCount = 1_000_000 });
        ring.Logic.SetAutoPlay(ring.Me.Owner.Id, true);
        Assert.Throws<BattleStalledException>(() => ring.Logic.EndUnplayableBotTurn(ring.Me.Owner.Id, ring.Me.Id));
    }

    [Fact]
    public void Delayed_blows_come_at_their_turn_and_hit_whom_the_card_was_aimed_at()
    {
        var later = Ring.Strike(100);
        later.ExecutionData = new DelayedExecution { DelayTurn = 2 };
        using var ring = new Ring([[Ring.Fighter("Me", me => me.Cards = [Ring.Card("later", later)], speed: 200)]], [[Ring.Fighter("Foe", speed: 190), Ring.Fighter("Other", speed: 180)]]);
        ring.Play();
        Assert.Equal(1000, ring.Foe.HP);
        // The foe aims at me now; the blow must not follow his eyes.
        var root = ring.Play().Root!;
        Assert.Equal((900, 900), (ring.Foe.HP, ring.Me.HP));
        Assert.Single(root.GetSubChangesOfType<DelayedPlayCardChange>(true));
    }

    [Fact]
    public void More_speed_that_fills_no_bar_is_not_forgotten()
    {
        var hurry = new AbilityData { TargetConditions = [new ConditionSelf()], Effects = [new EffectUpdateSpeed { Value = 30 }] };
        using var ring = Ring.Duel(me => me.Cards = [Ring.Card("hurry", hurry)]);
        var bar = ring.Me.Speed;
        ring.Play();
        // Without the help I would need five steps for the next turn; with it, four.
        Assert.Equal(ring.Me, ring.Active);
        Assert.Equal(bar - 1000 + 300 + 4 * 200, ring.Me.Speed);
    }

    [Fact]
    public void Whoever_falls_before_his_turn_takes_no_speed_from_those_ready_with_him()
    {
        using var ring = new Ring([[Ring.Fighter("A"), Ring.Fighter("B")]], [[Ring.Fighter("C"), Ring.Fighter("D")]]);
        while (ring.Logic.Battle.TurnCharacters[0].SpeedUpdates is null) ring.Play();
        ring.Logic.DamageCharacter(ring.Logic.Battle.TurnCharacters[0].Character, 1000, true, true, true, ring.Me);
        ring.Play();
        Assert.True(ring.Active.Speed >= BattleCharacter.FullSpeedBar, $"{ring.Active.Data.Id} acts with a bar of {ring.Active.Speed}.");
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(1, 2)]
    [InlineData(2, 1)]
    public void A_winner_gets_three_stars_less_his_losses(int losses, int stars)
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200), Ring.Fighter("B"), Ring.Fighter("C")]], [[Ring.Fighter("Foe", foe => foe.BaseStats.Health = 50)]]);
        for (var i = 1; i <= losses; i++) ring.Logic.DamageCharacter(ring.Logic.Battle.Characters[i], 1000, true, true, true, ring.Foe);
        var result = ring.Play();
        Assert.Equal((true, 1, stars), (result.IsFinished, result.WinnerPlayerId.Id, result.StarCount));
    }

    [Fact]
    public void Both_sides_down_at_once_is_a_draw()
    {
        var both = new AbilityData { Effects = [new EffectDamage { Value = 2000 }] };
        using var ring = Ring.Duel(me => me.Cards = [Ring.Card("boom", both)]);
        var result = ring.Play();
        Assert.Equal((true, -1, 0), (result.IsFinished, result.WinnerPlayerId.Id, result.StarCount));
    }

    public static TheoryData<string, string, CardPolicyData> Policies => new()
    {
        { "twice a match", "yynnnnn", new MaxUsagePerMatchPolicy { Scope = CardPolicyScope.All, MaxUses = 2 } },
        { "every third turn, counted from the latest use", "ynnynny", new TurnCooldownPolicy { Scope = CardPolicyScope.Player, Amount = 3 } },
        { "after two other cards", "ynnynny", new CardCooldownPolicy { Scope = CardPolicyScope.All, Amount = 2 } },
        { "only for the computer", "yyyyyyy", new MaxUsagePerMatchPolicy { Scope = CardPolicyScope.AI } },
    };

    [Theory, MemberData(nameof(Policies))]
    public void Policies_hold_a_card_back(string name, string allowed, CardPolicyData policy)
    {
        Assert.NotEmpty(name);
        using var ring = Ring.Duel(me =>
        {
            me.Cards = [Ring.Card("free", Ring.Strike(0)), Ring.Card("held", Ring.Strike(0))];
            me.Cards[1].UsagePolicies = [policy];
            me.BaseStats.Speed = 100_000;
        });
        var seen = "";
        while (seen.Length < allowed.Length)
        {
            var isAllowed = ring.Me.Cards[1].IsPlayable(ring.Logic);
            seen += isAllowed ? 'y' : 'n';
            ring.Play(isAllowed ? 1 : 0);
        }

        Assert.Equal(allowed, seen);
    }
}
