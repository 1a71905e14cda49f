/*
 * Proves each kind of status by a small battle of its own, and checks how statuses merge, wear off
 * and are resisted. A table leads from the kind to its proof, and one theory runs them all. Simple
 * kinds share helpers that return a number, such as what a hit takes or how fast the holder is,
 * while kinds that need several turns or fighters have a method to themselves. Every battle is a
 * new Ring, so no proof depends on another.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>What each kind of status does to a battle.</summary>
public sealed class StatusTests
{
    /// <summary>
    /// Nothing is played until an entry is called. The numbers start from 100 damage, focus and
    /// speed: an attack power of 40 gives 140 and leaves focus at 100, while OffenseUp raises both
    /// to 150. A shield of 70 lets 30 of 100 through, and death-proof keeps one hit point against
    /// 5000, so 999 are lost.
    /// </summary>
    private static readonly Dictionary<StatusType, Action> _proofs = new()
    {
        [StatusType.Shield] = () => Assert.Equal(30, Hurt(new StatusShield { Value = 70 })),
        [StatusType.Evade] = () => Assert.Equal(0, Hurt(new StatusEvade())),
        [StatusType.Deflect] = () => Assert.Equal(0, Hurt(new StatusDeflect())),
        [StatusType.MinorDeflect] = () => Assert.Equal(50, Hurt(new StatusMinorDeflect())),
        [StatusType.DeathProof] = () => Assert.Equal(999, Hurt(new StatusDeathProof(), damage: 5000)),
        [StatusType.DefenseUp] = () => Assert.Equal(50, Struck(new StatusDefenseUp())),
        [StatusType.DefenseDown] = () => Assert.Equal(150, Struck(new StatusDefenseDown())),
        [StatusType.MinorDefenseUp] = () => Assert.Equal(75, Struck(new StatusMinorDefenseUp())),
        [StatusType.MinorDefenseDown] = () => Assert.Equal(125, Struck(new StatusMinorDefenseDown())),
        [StatusType.AttackPower] = () => Assert.Equal((140, 100), Power(new StatusAttackPower { Value = 40 })),
        [StatusType.SteppedAttackPower] = () => Assert.Equal((120, 100), Power(Stepped(), Stepped())),
        [StatusType.OffenseUp] = () => Assert.Equal((150, 150), Power(new StatusOffenseUp())),
        [StatusType.OffenseDown] = () => Assert.Equal((50, 50), Power(new StatusOffenseDown())),
        [StatusType.MinorOffenseUp] = () => Assert.Equal((125, 125), Power(new StatusMinorOffenseUp())),
        [StatusType.MinorOffenseDown] = () => Assert.Equal((75, 75), Power(new StatusMinorOffenseDown())),
        [StatusType.ExtraFocus] = () => Assert.Equal((100, 130), Power(new StatusExtraFocus { Value = 30 })),
        [StatusType.SteppedDamagePower] = SteppedDamagePower,
        [StatusType.Confused] = Confused,
        [StatusType.Sacrifice] = Sacrifice,
        [StatusType.LockCard] = LockCard,
        [StatusType.LockTarget] = LockTarget,
        [StatusType.LockPreviousTurnCards] = LockPreviousTurnCards,
        [StatusType.CounterAttack] = () => Assert.Equal(100, Struck(new StatusCounterAttack(), andI: 900)),
        [StatusType.Bleeding] = () => Assert.Equal(-45, Ticked(new StatusBleeding())),
        [StatusType.MinorBleeding] = () => Assert.Equal(-22, Ticked(new StatusMinorBleeding())),
        [StatusType.Regeneration] = () => Assert.Equal(100, Ticked(new StatusRegeneration())),
        [StatusType.MinorRegeneration] = () => Assert.Equal(50, Ticked(new StatusMinorRegeneration())),
        [StatusType.Trap] = Trap,
        [StatusType.Shock] = Shock,
        [StatusType.Taunt] = Taunt,
        [StatusType.Assist] = Assist_,
        [StatusType.Stun] = Stun,
        [StatusType.HealBlock] = HealBlock,
        [StatusType.SpeedUp] = () => Assert.Equal(150, Speed(new StatusSpeedUp())),
        [StatusType.SpeedDown] = () => Assert.Equal(50, Speed(new StatusSpeedDown())),
        [StatusType.Stealth] = Stealth,
        [StatusType.Immunity] = () => Protects(new StatusImmunity(), refused: new StatusStun(), taken: new StatusSpeedUp()),
        [StatusType.Disrupted] = () => Protects(new StatusDisrupted(), refused: new StatusSpeedUp(), taken: new StatusStun()),
    };

    /// <summary>
    /// Taken from the enum and not from the table: a new kind without a proof becomes a test that
    /// fails with a missing key instead of being passed over.
    /// </summary>
    public static TheoryData<StatusType> Kinds => new(Enum.GetValues<StatusType>().Where(type => type != StatusType.None));

    [Theory, MemberData(nameof(Kinds))]
    public void Each_kind_does_what_it_says(StatusType type) => _proofs[type]();

    [Fact]
    public void Charges_add_up_to_the_limit_of_the_one_that_stays_the_later_end_stands_and_bleedings_lie_side_by_side()
    {
        using var ring = Ring.Duel();
        for (var i = 0; i < 5; i++) ring.Give(ring.Foe, new StatusEvade());
        ring.Give(ring.Foe, new StatusEvade { MaxStacks = 2 });
        ring.Give(ring.Foe, new StatusStun { TurnCount = 2 });
        ring.Give(ring.Foe, new StatusStun { TurnCount = 3 });
        ring.Give(ring.Foe, new StatusBleeding());
        ring.Give(ring.Foe, new StatusBleeding());
        ring.Give(ring.Foe, new StatusShield { Value = 50, TurnCount = 1 });
        ring.Give(ring.Foe, new StatusShield { Value = 40, TurnCount = 9 });
        // Evade stops at 3 charges after five, and a later one with a limit of 2 doesn't lower
        // that. The turns of the stuns add up, 2 + 3 = 5. The shield keeps the greater value, 50,
        // and the longer time, 9. The bleedings stay two entries.
        Assert.Equal(
            ["Evade 3/1", "Stun 0/5", "Bleeding 45/1", "Bleeding 45/1", "Shield 50/9"],
            ring.Foe.Statuses.Select(status => $"{status.Data.Type} {status.Value}/{status.RemainTurn}"));
    }

    [Fact]
    public void A_lock_that_wears_off_frees_no_card_that_another_still_holds()
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, new StatusLockCard { Scope = StatusScope.Card1, TurnCount = 1 });
        ring.Give(ring.Foe, new StatusLockCard { TurnCount = 2 });
        // After the first end of turn the lock on Card1 is gone but the other still holds the
        // card, so no change may be told. After the second, the fighter's one card is freed, which
        // gives exactly one.
        Assert.Empty(Expire().SelectMany(change => change.GetSubChangesOfType<LockCardChange>(true)));
        Assert.Single(Expire().SelectMany(change => change.GetSubChangesOfType<LockCardChange>(true)));

        List<Change> Expire()
        {
            var changes = new List<Change>();
            // Lets a turn end for the statuses alone, without a card being played; the changes are
            // collected in the list passed in.
            ring.Foe.RemoveTemporaryStatus(false, StatusExpiryTiming.TurnEnd, changes);
            return changes;
        }
    }

    [Theory]
    [InlineData(51, true)]
    [InlineData(50, false)]
    public void A_negative_status_needs_more_focus_than_the_other_has_resistance(int focus, bool lands)
    {
        using var ring = Ring.Duel(me => me.BaseStats.Focus = focus);
        var change = ring.Logic.PlayAbilityStatus(ring.Me, ring.Me.Cards[0], new StatusStun(), ring.Foe);
        // Equal is not enough: 51 against 50 lands and 50 against 50 is resisted. A resisted
        // status isn't null but a message that names the status, so the kind of change tells the
        // two apart.
        Assert.Equal(lands, change is StatusChange);
        Assert.Equal(lands, ring.Foe.HasStatus(StatusType.Stun));
        Assert.Equal(lands ? [] : ["ResistToast", "Stun"], change is MessageChange message ? [message.Message, message.Value] : Array.Empty<string>());
    }

    /// <summary>
    /// Each further charge moves one step on: two of them reach the second step, 20, and 100 damage
    /// becomes 120.
    /// </summary>
    private static StatusSteppedAttackPower Stepped() => new() { AttackPowerSteps = [10, 20, 30] };

    /// <summary>What a bare hit takes from somebody with the status.</summary>
    private static int Hurt(StatusData status, int damage = 100)
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, status);
        // Goes past cards and accuracy, and ignores none of the defences.
        ring.Logic.DamageCharacter(ring.Foe, damage, false, false, false, ring.Me);
        return 1000 - ring.Foe.HP;
    }

    /// <summary>What a card takes from somebody with the status.</summary>
    private static int Struck(StatusData status, int andI = 1000)
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, status);
        // Takes the whole way of a card, unlike Hurt. The striker's hit points are checked too, so
        // a status that harms him unexpectedly is noticed; for a counter strike andI is 900.
        ring.Play();
        Assert.Equal(andI, ring.Me.HP);
        return 1000 - ring.Foe.HP;
    }

    private static (int Damage, int Focus) Power(params StatusData[] statuses)
    {
        using var ring = Ring.Duel();
        foreach (var status in statuses) ring.Give(ring.Me, status);
        // Read straight from the fighter without a blow, with damage asked for the first card.
        return (ring.Me.GetDamage(StatusScope.Card1), ring.Me.GetFocus());
    }

    private static int Speed(StatusData status)
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, status);
        return ring.Foe.GetSpeed();
    }

    /// <summary>What one turn of anybody does to a wounded holder.</summary>
    private static int Ticked(StatusData status)
    {
        // The second enemy is there to take the card, so the holder's hit points move only by his
        // status.
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]]);
        // Brings the holder to 500, which leaves room to heal. Bleeding then ends at 455 and
        // returns -45, regeneration at 600 and returns 100.
        ring.Logic.DamageCharacter(ring.Foe, 500, false, false, false, ring.Me);
        ring.Give(ring.Foe, status);
        ring.Play(target: ring.Logic.Battle.Players[1].Characters[1]);
        return ring.Foe.HP - 500;
    }

    private static void Protects(StatusData protection, StatusData refused, StatusData taken)
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Foe, protection);
        // Focus 100 beats resistance 50, so resistance plays no part. A null is the refusal by the
        // protection itself; a resisted status would have given a message.
        Assert.Null(ring.Logic.PlayAbilityStatus(ring.Me, ring.Me.Cards[0], refused, ring.Foe));
        Assert.NotNull(ring.Logic.PlayAbilityStatus(ring.Me, ring.Me.Cards[0], taken, ring.Foe));
    }

    private static void SteppedDamagePower()
    {
        using var ring = Ring.Duel();
        // Laid on the foe but cast by me. The second charge reaches the step of 60, so the strike
        // takes 160 and leaves 840.
        for (var i = 0; i < 2; i++) ring.Give(ring.Foe, new StatusSteppedDamagePower { Scope = StatusScope.Card1, DamagePowerSteps = [0, 60] }, caster: ring.Me);
        ring.Play();
        Assert.Equal(840, ring.Foe.HP);
    }

    private static void Confused()
    {
        var hit = new HashSet<string>();
        for (var seed = 0; seed < 20; seed++)
        {
            using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]], seed);
            ring.Give(ring.Me, new StatusConfused());
            ring.Play();
            Assert.Equal(2, ring.Logic.Battle.Players[1].Characters.Count);
            // Single demands that exactly one enemy was hit in each battle; the set then shows
            // that over 20 seeds both were.
            hit.Add(ring.Logic.Battle.Players[1].Characters.Single(foe => foe.HP < 1000).Data.Id);
        }

        Assert.Equal(2, hit.Count);

        // Where somebody has fallen he strikes the air, and that is told.
        var missed = Enumerable.Range(0, 20).Count(static seed =>
        {
            using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]], seed);
            // Ignores all defences and takes all 1000 hit points, so the second enemy has surely
            // fallen before the confused strike.
            ring.Logic.DamageCharacter(ring.Logic.Battle.Players[1].Characters[1], 1000, true, true, true, ring.Me);
            ring.Give(ring.Me, new StatusConfused());
            var root = ring.Play().Root!;
            // Ties the message to the outcome: it must be there when the foe is untouched and
            // absent when he was hit.
            Assert.Equal(ring.Foe.HP == 1000 ? ["MissToast"] : [], Ring.Messages(root).Where(static message => message == "MissToast"));
            return ring.Foe.HP == 1000;
        });
        // Both outcomes must turn up among the 20 seeds; 0 or 20 would mean that chance had no
        // say.
        Assert.InRange(missed, 1, 19);

        // Who strikes everybody can't miss while all stand, and whoever strikes one hits him half the time; once somebody has fallen so does the other.
        using var wide = new Ring([[Ring.Fighter("Me", static me => me.Cards =
            [
                Ring.Card("All", new AbilityData { TargetConditions = [new ConditionAlly { IsAlly = false }, new ConditionAlive()], Effects = [new EffectDamage { Value = 50 }] }),
                Ring.Card("One", Ring.Strike(100)),
            ], speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]]);
        wide.Give(wide.Me, new StatusConfused());
        // The pairs are damage and chance in percent. A null from the logic becomes (0, 0), which
        // matches none of the expected pairs.
        Assert.Equal([(50, 100), (100, 50)], wide.Me.Cards.Select(Foretell));
        wide.Logic.DamageCharacter(wide.Logic.Battle.Players[1].Characters[1], 1000, true, true, true, wide.Me);
        Assert.Equal((50, 50), Foretell(wide.Me.Cards[0]));

        (int, int) Foretell(Card card) => wide.Logic.Foretell(card, wide.Foe) is { } blow ? (blow.Damage, blow.Chance) : default;
    }

    private static void Sacrifice()
    {
        // Speed 300 against 100 gives me both turns before anybody else can strike.
        using var ring = new Ring([[Ring.Fighter("Me", speed: 300)]], [[Ring.Fighter("Foe"), Ring.Fighter("Hero")]]);
        // Disposable makes it serve once: the first blow leaves the foe at 1000 though he wasn't
        // protected himself, and the second takes 100 from him.
        ring.Give(ring.Logic.Battle.Players[1].Characters[1], new StatusSacrifice { Disposable = true });
        ring.Play();
        Assert.Equal(1000, ring.Foe.HP);
        ring.Play();
        Assert.Equal(900, ring.Foe.HP);
    }

    private static void LockCard()
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Me, new StatusLockCard { Scope = StatusScope.Card1 });
        // A refused card doesn't throw; the message stands at the root, where a played card would
        // have its change.
        Assert.Equal("CardIsLockedError", Assert.IsType<MessageChange>(ring.Play().Root).Message);
    }

    private static void LockTarget()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]]);
        // The caster matters here: it is the foe who can't be aimed at while another enemy stands.
        // Once that other has fallen, the same aim is accepted, or there would be nobody left to
        // strike.
        ring.Give(ring.Me, new StatusLockTarget(), caster: ring.Foe);
        Assert.Equal("TargetConditionNotMetError", Assert.IsType<MessageChange>(ring.Play(target: ring.Foe).Root).Message);
        ring.Logic.DamageCharacter(ring.Logic.Battle.Players[1].Characters[1], 1000, false, false, false, ring.Me);
        Assert.IsType<PlayCardChange>(ring.Play(target: ring.Foe).Root);
    }

    private static void LockPreviousTurnCards()
    {
        // With 190 against 200 the foe acts right after my first card. The slower default could
        // leave me a second turn, and the checks of Active would fail.
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe", speed: 190)]]);
        Assert.Equal(ring.Me, ring.Active);
        ring.Play();
        Assert.Equal(ring.Foe, ring.Active);
        var change = ring.Logic.PlayAbilityStatus(ring.Foe, ring.Foe.Cards[0], new StatusLockPreviousTurnCards(), ring.Foe)!;
        Assert.Equal(ring.Me.Cards[0].Id, Assert.Single(change.GetSubChangesOfType<LockCardChange>(true)).CardId);
        Assert.True(ring.Me.HasStatus(StatusType.LockCard, StatusScope.Card1));
    }

    /// <summary>Laid by one, it works while he lies there himself, and only once.</summary>
    private static void Trap()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 300)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]]);
        ring.Give(ring.Foe, new StatusTrap { Value = 80, MarkCardCount = 1 });
        // The layer of the trap is killed before any card is played, so the damage that follows
        // comes from a trap whose owner lies on the ground.
        ring.Logic.DamageCharacter(ring.Foe, 1000, false, false, false, ring.Me);
        ring.Play();
        ring.Play();
        // Two cards are played but 80 is lost once; a trap that went off at both would leave 840.
        Assert.Equal(920, ring.Me.HP);
    }

    private static void Shock()
    {
        using var ring = Ring.Duel();
        ring.Give(ring.Me, new StatusShock { Scope = StatusScope.Card1, ManaIncrease = 2 });
        // The card's cost of 1 rises by 2. At the start there is only 1 mana, so playing it is
        // refused.
        Assert.Equal(3, ring.Me.Cards[0].GetRequiredMana());
        Assert.Equal("NotEnoughManaError", Assert.IsType<MessageChange>(ring.Play().Root).Message);
    }

    private static void Taunt()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200)]], [[Ring.Fighter("Foe"), Ring.Fighter("Loud")]]);
        var loud = ring.Logic.Battle.Players[1].Characters[1];
        ring.Give(loud, new StatusTaunt());
        // A side has room for one taunt: with Loud already holding it, the foe gets none and the
        // answer is null.
        Assert.Null(ring.Logic.PlayAbilityStatus(ring.Foe, null, new StatusTaunt(), ring.Foe));
        Assert.Equal([(true, false), (true, true)], ring.Logic.Battle.Players[1].Characters.Select(ring.Logic.DescribeAim));
        ring.Play(target: ring.Foe);
        // The aim was set on the foe, but the strike of 100 lands on the one who taunts.
        Assert.Equal((1000, 900), (ring.Foe.HP, loud.HP));
    }

    private static void Assist_()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 200), Ring.Fighter("Friend")]], [[Ring.Fighter("Foe")]]);
        ring.Give(ring.Logic.Battle.Characters[1], new StatusAssist());
        ring.Play();
        // My strike and the friend's take 100 each. His status is used up by helping once.
        Assert.Equal(800, ring.Foe.HP);
        Assert.Empty(ring.Logic.Battle.Characters[1].Statuses);
    }

    private static void Stun()
    {
        // At 190 the foe would be next after my card, so the turn coming back to me can be put
        // down to the stun.
        using var ring = Ring.Duel(foe: foe => foe.BaseStats.Speed = 190);
        ring.Give(ring.Foe, new StatusStun());
        // Single shows that passing over the stunned is part of one switch of turns, which holds
        // his message and already names me as next. The stun is spent by it, so after my second
        // card he gets his turn.
        var turn = ring.Play().Root!.GetSubChangesOfType<SwitchTurnChange>(true).Single();
        Assert.Equal(ring.Me.Id, turn.TurnCharacterId);
        Assert.Contains("StunToast", Ring.Messages(turn));
        Assert.Empty(ring.Foe.Statuses);
        ring.Play();
        Assert.Equal(ring.Foe, ring.Active);
    }

    private static void HealBlock()
    {
        using var ring = Ring.Duel();
        // Wounds him first, so that there is something to heal: without the block, 50 would bring
        // him from 900 to 950.
        ring.Logic.DamageCharacter(ring.Foe, 100, false, false, false, ring.Me);
        ring.Give(ring.Foe, new StatusHealBlock());
        Assert.Equal("HealBlockToast", Assert.IsType<MessageChange>(ring.Logic.HealCharacter(ring.Foe, 50)).Message);
        Assert.Equal(900, ring.Foe.HP);
    }

    private static void Stealth()
    {
        using var ring = new Ring([[Ring.Fighter("Me", speed: 300)]], [[Ring.Fighter("Foe"), Ring.Fighter("Other")]]);
        ring.Give(ring.Foe, new StatusStealth { TurnCount = 5 });
        var aim = ring.Logic.SelectTarget(new(ring.Me.Owner.Id, ring.Me.Id, ring.Foe.Id));
        Assert.Equal("StealthToast", Assert.IsType<MessageChange>(aim.Root).Message);
        Assert.Equal((false, false), ring.Logic.DescribeAim(ring.Foe));
        // Now every enemy is hidden, and the same aim that was refused above is accepted: stealth
        // protects only while somebody else can be aimed at.
        ring.Give(ring.Logic.Battle.Players[1].Characters[1], new StatusStealth());
        Assert.IsType<SelectTargetChange>(ring.Logic.SelectTarget(new(ring.Me.Owner.Id, ring.Me.Id, ring.Foe.Id)).Root);
    }
}
