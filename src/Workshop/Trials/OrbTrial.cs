/*
 * Opens orbs and rolls the slot machine with sixteen guests at a server that it starts itself, and
 * compares the prizes with the odds in the rules. Run first changes the loaded rules so that the
 * players start rich, then has them open one orb after another in parallel. Each Opener counts his
 * prizes and keeps a wallet of his own, and Compare sets the pooled counts against the odds from
 * Shares. Begin must come before each round: it restarts the counts, while the wallets run on from
 * round to round.
 */
using Cowbell.Rules.Content;
using Cowbell.Server;
using Cowbell.Server.Players;

namespace Cowbell.Workshop.Trials;

/// <summary>What an <see cref="OrbTrial"/> found about one orb, or the slot machine.</summary>
/// <param name="Deviation">How far what came is from its odds, at the worst of its places: honest ones hardly ever get to 4.</param>
/// <param name="Strange">Prizes that can't come out of it, fragments of an animal that has all its stars among them.</param>
/// <param name="Unpaid">Openings after which the wallet isn't what price and prizes make of it.</param>
public sealed record OrbTrialResult(string Id, int Openings, double Deviation, int Strange, int Unpaid);

/// <summary>Opens every orb thousands of times at a real server, and counts.</summary>
public sealed class OrbTrial(string folder, string content)
{
    /// <summary>
    /// The work is split evenly and rounded down: 1000 openings give 62 for each player, 992 in
    /// all.
    /// </summary>
    private const int Players = 16;
    /// <summary>
    /// Has to last for the whole trial, as nothing refills the wallets between rounds, and has to
    /// fit an int because Run casts it.
    /// </summary>
    private const long Plenty = 1_000_000_000;

    /// <summary>He has all his stars from the beginning.</summary>
    private const string Grown = "Dog";

    public async Task<List<OrbTrialResult>> Run(int times)
    {
        // This same object goes to the server, so the changes below have to be made before the
        // server starts and the first player joins.
        var rules = GameContent.Open(content);
        var catalogue = rules.Catalogue;
        foreach (var currency in catalogue.BankDef.Currencies.Values)
            if (currency.Id is BankItemId.PowerCore or BankItemId.PachinkoToken or BankItemId.XP || currency.Id.StartsWith("OrbFragment", StringComparison.Ordinal)) currency.InitialCount = (int)Plenty;
        (catalogue.TimedOrbDefinition.IntervalSeconds, catalogue.TimedOrbDefinition.MaxCharges) = (TimedOrbDefinition.MinIntervalSeconds, times);
        var grown = catalogue.Characters.GetCharacter(Grown)!;
        // With as many ranks as there are upgrades, nothing is left to upgrade. Shares adds the
        // same character to its account, so that the odds are read for a player in this state.
        grown.InitialRank = grown.RankUpgrades!.Count;

        await using var server = await GameServer.Start(Path.Combine(folder, "server"), 0, TimeProvider.System, Task.FromResult(rules), new ServerOptions(Flushes: false));
        var results = new List<OrbTrialResult>();
        var players = await Task.WhenAll(Enumerable.Range(0, Players).Select(_ => Opener.Join(server)));
        // An orb with neither a timer nor a currency price is passed over, because Open pays for
        // every second opening in currency.
        foreach (var orb in catalogue.OrbDefinition.Orbs!.Where(static orb => orb.Enabled && (orb.IsTimed || orb.HasCurrencyCost)))
        {
            foreach (var player in players) player.Begin();
            // Each task touches only its own Opener, so the counts need no lock. All of them must
            // be done before Compare reads the counts.
            await Task.WhenAll(players.Select(player => Task.Run(() => player.Open(orb, times / Players, catalogue.OrbDefinition.Version))));
            results.Add(Compare(orb.Id, players, Shares(rules, orb)));
        }
        foreach (var player in players) player.Begin();
        await Task.WhenAll(players.Select(player => Task.Run(() => player.Roll(times / Players))));
        // The whole machine is one place, number 0, as Roll notes it. Entries of the same name are
        // added up: chances of 10 and 5 become a share of 0.15.
        results.Add(Compare("slot machine", players, [catalogue.PachinkoDefinition.NormalPrize!.Prizes!.GroupBy(Opener.NameOf).ToDictionary(static same => same.Key, static same => same.Sum(static prize => prize.Chance) / 100.0)]));
        foreach (var player in players) player.Dispose();
        return results;
    }

