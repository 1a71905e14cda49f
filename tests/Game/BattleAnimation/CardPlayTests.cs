/*
 * Plays whole cards and hand-made changes on a battle without a window and checks what a spectator
 * sees and when: blows, marks, heads, poses and bodies. Each test makes a Board, which joins a
 * Headless host with a CardTrial and collects the errors of the stage. Do enters the stage to
 * start or read something, and Advance alone lets time pass, so a test alternates between the two.
 * Changes come from the trial or are built as trees, in which a consequence hangs below its cause,
 * and go to View.PlayChange. Loops with a fixed number of steps keep a stuck card from blocking
 * the run.
 */
using System.Collections.Concurrent;
using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Core;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Checks;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Game.Tests.BattleAnimation;

public sealed class CardPlayTests
{
    /// <summary>Every card of every animal, at two speeds, with nobody, one or three on the other side: all is shown, and nobody gets stuck.</summary>
    [Theory]
    [InlineData(1, 3)]
    [InlineData(3, 3)]
    [InlineData(1, 1)]
    [InlineData(3, 1)]
    [InlineData(1, 0)]
    [InlineData(3, 0)]
    public void Every_card_is_played_to_its_end(int speed, int foes)
    {
        // The animals are played in parallel, so problems go into a concurrent queue. That also
        // lets one run name all of them instead of stopping at the first.
        var problems = new ConcurrentQueue<string>();
        Parallel.ForEach(GalleryStage.Content.Catalogue.Characters.Characters, animal =>
        {
            // Each animal has a board of its own; only the content is shared between the threads.
            using var board = new Board(animal.Id, speed, foes);
            for (var card = 0; card < 3; card++)
            {
                var change = board.Do(trial => trial.MakePlay(card));
                var played = board.Do(trial => trial.View.PlayChange(change));
                // At most 80 steps of 0.1, which are 8 seconds for the host and, at triple speed,
                // 24 for the battle. The message below multiplies for that reason.
                for (var moment = 0; moment < 80 && !played.IsCompleted; moment++) board.Advance(0.1);
                // Both are asked, because the task could end although some change deep in the tree
                // was never shown.
                if (!played.IsCompleted || !change.IsCompletedRecursive(out _)) problems.Enqueue($"{animal.Id}-{card + 1} isn't over after {8 * speed} seconds");
            }
            foreach (var error in board.Errors) problems.Enqueue($"{animal.Id}: {error.Message}");
        });
        Assert.Empty(problems);
    }

    /// <summary>A blow hurts when it lands, neither at the tap nor after the turn; what flies has to get there first.</summary>
    [Theory]
    [InlineData("Onagar", 0, 0.54)]
    [InlineData("Fox", 2, 0.76)]
    [InlineData("Ovis", 0, 1.12)]
    [InlineData("Wolf", 0, 0.57)]
    [InlineData("Sumo", 0, 1.5)]
    public void Damage_appears_at_the_blow(string animal, int card, double blow)
    {
        using var board = new Board(animal, 1, 3);
        var hurt = board.Do(trial => trial.Target!);
        board.Do(trial => trial.Play(card)).Go();
        // Looks 0.04 seconds before the blow and 0.06 after it. For Onagar with 0.54 that means
        // unhurt at 0.50 and hurt at 0.60, so a motion whose timing changes needs a new number
        // here.
        board.Advance(blow - 0.04);
        Assert.Equal(400, hurt.Hud.HP);
        board.Advance(0.1);
        Assert.True(hurt.Hud.HP < 400);
    }

