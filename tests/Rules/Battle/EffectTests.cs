/*
 * Proves each kind of effect by playing one card in a small battle and comparing health, statuses,
 * turns or the tree of changes afterwards. Each_kind_does_what_it_says takes a kind from the enum
 * and looks up its proof in a table; the proof calls Play, which builds the ring, runs an optional
 * preparation, plays the card and hands the resulting root to the checks. Two further tests cover
 * previews, which must leave health and the random state untouched, and a revival that luck
 * refuses.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>What each kind of effect does when a card brings it to an opponent.</summary>
public sealed class EffectTests
{
    /// <summary>
    /// Both fighters start with 1000 health. Heal counts in percent: a hit of 500, then 30 percent
    /// of 1000, gives 800. Drain takes its share of the damage dealt: 1000 less 200, plus 50
    /// percent of 100, gives 850. Resurrect sets plain health, and 60 anger ends as 50. Flipping
    /// turns HealBlock into DeathProof and Evade into Bleeding, in that order.
    /// </summary>
    private static readonly Dictionary<EffectType, Action> _proofs = new()
    {
        [EffectType.Damage] = () => Play([new EffectDamage { Value = 150 }], (ring, _) => Assert.Equal(850, ring.Foe.HP)),
        [EffectType.Heal] = () => Play([new EffectHeal { Value = 30 }], (ring, _) => Assert.Equal(800, ring.Foe.HP), ring => Hit(ring.Foe, 500, ring)),
        [EffectType.Resurrect] = () => Play([new EffectResurrect { Value = 300 }], Resurrected, ring => Hit(ring.Foe, 1000, ring), isFallen: true),
        [EffectType.Anger] = () => Play([new EffectAnger { Value = 60 }], (ring, _) => Assert.Equal(50, ring.Foe.Owner.Anger)),
        [EffectType.Summon] = () => Play([new EffectSummon { Character = new CharacterPointerData { Character = new CharacterDynamicData { Id = "Foe" } } }], Summoned),
        [EffectType.GenerateAbilityEnergy] = () => Play(
            [new EffectGenerateAbilityEnergy { Value = 1, Scope = StatusScope.Card2 }],
            (_, root) => Assert.Equal([0, 1], root.GetSubChangesOfType<UpdateManaChange>(false).Single().CardsMana!)),
        [EffectType.UpdateSpeed] = () => Play([new EffectUpdateSpeed { Value = 70 }], (ring, _) => Assert.Equal(ring.Foe, ring.Active)),
        [EffectType.ClearStatus] = () => Play([new EffectClearStatus { StatusTypes = [StatusType.HealBlock] }], (ring, _) => Holds(ring.Foe, StatusType.Evade), GiveTwo),
        [EffectType.StealStatus] = () => Play([new EffectStealStatus { Selection = StatusSelection.Positive }], Stolen, GiveTwo),
        [EffectType.RandomStatus] = () => Play([new EffectRandomStatus { Statuses = [new StatusHealBlock()] }], (ring, _) => Holds(ring.Foe, StatusType.HealBlock)),
        [EffectType.Drain] = () => Play(
            [new EffectDamage { Value = 100 }, new EffectDrain { Value = 50 }], (ring, _) => Assert.Equal(850, ring.Me.HP), ring => Hit(ring.Me, 200, ring)),
        [EffectType.FlipStatuses] = () => Play([new EffectFlipStatuses()], (ring, _) => Holds(ring.Foe, StatusType.DeathProof, StatusType.Bleeding), GiveTwo),
    };

    /// <summary>
    /// Taken from the enum itself, so a new kind without an entry in _proofs fails with a
    /// KeyNotFoundException.
    /// </summary>
    public static TheoryData<EffectType> Kinds => new(Enum.GetValues<EffectType>());

    [Theory, MemberData(nameof(Kinds))]
    public void Each_kind_does_what_it_says(EffectType type) => _proofs[type]();

    [Fact]
    public void A_preview_tells_what_would_happen_and_nothing_does()
    {
        using var ring = Ring.Duel(me => me.BaseStats.Accuracy = me.BaseStats.CritChance = 50);
        Hit(ring.Foe, 500, ring);
        // With accuracy and critical chance at 50 the outcome of a real blow is open; this state,
        // compared at the end, shows that a preview draws no random numbers.
        var seed = ring.Logic.Random.SaveState();
        (EffectData Effect, int? Value)[] cases =
        [
            (new EffectDamage { Value = 150 }, 150), (new EffectHeal { Value = 30 }, 300), (new EffectHeal { Value = 700, Mode = HealMode.Fixed }, 500),
            (new EffectResurrect { Value = 300 }, null), (new EffectAnger { Value = 50 }, null),
        ];
        // Foe has lost 500 of 1000: 30 percent heals 300, while a fixed 700 is cut to the missing
        // 500. Null means that there is nothing to foretell for that effect; the sacrifice below
        // gives 0 instead.
        foreach (var (effect, value) in cases) Assert.Equal(value, effect.Preview(ring.Me, ring.Me.Cards[0], ring.Foe)?.Value);
        ring.Give(ring.Foe, new StatusSacrifice());
        Assert.Equal(0, cases[0].Effect.Preview(ring.Me, ring.Me.Cards[0], ring.Foe)!.Value);
        Assert.Equal(500, ring.Foe.HP);
        Assert.Equal(seed, ring.Logic.Random.SaveState());
    }

    [Fact]
    public void Whom_luck_does_not_revive_is_told_to_stay_down()
    {
        var revival = Ring.Card("Me-1", new AbilityData { TargetConditions = [new ConditionAlly(), new ConditionLastDeadInTeam()], Effects = [new EffectResurrect { Value = 300 }] });
        // The chance belongs to the ability chain; when it fails, the effect gives way to a
        // message aimed at the one who would have risen.
        revival.Levels[0].AbilityChains[0].Chance = Ring.Never;
        using var ring = new Ring([[Ring.Fighter("Me", me => me.Cards = [revival], speed: 200), Ring.Fighter("Friend")]], [[Ring.Fighter("Foe")]]);
        var friend = ring.Me.Owner.Characters[1];
        Hit(friend, 1000, ring);
        var message = ring.Play().Root!.GetSubChangesOfType<MessageChange>(false).Single();
        Assert.Equal(("StaysDownToast", friend.Id), (message.Message, message.TargetId));
        Assert.True(friend.IsDead());
    }

    /// <summary>I play one card with the effects on the first of two opponents.</summary>
    private static void Play(EffectData[] effects, Action<Ring, Change> prove, Action<Ring>? prepare = null, bool isFallen = false)
    {
        var ability = new AbilityData { TargetConditions = isFallen ? [new ConditionAlive { IsAlive = false }] : [new ConditionCardSelectedTarget()], Effects = effects };
        // Speed 200 lets Me act first. Other keeps Foe's side alive when the resurrection proof
        // strikes Foe down, and Foe's second card is the one that the energy proof charges.
        using var ring = new Ring(
            [[Ring.Fighter("Me", me => me.Cards = [Ring.Card("Me-1", ability)], speed: 200)]],
            [[Ring.Fighter("Foe", foe => foe.Cards = [Ring.Card("Foe-1", Ring.Strike(0)), Ring.Card("Foe-2", Ring.Strike(0))]), Ring.Fighter("Other")]]);
        prepare?.Invoke(ring);
        prove(ring, ring.Play().Root!);
    }

    private static void Resurrected(Ring ring, Change root)
    {
        Assert.Equal(300, ring.Foe.HP);
        Assert.Empty(ring.Logic.Battle.DeadCharacters);
        Assert.False(ring.Foe.Owner.IsSlotEmpty(ring.Foe.SlotId));
        // Having health again is not enough: he must also be back in the order of turns.
        Assert.Contains(ring.Foe.Id, root.GetSubChangesOfType<TurnsChange>(true).Single().Turns!.Select(turn => turn.CharacterId));
    }

    private static void Summoned(Ring ring, Change root)
    {
        // The wanted place is taken, so the helper gets the first free one.
        var helper = ring.Me.Owner.Characters[^1];
        Assert.Equal(("Foe", 2), (helper.Data.Id, helper.SlotId));
        Assert.Same(helper, ring.Logic.Battle.FindCharacter(root.GetSubChangesOfType<CreateCharacterChange>(false).Single().Characters![0].CharacterId));
    }

    private static void Stolen(Ring ring, Change root)
    {
        Holds(ring.Foe, StatusType.HealBlock);
        Holds(ring.Me, StatusType.Evade);
    }

    /// <summary>
    /// Compares the whole list in order, so an extra status or another order fails too.
    /// </summary>
    private static void Holds(BattleCharacter character, params StatusType[] types) =>
        Assert.Equal(types, character.Statuses.Select(status => status.Data.Type));

    private static void Hit(BattleCharacter target, int damage, Ring ring) => ring.Logic.DamageCharacter(target, damage, true, true, true, ring.Me);

    /// <summary>
    /// One unfavourable and one favourable status, so a proof can show that the right one is taken
    /// and the other left.
    /// </summary>
    private static void GiveTwo(Ring ring)
    {
        ring.Give(ring.Foe, new StatusHealBlock { TurnCount = 9 });
        ring.Give(ring.Foe, new StatusEvade());
    }
}