    /// <summary>What the page about an orb tells this player, place by place.</summary>
    private static Dictionary<string, double>[] Shares(GameContent rules, OrbData orb)
    {
        var account = new Account(rules.Catalogue, new GameClock(TimeProvider.System), rules.Texts);
        // The odds are read while the account is entered, because OrbOdds.Of gets no player as an
        // argument.
        using var _ = account.Enter();
        account.Characters.AddCharacter(Grown, userInteracted: true);
        // One table for each pillar, from percent to share, so 25 becomes 0.25. A prize found in
        // several groups is taken once, as ToDictionary throws on a repeated key. The keys must
        // read like those that Open notes, or every prize would count as strange.
        return [.. orb.Pillars!.Select(static pillar => pillar!.Items!.SelectMany(group => OrbOdds.Of(pillar, group!)).DistinctBy(static odds => $"{odds.Prize}")
            .ToDictionary(static odds => $"{odds.Prize}", static odds => odds.Final / 100))];
    }

    /// <summary>
    /// Pools the counts of all players, place by place, and keeps the worst deviation. It starts at
    /// negative infinity and stays there when no place has at least two possible prizes.
    /// </summary>
    private static OrbTrialResult Compare(string id, Opener[] players, Dictionary<string, double>[] places)
    {
        var (openings, strange, deviation) = (players.Sum(static player => player.Openings), 0, double.NegativeInfinity);
        for (var place = 0; place < places.Length; place++)
        {
            // A place that a player has no counts for is missing from Came and is taken as empty.
            var came = players.SelectMany(player => player.Came.GetValueOrDefault(place) ?? []).GroupBy(static prize => prize.Key).ToDictionary(static same => same.Key, static same => same.Sum(static prize => prize.Value));
            strange += came.Where(prize => !places[place].ContainsKey(prize.Key)).Sum(static prize => prize.Value);
            // A single sure prize leaves no degree of freedom, and the formulas below divide by
            // that number. Strange prizes are counted before this line, so they show up here as
            // well.
            if (places[place].Count < 2) continue;
            // One less than the prizes, since their shares add up to one. The cube root below is
            // the Wilson-Hilferty approximation: a chi-square of 8 with 8 degrees gives about
            // 0.17, close to the middle.
            var freedom = places[place].Count - 1.0;
            // Of 1000 openings a share of 0.25 should give 250; if 270 came, that adds 20 * 20 /
            // 250 = 1.6. A prize that didn't come counts as 0. Openings and shares must be above
            // zero, as both are in the divisor.
            var chiSquare = places[place].Sum(odds => Math.Pow(came.GetValueOrDefault(odds.Key) - odds.Value * openings, 2) / (odds.Value * openings));
            // As many standard deviations as that is, however many prizes there are.
            deviation = Math.Max(deviation, (Math.Cbrt(chiSquare / freedom) - 1 + 2 / (9 * freedom)) / Math.Sqrt(2 / (9 * freedom)));
        }
        return new OrbTrialResult(id, openings, deviation, strange, players.Sum(static player => player.Unpaid));
    }

    /// <summary>A player who does nothing else, and keeps account.</summary>
    private sealed class Opener(Guest guest, Dictionary<string, long> wallet) : IDisposable
    {
        /// <summary>By the place at which they came.</summary>
        public Dictionary<int, Dictionary<string, int>> Came { get; } = [];

        public int Openings { get; private set; }
        public int Unpaid { get; private set; }

