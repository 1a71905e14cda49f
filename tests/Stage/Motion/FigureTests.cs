/*
 * Checks Figure as game code uses it on a stage. One test awaits motions inside an async method
 * while the stage advances, and notes when each wait ended and whether the motion was played
 * whole. The other takes a picture of a weapon in the hand and one of the same weapon as a Prop of
 * its own, and compares them pixel by pixel.
 */
using System.Numerics;
using SkiaSharp;

namespace Cowbell.Tests;

public sealed class FigureTests
{
    [Fact]
    public void Game_code_waits_for_motions_and_markers_on_game_time()
    {
        // At triple speed the 2 seconds below are 6 of game time; without it, the end of Guard at
        // 2.2 would not be reached.
        using var stage = new Stage { Speed = 3 };
        using var _ = stage.Enter();
        var dog = new SceneObject("dog", stage.Root).Add(new Figure { Character = "Pig" });
        var told = new List<string>();
        Fight().Go();
        stage.Advance(2);
        // Strike runs to its end at 1.2. Half a second later Guard cuts Talk, and half a second
        // after that the switch-off cuts Guard.
        Assert.Equal(["Strike True 1.2", "Talk False 1.7", "Guard False 2.2"], told);

        async Task Fight()
        {
            var strike = dog.Play("Strike", dog.Lifetime);
            Tell("Strike", await strike);
            // Another motion or a switch-off cuts it; nobody waits for ever.
            var talk = dog.Play("Talk", dog.Lifetime);
            await Clock.Game.Delay(0.5, dog.Lifetime);
            var guard = dog.Play("Guard", dog.Lifetime);
            Tell("Talk", await talk);
            await Clock.Game.Delay(0.5, dog.Lifetime);
            dog.Object.Shown = false;
            Tell("Guard", await guard);
        }

        // Rounds down to tenths, so the exact frame on which a wait ends does not matter: 1.23 is
        // told as 1.2.
        void Tell(string what, bool whole) => told.Add($"{what} {whole} {Math.Floor(Clock.Game.Time * 10) / 10}");
    }

    [Fact]
    public void A_thrown_weapon_leaves_the_hand_where_it_was()
    {
        using var host = new Headless(600, 620);
        using var _ = host.Stage.Enter();
        var cow = new SceneObject("cow", host.Stage.Root) { Position = new Vector2(300, 560) }.Add(new Figure { Character = "Cow", Shadow = false });
        cow.Actor.Speed = 0;
        cow.Actor.Seek("Throw", 0.5f);
        // Leaves only the weapon visible, so nothing else can differ between the pictures.
        foreach (var slot in cow.Actor.Species.SlotNames) cow.Actor.Show(slot, slot == "weapon");
        using var held = host.Picture();

        cow.Actor.Show("weapon", false);
        // The bone keeps its place and angle although its slot is hidden. The new object hangs
        // directly on the root, so the screen place can serve as its position.
        new SceneObject("thrown", host.Stage.Root) { Position = cow.ScreenPlaceOf(Bone.Weapon), Angle = cow.Actor.AngleOf(Bone.Weapon) }
            .Add(new Prop { Sprite = cow.Actor.Loose("weapon") });
        using var thrown = host.Picture();
        using var before = SKBitmap.FromImage(held);
        using var after = SKBitmap.FromImage(thrown);
        // Two empty pictures would be equal too, so the weapon must be seen first.
        Assert.Contains(before.Pixels, pixel => pixel.Red > 100);
        Assert.InRange(before.Pixels.Zip(after.Pixels, (a, b) => Math.Abs(a.Red - b.Red)).Max(), 0, 60);
    }
}
