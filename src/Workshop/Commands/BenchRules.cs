/*
 * Plays random battles with the rules alone and compares speed, allocation and the cost of JSON
 * with fixed demands. Run enters the catalogue, creates the battles and plays for three slices to
 * warm up. Then it alternates between one thread and eight, adding each round to a Tally.
 * CompareWithJson afterwards times the plays and the writing of their changes apart from each
 * other. All battles go through Play, which sets up a BattleLogic of its own for each run, so the
 * list _battles can be gone through again and again.
 */
using System.Diagnostics;
using System.Globalization;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Workshop.Commands;

/// <summary>How many cards the rules play a second, with everything that they report, beside what the machine gives at all.</summary>
internal sealed class BenchRules : Command
{
    private const int Cores = 8;
    private const int Rounds = 6;
    private const int BattleCount = 300;
    private const double WantedPlays = 100_000;
    private const double WantedOnAllCores = 6 * WantedPlays;
    private const double MostBytes = 4096;
    private static readonly TimeSpan _slice = TimeSpan.FromMilliseconds(400);

    private readonly List<GameplayData> _battles = [];
    private Catalogue _catalogue = null!;

    public override string Name => "bench rules";
    public override string About => "card plays a second on one core and on eight, bytes a play, and the same changes written as JSON";

    public override int Run(string[] args)
    {
        _catalogue = OpenContent().Catalogue;
        using var entered = Current.Enter(_catalogue);
        var random = new Rules.Core.Random(1);
        for (var i = 0; i < BattleCount; i++) _battles.Add(RandomBattles.Create(random, 5, 20));
        for (var warm = 0; warm < 3; warm++) PlayFor(_slice);

        // In turns, so that whatever else the machine does disturbs both alike.
        Tally one = new(), all = new();
        // Counts this thread only. What the threads of OnAllCores allocate while playing isn't in
        // it, which is why the difference is divided by the plays of the single core alone.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var round = 0; round < Rounds; round++)
        {
            one += Measure(() => PlayFor(_slice));
            all += Measure(() => OnAllCores(() => PlayFor(_slice)));
        }

        var bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / (double)one.Plays;
        var (playTime, jsonTime) = CompareWithJson();
        // A busy machine gives fewer cores; then as much less is asked for.
        var given = Math.Min(Cores, all.Cores / one.Cores);
        Print("one core", one.PerSecond, "plays/s");
        Print($"{Cores} cores", all.PerSecond, "plays/s");
        Print("cores that the machine gave", given, "cores");
        Print("allocated", bytes, "bytes/play");
        Print("a play", playTime, "µs");
        Print("its changes as JSON", jsonTime, "µs");
        // The demand on all cores shrinks with the cores that were given: with 4 of 8 it is
        // 600,000 * 4 / 8 = 300,000 plays a second. The demand on one core stays as it is, and a
        // play must also take less time than writing its changes.
        return one.PerSecond >= WantedPlays && all.PerSecond >= WantedOnAllCores * given / Cores && bytes < MostBytes && playTime < jsonTime ? 0 : 1;
    }

    /// <summary>Cards played, how long it took, and how long cores worked on it.</summary>
    private readonly record struct Tally(long Plays, TimeSpan Time, TimeSpan Work)
    {
        public double PerSecond => Plays / Time.TotalSeconds;
        /// <summary>
        /// Processor time over elapsed time: 3.2 s of work within 0.4 s are 8 cores.
        /// </summary>
        public double Cores => Work / Time;

        /// <summary>
        /// Adds the raw sums, so that the rates are worked out over all rounds together and not as
        /// a mean of each round's rate.
        /// </summary>
        public static Tally operator +(Tally one, Tally other) => new(one.Plays + other.Plays, one.Time + other.Time, one.Work + other.Work);
    }

    private static Tally Measure(Func<long> play)
    {
        var (clock, work) = (Stopwatch.StartNew(), Environment.CpuUsage.TotalTime);
        // The order of the arguments matters: they are evaluated from left to right, so play() has
        // ended before the clock and the processor time are read.
        return new Tally(play(), clock.Elapsed, Environment.CpuUsage.TotalTime - work);
    }

    /// <summary>
    /// Looks at the clock only between battles, so the last one is played to its end and the slice
    /// runs a little over. Measure therefore takes the time that really passed. Each call begins
    /// with the first battle again.
    /// </summary>
    private long PlayFor(TimeSpan time)
    {
        var clock = Stopwatch.StartNew();
        long plays = 0;
        for (var i = 0; clock.Elapsed < time; i++) plays += Play(_battles[i % _battles.Count], null);
        return plays;
    }

    /// <summary>Both sides keep the target that the rules suggest and play their strongest card.</summary>
    private static int Play(GameplayData input, Action<LogicResult>? see)
    {
        using var logic = new BattleLogic(input, TimeProvider.System);
        var result = logic.InitializeBattle();
        var plays = 0;
        while (!result.IsFinished)
        {
            var actor = logic.Battle.ActiveCharacter!;
            // Takes the last card in the array that can be played on the current target. If there
            // is none, the battle is left unfinished and the plays so far still count.
            if (Array.FindLast(actor.Cards, card => card.IsPlayableOn(logic, actor.Owner.TargetedCharacter)) is not { } card) break;
            result = logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, card.Id));
            see?.Invoke(result);
            plays++;
        }

        return plays;
    }

    /// <summary>
    /// Each thread enters the catalogue for itself, as Run has done for its own thread. Each writes
    /// only to its own place in results, and the sum is taken after all have been joined, so no
    /// lock is needed.
    /// </summary>
    private long OnAllCores(Func<long> work)
    {
        var results = new long[Cores];
        var threads = Enumerable.Range(0, Cores).Select(core => new Thread(() =>
        {
            using var entered = Current.Enter(_catalogue);
            results[core] = work();
        })).ToList();
        threads.ForEach(thread => thread.Start());
        threads.ForEach(thread => thread.Join());
        return results.Sum();
    }

    /// <summary>Microseconds for a play and for writing what it changed.</summary>
    private (double Play, double Json) CompareWithJson()
    {
        // Plays each battle twice in a row: once with only the playing timed, once with only the
        // writing timed, so that neither cost gets into the other. The plays are counted in the
        // first pass and divide both times, which relies on both passes playing equally many
        // cards. The setting up of a battle is part of its play time.
        var serializer = JsonSerializer.Create(Serialization.Settings);
        var (playTime, jsonTime, plays) = (TimeSpan.Zero, TimeSpan.Zero, 0);
        foreach (var battle in _battles.Concat(_battles))
        {
            var start = Stopwatch.GetTimestamp();
            plays += Play(battle, null);
            playTime += Stopwatch.GetElapsedTime(start);
            Play(battle, result =>
            {
                var writing = Stopwatch.GetTimestamp();
                serializer.Serialize(new StringWriter(CultureInfo.InvariantCulture), result.Root);
                jsonTime += Stopwatch.GetElapsedTime(writing);
            });
        }

        return (playTime.TotalMicroseconds / plays, jsonTime.TotalMicroseconds / plays);
    }
}
