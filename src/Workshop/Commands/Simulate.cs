/*
 * Plays battles in great numbers without a screen and measures wins, turns and errors. The base
 * class opens the content and enters its catalogue, then calls the Run of the command: one level,
 * all levels beside the plan in balance.md, fighters in random teams, or random battles that must
 * end and add up. LevelSimulationRunner plays the battles. Where a command spreads them over
 * threads itself, each battle enters the catalogue again, keeps its result in a slot of its own,
 * or joins it to the shared counts under a lock or with Interlocked.
 */
using System.Globalization;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Commands;

/// <summary>Plays battles without a screen, to see how they go. The opponent is always the game's own.</summary>
internal abstract class Simulate : Trial
{
    /// <summary>
    /// Handed to the runner as the limit of actions, so that a battle that would go on without end
    /// is given up.
    /// </summary>
    protected const int MaxActions = 1000;

    public sealed override int Run(string[] args)
    {
        var content = OpenContent();
        // The catalogue stays entered until the command has returned. Code that reads
        // Catalogue.Instance, such as PlayStop, depends on this.
        using var catalogue = Current.Enter(content.Catalogue);
        return Run(new Options(args), content);
    }

    protected abstract int Run(Options options, GameContent content);

    /// <summary>
    /// Returns a maker of policies and not a policy, so each battle that calls it gets a new one
    /// and battles on different threads share none. An unknown word fails as soon as this is
    /// called, before a battle is played.
    /// </summary>
    protected static Func<IMovePolicy> GetPolicy(Options options) => options.Get("player", "sensible") switch
    {
        "random" => static () => new RandomPolicy(),
        "newcomer" => static () => new NewcomerPolicy(),
        "sensible" => static () => new SensiblePolicy(),
        "reader" => static () => new ReadingPolicy(),
        "thinker" => static () => new ThinkingPolicy(),
        "bot" => static () => new BotPolicy(),
        var other => throw new FormatException($"--player: expected random, newcomer, sensible, reader, thinker or bot, found '{other}'."),
    };

    protected static LevelSimulationReport Play(GameplayData input, Options options, int runs) =>
        LevelSimulationRunner.Run(input, runs, options.Get("seed", 1), MaxActions, GetPolicy(options), static () => new BotPolicy());

    /// <summary>
    /// The 100.0 keeps the division from being cut to whole numbers: 3 of 8 gives 37.5. With no
    /// battles the result is not a number.
    /// </summary>
    protected static double Percent(int part, int all) => 100.0 * part / all;
}

/// <summary>
/// Measures a single level in detail. The level comes from the beginner's campaigns or else from a
/// row of balance.md, and the options may change its input before the battles are played.
/// </summary>
internal sealed class SimulateLevel : Simulate
{
    public override string Name => "simulate";
    public override string About => "CAMPAIGN LEVEL [--runs 500] [--player random|newcomer|sensible|reader|thinker|bot] [--diligence usual|keen|hasty|led] [--even 75] [--potion Healer]: plays a level with the team that a beginner has there, also one who trains more, wins each level once, or does only what the lessons ask; with --even against opponents of so much health that he wins that share; with --potion he then carries one";

