/*
 * Plays cards on a board without a window and checks that their motions bring the right changes,
 * poses and faults at the right time. Open builds the board with a CardTrial; a test then starts a
 * change while the stage is entered, advances the host and reads health, pose or state from the
 * characters. Nothing moves between two calls of Advance, so the seconds given there are exact.
 * For broken motions, Write makes a folder of motion data that is checked by CardChecks and taught
 * to a character. Characters begin with 400 health, and a lower number means that somebody was
 * hit.
 */
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Core;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Checks;
using Cowbell.Workshop.Gallery;

namespace Cowbell.Game.Tests.BattleAnimation;

public sealed class CardMotionTests
{
    /// <summary>
    /// Indexed by the card's place from 0 to 2, whereas the motion files count from 1: place 2 is
    /// Launch3 and "Cow-3".
    /// </summary>
    private static readonly AnimationType[] _cards = [AnimationType.Launch1, AnimationType.Launch2, AnimationType.Launch3];

    public static TheoryData<string> Animals => [.. GalleryStage.Content.Catalogue.Characters.Characters.Select(static animal => animal.Id)];

    /// <summary>His own motion brings everything that a card does to people; nothing is left that would appear out of thin air after it.</summary>
    [Theory]
    [MemberData(nameof(Animals))]
    public void Everything_that_a_card_does_comes_with_its_motion(string animal)
    {
        Assert.All(Enumerable.Range(1, 3), card => Assert.Contains($"{animal}-{card}", CardMotions.Default.All.Keys));
        // Three against one from the left, one from the right, and nobody at all, where a motion
        // has to end without a target.
        foreach (var (fromRight, foes) in ((bool, int)[])[(false, 3), (true, 1), (false, 0)])
        {
            using var host = new Headless(960, 540);
            var trial = Open(host, animal, fromRight, foes);
            for (var card = 0; card < 3; card++)
            {
                var play = trial.MakePlay(card, damage: 4);
                Task showing;
                // The handler is called directly instead of through View.PlayChange, so that the
                // check below sees what the motion itself has played.
                using (host.Stage.Enter()) showing = trial.Caster.GetAnimationHandler(_cards[card])!.Play(trial.View, play);
                // Each card gets at most 70 steps of 0.1, that is 7 seconds; one that hangs fails
                // the assertion instead of blocking the run.
                for (var moment = 0; moment < 70 && !showing.IsCompleted; moment++) host.Advance(0.1);
                Assert.True(showing.IsCompletedSuccessfully && play.SubChanges.All(static change => change.Status != PlayStatus.NotPlayed), $"{animal}-{card + 1} against {foes}:\n{play.PrettyPrint()}");
                host.Advance(1);
            }
        }
    }

    /// <summary>Whoever is hit hops on the shaking ground; whoever has jumped aside has done so before, though a weakness finds him all the same.</summary>
    [Theory]
    [InlineData(false, "Hop")]
    [InlineData(true, "Dodge")]
    public void What_a_blow_does_to_a_body_it_does_to_whom_it_hits(bool isDodged, string motion)
    {
        using var host = new Headless(960, 540);
        var trial = Open(host, "Cow", fromRight: false, foes: 3);
        // Has to be set before Play, which makes the change with its blows.
        trial.IsDodged = isDodged;
        using (host.Stage.Enter()) trial.Play(2).Go();
        host.Advance(1);
        Assert.All(trial.View.Characters.Where(one => one.OwnerId != trial.Caster.OwnerId), foe => Assert.Equal(motion, foe.Figure.Actor.Playing));
    }

    /// <summary>Nobody sees her fade, and the next who hides does it slowly again.</summary>
    [Fact]
    public void Who_vanishes_in_smoke_is_gone_at_once()
    {
        using var host = new Headless(960, 540);
        var thief = Open(host, "Catayoon", fromRight: false, foes: 1);
        var look = thief.Caster.Object.Get<CharacterStealthVisual>()!;
        using (host.Stage.Enter()) thief.Play(2).Go();
        host.Until(() => look.IsStealthed);
        // One short step after he counts as hidden the glaze is already complete; a slow fade
        // would still be on its way. Later InstantReveal must be off again, or the next hiding
        // would be sudden too.
        host.Advance(0.02);
        Assert.Equal(1, thief.Caster.Figure.Actor.Glazed);
        host.Advance(2);
        Assert.False(look.InstantReveal);
    }

