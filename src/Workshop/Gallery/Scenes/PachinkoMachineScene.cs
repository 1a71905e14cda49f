/*
 * Plays turns of the slot machine in an endless loop. Build installs the singletons, adds the
 * workshop's views to the stage, makes the machine under a canvas and starts Repeat if the variant
 * has signs; "idle" has none and the machine stands still. Each round pulls, rolls the reels,
 * waits for all of them and finishes with an outcome worked out from the signs.
 */
using Cowbell.Game.Pages.Orbs.Machine;

namespace Cowbell.Workshop.Gallery;

/// <summary>Turns of the slot machine, again and again: nothing, a win, almost three of a kind, and all three.</summary>
internal sealed class PachinkoMachineScene : GalleryScene
{
    private static readonly Dictionary<string, string[]> _turns = new()
    {
        ["idle"] = [],
        ["nothing"] = ["tea", "bell", "egg"],
        ["win"] = ["tea", "pomegranate", "tea"],
        ["near-miss"] = ["egg", "egg", "pomegranate"],
        ["jackpot"] = ["pomegranate", "pomegranate", "pomegranate"],
    };

    public override string Name => "slot-machine";

    public override IReadOnlyList<string> Variants { get; } = [.. _turns.Keys];

    public override double PictureAfter => 4.2;

    public override void Build(SceneObject place, string variant)
    {
        SingletonInstaller.Install(GalleryStage.Content, place.Add<SceneFolder>().Name, place);
        WorkshopViews.AddTo(place.Stage);
        var machine = place.Stage.Views.Make<PachinkoMachineView>(new SceneObject("page", place).Add<Canvas>().Object);
        if (_turns[variant] is { Length: > 0 } signs) Repeat(machine, signs).Go();
    }

    private static async Task Repeat(PachinkoMachineView machine, string[] signs)
    {
        // The loop has no exit of its own; its delays are given the machine's lifetime.
        while (true)
        {
            machine.Pull();
            var rolls = new List<Task>();
            for (var i = 0; i < signs.Length; i++)
            {
                // The roll is collected and not awaited here, so the reels start 0.1 apart and
                // turn at the same time.
                rolls.Add(machine.Roll(i, signs[i]));
                await Clock.Game.Delay(0.1, machine.Lifetime);
            }
            await Task.WhenAll(rolls);
            machine.IsPayout = signs.Distinct().Count() == 1;
            // Any pair counts as won: tea, pomegranate, tea has 2 different signs out of 3. Three
            // different signs lose, and a single sign also makes the payout.
            await machine.Finish(hasWon: signs.Distinct().Count() < signs.Length, new ArtName("icons/currencies/PachinkoToken"));
            await Clock.Game.Delay(1.5, machine.Lifetime);
        }
    }
}