    protected override int Run(Options options, GameContent content)
    {
        var (campaign, level, runs) = (options.Word(0), int.Parse(options.Word(1) ?? "1", CultureInfo.InvariantCulture), options.Get("runs", 500));
        // Campaigns are searched first and side roads only when nothing is found there. Both count
        // levels from 0, hence the minus one.
        if ((Beginner.PlayCampaigns(Enum.Parse<Diligence>(options.Get("diligence", "usual"), ignoreCase: true)).FirstOrDefault(battle => battle.Campaign == campaign && battle.Level == level - 1)?.Input
            ?? SimulateAll.FindSideRoad(content, campaign, level - 1)) is not { } input)
        {
            Console.Error.WriteLine($"There is no level {level} in '{campaign}'. Campaigns: {string.Join(", ", (LevelCollection.Instance.Campaigns ?? []).Select(known => known.Id))}.");
            return 2;
        }

        // Even changes the input for good, and it runs before the potion is set. So the health is
        // sought without the chosen potion, and the report then shows what the potion adds.
        if (options.Has("even")) Print("opponents' health", Even(input, options.Get("even", 75)), "% of the level's");
        // Without --potion this also takes away an elixir that the input may have brought along.
        input.PlayerData!.ElixirId = options.Has("potion") ? options.Get("potion", "") : null;
        Print("power of his team", PowerOf(input.PlayerData), "");
        Print("power of the opponents", PowerOf(input.OpponentData!), "");
        var report = Play(input, options, runs);
        Print("wins", Percent(report.Wins, runs), "%");
        Print("turns", report.Runs.Average(run => run.Turns), "turns");
        Print("longest", report.Runs.Max(run => run.Turns), "turns");
        // DefaultIfEmpty puts in a zero when no battle was won, since the average of an empty
        // sequence would throw.
        Print("stars of a win", report.Runs.Where(run => run.Outcome == LevelSimulationOutcome.Win).Select(run => run.Stars).DefaultIfEmpty().Average(), "stars");
        Print("won without a loss", Percent(report.Runs.Count(run => run is { Outcome: LevelSimulationOutcome.Win, Stars: 3 }), runs), "%");
        Print("somebody fell before his first turn", report.Unfair, "%");
        Print("the opponents' hardest blow", Math.Round(report.HardestBlow), "% of a full life");
        Print("the weakest at the player's first turn", Math.Round(report.FirstLife), "% of his life, at least");
        Print("against the last one alone", Math.Round(report.LastStand, 1), "rounds");
        Print("stuck", report.Stuck, "battles");
        Print("errors", report.Errors, "battles");
        // One battle for each different error, three at most; its seed is named with it.
        foreach (var run in report.Runs.Where(run => run.Error is not null).DistinctBy(run => run.Error).Take(3)) Console.Error.WriteLine($"Battle {run.Seed}: {run.Error}");
        return report.Stuck + report.Errors == 0 ? 0 : 1;
    }

    /// <summary>
    /// Adds up the characters of all waves, so a side that comes in several waves counts with its
    /// whole strength.
    /// </summary>
    private static int PowerOf(PlayerData side) => side.CharacterStages!.SelectMany(static wave => wave.Characters!).Sum(static one => CharacterUtility.CalculatePower(one.GetCharacterData()!, one.Character));

    /// <summary>Where nearly everybody wins, or nobody, skill can't show. So this finds the health with which the beginner wins as often as wanted.</summary>
    private static int Even(GameplayData input, int share)
    {
        // With 400 battles one win is a quarter of a point, which is how finely the share can be
        // measured.
        const int trials = 400;
        // These are the very boosts that the input holds, and missing ones are put into it.
        // Writing to this list therefore changes the battles that follow.
        var opponents = input.OpponentData!.CharacterStages!.SelectMany(stage => stage.Characters!).Select(pointer => pointer.Character!.Boost ??= new()).ToList();
        // The usual health as a percentage, noted before the first change, so that each attempt
        // starts from it and not from the attempt before.
        var usual = opponents.ConvertAll(boost => 100 + boost.Health);
        // Halves the range between a health taken to be low enough and one taken to be too high;
        // neither end is tried beforehand. The first attempt is at 260 %, and nine at most bring
        // the ends to neighbouring numbers. The same seed is used throughout, so attempts differ
        // by health alone.
        var (least, most) = (20, 500);
        while (most - least > 1)
        {
            var middle = (least + most) / 2;
            Give(middle);
            var wins = LevelSimulationRunner.Run(input, trials, 1, MaxActions, static () => new SensiblePolicy(), static () => new BotPolicy()).Wins;
            // More health means fewer wins, so a share that is still reached moves the lower end
            // up.
            if (Percent(wins, trials) >= share) least = middle;
            else most = middle;
        }
        // The last attempt may have been one that was too hard, so the health found is set once
        // more before it is returned.
        Give(least);
        return least;

        void Give(int percent)
        {
            // Scales the whole health and then takes the 100 off again, because a boost holds only
            // what differs from it. A boost of 20 is 120 in all; half of that is 60, which gives a
            // boost of -40.
            for (var index = 0; index < opponents.Count; index++) opponents[index].Health = usual[index] * percent / 100 - 100;
        }
    }
}