    [Fact]
    public void Who_hides_behind_his_tray_stays_there_until_his_cover_ends()
    {
        using var host = new Headless(960, 540);
        var trial = Open(host, "Calf", fromRight: false, foes: 1);
        var calf = trial.Caster;
        Show(trial.MakePlay(1), 2);
        Assert.Equal("Guard", calf.Figure.Actor.Playing);
        // The blow passes through three poses: Damage at 0.2 seconds, Sore a second later, and
        // Guard again once EndPart closes the turn. Falling back to Idle would mean that the cover
        // was forgotten.
        Show(new DamageChange { TargetId = calf.CharacterId, Damage = 5 }, 0.2);
        Assert.Equal("Damage", calf.Figure.Actor.Playing);
        host.Advance(1);
        // The blow hurts him all the same, and one sees that until the turn is over.
        Assert.Equal("Sore", calf.Figure.Actor.Playing);
        using (host.Stage.Enter()) calf.EndPart();
        Assert.Equal("Guard", calf.Figure.Actor.Playing);
        // A stun that comes meanwhile doesn't end his cover, nor his cover the stun.
        Stun(true, "Dizzy");
        Stun(false, "Guard");
        Stun(true, "Dizzy");
        // The cover ends while the stun lasts, so the pose stays Dizzy. That it really ended shows
        // only afterwards: the stun now gives way to Idle, where before it gave way to Guard.
        Show(new StatusChange(calf.CharacterId, StatusType.DefenseUp, 0) { RemoveStatus = true }, 1);
        Assert.Equal("Dizzy", calf.Figure.Actor.Playing);
        Stun(false, "Idle");

        void Stun(bool comes, string pose)
        {
            // A stun comes with the amount 1 and goes with 0 and RemoveStatus. The pose is read
            // 0.2 seconds later.
            Show(new StatusChange(calf.CharacterId, StatusType.Stun, comes ? 1 : 0) { RemoveStatus = !comes }, 0.2);
            Assert.Equal(pose, calf.Figure.Actor.Playing);
        }

        // Starts the change without waiting for its end; the caller says how much of it is to be
        // seen before the next check.
        void Show(Change change, double seconds)
        {
            using (host.Stage.Enter()) trial.View.PlayChange(change).Go();
            host.Advance(seconds);
        }
    }

    [Fact]
    public void A_rocket_that_was_late_still_comes_down()
    {
        using var host = new Headless(960, 540);
        var trial = Open(host, "Pig", fromRight: false, foes: 3);
        using (host.Stage.Enter()) trial.View.PlayChange(trial.MakeLate(1)).Go();
        host.Advance(1.2);
        // At 1.2 seconds the rocket is still in the air and nobody is hurt, its owner included. At
        // 1.6 exactly one has been hit.
        Assert.DoesNotContain(trial.View.Characters, static one => one.Hud.HP < 400);
        host.Advance(0.4);
        Assert.Single(trial.View.Characters, static one => one.Hud.HP < 400);
    }

    /// <summary>A defeat names the card that felled most, and a late one often fells several.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_falls_remembers_the_card(bool isLate)
    {
        using var host = new Headless(960, 540);
        var trial = Open(host, "Pig", fromRight: false, foes: 3);
        // The late change belongs to the card in place 1 and the ordinary one to place 0, which is
        // why the expected card is picked by the same condition below.
        using (host.Stage.Enter()) trial.View.PlayChange(isLate ? trial.MakeLate(1, damage: 100) : trial.MakePlay(0, damage: 100)).Go();
        host.Advance(4);
        var fallen = trial.View.Characters.FindAll(static one => one.IsDead);
        Assert.NotEmpty(fallen);
        Assert.All(fallen, one => Assert.Equal(("Pig", trial.Caster.Data.Cards[isLate ? 1 : 0].Id), (one.FelledBy?.Animal.Id, one.FelledBy?.Card.Id)));
    }

    [Fact]
    public void A_rocket_hurts_whoever_stands_where_it_falls()
    {
        using var host = new Headless(960, 540);
        var trial = Open(host, "Pig", fromRight: false, foes: 3);
        var play = new PlayCardChange { CasterId = trial.Caster.CharacterId, CardId = trial.Caster.CardIds[1] };
        var foes = trial.View.Characters.Where(one => one.OwnerId != trial.Caster.OwnerId).ToArray();
        // The blows are added in reverse, yet the foes must be hurt in the order 1, 2, 3: where
        // the rocket falls decides, not the order within the change.
        foreach (var foe in foes.Reverse()) play.Add(new DamageChange { TargetId = foe.CharacterId, Damage = 9 });
        using (host.Stage.Enter()) trial.View.PlayChange(play).Go();
        var hurt = new List<int>();
        for (var moment = 0; moment < 40; moment++)
        {
            host.Advance(0.05);
            // Except drops those already noted, so each place enters the list once, at the step in
            // which its health first fell. Two hit within the same 0.05 seconds would be listed in
            // the order of foes.
            hurt.AddRange(foes.Where(static foe => foe.Hud.HP < 400).Select(static foe => foe.Slot.Id).Except(hurt));
        }
        Assert.Equal([1, 2, 3], hurt);
    }

