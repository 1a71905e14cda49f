using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Workshop.Simulation;
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop.Commands;

/// <summary>Follows players over months, as the server has them grow: there shall always be something to do, and often something new.</summary>
internal sealed class SimulateGrowth : Simulate
{
    private const int BattlesPerLevel = 2, LongestWait = 4;

    /// <summary>So many days in a row without anything new are too many.</summary>
    private const int LongestLull = 3;

    /// <summary>So many days in a row may all doors behind which there is a new fight be shut, as long as a tale goes on.</summary>
    private const int LongestShut = 2;

    /// <summary>So much more power of a hero, in percent, is felt in a fight.</summary>
    private const double Noticed = 6;

    /// <summary>The table's days; the last one comes by itself.</summary>
    private static readonly int[] _shown = [1, 3, 7, 12, 20, 30, 45, 60, 75, 90];

    /// <summary>The days on which the months end that are always the same: with a season in them, and without.</summary>
    private static readonly DateTimeOffset _end = new(2027, 3, 1, 20, 0, 0, TimeSpan.Zero);

    public override string Name => "simulate growth";
    public override string About => "[--days 90] [--player brief|steady|eager] [--seed 1] [--diary] [--profile NAME]: three players live so long by the server's rules: what each can do, finds new and lacks; --diary tells every day; --profile keeps one of them, whose last day is today, to be played on. Before that, what a beginner can afford after each level";

    protected override int Run(Options options, GameContent content)
    {
        var (days, seed) = (options.Get("days", 90), options.Get("seed", 1));
        var habits = Habit.All.Where(habit => options.Get("player", habit.Name).Equals(habit.Name, StringComparison.OrdinalIgnoreCase)).ToList();
        if (habits.Count == 0) throw new FormatException($"--player: expected {string.Join(", ", Habit.All.Select(static habit => habit.Name))}.");
        if (options.Get("profile", "") is { Length: > 0 } profile)
        {
            Tell(habits[0], Grow(profile, habits[0], days, seed), options.Has("diary"));
            return 0;
        }

        var isQuick = FollowFirstTale();
        Print("seed", seed, "(--seed for other luck)");
        var lives = Task.WhenAll(habits.Select(habit => Task.Run(() => InFolder(folder => new GrowthTrial(folder, ContentFolder.Written).Live(habit, days, _end, $"{habit.Name} {folder}", seed))))).GetAwaiter().GetResult();
        return habits.Zip(lives, (habit, life) => Tell(habit, life, options.Has("diary"))).Aggregate(isQuick, static (all, one) => all && one) ? 0 : 1;
    }

    /// <summary>Leaves a player in a new profile, as if he had played there until now.</summary>
    private static List<GrownDay> Grow(string profile, Habit habit, int days, int seed)
    {
        var folder = ProfileFolder.Of(profile);
        if (Directory.Exists(folder)) throw new FormatException($"--profile: {folder} is there already.");
        using var hold = new ProfileHold(folder);
        hold.Take();
        return new GrowthTrial(ProfileFolder.ServerOf(profile), ContentFolder.Written).Live(habit, days, TimeProvider.System.GetUtcNow(), DrawSecret(folder), seed).GetAwaiter().GetResult();
    }

    /// <summary>That by which the game signs in from this profile.</summary>
    private static string DrawSecret(string folder)
    {
        using var stage = new Stage { Dice = new() }.Enter();
        GameContext.Instance.Put(new Preferences(folder));
        return LocalPlayIdentity.Secret;
    }

    /// <returns>Whether every visit had something to offer, and news were never long in coming.</returns>
    private static bool Tell(Habit habit, List<GrownDay> life, bool everyDay)
    {
        Console.WriteLine($"\n| {habit.Name} | Level | Animals | Power | Second team | Animals' levels | Tales | Won | New since | To do | Lacks | Coins | Food | Arena |\n|---|---|---|---|---|---|---|---|---|---|---|---|---|---|");
        var (lull, longest, idle, told, shut) = (0, 0, 0, 0, 0);
        var waits = new List<string>();
        foreach (var day in life)
        {
            lull = day.News.Count > 0 ? 0 : lull + 1;
            longest = Math.Max(longest, lull);
            idle += day.Idle;
            shut = day.HasGoal ? 0 : shut + 1;
            if (shut == LongestShut + 1 && day.Levels < life[^1].Levels) waits.Add($"day {day.Day - LongestShut}, level {day.Commander}");
            if (!everyDay && !_shown.Contains(day.Day) && day != life[^1]) continue;
            var news = life.Skip(told).Take(day.Day - told).ToList();
            var since = everyDay ? string.Join(", ", day.News) : FormattableString.Invariant($"{news.Sum(static one => one.News.Count)} on {news.Count(static one => one.News.Count > 0)} of {news.Count} days");
            Console.WriteLine(FormattableString.Invariant(
                $"| {day.Day} | {day.Commander} | {day.Animals} | {day.Power} | {day.SecondTeam} | {day.Heroes} | {day.Levels} | {day.Wins}/{day.Battles} | {since} | {string.Join(", ", day.Ways)} | {string.Join(", ", day.Lacks)} | {day.Coins} | {day.Food} | {day.Rank} |"));
            told = day.Day;
        }
        Print("visits with nothing but won levels", idle, idle == 0 ? "" : $"(day {string.Join(", ", life.Where(static day => day.Idle > 0).Select(static day => day.Day))})");
        Print("longest time without anything new", longest, "days");
        Print("times when all new fights were shut for days", waits.Count, waits.Count == 0 ? "" : $"({string.Join("; ", waits)})");
        return idle == 0 && longest < LongestLull && waits.Count == 0;
    }

    /// <summary>What the first campaign's prizes buy: a player shall notice every few battles that his animals have grown.</summary>
    private static bool FollowFirstTale()
    {
        var campaign = LevelCollection.Instance.Campaigns![0].Id;
        var known = new Dictionary<string, (int Power, int Cards, int Stars)>();
        var (waited, longest) = (0, 0);
        foreach (var battle in Beginner.PlayCampaigns().Where(battle => battle.Campaign == campaign))
        {
            var gains = battle.Input.PlayerData!.CharacterStages![0].Characters!.Select(pointer => Compare(known, pointer.Character!)).OfType<string>().ToArray();
            waited = gains.Length > 0 ? 0 : waited + BattlesPerLevel;
            longest = Math.Max(longest, waited + BattlesPerLevel);
            Console.WriteLine($"{battle.Campaign} {battle.Level + 1}: {(gains.Length > 0 ? string.Join(", ", gains) : "nothing new")}");
        }
        Print("longest wait", longest, "battles");
        return longest <= LongestWait;
    }

    /// <summary>What is new about a hero since it was last noticed; null for nothing worth a word.</summary>
    private static string? Compare(Dictionary<string, (int Power, int Cards, int Stars)> known, CharacterDynamicData hero)
    {
        var now = (Power: CharacterUtility.CalculatePower(hero.GetCharacterData()!, hero), Cards: hero.Cards?.Sum(static card => card.Level) ?? 0, Stars: hero.RankLevel);
        var isNew = !known.TryGetValue(hero.Id!, out var before);
        var percent = isNew ? 0 : 100.0 * (now.Power - before.Power) / before.Power;
        var gain = isNew ? "joins" : now.Stars > before.Stars ? "a star" : now.Cards > before.Cards ? "a better card" : percent >= Noticed ? FormattableString.Invariant($"+{percent:0} %") : null;
        if (gain is null) return null;
        known[hero.Id!] = now;
        return $"{hero.Id} {gain}";
    }
}