/// <summary>
/// Plays the campaigns, the first fights of other kinds of players, and the side roads, and holds
/// each against the share in balance.md. Compare prints a line for each level and gathers those
/// that miss.
/// </summary>
internal sealed class SimulateAll : Simulate
{
    /// <summary>As many points may a level's share of wins lie beside the one that was meant.</summary>
    private const double Tolerance = 5;

    /// <summary>
    /// This row has no levels that could be looked up, so its battles go through PlayStop.
    /// </summary>
    private const string DeathLineRow = "DeathLine";

    public override string Name => "simulate all";
    public override string About => "[--runs 500]: plays every level, challenge, event and stop of the death line, beside the shares that balance.md gives";

    protected override int Run(Options options, GameContent content)
    {
        var (balance, runs) = (Path.Combine(content.Root, "definitions", "balance.md"), options.Get("runs", 500));
        var faults = new List<string>();
        var meant = ReadBalance(balance);
        foreach (var battle in Beginner.PlayCampaigns())
        {
            var report = Play(battle.Input, options, runs);
            var campaign = LevelCollection.Instance.Campaigns!.FindIndex(known => known.Id == battle.Campaign);
            // Rows of the table belong to campaigns by their order alone, so both must be in the
            // same order. A battle whose campaign isn't in the collection is meant to be won by
            // all.
            Compare(battle.Campaign, battle.Level, campaign < 0 ? 100 : meant[campaign][battle.Level], report);
        }
        // The first battle of the sequence is passed over, and no more are played than the row has
        // shares.
        foreach (var (diligence, shares) in ReadFirstFights(balance))
        foreach (var battle in Beginner.PlayCampaigns(diligence).Skip(1).Take(shares.Length))
            Compare($"{diligence}, {battle.Campaign}", battle.Level, shares[battle.Level], Play(battle.Input, options, runs));
        foreach (var (id, heroLevels, shares) in ReadSideRoads(balance))
            for (var level = 0; level < shares.Length; level++)
            {
                var place = id == DeathLineRow ? null : FindLevel(id, level);
                // The last hero level holds for all levels after it: with "3 5", the first battle
                // is at 3 and the second, third and later ones at 5.
                var team = Beginner.GetTeamAt(heroLevels[Math.Min(level, heroLevels.Length - 1)], place);
                Compare(id, level, shares[level], place is null ? PlayStop(level, team, options, runs) : Play(Beginner.CreateInput(place, team), options, runs));
            }

        // Among hundreds of lines nobody finds them.
        foreach (var fault in faults) Console.WriteLine($"beside the plan: {fault}");
        Print("levels beside the plan", faults.Count, "levels");
        return faults.Count == 0 ? 0 : 1;

        void Compare(string id, int level, int wanted, LevelSimulationReport report)
        {
            var (wins, turns) = (Percent(report.Wins, report.RunCount), report.Runs.Average(run => run.Turns));
            // Both ends count: a share of 75 allows 70 to 80 % of wins. The average must also lie
            // between 10 and 40 turns, and a single stuck or broken battle fails the level.
            var holds = Math.Abs(wins - wanted) <= Tolerance && turns is >= 10 and <= 40 && report.Stuck + report.Errors == 0;
            var line = FormattableString.Invariant(
                $"{id} {level + 1}: {wins:0.0} % won, meant {wanted} %, {turns:0.0} turns, {report.Unfair:0} % unfair, {report.LastStand:0.0} rounds against the last one, {report.Stuck} stuck, {report.Errors} errors");
            if (!holds) faults.Add(line);
            Console.WriteLine(line);
        }
    }