    /// <summary>Everybody whom a card is for is marked until it reaches him, and all others but its owner stand in the shade. The corner opposite to whoever plays tells whom it hits, and shows his friends only beside them. From both sides.</summary>
    [Theory]
    [InlineData("Onagar", 0, "", "2")]
    [InlineData("Cow", 2, "", "1 2 3")]
    [InlineData("Dog", 2, "1 2 3", "")]
    [InlineData("Calf", 1, "1", "")]
    [InlineData("Ibis", 1, "", "")]
    [InlineData("Goat", 1, "2", "2")]
    public void One_sees_whom_a_card_is_for(string animal, int card, string helped, string hit)
    {
        foreach (var speed in new[] { 1, 3 })
        {
            using var board = new Board(animal, speed, 3);
            var (view, caster) = board.Do(static trial => (trial.View, trial.Caster));
            var played = board.Do(trial => trial.Play(card));
            // Divided by the speed, so that the same moment of the battle is looked at both times:
            // a thirtieth of a second at triple speed is again a tenth.
            board.Advance(0.1 / speed);
            Assert.Equal((helped, hit), (Slots(static one => one.IsHelped, isOwn: true), Slots(static one => one.IsInDanger, isOwn: false)));
            // Being aside is compared in both directions: whoever is neither caster nor marked
            // must stand in the shade, and whoever is one of them must not.
            Assert.All(view.Characters, one => Assert.Equal(one != caster && !one.IsHelped && !one.IsInDanger, one.IsAside));
            // Picks the corner on the other side from the caster. Triple speed also puts him on
            // the right, so both corners get their turn.
            var corner = view.UIController.Object.All<CharacterPanel>().Single(one => one.Opponent == caster.Slot.IsPlayerSlot);
            var heads = corner.Object.All<HeadItem>().Count(static head => head.Active);
            // Who helps one and hits another has both named there.
            var meant = (hit.Length > 0 ? $"{helped} {hit}" : hit).Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (hit.Length == 0) Assert.False(corner.Object.Active);
            else Assert.Equal((meant.Length > 1 ? meant.Length : 0, false), (heads, corner.GetCharacter()!.OwnerId == caster.OwnerId));

            for (var moment = 0; moment < 80 && !played.IsCompleted; moment++) board.Advance(0.1);
            Assert.DoesNotContain(view.Characters, static one => one.IsHelped || one.IsInDanger);
            // His numbers still stand there.
            Assert.False(caster.IsAside);

            // The comparison reads from left to right: whether the owner is the caster's is
            // compared with isOwn. Sorted places joined by blanks give strings such as "1 2 3" to
            // match the cases.
            string Slots(Predicate<GameplayCharacter> isMarked, bool isOwn) =>
                string.Join(' ', view.Characters.Where(one => isMarked(one) && one.OwnerId == caster.OwnerId == isOwn).Select(static one => one.Slot.Id).Order());
        }
    }

    /// <summary>Of three blows one fells somebody, or all go wide: at each one's head stands what became of him, and never a bare nought.</summary>
    [Theory]
    [InlineData(false, "80 skull80 80")]
    [InlineData(true, "Evade Evade Evade")]
    public void Heads_tell_what_became_of_each(bool isDodged, string expected)
    {
        using var board = new Board("Onagar", 1, 3);
        board.Do(trial =>
        {
            trial.IsDodged = isDodged;
            // With 10 health left the target falls to a blow that takes 80, while his neighbours
            // with 400 survive it. Only his head may get the skull.
            trial.Target!.Hud.SetHP(10);
            return trial.Play(1, damage: 20);
        }).Go();
        board.Advance(3);
        // Sorted by place, so the expected text reads from place 1 to 3; the skull in the middle
        // belongs to the target in place 2.
        var heads = board.Do(static trial => trial.View.UIController.Object.All<HeadItem>().Where(static head => head.Active).OrderBy(static head => head.Character!.Slot.Id).ToArray());
        Assert.Equal(expected, string.Join(' ', heads.Select(static head => Sign(head) + Number(head))));

        // Gives the last part of the picture's address, or nothing while the sign is hidden.
        // Together with the number this makes "skull80" or a bare "80".
        static string Sign(HeadItem head) => head.Object.All<Image>().Single(static image => image.Object.Name == "_imgFate") is { Active: true } sign ? sign.Art!.Value.Address.Split('/')[^1] : "";
        static string Number(HeadItem head) => head.Object.All<Label>().Single() is { Active: true } number ? number.Text : "";
    }

