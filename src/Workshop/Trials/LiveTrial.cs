using System.Collections.Concurrent;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Server;
using Cowbell.Server.Players;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="LiveTrial"/> found.</summary>
/// <param name="Ended">Matches that a player saw end.</param>
/// <param name="Apart">Those that its two players saw end in different ways.</param>
/// <param name="Given">Matches that somebody gave up.</param>
/// <param name="Nonsense">Messages that make no sense.</param>
public sealed record LiveResult(int Ended, int Apart, int Given, int Cuts, int Nonsense, AnswerTime Answer, double MegabytesAfter, List<string> Faults);

/// <summary>Plays many live matches at once on a real server, over real sockets.</summary>
/// <param name="thought">How long a player thinks before a card.</param>
/// <param name="pace">How many times as fast the server's clock runs, so that nobody waits long for those who are away.</param>
public sealed class LiveTrial(string folder, string content, int players, double trouble, int nonsense, TimeSpan thought, double pace)
{
    private const int Household = 400;

    private static readonly TimeSpan _longest = TimeSpan.FromMinutes(5);

    public async Task<LiveResult> Run(int matches)
    {
        var rules = ArenaTrial.OpenToAll(content);
        rules.Catalogue.OnlineBattleDefinition.UnlockLevel = 1;
        await using var server = await GameServer.Start(folder, 0, new FastClock(pace), Task.FromResult(rules));
        var contenders = new List<Contender>();
        var guests = new List<Guest>();
        for (var i = 0; i < players; i++)
        {
            var guest = new Guest(server.Port, server.Key, household: i / Household);
            await guest.SignIn();
            await guest.Connect();
            guests.Add(guest);
            contenders.Add(new Contender(guest, i, trouble, nonsense, thought));
        }

        var (begun, given) = (0, 0);
        var ends = new ConcurrentBag<LiveEnd>();
        var faults = new ConcurrentBag<string>();
        await Task.WhenAll(contenders.Select((contender, i) => Task.Run(async () =>
        {
            var dice = new Random(i);
            var animals = rules.Catalogue.Characters.Characters.Where(static animal => !animal.IsBotOnly).Select(static animal => animal.Id).ToArray();
            while (Interlocked.Increment(ref begun) <= 2 * matches)
                try
                {
                    dice.Shuffle(animals);
                    var team = animals.Take(StageTeamUtility.SelectableSlots).Select(static (id, place) => new CharacterPointerId { CharacterId = id, SlotId = place + 1 }).ToList();
                    if (await contender.Play(team).WaitAsync(_longest) is { } end) ends.Add(end);
                    else Interlocked.Increment(ref given);
                }
                catch (Exception error)
                {
                    faults.Add(error is TimeoutException ? $"A player waited for ever: {contender}" : error.ToString());
                    return;
                }
        })));

        var ended = ends.DistinctBy(static end => end.Match).Count();
        if (await Count(guests, atLeast: ended) is var counted && counted < ended) faults.Add($"Of {ended} matches that were fought to their end, players were told {counted} times that one counts.");
        var result = new LiveResult(
            ended, ends.GroupBy(static end => end.Match).Count(static match => match.Distinct().Count() > 1), given,
            contenders.Sum(static contender => contender.Cuts), contenders.Sum(static contender => contender.Nonsense),
            AnswerTime.Of(contenders.SelectMany(static contender => contender.Answers)), GC.GetTotalMemory(forceFullCollection: true) / 1e6, [.. faults]);
        contenders.ForEach(static contender => contender.Dispose());
        return result;
    }

    /// <summary>How many matches stand in the players' books. The last ones may still be on their way there.</summary>
    private static async Task<long> Count(List<Guest> guests, int atLeast)
    {
        for (var tries = 0; ; tries++)
        {
            var counted = 0L;
            foreach (var guest in guests)
                counted += (await guest.Ask(RemoteCalls.GetAchievements, new RequestDTO())).Payload!.Achievements.Where(static honour => honour.Metric == AchievementMetric.CompleteArenaMatches).Sum(static honour => honour.Progress);
            if (counted >= atLeast || tries == 20) return counted;
            await Task.Delay(TimeSpan.FromSeconds(0.1), TimeProvider.System);
        }
    }

    private sealed class FastClock(double pace) : TimeProvider
    {
        private readonly DateTimeOffset _start = System.GetUtcNow();

        public override DateTimeOffset GetUtcNow() => _start + (System.GetUtcNow() - _start) * pace;

        public override long GetTimestamp() => (long)(System.GetTimestamp() * pace);
    }
}
