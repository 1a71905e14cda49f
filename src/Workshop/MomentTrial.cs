using System.Diagnostics;
using Cowbell.Game.Pages.Home;
using Cowbell.Server;
using Cowbell.Workshop.Trials;

namespace Cowbell.Workshop;

/// <summary>Disturbs new players in their lessons, each at another moment, and compares what they have in the end with one who was left alone.</summary>
public sealed class MomentTrial(string folder)
{
    /// <summary>So many players share the moments at which games are killed.</summary>
    public const int Players = 4;

    /// <summary>So many milliseconds a doomed game goes on after its last tap at most: as long as an answer may take.</summary>
    private const int LongestAgony = 150;

    private const string Kills = "kills.txt";

    /// <summary>Where something is given, and no lesson speaks.</summary>
    private static readonly string[] _prizes = ["free-LevelUpPopUp", "free-EggChestPopUp", "free-DailyRewardsPopUp"];

    private readonly Dictionary<string, long> _gifts = [];

    /// <summary>Goes through all lessons, undisturbed.</summary>
    /// <returns>The first moment of each step, and some between them.</returns>
    public List<string> Learn()
    {
        var home = Path.Combine(folder, "calm");
        var moments = new List<string>();
        using (var road = new LessonRoad(home))
        {
            road.Stops = () =>
            {
                moments.Add(road.Moment);
                return false;
            };
            road.Learn();
        }
        using var books = Open(home);
        foreach (var (gift, amount) in books.Read()) _gifts.Add(gift, amount);
        return [.. moments.Where(static moment => !moment.StartsWith("free", StringComparison.Ordinal) || _prizes.Contains(moment)).DistinctBy(static moment => _prizes.Contains(moment) ? moment : moment[..moment.LastIndexOf('-')])];
    }

    /// <summary>Has a player follow the lessons as far as a moment, and then only tap about wildly. Afterwards he goes home, and sees all lessons to their end.</summary>
    /// <returns>What went wrong.</returns>
    public List<string> Disturb(string moment, int taps, int seed)
    {
        var home = Path.Combine(folder, moment);
        string? late;
        using (var road = new LessonRoad(home))
        {
            try
            {
                road.Stops = () => road.Moment == moment;
                if (road.Learn()) throw new ArgumentException("This moment didn't come.");
                var wanderer = new Wanderer(home, seed, learns: true, road.Game);
                var trouble = wanderer.Defy(taps);
                (road.Game, road.Stops) = (wanderer.Game, null);
                if (trouble is not null) throw new TimeoutException(trouble);
                road.Learn();
                late = road.Late;
            }
            catch (Exception error)
            {
                road.Game.Save($"{home}.jpg");
                return [error.ToString()];
            }
        }
        return Compare(home, late);
    }

    /// <summary>Kills a game together with its server at each moment, and starts them again, until all lessons are over.</summary>
    /// <returns>How often, and what went wrong.</returns>
    public (int Kills, List<string> Faults) Kill(int player)
    {
        var home = Directory.CreateDirectory(Path.Combine(folder, $"killed-{player}")).FullName;
        while (true)
        {
            var before = ReadKills(home).Length;
            using var game = Process.Start(new ProcessStartInfo(ThisProgram.File, ["wander", "moments", "--play", home, "--player", $"{player}"]) { RedirectStandardError = true })!;
            var trouble = game.StandardError.ReadToEnd();
            game.WaitForExit();
            var kills = ReadKills(home).Length;
            if (game.ExitCode == 0) return (kills, Compare(home));
            if (kills == before) return (kills, [trouble]);
        }
    }

    /// <summary>What such a game does: it follows the lessons, and dies soon after a tap at a moment at which it hasn't died before.</summary>
    public static void Play(string home, int player)
    {
        var known = ReadKills(home).ToHashSet();
        var dice = new Random(player * 1000 + known.Count);
        ServerProcess? server = null;
        using var road = new LessonRoad(home);
        road.Stops = () =>
        {
            var moment = $"{road.Game.Ask(static () => HomePage.CurrentCampaignLevel)} {road.Moment}";
            if (server is not null) Die();
            if (moment.Sum(static letter => letter) % Players != player || known.Contains(moment) || road.Game.Ask(static () => LocalServer.Instance.Process) is not { } running) return false;
            File.AppendAllLines(Path.Combine(home, Kills), [moment]);
            server = running;
            Task.Delay(TimeSpan.FromMilliseconds(dice.Next(LongestAgony)), TimeProvider.System).ContinueWith(_ => Die(), TaskScheduler.Default);
            return false;
        };
        road.Learn();

        void Die()
        {
            server!.Kill();
            Process.GetCurrentProcess().Kill();
        }
    }

    private static string[] ReadKills(string home) => Path.Combine(home, Kills) is var file && File.Exists(file) ? File.ReadAllLines(file) : [];

    /// <summary>What he has that isn't what there is to have.</summary>
    /// <param name="late">Who is still to come.</param>
    private List<string> Compare(string home, string? late = null)
    {
        using var books = Open(home);
        var gifts = books.Read();
        return [.. books.FindWrongPayments(), .. _gifts.Where(gift => gift.Key != late && gifts.GetValueOrDefault(gift.Key) < gift.Value).Select(gift => $"{gift.Key}: {gift.Value} expected, found {gifts.GetValueOrDefault(gift.Key)}")];
    }

    private static GiftBooks Open(string home) => new(Path.Combine(home, "server"), ContentFolder.Written);
}