    /// <summary>The lullaby slows all of them, and sends one to sleep.</summary>
    [Fact]
    public void Only_who_sleeps_wears_a_nightcap()
    {
        using var board = new Board("Kuala", 1, 3);
        board.Do(static trial => trial.Play(2)).Go();
        var caps = 0;
        for (var moment = 0; moment < 30; moment++)
        {
            board.Advance(0.1);
            // Keeps the highest number of caps worn at one moment, as the cap may appear at any
            // step. One is expected although the card reaches all three.
            caps = Math.Max(caps, board.Do(static trial => trial.View.SlotController.Object.Children.Count(static thing => thing.Name == "worn")));
        }
        Assert.Equal(1, caps);
    }

    /// <summary>
    /// Who answers the first of three blows does so when whoever struck is at home again: one sees who acts, and whom he hits. Only if the last one fells him he
    /// answers before it, and the other one waits for the end of that. What that one said is over by then.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_strikes_back_has_a_moment_of_his_own(bool falls)
    {
        using var board = new Board("Catayoon", 1, 1);
        var (view, caster, other) = board.Do(static trial => (trial.View, trial.Caster, trial.Target!));
        var played = board.Do(trial =>
        {
            var card = new PlayCardChange { CasterId = caster.CharacterId, CardId = caster.CardIds[1], TargetId = other.CharacterId };
            // Three blows of 50 leave 250 of 400. If he is to fall, the last takes 300, so that 50
            // + 50 + 300 uses up his health exactly.
            for (var blow = 0; blow < 3; blow++) card.Add(new DamageChange { TargetId = other.CharacterId, Damage = falls && blow == 2 ? 300 : 50 });
            if (falls) card.SubChanges[2].Add(new DestroyChange { TargetId = other.CharacterId });
            var (answer, answered) = (new CounterAttackChange { CasterId = other.CharacterId }, new PlayCardChange { CasterId = other.CharacterId, CardId = other.CardIds[0], TargetId = caster.CharacterId });
            answered.Add(new DamageChange { TargetId = caster.CharacterId, Damage = 70 });
            answer.Add(answered);
            // The answer hangs below the first blow, where the rules put it. When it is shown is
            // up to the view, and that is what the test checks.
            card.SubChanges[0].Add(answer);
            // The words would last 30 seconds, far beyond the 10 that the loop allows. If he is
            // silent during the answer, he was interrupted and didn't just finish.
            caster.ShowTimedBattleDialog(new CharacterDialogData { Messages = ["Campaign1_Level6_Before2"], DialogDuration = 30 });
            Assert.True(caster.Speaks);
            return view.PlayChange(card);
        });
        var (health, seen) = (other.Hud.HP, false);
        for (var moment = 0; moment < 200 && !played.IsCompleted; moment++)
        {
            board.Advance(0.05);
            // Only the steps in which the other one acts are checked; seen makes sure afterwards
            // that there were any.
            if (!other.Acts) continue;
            seen = true;
            Assert.False(caster.Speaks);
            // Normally all three blows have landed and the caster is back home: 250 health and no
            // way left. If the last one fells, only the first has landed and he is still away: 350
            // health and some way to go.
            Assert.Equal((falls, health - (falls ? 50 : 150)), (caster.Figure.Actor.Way > 0, other.Hud.HP));
        }
        // The answer costs the caster 70 in both cases, even when it comes from somebody who falls
        // right afterwards.
        Assert.Equal((true, true, health - (falls ? 400 : 150), 400 - 70), (seen, played.IsCompleted, other.Hud.HP, caster.Hud.HP));
        Assert.Same(caster, view.UIController.GetPlayerCharacter());
        Assert.Empty(board.Errors);
    }

