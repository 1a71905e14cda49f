/*
 * Plays one battle for each seed on a Headless host, and fails the run if a battle throws, strays
 * from the rules or doesn't end. Run counts through the seeds; Watch starts a single battle, lets
 * it play itself and has a BattleWitness look after every step. Errors of the stage and faults of
 * the witness are gathered apart, printed together under the seed, and decide the exit code.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Trial;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;

namespace Cowbell.Desktop.Commands;

/// <summary>Battles that play themselves unseen, and are compared with the rules after each turn.</summary>
internal static class BattleProof
{
    /// <summary>Seconds of the game after which a battle must be over.</summary>
    private const double Longest = 900;

    public static int Run(GameContent content, Func<int, GameplayData> battle, Options options)
    {
        var good = true;
        // The last seed is exclusive: `--seed 5 --runs 3` plays 5, 6 and 7. `&=` doesn't cut
        // short, so the seeds after a failed one are still played.
        for (var (seed, last) = (options.Get("seed", 1), options.Get("seed", 1) + options.Get("runs", 1)); seed < last; seed++)
            good &= Watch(content, () => battle(seed), options.Get("speed", 1), options.Has("restless"), seed);
        return good ? 0 : 1;
    }

    private static bool Watch(GameContent content, Func<GameplayData> battle, int speed, bool isRestless, int seed)
    {
        var settings = Directory.CreateTempSubdirectory("cowbell");
        using var host = new Headless();
        // Seeded like the battle, so that a restless run draws the same numbers when its seed is
        // tried again.
        var (errors, dice) = (new List<Exception>(), new Rules.Core.Random(seed));
        host.Stage.Failed += errors.Add;
        try
        {
            using (host.Stage.Enter()) BattleTrial.Start(content, settings.FullName, battle);
            host.Until(static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true });
            var view = host.Ask(static () => GameplayView.Instance);
            var witness = host.Ask(() => new BattleWitness(view));
            using (host.Stage.Enter())
            {
                view.SetGameplaySpeed(speed);
                view.SetAutoPlay(true);
            }
            for (var now = 0.0; now < Longest && !view.GameplayFinished; now += 0.1)
            {
                host.Advance(0.1);
                using var _ = host.Stage.Enter();
                witness.Look();
                if (isRestless) witness.Meddle(dice);
            }
            // The witness gets a battle made anew from the seed, not the one that the view has
            // played through.
            var won = host.Ask(() => witness.Decide(battle()));
            // A battle that ran into Longest adds a line of its own here; for a finished one
            // OfType drops the null.
            foreach (var fault in errors.Select(static error => error.Message).Concat(witness.Faults).Append(view.GameplayFinished ? null : "it doesn't end").OfType<string>())
                Console.WriteLine($"battle {seed}: {fault}");
            Console.WriteLine($"battle {seed}: {witness.Turns} turns at ×{speed}, {(won ? "won" : "lost")}");
            return errors.Count + witness.Faults.Count == 0 && view.GameplayFinished;
        }
        finally { settings.Delete(recursive: true); }
    }
}