    /// <summary>A level of a challenge or an event as its row in balance.md has it; null where there is none.</summary>
    public static GameplayData? FindSideRoad(GameContent content, string? id, int level)
    {
        // A row is a value, so when none fits, FirstOrDefault gives one whose Id is null; that is
        // what the next line asks for.
        var row = ReadSideRoads(Path.Combine(content.Root, "definitions", "balance.md")).FirstOrDefault(row => row.Id == id && row.Id != DeathLineRow && level < row.Shares.Length);
        if (row.Id is null) return null;
        var place = FindLevel(row.Id, level);
        return Beginner.CreateInput(place, Beginner.GetTeamAt(row.HeroLevels[Math.Min(level, row.HeroLevels.Length - 1)], place));
    }

    /// <summary>Its stops are dealt anew every day, so every battle is one of another day.</summary>
    private static LevelSimulationReport PlayStop(int stop, CharacterStageData team, Options options, int runs)
    {
        // Taken here, on the thread where it is entered, for the threads below to enter it
        // themselves.
        var (catalogue, policy, results) = (Catalogue.Instance, GetPolicy(options), new LevelSimulationRunResult[runs]);
        Parallel.For(0, runs, run =>
        {
            using var entered = Current.Enter(catalogue);
            var riders = team.Characters!.Select(static pointer => pointer.Character!).ToArray();
            // The number of the battle is the seed of the day, so the same days come back with
            // each call and --seed has no part in them.
            var day = DeathLineDay.Deal(catalogue.DeathLineDefinition, riders, riders, new Rules.Core.Random(run));
            // Each battle writes only its own place in the array, so no lock is needed, and the
            // order of the results doesn't depend on the threads.
            results[run] = LevelSimulationRunner.RunOnce(Beginner.CreateInput(day[stop], team), run, MaxActions, policy(), new BotPolicy());
        });
        return new LevelSimulationReport(results);
    }

    /// <summary>
    /// Challenges are searched first, then the seasons of events. A row in balance.md without a
    /// level behind it stops the command instead of being passed over.
    /// </summary>
    private static LevelData FindLevel(string id, int level) =>
        ChallengeCollection.Instance.Challenges?.Find(challenge => challenge.Id == id)?.GetLevel(level) ?? EventLevelCollection.Instance.GetSeason(id)?.Levels.At(level)
        ?? throw new FormatException($"balance.md gives a share for level {level + 1} of '{id}', which isn't there.");

    /// <summary>For those who do less than the beginner whom the campaigns are made for.</summary>
    private static IEnumerable<(Diligence Diligence, int[] Shares)> ReadFirstFights(string file) =>
        from line in File.ReadLines(file)
        let cells = line.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
        where cells.Length == 3 && Enum.GetNames<Diligence>().Contains(cells[0])
        select (Enum.Parse<Diligence>(cells[0]), Numbers(cells[2]));

    /// <summary>Below the campaigns: who is meant, the team's level at each of its battles, and the shares.</summary>
    private static IEnumerable<(string Id, int[] HeroLevels, int[] Shares)> ReadSideRoads(string file) =>
        from line in File.ReadLines(file).SkipWhile(line => !line.StartsWith("## Challenges", StringComparison.Ordinal))
            .Skip(1).TakeWhile(line => !line.StartsWith("## ", StringComparison.Ordinal))
        let cells = line.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
        where cells.Length == 3 && cells[1].Split(' ').All(number => int.TryParse(number, out _))
        from id in cells[0].Split(", ")
        select (id, Numbers(cells[1]), Numbers(cells[2]));