    /// <summary>Whoever is stuck is given up after a while; whoever has only been stopped by the player isn't.</summary>
    [Fact]
    public void A_card_goes_on_where_the_player_stopped_the_battle()
    {
        using var board = new Board("Onagar", 1, 1);
        var hurt = board.Do(trial => trial.Target!);
        board.Do(trial => trial.Play(0)).Go();
        // The blow of this card lands at about 0.54 seconds, so the pause catches it on its way.
        board.Advance(0.3);
        var pause = board.Do(trial => trial.View.Pause());
        // Thirty seconds without progress, longer than a card normally takes. The blow must
        // neither land nor be given up meanwhile.
        board.Advance(30);
        Assert.Equal(400, hurt.Hud.HP);
        board.Do(_ =>
        {
            pause.Dispose();
            return true;
        });
        board.Advance(1);
        Assert.True(hurt.Hud.HP < 400);
        Assert.Empty(board.Errors);
    }

    [Fact]
    public void Who_falls_lies_there_and_who_is_called_back_stands()
    {
        using var board = new Board("Onagar", 1, 1);
        var fallen = board.Do(trial => trial.View.Characters.First(one => one.OwnerId != trial.Caster.OwnerId));
        board.Do(trial => trial.Play(0, damage: 120)).Go();
        board.Advance(1.5);
        Assert.True(fallen.IsDead && fallen.Object.Shown);
        // However long the turn takes.
        board.Advance(4);
        Assert.True(fallen.Object.Shown);
        // The body stays until Vanish is called; neither the end of the card nor the passing of
        // time takes it away.
        board.Do(_ =>
        {
            fallen.Vanish(0.1);
            return true;
        });
        board.Advance(0.5);
        Assert.False(fallen.Object.Shown);
        board.Do(trial => trial.View.PlayChange(new ResurrectChange { TargetId = fallen.CharacterId, HP = 90 })).Go();
        board.Advance(2);
        // The blow took 480 of 400, and the bar keeps the 80 below zero. The 90 of the return are
        // added to that, which leaves 10.
        Assert.Equal((false, true, 90 + 400 - 480), (fallen.IsDead, fallen.Object.Shown, fallen.Hud.HP));
        Assert.Equal(AnimationType.Idle, fallen.AnimationController.CurrentState);
        Assert.Empty(board.Errors);
    }

    [Fact]
    public void Who_is_brought_back_is_seen_from_the_beginning_of_the_card()
    {
        using var board = new Board("Goat", 1, 3);
        var fallen = board.Do(trial => trial.View.Characters.Last(one => one.OwnerId == trial.Caster.OwnerId));
        board.Do(_ =>
        {
            // Lays him down by hand, without a card: no health, the dead state, and the body gone
            // from sight, as after an earlier turn.
            fallen.Hud.SetHP(0);
            fallen.SetDeadState(true);
            fallen.Vanish(0.1);
            return true;
        });
        board.Advance(0.5);
        Assert.False(fallen.Object.Shown);
        board.Do(trial =>
        {
            var card = new PlayCardChange { CasterId = trial.Caster.CharacterId, CardId = trial.Caster.CardIds[2], TargetId = fallen.CharacterId };
            card.Add(new ResurrectChange { TargetId = fallen.CharacterId, HP = 90 });
            card.Add(new HealChange { TargetId = fallen.CharacterId, Heal = 110 });
            return trial.View.PlayChange(card);
        }).Go();
        board.Advance(0.4);
        // He is dead and visible at once: the body is back before the change that raises him has
        // its turn.
        Assert.Equal((true, true), (fallen.IsDead, fallen.Object.Shown));
        for (var moment = 0; moment < 30 && fallen.IsDead; moment++) board.Advance(0.1);
        board.Advance(0.3);
        // He has his bars at once, and one number for all that he got.
        Assert.Equal((1f, true, true), board.Do(_ => (fallen.Bars.Object.Opacity, fallen.Hud.FindWord("+200") is not null, fallen.Hud.FindWord(DynamicTexts.GetText("RisenToast")) is not null)));
        board.Advance(3);
        Assert.Equal((false, true, 1f), (fallen.IsDead, fallen.Object.Shown, fallen.Figure.Object.Opacity));
        Assert.Empty(board.Errors);
    }