    /// <summary>Blows alone leave out what the bear's bell does for himself: that would appear out of thin air after the card.</summary>
    [Fact]
    public void What_no_step_of_a_card_brings_is_named() =>
        Assert.Contains("cards/Sumo.json: Sumo-3: steps: expected one that brings the card's Heal, found nothing",
            CardChecks.Faults(Write("""{ "motion": "Strike", "steps": [{ "shows": ["Damage"] }] }"""), GalleryStage.Content).Select(static found => found.ToString()));

    /// <summary>
    /// Each case expects one message, made of the path of the field, what was expected and what was
    /// found. Throw, for example, has only the markers Throw and End, so "Fire" is refused.
    /// </summary>
    [Theory]
    [InlineData("""{ "motion": "Jig", "steps": [{}] }""", "motion: expected a motion of the library, found Jig")]
    [InlineData("""{ "motion": "Throw", "steps": [{ "at": "Fire" }] }""", "at: expected a marker of Throw: Throw, End, found Fire")]
    [InlineData("""{ "motion": "Throw", "steps": [{ "at": "Throw", "flight": { "thing": "weapon", "from": "trunk" } }] }""", "flight.from: expected a bone or a place of his drawing, found trunk")]
    [InlineData("""{ "motion": "Throw", "steps": [{ "at": "Throw", "flight": { "thing": "weapon" } }] }""", "flight.thing: expected what he holds, or a picture, found weapon")]
    [InlineData("""{ "motion": "Throw", "steps": [{ "at": "Throw", "flight": { "thing": "places/tricks/wool", "duration": 0 } }] }""", "flight.duration: expected more than 0 seconds, found 0")]
    public void A_broken_card_motion_is_named_and_the_card_still_plays(string motion, string fault)
    {
        var motions = Write(motion);
        // Only the expected message is counted, since a motion may have further faults: the case
        // with "trunk" also throws a weapon that he doesn't hold. The last character of "Sumo-2"
        // minus '0' gives 2, so all three cards must be named once.
        Assert.Equal([1, 2, 3], CardChecks.Faults(motions, GalleryStage.Content).Where(found => found.ToString() == $"cards/Sumo.json: {found.Id}: {fault}").Select(found => found.Id![^1] - '0'));

        using var host = new Headless(960, 540);
        var trial = Open(host, "Sumo", fromRight: false, foes: 3);
        using (host.Stage.Enter())
        {
            // The broken motions have to be taught before the card is played, for the test is
            // about playing with them.
            motions.Teach(trial.Caster);
            trial.Play(0).Go();
        }
        host.Advance(4);
        // One foe is left with 328 and nobody else has lost anything, so the damage arrives once
        // and in full in spite of the fault.
        Assert.Equal([400 - 72], trial.View.Characters.Select(one => one.Hud.HP).Where(health => health < 400));
    }

    /// <summary>All three cards of the bear are played so.</summary>
    private static CardMotions Write(string motion)
    {
        var folder = Directory.CreateTempSubdirectory("cowbell").FullName;
        File.Copy(Path.Combine(ContentFolder.Written, "cards", "plain.json"), Path.Combine(folder, "plain.json"));
        // With two dollar signs single braces are plain JSON and only the doubled ones insert the
        // motion.
        File.WriteAllText(Path.Combine(folder, "Sumo.json"), $$"""{ "Sumo-1": {{motion}}, "Sumo-2": {{motion}}, "Sumo-3": {{motion}} }""");
        return new CardMotions(folder);
    }

    /// <summary>
    /// The views have to be set before the trial is built, as its characters are made from them.
    /// Half a second passes before the board is handed over, so times in the tests count from a
    /// board already standing.
    /// </summary>
    private static CardTrial Open(Headless host, string animal, bool fromRight, int foes)
    {
        using var entered = host.Stage.Enter();
        host.Stage.Views = PageTemplates.Open(GalleryStage.Content);
        var trial = new CardTrial(GalleryStage.Content, host.Stage.Root, animal, fromRight, foes);
        host.Advance(0.5);
        return trial;
    }
}