        /// <summary>
        /// The wallet is fetched only here, after signing in and connecting. From then on Settle
        /// carries it forward, so whatever changes the balance has to go through Settle.
        /// </summary>
        public static async Task<Opener> Join(GameServer server)
        {
            var guest = new Guest(server.Port, server.Key);
            await guest.SignIn();
            await guest.Connect();
            var wallet = await guest.Ask(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""));
            return new Opener(guest, wallet.Payload!.Value!["Value"]!["Wallet"]!.ToObject<Dictionary<string, long>>()!);
        }

        /// <summary>
        /// Serves as the key both for the table of chances and for what Roll notes, so that the two
        /// can be matched.
        /// </summary>
        public static string NameOf(PachinkoPrize prize) => $"{prize.Value} {prize.Prize}";

        /// <summary>
        /// Leaves the wallet alone, because it has to follow the server's through all rounds.
        /// </summary>
        public void Begin()
        {
            Came.Clear();
            (Openings, Unpaid) = (0, 0);
        }

        public async Task Open(OrbData orb, int times, ulong version)
        {
            for (var i = 0; i < times; i++)
            {
                // A timed orb costs nothing. The others are paid with fragments on even turns and
                // with currency on odd ones, so one round tries both ways.
                var (method, price) = orb.IsTimed ? (OrbPayment.Timer, null) : i % 2 == 0 ? (OrbPayment.Fragments, orb.Cost) : (OrbPayment.Currency, orb.CurrencyCost);
                var order = new OpenOrbRequest { OrbId = orb.Id, Count = 1, PaymentMethod = method, DefinitionVersion = version, Price = price is null ? null : [price] };
                // The id must be there before the request is sent, because the acknowledgement
                // below names the same operation.
                order.EnsureOperationId();
                var reply = (await guest.Ask(RemoteCalls.OpenOrbs, order)).Payload!;
                // The statistics take the first outcome of each pillar, while Settle books all of
                // them.
                foreach (var (place, pillar) in reply.Result!.Pillars.Index()) Note(place, $"{pillar[0].Value} {pillar[0].Id}");
                Settle(price, reply.Result.Pillars.SelectMany(static pillar => pillar).Select(static outcome => new BankItem(outcome.Id!, outcome.Value)), reply.FinalWallet!);
                await guest.Ask(RemoteCalls.AcknowledgeOrbResult, new OrbOperationRequest { OperationId = order.OperationId });
            }
        }

        public async Task Roll(int times)
        {
            for (var i = 0; i < times; i++)
            {
                var turn = new PachinkoRequest().AtAnyPrice(BankItemId.PachinkoToken);
                turn.EnsureOperationId();
                var reply = (await guest.Ask(RemoteCalls.RollPachinko, turn)).Payload!;
                // RawPrize goes into the statistics, but the wallet gets Prize, which may be
                // missing; then only the token is booked.
                Note(0, NameOf(reply.RawPrize!));
                Settle(new BankItem(BankItemId.PachinkoToken, 1), reply.Prize is { } prize ? [prize] : [], reply.FinalWallet!);
                if (reply.RawPrize!.IsJackpot) await guest.Ask(RemoteCalls.PreparePachinko, new PreparePachinkoRequest());
            }
        }

        public void Dispose() => guest.Dispose();

        private void Note(int place, string prize)
        {
            if (!Came.TryGetValue(place, out var known)) Came[place] = known = [];
            known[prize] = known.GetValueOrDefault(prize) + 1;
        }

        /// <summary>
        /// Books price and prizes, then compares with the server's wallet: 100 coins, a price of 30
        /// and a prize of 5 must leave 75. Only currencies in told are checked, and one unknown
        /// here counts as 0. The own wallet isn't corrected, so a difference is counted again at
        /// later openings while it lasts.
        /// </summary>
        private void Settle(BankItem? price, IEnumerable<BankItem> prizes, Dictionary<string, long> told)
        {
            Openings++;
            foreach (var item in price is null ? prizes : prizes.Append(new BankItem(price.Id, -price.Value))) wallet[item.Id] = wallet.GetValueOrDefault(item.Id) + item.Value;
            if (told.Any(item => item.Value != wallet.GetValueOrDefault(item.Key))) Unpaid++;
        }
    }
}