    /// <summary>One potion for a friend and an opponent: when the blow lands one still reads what the friend got, and only the others are pale.</summary>
    [Fact]
    public void Who_was_strengthened_is_no_bystander_of_the_blow()
    {
        using var board = new Board("Goat", 1, 3);
        // Made apart from playing it, so that the friend can be found in its only direct
        // StatusChange.
        var potion = board.Do(static trial => trial.MakePlay(1));
        var (friend, struck) = board.Do(trial => (trial.View.GetCharacter(potion.SubChanges.OfType<StatusChange>().Single().TargetId)!, trial.Target!));
        board.Do(trial => trial.View.PlayChange(potion)).Go();
        for (var moment = 0; moment < 50 && struck.Hud.HP == 400; moment++) board.Advance(0.04);
        board.Advance(0.2);
        // No filter means full colour. The friend keeps his while the last foe, who was not
        // struck, has been made pale.
        Assert.Equal((true, false), board.Do(trial => (friend.Figure.Actor.Filter is null, trial.View.Characters.Last(one => one.OwnerId != friend.OwnerId && one != struck).Figure.Actor.Filter is null)));
    }

    /// <summary>Three blows for three: whoever has had his makes room, but not towards somebody who looks on, and until the next blow lands one still looks at him.</summary>
    [Fact]
    public void Who_was_hit_does_not_look_as_if_he_attacked()
    {
        using var board = new Board("Onagar", 1, 3);
        var apart = board.Do(Gap);
        board.Do(trial => trial.Play(1)).Go();
        var mostHurt = 0;
        for (var moment = 0; moment < 50; moment++)
        {
            board.Advance(0.04);
            // Measured at each step against the distance before the card, so even a short step
            // towards the onlookers is noticed. A tenth is allowed for small movements.
            Assert.True(board.Do(Gap) > 0.9f * apart);
            var hurt = board.Do(static trial => trial.View.Characters.FindAll(static one => one.Hud.HP < 400));
            // Holds only between the first and the second blow, when exactly one has been hurt; he
            // must not turn pale yet.
            if (hurt.Count == 1) Assert.Null(hurt[0].Figure.Actor.Filter);
            mostHurt = Math.Max(mostHurt, hurt.Count);
        }
        Assert.Equal(3, mostHurt);
        Assert.Empty(board.Errors);

        // The smallest distance between any foe and any friend other than the caster. He is left
        // out because he walks up to the foes himself and would spoil the measure.
        static float Gap(CardTrial trial)
        {
            var (friends, foes) = (trial.View.Characters.FindAll(one => one.OwnerId == trial.Caster.OwnerId && one != trial.Caster), trial.View.Characters.FindAll(one => one.OwnerId != trial.Caster.OwnerId));
            return friends.Min(friend => foes.Min(foe => Vector2.Distance(FeetOf(friend), FeetOf(foe))));
        }

        // The character's position is relative to his slot, so it is scaled with the slot before
        // the slot's own position is added. Only then can two slots of different size be compared.
        static Vector2 FeetOf(GameplayCharacter one) => one.Slot.Object.Position + one.Object.Position * one.Slot.Object.Scale.Y;
    }

