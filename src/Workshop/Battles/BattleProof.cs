/*
 * Plays one battle for each seed without a window, lets a witness compare the screen with the
 * rules while it runs, and makes an exit code of the verdicts: 0 when each battle ended without a
 * fault, 1 otherwise.
 */
using Cowbell.Workshop.Battles;
using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Battles;

/// <summary>Battles that play themselves unseen, and are compared with the rules after each turn.</summary>
internal static class BattleProof
{
    public static int Run(GameContent content, Func<int, GameplayData> battle, Options options)
    {
        var good = true;
        // The operator &= evaluates its right side even when good is already false, so a seed that
        // fails doesn't keep the later ones from being played.
        foreach (var seed in BattleWindow.Seeds(options)) good &= Watch(content, () => battle(seed), options.Get("speed", 1), options.Has("restless"), seed);
        return good ? 0 : 1;
    }

    private static bool Watch(GameContent content, Func<GameplayData> battle, int speed, bool isRestless, int seed)
    {
        var (errors, dice) = (new List<Exception>(), new Rules.Core.Random(seed));
        using var unseen = new UnseenBattle(content, battle, speed, errors.Add);
        var (host, view) = (unseen.Host, unseen.View);
        var witness = host.Ask(() => new BattleWitness(view));
        var seconds = 0.0;
        foreach (var now in unseen.Play(every: 0.1))
        {
            using var entered = host.Stage.Enter();
            witness.Look();
            seconds = now;
            if (isRestless) witness.Meddle(dice);
        }
        // Has to come before the faults are printed and counted, because Decide may add one of its
        // own. It gets a newly made battle, since the referee begins from the first move.
        var won = host.Ask(() => witness.Decide(battle()));
        foreach (var fault in errors.Select(static error => error.Message).Concat(witness.Faults).Append(view.GameplayFinished ? null : "it doesn't end").OfType<string>())
            Console.WriteLine($"battle {seed}: {fault}");
        Console.WriteLine($"battle {seed}: {witness.Turns} turns at ×{speed}, {(won ? "won" : "lost")} after {seconds:0} s");
        return errors.Count + witness.Faults.Count == 0 && view.GameplayFinished;
    }
}