    /// <summary>
    /// Numbers must be parted by single spaces: "75 80" gives 75 and 80, while an empty piece or a
    /// word throws.
    /// </summary>
    private static int[] Numbers(string cell) => [.. cell.Split(' ').Select(int.Parse)];

    /// <summary>The shares stand in a table: one row a campaign, one number a level.</summary>
    private static List<int[]> ReadBalance(string file) =>
    [
        .. from line in File.ReadLines(file).SkipWhile(line => !line.StartsWith("## Levels", StringComparison.Ordinal))
                .Skip(1).TakeWhile(line => !line.StartsWith("## ", StringComparison.Ordinal))
            let cells = line.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            where cells.Length == 3
            let shares = cells[1].Replace("*", "", StringComparison.Ordinal).Split(' ')
            where shares.All(share => int.TryParse(share, out _))
            select shares.Select(int.Parse).ToArray(),
    ];
}

/// <summary>
/// Finds fighters that are too strong or too weak by how often their side wins in random battles.
/// PlayRandomBattles plays them and reports each decided one to the tally in Run.
/// </summary>
internal sealed class SimulateFighters : Simulate
{
    public override string Name => "simulate fighters";
    public override string About => "[--runs 60000] [--level 1] [--team 5]: random teams at equal strength; how often each fighter is on the winning side";

    protected override int Run(Options options, GameContent content)
    {
        var (runs, level, team) = (options.Get("runs", 60000), options.Get("level", 1), options.Get("team", 5));
        var tally = new Dictionary<string, (int Battles, int Wins)>();
        // PlayRandomBattles calls this under its lock, so the dictionary needs none of its own.
        var report = PlayRandomBattles(options, runs, team, level, (input, won) =>
        {
            // Both sides are counted, one as winner and the other as loser. Teams of five so add
            // ten battles and five wins, which puts the mean of the whole tally at 50 %.
            foreach (var (side, hasWon) in new[] { (input.PlayerData!, won), (input.OpponentData!, !won) })
            foreach (var pointer in side.CharacterStages![0].Characters!)
            {
                var (battles, wins) = tally.GetValueOrDefault(pointer.Character!.Id!);
                tally[pointer.Character.Id!] = (battles + 1, wins + (hasWon ? 1 : 0));
            }
        });

        var shares = tally.Select(entry => (Id: entry.Key, Share: Percent(entry.Value.Wins, entry.Value.Battles))).OrderByDescending(entry => entry.Share).ToList();
        foreach (var (id, share) in shares) Print(id, Math.Round(share, 1), "%");
        report.Print();
        // Each fighter must lie between 45 and 55 %, both included. With few runs chance alone can
        // push one out.
        return report.Unfinished == 0 && shares.TrueForAll(entry => entry.Share is >= 45 and <= 55) ? 0 : 1;
    }

    /// <summary>How a crowd of battles went.</summary>
    internal sealed record Crowd(int Battles, int PlayerWins, int Draws, int Unfinished, int[] Turns, string? Error)
    {
        public void Print()
        {
            Command.Print("battles", Battles, "battles");
            Command.Print("won by the player", Percent(PlayerWins, Battles), "%");
            Command.Print("draws", Draws, "battles");
            // Relies on the turns being sorted and on at least one battle. Of 60000 battles it
            // takes the one at index 30000.
            Command.Print("middle battle", Turns[Turns.Length / 2], "turns");
            Command.Print("longest battle", Turns[^1], "turns");
            Command.Print("unfinished", Unfinished, "battles");
            if (Error is not null) Console.Error.WriteLine(Error);
        }
    }