    /// <summary>Behind the last of five there is no room.</summary>
    [Theory]
    [InlineData("Sumo", 1)]
    [InlineData("Ovis", 1)]
    [InlineData("Musashi", 0)]
    public void Nobody_leaves_the_picture_to_strike(string animal, int card)
    {
        // The board starts without foes, so the newcomer in slot 5 is the only one that can be
        // struck.
        using var board = new Board(animal, 1, 0);
        var last = board.Do(_ => new CreateCharacterData { CharacterId = new CharacterId(99), SlotId = 5, HP = 400, DynamicData = new CharacterDynamicData("Dog", userInteracted: true) });
        board.Do(trial => trial.View.PlayChange(new CreateCharacterChange { OwnerId = new PlayerId(2), Characters = [last] })).Go();
        board.Advance(2);
        var (feet, hurt) = (new List<float>(), 0);
        board.Do(trial => trial.Play(card)).Go();
        for (var moment = 0; moment < 40; moment++)
        {
            board.Advance(0.05);
            // The feet are known within the figure and have to be brought to the screen before
            // they are compared with its width.
            feet.Add(board.Do(trial => Vector2.Transform(trial.Caster.Figure.Actor.Here.Feet, trial.Caster.Figure.Object.ToScreen).X));
            hurt = board.Do(trial => trial.View.Characters.Count(static one => one.Hud.HP < 400));
        }
        // The screen is 1920 wide, and even at his farthest the caster's feet stay at least 100
        // from its right edge.
        Assert.InRange(feet.Max(), 0, 1920 - 100);
        Assert.Equal(1, hurt);
        Assert.Empty(board.Errors);
    }

    /// <summary>Somebody was thrown back by nothing, for the rules let traps go off whose owner has fallen.</summary>
    [Fact]
    public void What_somebody_has_laid_outlives_him()
    {
        using var board = new Board("Ibis", 1, 3);
        board.Do(static trial => trial.Play(1)).Go();
        board.Advance(4);
        var (owner, struck) = board.Do(static trial => (trial.Caster, trial.View.Characters.First(one => one.OwnerId != trial.Caster.OwnerId)));
        board.Do(trial => trial.View.PlayChange(new DestroyChange { TargetId = owner.CharacterId })).Go();
        board.Advance(3);
        // Takes the body away by hand, so that the owner is out of sight when his trap goes off;
        // all three traps must still be there.
        board.Do(_ => { owner.Vanish(0.1, isNow: true); return true; });
        board.Advance(1);
        Assert.Equal((false, 3), (owner.Object.Shown, CountTraps()));

        var card = new PlayCardChange { CasterId = struck.CharacterId, CardId = struck.CardIds[0], TargetId = struck.CharacterId };
        // The trap names its fallen owner as the one concerned, while the damage below it goes to
        // whoever stepped in.
        var trap = new StatusChange(owner.CharacterId, StatusType.Trap);
        card.Add(trap);
        trap.Add(new DamageChange { TargetId = struck.CharacterId, Damage = 20 });
        var health = struck.Hud.HP;
        board.Do(trial => trial.View.PlayChange(card)).Go();
        for (var moment = 0; moment < 80 && struck.Hud.HP == health; moment++) board.Advance(0.1);
        // The 20 are lost and one of three traps is used up; the other two stay.
        Assert.Equal((health - 20, 2), (struck.Hud.HP, CountTraps()));
        Assert.All(board.Do(static trial => trial.View.Characters), one => Assert.Equal(one != struck, one.IsAside));
        Assert.Empty(board.Errors);

        int CountTraps() => board.Do(static trial => trial.View.SlotController.Object.Children.Count(thing => thing.Get<Prop>() is { Art: "places/objects/weapon-mine" }));
    }

    /// <summary>In a long turn a body lies there until somebody else needs its place, and he may come while it still falls.</summary>
    [Fact]
    public void Whoever_comes_gets_the_place_of_the_fallen()
    {
        using var board = new Board("Onagar", 1, 1);
        var fallen = board.Do(trial => trial.View.Characters.First(one => one.OwnerId != trial.Caster.OwnerId));
        board.Do(trial => trial.Play(0, damage: 120)).Go();
        // Stops at the step in which his health is gone. He isn't dead yet then, as the next line
        // makes sure, so the newcomer really arrives during the fall.
        for (var moment = 0; moment < 40 && fallen.Hud.HP > 0; moment++) board.Advance(0.05);
        Assert.False(fallen.IsDead);
        // Takes the slot of the fallen, which forces the view to clear it while his body is still
        // in use.
        var newcomer = board.Do(_ => new CreateCharacterData { CharacterId = new CharacterId(99), SlotId = fallen.Slot.Id, HP = 400, DynamicData = new CharacterDynamicData("Dog", userInteracted: true) });
        board.Do(trial => trial.View.PlayChange(new CreateCharacterChange { OwnerId = fallen.OwnerId, Characters = [newcomer] })).Go();
        board.Advance(5);
        // The fall was finished properly: he counts as dead, though no longer seen, and the
        // newcomer is ready. If he were missing, null would stand there and the comparison would
        // fail.
        Assert.Equal((true, false, true), (fallen.IsDead, fallen.Object.Shown, board.Do(trial => trial.View.GetCharacter(newcomer.CharacterId)?.Ready)));
        Assert.Empty(board.Errors);
    }

