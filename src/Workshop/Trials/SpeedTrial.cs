using System.Diagnostics;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="SpeedTrial"/> measured. Rates are calls a second, each beside its lower limit from the same minutes.</summary>
/// <param name="PayingShare">The paying calls' share of the bare transactions, in the median of the stretches.</param>
public sealed record SpeedResult(AnswerTime Answer, double EmptyRate, double WalletRate, double TransactionRate, double PayingRate, double PayingShare);

/// <summary>Measures a server: calm, with one call a second from everybody, and as fast as it goes.</summary>
public sealed class SpeedTrial(string folder, string content)
{
    private const int Players = 500;
    private const int Hasty = 100;
    private const int Waking = 6;
    private const int Rounds = 60;

    /// <summary>So many rounds together are long enough that both sides also bring what they wrote to its place in the file, which some rounds are spared.</summary>
    private const int Stretch = 12;

    private static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    /// <summary>Short, for a machine has better and worse moments: what is compared should meet the same ones.</summary>
    private static readonly TimeSpan _turn = _second / 4;

    private readonly string _server = Path.Combine(folder, "server");
    private readonly Random _moments = new(63);

    public async Task<SpeedResult> Run(int calmSeconds)
    {
        var rules = new TrialRules(folder, content);
        rules.LetEverybodyPlay();
        using var process = await ServerProcess.Start(_server, "--content", rules.Folder);
        var key = ServerFolder.ReadKey(_server);
        var players = new List<Fighter>();
        for (var i = 0; i < Players; i++) players.Add(await Fighter.Join(process.Port, key));

        var readWallet = Rules.Json.Serialization.Serialize(new GetStorageRequest(0, ""));

        using var bare = Database.OpenForWriting(Path.Combine(folder, "bare.db"));
        // A log that still grows is flushed more slowly. This one has its whole length from now on, that of the server when it is awake.
        bare.Run("insert into secret values('filling', zeroblob(80000000))");
        // First the rush. Its first rounds only wake the server up.
        double empty = 0, wallet = 0;
        var (paying, transactions) = (new List<double>(), new List<double>());
        for (var round = -Waking; round < Rounds; round++)
        {
            if (round == 0)
            {
                empty = wallet = 0;
                paying.Clear();
                transactions.Clear();
            }
            empty += await Rate(players, player => player.Guest.Send(HttpMethod.Get, Routes.Date).ContinueWith(sent => sent.Result.Dispose(), TaskScheduler.Default));
            wallet += await Rate(players, player => player.Guest.Send(HttpMethod.Post, $"{Routes.Rpc}?id=wallet_get", readWallet).ContinueWith(sent => sent.Result.Dispose(), TaskScheduler.Default));
            paying.Add(await Rate(players, player => player.Fight()));
            transactions.Add(Transactions(bare));
        }
        var times = (await Task.WhenAll(players.Select(player => Calm(player, calmSeconds, _moments.NextDouble())))).SelectMany(all => all);
        players.ForEach(player => player.Guest.Dispose());
        // Somebody else's moment at the disk spoils a stretch, not the median.
        var share = paying.Zip(transactions).Chunk(Stretch).Select(static rounds => rounds.Sum(static round => round.First) / rounds.Sum(static round => round.Second)).Order().ElementAt(Rounds / Stretch / 2);
        return new SpeedResult(AnswerTime.Of(times), empty / Rounds, wallet / Rounds, transactions.Average(), paying.Average(), share);
    }

    /// <summary>One call a second; how long each took.</summary>
    private static async Task<List<double>> Calm(Fighter player, int seconds, double phase)
    {
        var times = new List<double>();
        await Task.Delay(phase * _second, TimeProvider.System);
        for (var i = 0; i < seconds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            if (i % 2 == 0) await player.Guest.Ask(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""));
            else await player.Fight();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            await AnswerTimes.Rest(start);
        }
        return times;
    }

    /// <summary>How many calls a second a hundred players make who don't wait. They take turns, so that nobody reaches his limit.</summary>
    private static async Task<double> Rate(List<Fighter> players, Func<Fighter, Task> call)
    {
        var count = 0;
        var start = Stopwatch.GetTimestamp();
        await Task.WhenAll(Enumerable.Range(0, Hasty).Select(i => Task.Run(async () =>
        {
            for (var next = i; Stopwatch.GetElapsedTime(start) < _turn; next = (next + Hasty) % players.Count)
            {
                await call(players[next]);
                Interlocked.Increment(ref count);
            }
        })));
        return count / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    /// <summary>How many transactions a second the same database does on the same disk, with one small row and one flush each.</summary>
    private static double Transactions(Database database)
    {
        var count = 0;
        var start = Stopwatch.GetTimestamp();
        while (Stopwatch.GetElapsedTime(start) < _turn)
        {
            database.Run("begin immediate");
            database.Run("insert into wallet values(1, ?1, 1)", $"{start}/{count++}");
            database.Run("commit");
        }
        return count / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    /// <summary>A player who begins a battle, wins it, and begins the next.</summary>
    private sealed class Fighter(Guest guest)
    {
        private string? _battle;

        public Guest Guest { get; } = guest;

        public static async Task<Fighter> Join(int port, string key)
        {
            var guest = new Guest(port, key);
            await guest.SignIn();
            await guest.Connect();
            await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Onagar" }]));
            return new Fighter(guest);
        }

        public async Task Fight()
        {
            if (_battle is null)
            {
                var request = new LevelStartRequest("Campaign1", 0).AtAnyPrice(BankItemId.CampaignEnergy);
                request.EnsureOperationId();
                _battle = (await Guest.Ask(RemoteCalls.SetLevelStarted, request)).Payload!.BattleId;
                return;
            }
            var won = await Guest.Ask(RemoteCalls.SetLevelFinished, new LevelFinishRequest("Campaign1", 0, 3, 30, _battle));
            if (!won.Successful) throw new InvalidOperationException($"A won battle was refused: {won.Error}");
            _battle = null;
        }
    }
}
