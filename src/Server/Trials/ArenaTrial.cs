/*
 * Loads an arena ladder with copied players and measures how fast a real server answers, how it
 * rules on honest and forged battle reports, and whether the ladder stays whole. Run starts the
 * server, lets the fighters join, and writes the crowd straight into the server's database. Three
 * phases follow, one after the other: honest battles, lies, and calm calls at a steady pace. The
 * honest battles must come first, since one of the lies takes its moves from the victories they
 * leave behind. Fighters run side by side, so the results they share sit in concurrent bags or are
 * raised with Interlocked.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Trials;

/// <summary>What an <see cref="ArenaTrial"/> found.</summary>
/// <param name="Answers">How long calls took while each fighter asked once a second, by call.</param>
/// <param name="Finished">Battles reported as fast as it went.</param>
/// <param name="Won">How many honest reports said that they were won.</param>
/// <param name="Denied">Those of them that the server found lost.</param>
/// <param name="Lies">Forged victories.</param>
/// <param name="Believed">Those of them that won something.</param>
/// <param name="Misplaced">Ranks that aren't held by exactly one.</param>
/// <param name="RefereeMS">How long it takes to fight a battle again: the median.</param>
public sealed record ArenaResult(Dictionary<string, AnswerTime> Answers, int Finished, int Won, int Denied, int Lies, int Believed, int Misplaced, double RefereeMS);

/// <summary>Fills the arena's ladder, and has honest players and liars fight on it at a real server.</summary>
/// <param name="fighters">How many of those on the ladder fight.</param>
public sealed class ArenaTrial(string folder, string content, int fighters)
{
    private static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    /// <summary>
    /// Only Calm puts times in here, so the haste of the two rushes doesn't blur them.
    /// </summary>
    private readonly AnswerTimes _times = new();
    private readonly ConcurrentBag<double> _decisions = [];
    /// <summary>
    /// The moves of battles that Fight won honestly; Lie hands them in for other battles.
    /// </summary>
    private readonly ConcurrentBag<string> _victories = [];
    private int _finished;
    private int _won;
    private int _denied;
    private int _lies;
    private int _believed;

    /// <summary>
    /// The battles and the lies are totals for the whole team, while the seconds count for each
    /// fighter. Lies need at least one honest victory before them, and the median needs at least
    /// one judged battle.
    /// </summary>
    public async Task<ArenaResult> Run(int players, int seconds, int battles, int lies)
    {
        var rules = OpenToAll(content);
        // A million charges and no upper limit keep the rushes from stopping for want of charges.
        // This has to be set before the server is given the rules.
        var ticket = rules.Catalogue.BankDef.Currencies[BankItemId.ArenaCharge];
        (ticket.IsAutoSource, ticket.HasMax, ticket.InitialCount) = (false, false, 1_000_000);
        var server = Path.Combine(folder, "server");
        Directory.CreateDirectory(server);

        // Server and fighters share this one rules object, so a battle computed here follows the
        // same rules as the server's verdict on it.
        await using var running = await GameServer.Start(server, 0, TimeProvider.System, Task.FromResult(rules));
        var team = new List<Fighter>();
        for (var i = 0; i < fighters; i++) team.Add(await Fighter.Join(running, rules.Catalogue, i));
        var file = Path.Combine(server, "players.db");
        // The fighters must have joined by now: Fill copies the rows of the first one and moves
        // the seats of them all.
        Fill(file, players, team.ConvertAll(static fighter => fighter.Guest.UserId));

        // The first battles also wake the server up.
        await Rush(team, battles, Fight);
        await Rush(team, lies, Lie);
        await Task.WhenAll(team.Select(fighter => Calm(fighter, seconds)));
        team.ForEach(static fighter => fighter.Guest.Dispose());

        // Declared after the server and therefore closed before it, which leaves the server's
        // writing connection to close last, as the Vault wants it.
        using var books = Database.OpenForReading(file);
        // With ranks counted from 1, the highest rank less the number of rows gives the missing
        // seats, and seats with holder 0 are added. If the highest is 10, one rank is missing and
        // another is empty, that is 10 - 9 + 1 = 2.
        var misplaced = books.Number("select max(rank) - count(*) + sum(holder = 0) from seat");
        return new ArenaResult(
            _times.ByQuestion, _finished, _won, _denied, _lies, _believed, (int)misplaced, _decisions.Order().ElementAt(_decisions.Count / 2));
    }

    /// <summary>The game's own rules, but everybody has all animals, and the arena is open to beginners.</summary>
    public static GameContent OpenToAll(string content)
    {
        // Opened anew for each call, so the changes below touch no other trial's rules. Animals
        // meant only for bots stay as they are.
        var rules = GameContent.Open(content);
        rules.Catalogue.ArenaDefinition.UnlockLevel = 1;
        foreach (var animal in rules.Catalogue.Characters.Characters.Where(static animal => !animal.IsBotOnly)) animal.IsLocked = false;
        return rules;
    }

    /// <summary>Everybody is like the first fighter, and the fighters stand all over the ladder.</summary>
    private static void Fill(string file, int players, List<string> fighters)
    {
        using var books = Database.OpenForWriting(file);
        var first = PlayerStore.Key(fighters[0]);
        // Takes the write lock before anything is read, because the server has the same file open.
        // The crowd and the moved seats appear together or not at all.
        books.Run("begin immediate");
        // Numbers from 1 to the count of players, in a table that vanishes with this connection.
        // The 1 is there even if the count is 0.
        books.Run("create temp table crowd as with recursive n(i) as (select 1 union all select i + 1 from n where i < ?1) select i from n", players);
        // The record is copied, but randomblob runs anew for each row, so no two share a device.
        books.Run("insert into player(id, device, record) select i, randomblob(32), record from crowd, player where id = ?1", first);
        books.Run("insert into wallet select i, 'Coin', 100 from crowd");
        // The id inside the user's JSON is the row's number in hexadecimal: 255 becomes ff. Adding
        // 0 to 998 spreads the two sums, so that the crowd isn't all equally strong.
        books.Run("insert into face(player, user, collection, team, defense) select i, json_set(user, '$.Id', printf('%x', i)), collection + i % 999, team + i % 999, defense from crowd, face where player = ?1", first);
        // The crowd queues up behind the seats already taken: after 500 of them, player 1 gets
        // rank 501.
        books.Run("insert into seat select rank + i, i from crowd, (select max(rank) rank from seat)");
        for (var i = 0; i < fighters.Count; i++)
        {
            // Spreads the fighters evenly, the last one at the very bottom: 4 fighters on 10000
            // seats go to 2500, 5000, 7500 and 10000.
            var (fighter, rank) = (PlayerStore.Key(fighters[i]), books.Number("select max(rank) from seat") * (i + 1) / fighters.Count);
            var (from, holder) = (books.Number("select rank from seat where holder = ?1", fighter), books.Number("select holder from seat where rank = ?1", rank));
            // A swap in three steps, emptying the old seat first so that nobody holds two at any
            // moment. A fighter from rank 7 bound for 2500 leaves 7 empty, takes 2500, and whoever
            // sat there gets 7. If he stands there already, all three updates hit the same row and
            // he keeps it.
            books.Run("update seat set holder = 0 where rank = ?1", from);
            books.Run("update seat set holder = ?2 where rank = ?1", rank, fighter);
            books.Run("update seat set holder = ?2 where rank = ?1", from, holder == fighter ? fighter : holder);
        }
        books.Run("commit");
    }

    private async Task Rush(List<Fighter> team, int battles, Func<Fighter, ArenaMatchDTO, Task> fight)
    {
        // One count for all fighters: each takes a number before he looks for an opponent, and
        // stops once it exceeds the total. Whoever finds nobody above him leaves with his number
        // unused, so there may be fewer battles than asked for.
        var begun = 0;
        await Task.WhenAll(team.Select(fighter => Task.Run(async () =>
        {
            while (Interlocked.Increment(ref begun) <= battles && await Begin(fighter) is { } match) await fight(fighter, match);
        })));
    }

    private async Task Calm(Fighter fighter, int seconds)
    {
        // A random part of a second for each, or all fighters would ask in the same instant.
        await Task.Delay(fighter.Dice.NextDouble() * _second, TimeProvider.System);
        ArenaMatchDTO? match = null;
        // Even turns read the leaderboard, odd ones begin a battle or finish the open one, so a
        // battle takes four turns. Where Begin found nobody, the next odd turn tries again.
        for (var i = 0; i < seconds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            if (i % 2 == 0) await _times.Take("leaderboard", fighter.Guest.Ask(RemoteCalls.GetArenaLeaderboard, new RequestDTO()));
            else if (match is null) match = await Begin(fighter, isTimed: true);
            else
            {
                var (_, moves) = fighter.Play(match);
                // Taken anew, so that the pause is reckoned from the report and not from computing
                // the battle.
                start = Stopwatch.GetTimestamp();
                await _times.Take("finish", fighter.Finish(match, moves));
                match = null;
            }
            await AnswerTimes.Rest(start);
        }
    }

    private async Task Fight(Fighter fighter, ArenaMatchDTO match)
    {
        var (won, moves) = fighter.Play(match);
        Judge(fighter, match, moves);
        var end = await fighter.Finish(match, moves);
        // Lost battles count here too, though they are reported as won like the rest; only the won
        // ones go on to be compared with the server's verdict.
        Interlocked.Increment(ref _finished);
        if (!won) return;
        _victories.Add(moves);
        Interlocked.Increment(ref _won);
        if (!end.Won) Interlocked.Increment(ref _denied);
    }

    /// <summary>Claims a victory that there wasn't: in each of six ways.</summary>
    private async Task Lie(Fighter fighter, ArenaMatchDTO match)
    {
        var (won, moves) = fighter.Play(match);
        // The count runs across all fighters, so the six ways take turns whoever is lying: the
        // first lie gets 1, the sixth 0.
        var lie = Interlocked.Increment(ref _lies) % 6;
        moves = lie switch
        {
            // The other winner, a cut report, somebody else's moves; then a battle that was won from another seed, with another team, with stronger animals.
            0 => won ? "" : moves,
            1 => moves[..(moves.Length / 2)],
            2 => _victories.ElementAt(fighter.Dice.Next(_victories.Count)),
            3 => WinSomehow(fighter, match, seed => match with { Seed = seed }),
            4 => WinSomehow(fighter, match, seed => match with { Seed = match.Seed, AttackCharacters = fighter.Draw(seed) }),
            _ => WinSomehow(fighter, match, seed => match with { AttackCharacters = Strengthen(match.AttackCharacters!, 100 + seed % 400) }),
        };
        Judge(fighter, match, moves);
        if ((await fighter.Finish(match, moves)).Won) Interlocked.Increment(ref _believed);
    }

    /// <summary>
    /// Plays up to 100 altered copies of the match and returns the moves of the first victory, or
    /// an empty report if there is none. The match itself stays as the server knows it, and the
    /// moves are handed in for that one. Seeds are positive, so the boost that Lie derives from
    /// them lies between 100 and 499: seed 1234 gives 134.
    /// </summary>
    private static string WinSomehow(Fighter fighter, ArenaMatchDTO match, Func<int, ArenaMatchDTO> change)
    {
        for (var tries = 0; tries < 100; tries++)
            if (fighter.Play(change(fighter.Dice.Next(1, int.MaxValue))) is (true, var moves)) return moves;
        return "";
    }

    /// <summary>
    /// Builds new animals instead of changing the given ones, which Judge still needs at their true
    /// strength.
    /// </summary>
    private static List<CharacterDynamicData> Strengthen(List<CharacterDynamicData> team, int percent) => team.ConvertAll(animal => new CharacterDynamicData
    {
        Id = animal.Id, XP = animal.XP, RankLevel = animal.RankLevel, GearLevel = animal.GearLevel, Cards = animal.Cards, Boost = new CharacterPrimaryStat { Health = percent, Damage = percent },
    });

    private void Judge(Fighter fighter, ArenaMatchDTO match, string moves)
    {
        // Only the time matters here, the verdict is dropped. It is the fighter's process that is
        // measured, without the way to the server.
        var start = Stopwatch.GetTimestamp();
        fighter.Judge(match, moves);
        _decisions.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    /// <summary>An opponent may be fighting somebody, or have moved: then there are others. Only for whoever has come to the top there is nobody.</summary>
    private async Task<ArenaMatchDTO?> Begin(Fighter fighter, bool isTimed = false)
    {
        // Each round asks for a new offer and tries its opponents from the last to the first. When
        // all of them are refused, the next round begins; only a match or an empty offer ends it.
        while (true)
        {
            var asked = fighter.Guest.Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest());
            var offer = isTimed ? await _times.Take("opponents", asked) : await asked;
            if (offer.Payload!.Opponents.Count == 0) return null;
            foreach (var opponent in offer.Payload.Opponents.AsEnumerable().Reverse())
            {
                // Every attempt has an id of its own, and names the version of the offer that the
                // opponent came from.
                var start = new ArenaStartRequest { RequestID = Guid.NewGuid().ToString(), SelectionVersion = offer.Payload.SelectionVersion, OpponentID = opponent.User!.Id };
                if ((await fighter.Guest.Ask(RemoteCalls.StartArenaMatch, start)).Payload?.Match is { } match) return match;
            }
        }
    }

    private sealed class Fighter(Guest guest, Catalogue catalogue, int seed)
    {
        public Guest Guest { get; } = guest;
        /// <summary>
        /// Random isn't made for several threads; this one is used only by its fighter, who does
        /// one thing after the other.
        /// </summary>
        public Random Dice { get; } = new(seed);

        public static async Task<Fighter> Join(GameServer server, Catalogue catalogue, int seed)
        {
            var guest = new Guest(server.Port, server.Key);
            await guest.SignIn();
            await guest.Connect();
            var fighter = new Fighter(guest, catalogue, seed);
            // Both roles draw with the same seed, so he attacks and defends with the same team,
            // slots counted from 0.
            foreach (var role in (string[])[ArenaRole.Attack, ArenaRole.Defense])
                await guest.Ask(RemoteCalls.SaveArenaTeam, new ArenaTeamRequest { Role = role, Characters = [.. fighter.Draw(seed).Select(static (animal, slot) => new CharacterPointerId { CharacterId = animal.Id, SlotId = slot })] });
            return fighter;
        }

        public void Judge(ArenaMatchDTO match, string moves)
        {
            // The duel and the referee aren't handed the catalogue, so it is entered for the
            // length of the call. Nothing is awaited in between.
            using var rules = Current.Enter(catalogue);
            Referee.IsWon(Duel(match).CreateInput(), moves);
        }

        /// <summary>
        /// Play and Judge both build their battle here, so they can't differ in teams or seed. The
        /// method hides the type of the same name, hence the longer name for Line.
        /// </summary>
        private static Duel Duel(ArenaMatchDTO match) => new(Rules.Battle.Duel.Line(match.AttackCharacters!), Rules.Battle.Duel.Line(match.DefenseCharacters!), match.Seed);

        public List<CharacterDynamicData> Draw(int dice)
        {
            using var rules = Current.Enter(catalogue);
            return GameTool.PickXRandom(new Rules.Core.Random(dice), catalogue.Characters.GetUserCharacters(), [], StageTeamUtility.SelectableSlots).ConvertAll(static animal => new CharacterDynamicData(animal, userInteracted: true));
        }

        public (bool Won, string Moves) Play(ArenaMatchDTO match)
        {
            using var rules = Current.Enter(catalogue);
            return Champion.Fight(Duel(match));
        }

        /// <summary>
        /// Claims a victory whatever happened; the verdict is in the match that comes back. Unlike
        /// in Begin, an answer without payload isn't expected and throws.
        /// </summary>
        public async Task<ArenaMatchDTO> Finish(ArenaMatchDTO match, string moves) =>
            (await Guest.Ask(RemoteCalls.FinishArenaMatch, new ArenaFinishRequest { MatchID = match.ID, Won = true, Moves = moves })).Payload!.Match!;
    }
}
