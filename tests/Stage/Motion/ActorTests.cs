/*
 * Moves actors without any window and checks their bounds, the places of their bones, the markers
 * they tell and the memory they take. A test makes an Actor from a species in the shared Book,
 * starts a motion with Play or jumps into it with Seek, and lets time pass with Advance. Each
 * Random has a fixed seed, and Idles is off wherever poses or markers are compared, so a failure
 * can be repeated. The two searches through all the animals gather their faults in a list, so that
 * one run names all of them.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class ActorTests
{
    private static Bestiary Book => Bestiary.Default;

    [Fact]
    public void Nobody_sinks_into_the_ground_and_standing_feet_stay()
    {
        Assert.Empty(Book.Motions.Problems);
        var faults = new List<string>();
        foreach (var animal in Book.Names)
        {
            foreach (var motion in Book.Motions.Names)
            {
                // A new actor for each motion, so nothing hidden or played before carries over. A
                // slot that is not shown does not count in Bounds, which is how the line below
                // leaves out ears and hands.
                var actor = new Actor(Book[animal], new Random(1)) { Idles = false };
                // Ears may swing through, but nobody lies on them as if the ground were soft; hands may in a somersault.
                foreach (var slot in motion switch { "Destroy" => [], "Leap" or "Claws" => ["ear_near", "ear_far", "arm_near_hand", "arm_far_hand"], _ => (string[])["ear_near", "ear_far"] }) actor.Show(slot, false);
                actor.Play(motion);
                // At most 200 steps, about 3.3 seconds, which also ends motions that repeat. Once
                // another motion has taken over, its frames are not blamed on this one.
                for (var step = 0; step < 200 && actor.Playing == motion && !actor.Over; step++)
                {
                    actor.Advance(1 / 60f);
                    // Y grows downwards, so this lets him reach 15 units below the ground line at
                    // 0.
                    if (actor.Bounds.Bottom > 15) faults.Add($"{animal} {motion} {actor.Time:0.00}: {actor.Bounds.Bottom:0}");
                }
            }
            var calm = new Actor(Book[animal], new Random(1)) { Idles = false };
            // Each step is compared with these first places, not with the step before, so a slow
            // drift adds up and is found.
            var (near, far) = (calm.PlaceOf(Bone.LegNearFoot), calm.PlaceOf(Bone.LegFarFoot));
            for (var step = 0; step < 100; step++)
            {
                calm.Advance(1 / 60f);
                if (Vector2.Distance(near, calm.PlaceOf(Bone.LegNearFoot)) + Vector2.Distance(far, calm.PlaceOf(Bone.LegFarFoot)) > 1) faults.Add($"{animal} slides");
            }
        }
        Assert.Empty(faults);
        // Looking up an animal can itself add a problem, so this is asked after all of them have
        // been used.
        Assert.Empty(Book.Problems);
    }

    /// <summary>
    /// The speeds differ so that markers come singly and in bunches: at 12, a step of 0.1 seconds
    /// carries the motion 1.2 seconds on, past several markers at once.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    [InlineData(12)]
    public void Every_marker_is_told_once_and_in_order(float speed)
    {
        var dice = new Random(7);
        foreach (var motion in Book.Motions.Names)
        {
            var actor = new Actor(Book["Dog"], dice) { Idles = false, Speed = speed };
            var told = new List<string>();
            actor.Marked += told.Add;
            actor.Play(motion);
            // Counts the time handed in, before Speed is applied. Going on after the motion has
            // ended shows that no marker is told a second time.
            for (var passed = 0f; passed < 8;)
            {
                var step = (float)dice.NextDouble() * 0.1f;
                actor.Advance(step);
                passed += step;
            }
            // A character can have its own version of a motion, so the markers are taken from the
            // species and not from the library.
            Assert.Equal(Book[actor.Species.Name][motion].Markers.Select(marker => marker.Name), told);
        }
    }

    [Fact]
    public void Whoever_is_struck_back_at_reels_where_he_stands_and_then_goes_home()
    {
        var actor = new Actor(Book["Dog"], new Random(3)) { Idles = false };
        var told = new List<string>();
        actor.Marked += told.Add;
        // Strike must have a marker named Fire, for the loop below ends on nothing else.
        actor.Play("Strike");
        while (!told.Contains("Fire")) actor.Advance(0.02f);
        var (way, before) = (actor.Way, told.Count);
        actor.Interrupt("HeavyDamage");
        Pass(2);
        // While he reels, the strike is held: he comes no nearer home and tells no marker.
        Assert.Equal((way, before), (actor.Way, told.Count));
        actor.GoOn(isDone: true);
        Pass(2);
        Assert.Equal(0, actor.Way);
        // The whole list is compared: the strike goes on after Fire without repeating what it
        // told, and the reeling adds no markers of its own.
        Assert.Equal(Book["Dog"]["Strike"].Markers.Select(static marker => marker.Name), told);

        void Pass(float seconds)
        {
            for (; seconds > 0; seconds -= 0.02f) actor.Advance(0.02f);
        }
    }

    [Fact]
    public void One_motion_cut_into_another_makes_no_jump()
    {
        var dice = new Random(3);
        var faults = new List<string>();
        // Whoever has turned round turns back at once, and whoever is thrown through the air finds his feet.
        var motions = Book.Motions.Names.Except(["Idle2", "Charge", "Trudge", "Kick", "TailWhip", "Snatch", "Cut", "Lash", "Tossed"]).ToArray();
        foreach (var animal in Book.Names)
            for (var round = 0; round < 60; round++)
            {
                // A pair that ends in Enter still uses up its round, so an animal gets at most 60
                // pairs.
                var (first, second) = (motions[dice.Next(motions.Length)], motions[dice.Next(motions.Length)]);
                // He drops in from above.
                if (second == "Enter") continue;
                var actor = new Actor(Book[animal], dice) { Idles = false };
                actor.Play(first);
                actor.Advance((float)dice.NextDouble());
                var before = Places(actor);
                actor.Play(second);
                // A tenth of a millisecond is too short for the motion itself to move a bone far,
                // so whatever distance is found comes from the cut.
                actor.Advance(0.0001f);
                var jumps = Places(actor).Zip(before, Vector2.Distance).ToArray();
                // A hand that rests on the ground may slip by a finger's breadth.
                if (jumps.Max() > 20) faults.Add($"{animal} {first} to {second}: {(Bone)Array.IndexOf(jumps, jumps.Max())} {jumps.Max():0}");
            }
        Assert.True(faults.Count == 0, string.Join("\n", faults));

        // The message casts a position in this array back to a Bone, so the bones' values must run
        // from 0 without gaps.
        static Vector2[] Places(Actor actor) => [.. Enum.GetValues<Bone>().Select(actor.PlaceOf)];
    }

    [Fact]
    public void A_battle_of_figures_costs_no_memory_while_it_plays()
    {
        using var surface = SKSurface.Create(new SKImageInfo(960, 540));
        string[] motions = ["Strike", "Vanish", "Idle"];
        // Actors and atlases are made before the measuring, so their cost is not counted.
        var actors = Book.Names.Take(4).Select((name, i) => new Actor(Book[name], new Random(i))
        {
            Atlas = BodyAtlas.Paint(Book[name].Anatomy, 0.4f),
            Home = new Spot(new Vector2(150 + 200 * i, 500), 0.5f),
        }).ToArray();
        // TakenBy runs Play five times and keeps the least, so a first run may still fill caches;
        // a later one must take nothing at all.
        Assert.Equal(0, Memory.TakenBy(Play));
        foreach (var actor in actors) actor.Atlas!.Dispose();

        // Loops over arrays only, which needs no enumerator on the heap. A query or a new closure
        // in here would be counted against the actors.
        void Play()
        {
            foreach (var motion in motions)
            {
                foreach (var actor in actors) actor.Play(motion);
                for (var step = 0; step < 50; step++)
                    foreach (var actor in actors)
                    {
                        actor.Advance(1 / 60f);
                        actor.Draw(surface.Canvas);
                    }
            }
        }
    }

    [Fact]
    public void What_a_figure_holds_can_be_changed_and_its_hand_drawn_away()
    {
        var cow = new Actor(Book["Cow"], new Random(1)) { Idles = false };
        // No time passes after this, so any change of Bounds comes from what he holds.
        cow.Seek("Cheer", 0.9f);
        var usual = cow.Bounds;
        cow.Choose("weapon", "grinder");
        Assert.NotEqual(usual, cow.Bounds);
        cow.Show("weapon", false);
        Assert.True(cow.Bounds.Width < usual.Width);
        // A skin that does not exist brings back the usual things, which also undoes the choice of
        // the grinder.
        cow.SetSkin("no such skin");
        cow.Show("weapon", true);
        Assert.Equal(usual, cow.Bounds);

        // About 72 units from the shoulder, up and to the right, which the arm can reach. With a
        // pull of 1 the hand must arrive there.
        var there = cow.PlaceOf(Bone.ArmNearUpper) + new Vector2(40, -60);
        cow.PullBone(Bone.ArmNearHand, there, 1);
        Assert.True(Vector2.Distance(there, cow.PlaceOf(Bone.ArmNearHand)) < 0.1f);
        Assert.NotNull(new Actor(Book["Eskandar"], new Random(1)).PlaceOf("muzzle"));
    }
}
