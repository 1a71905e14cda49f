using Cowbell.Rules.Content;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Matches;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;

namespace Cowbell.Workshop.Trials;

/// <summary>How much somebody plays: at which hours he comes, and how many battles he wants each time.</summary>
public sealed record Habit(string Name, int[] Hours, int Battles)
{
    /// <summary>One who looks in before he sleeps, one who comes twice a day, and one who plays for hours.</summary>
    public static IReadOnlyList<Habit> All { get; } = [new("Brief", [21], 3), new("Steady", [13, 21], 5), new("Eager", [10, 14, 18, 22], 12)];
}

/// <summary>How a player's day was.</summary>
/// <param name="Day">Counted from 1.</param>
/// <param name="Commander">His level, as he reads it.</param>
/// <param name="Power">That of his five best.</param>
/// <param name="SecondTeam">That of the five behind them.</param>
/// <param name="Heroes">The levels of all, the strongest first.</param>
/// <param name="Levels">Of the tales, won so far.</param>
/// <param name="Ways">What he did, or could still have done when he left.</param>
/// <param name="News">What there was that he hadn't had or seen before.</param>
/// <param name="Lacks">What keeps his five best from growing.</param>
/// <param name="Idle">Visits in which there was nothing but levels that he had won before.</param>
/// <param name="HasGoal">Whether there stood a fight open that he had never won: in a tale, a challenge or the season.</param>
/// <param name="Rank">His place in the arena after his last battle there; 0 before the first.</param>
public sealed record GrownDay(int Day, int Commander, int Animals, int Power, int SecondTeam, string Heroes, int Levels, int Battles, int Wins, IReadOnlyList<string> Ways, IReadOnlyList<string> News, IReadOnlyList<string> Lacks, long Coins, long Food, int Idle, bool HasGoal, int Rank);

/// <summary>Lives a player's months in minutes: through the calls of the server and its midnights, with battles that are really fought.</summary>
/// <param name="folder">The server's. What has grown there can be played on.</param>
public sealed class GrowthTrial(string folder, string content)
{
    /// <param name="secret">By which the player's installation signs in.</param>
    /// <param name="end">The moment at which his last visit is over.</param>
    /// <param name="seed">With the same one and the same end he has the same luck again.</param>
    public async Task<List<GrownDay>> Live(Habit habit, int days, DateTimeOffset end, string secret, int seed)
    {
        var luck = new Rules.Core.Random(seed);
        var rules = GameContent.Open(content);
        rules.NewDice = () => new Rules.Core.Random(luck.Next());
        rules.NewName = () => new Guid(luck.Next(), 0, 0, new byte[8]);
        rules.Catalogue.TutorialCollection.ShowTutorials = false;
        var clock = new Clock { Now = end.AddDays(-days) };
        var gameClock = new GameClock(clock);
        gameClock.SetZoneOffset(rules.Catalogue.GameConfigs.TimeZoneOffset);
        // In the morning: whoever began late in the evening would play past midnight, which comes only when a day is over.
        clock.Now = gameClock.Today;

        using var held = ServerFolder.Take(folder);
        var log = new ServerLog(held.LogFile, clock);
        var players = new PlayersFile(held, clock).Open(Saves.Own, flushes: false);
        await using var vault = new Vault(held.PlayersFile, players, rules, gameClock, static (_, _) => { });
        await using var agenda = new Agenda(vault, gameClock, log, watches: false);
        using var rooms = new Rooms(log, clock);
        var desk = new CallDesk(rules, vault, new Lobby(rooms, new Listeners(), clock), log);

        await agenda.DoWhatIsDue();
        var id = await vault.Write(store => store.Create(secret, build: 1, luck.Next()).Id);
        var player = new Regular(id, desk, vault, habit, seed, pass: time => clock.Now += time);
        var diary = new List<GrownDay>();
        for (var day = 1; day <= days; day++)
        {
            foreach (var hour in habit.Hours)
            {
                // The last day ends with its last visit.
                var next = gameClock.Today.AddHours(hour);
                if (next > clock.Now) clock.Now = next;
                await player.Visit(isLast: hour == habit.Hours[^1]);
            }
            diary.Add(player.EndDay(day));
            clock.Now = gameClock.NextDay;
            if (!await agenda.DoWhatIsDue()) throw new InvalidOperationException($"Day {day}: a midnight failed. {File.ReadAllText(held.LogFile)}");
        }
        return diary;
    }

    private sealed class Clock : TimeProvider
    {
        public DateTimeOffset Now { get; set; }

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