    /// <summary>The bear carries his victim along; when he lets go, the fallen must not get up for it.</summary>
    [Fact]
    public void Who_is_thrown_to_death_lies_still()
    {
        using var board = new Board("Sumo", 1, 1);
        var fallen = board.Do(trial => trial.View.Characters.First(one => one.OwnerId != trial.Caster.OwnerId));
        board.Do(trial => trial.Play(0, damage: 120)).Go();
        for (var moment = 0; moment < 100 && !fallen.IsDead; moment++) board.Advance(0.05);
        board.Advance(0.3);
        // The time within his motion must stand still from here on. Getting up, or any other
        // motion that runs, would change it during the next 1.2 seconds.
        var lies = fallen.Figure.Actor.Time;
        board.Advance(1.2);
        Assert.Equal((true, lies), (fallen.Object.Shown, fallen.Figure.Actor.Time));
    }

    /// <summary>A kind of change that this version can't show costs nothing but itself.</summary>
    [Fact]
    public void What_hangs_below_an_unknown_change_is_shown()
    {
        using var board = new Board("Onagar", 1, 1);
        var hurt = board.Do(trial => trial.View.Characters[^1]);
        board.Do(trial =>
        {
            // Without its handler the kind Anger is unknown to this view. The damage below it must
            // still arrive, which leaves 350.
            trial.View.AnimationHandlers = [.. trial.View.AnimationHandlers.Where(handler => handler.Type != ChangeType.Anger)];
            var change = new AngerChange();
            change.Add(new DamageChange { TargetId = hurt.CharacterId, Damage = 50 });
            return trial.View.PlayChange(change);
        }).Go();
        board.Advance(0.1);
        Assert.Equal(350, hurt.Hud.HP);
    }

    /// <summary>
    /// Runs the checks of all cards over the real content; a fault would be listed in the failure.
    /// </summary>
    [Fact]
    public void Everything_that_cards_name_is_there() =>
        Assert.Empty(GalleryStage.Content.Check(CardChecks.All));

    private sealed class Board : IDisposable
    {
        private readonly Headless _host = new();
        private readonly CardTrial _trial;

        /// <summary>
        /// Errors are collected before anything is built, and the views are set before the trial
        /// that needs them. The speed comes last, so that the first second of standing up is the
        /// same for all. A speed above 1 also puts the caster on the right, which tests both sides
        /// without more cases.
        /// </summary>
        public Board(string animal, int speed, int foes)
        {
            _host.Stage.Failed += Errors.Add;
            using var _ = _host.Stage.Enter();
            _host.Stage.Views = PageTemplates.Open(GalleryStage.Content);
            _trial = new CardTrial(GalleryStage.Content, _host.Stage.Root, animal, fromRight: speed > 1, foes);
            _host.Advance(1);
            _host.Stage.Speed = speed;
        }

        public List<Exception> Errors { get; } = [];

        public void Advance(double seconds) => _host.Advance(seconds);

        /// <summary>
        /// Stage and characters are to be touched only in here, while the stage is entered. It
        /// always returns something, so an action without a result returns true.
        /// </summary>
        public T Do<T>(Func<CardTrial, T> action)
        {
            using var _ = _host.Stage.Enter();
            return action(_trial);
        }

        public void Dispose() => _host.Dispose();
    }
}