    /// <summary>
    /// Plays random battles on many threads and calls see for those that somebody has won, never
    /// for two at once. What see does holds up the other threads, so it should be short.
    /// </summary>
    internal static Crowd PlayRandomBattles(Options options, int runs, int teamSize, int level, Action<GameplayData, bool> see)
    {
        var catalogue = Catalogue.Instance;
        var (gate, turns, policy) = (new Lock(), new int[runs], GetPolicy(options));
        int wins = 0, draws = 0, unfinished = 0;
        string? error = null;
        Parallel.For(0, runs, run =>
        {
            using var entered = Current.Enter(catalogue);
            // The teams follow from the seed and the number of the battle, so they don't depend on
            // which thread plays it.
            var input = RandomBattles.Create(new Rules.Core.Random(options.Get("seed", 1) + run), teamSize, level);
            var result = LevelSimulationRunner.RunOnce(input, run, MaxActions, policy(), new BotPolicy());
            turns[run] = result.Turns;
            lock (gate)
            {
                // Keeps the first error to arrive under the lock, which needn't be that of the
                // lowest battle.
                if (result.Error is not null) error ??= $"{TeamOf(input.PlayerData!)} against {TeamOf(input.OpponentData!)}, battle {run}: {result.Error}";
                // Unfinished battles are sorted out first. Of the others, one without stars is a
                // draw and isn't shown to see, so draws don't enter the fighters' shares.
                if (result.Outcome is LevelSimulationOutcome.Stuck or LevelSimulationOutcome.Error) unfinished++;
                else if (result.Stars == 0) draws++;
                else see(input, result.Outcome == LevelSimulationOutcome.Win);
                if (result.Outcome == LevelSimulationOutcome.Win) wins++;
            }
        });
        // From here on an index no longer stands for a battle; Crowd.Print needs the order for its
        // middle and longest.
        Array.Sort(turns);
        return new Crowd(runs, wins, draws, unfinished, turns, error);

        static string TeamOf(PlayerData side) => string.Join(", ", side.CharacterStages![0].Characters!.Select(static one => one.Character!.Id));
    }
}

/// <summary>
/// Looks for battles that break the rules and not for balance. Each is watched by a BattleLedger of
/// its own, and one that doesn't end or doesn't add up fails the command.
/// </summary>
internal sealed class SimulateBattles : Simulate
{
    public override string Name => "simulate battles";
    public override string About => "[--runs 1000000]: random teams of one to seven at any level, who play anything; every battle must end and add up";

    protected override int Run(Options options, GameContent content)
    {
        var runs = options.Get("runs", 1_000_000);
        // A long, because a million battles of up to 5000 actions could reach five thousand
        // million, more than an int holds.
        long plays = 0;
        int unfinished = 0, unbalanced = 0, longest = 0;
        Parallel.For(0, runs, run =>
        {
            using var entered = Current.Enter(content.Catalogue);
            // One generator gives the team size, then the level, then the teams, in this order.
            // Another draw in between would change the battles that belong to a seed.
            var random = new Rules.Core.Random(options.Get("seed", 1) + run);
            var ledger = new BattleLedger();
            var result = LevelSimulationRunner.RunOnce(
                RandomBattles.Create(random, random.Next(1, 8), random.Next(1, 41)), run, 5 * MaxActions, watch: ledger.Watch);
            Interlocked.Add(ref plays, result.Actions);
            if (!ledger.Balances) Interlocked.Increment(ref unbalanced);
            // Raises the maximum without a lock. If another thread changed it meanwhile, the
            // exchange does nothing and the new value is looked at: 35 against a seen 30 tries
            // again when it finds 33, and gives up when it finds 40.
            for (var seen = longest; result.Turns > seen; seen = longest) Interlocked.CompareExchange(ref longest, result.Turns, seen);
            // Each error is counted, but only the first three are printed. The count is raised
            // only when there is an error, because the test before it comes first.
            if (result.Error is { } error && Interlocked.Increment(ref unfinished) < 4) Console.Error.WriteLine($"Battle {run}: {error}");
        });
        Print("battles", runs, "battles");
        Print("card plays", plays, "plays");
        Print("longest battle", longest, "turns");
        Print("unfinished", unfinished, "battles");
        Print("not adding up", unbalanced, "battles");
        return unfinished + unbalanced == 0 ? 0 : 1;
    }
}
