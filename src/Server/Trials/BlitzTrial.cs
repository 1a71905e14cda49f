/*
 * Measures a tournament at a real server, from its battles to the places and prizes at its end.
 * Run lets the fighters join, writes a crowd with scores straight into the database, and then has
 * the fighters lie, play honestly, and read the final list. Between playing and reading it moves
 * the server's clock past the end and waits until every score has a place. Each battle is computed
 * here from the match's id, so the server's verdict can be held against the fighter's own. What
 * the fighters share is concurrent or raised with Interlocked.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Cowbell.Rules.Battle;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Trials;

/// <summary>What a <see cref="BlitzTrial"/> found.</summary>
/// <param name="Answers">How long calls took while each fighter asked once a second, by call.</param>
/// <param name="Won">How many honest reports said that they were won.</param>
/// <param name="Denied">Those of them that the server found lost.</param>
/// <param name="Lies">Forged victories.</param>
/// <param name="Believed">Those of them that scored.</param>
/// <param name="Settlement">Seconds from the tournament's end until all had their places and prizes.</param>
/// <param name="Unpaid">Players who weren't paid exactly once.</param>
public sealed record BlitzResult(Dictionary<string, AnswerTime> Answers, int Won, int Denied, int Lies, int Believed, double Settlement, int Unpaid);

/// <summary>Fills a tournament, has honest players and liars fight in it at a real server, and lets it end.</summary>
public sealed class BlitzTrial(string folder, string content)
{
    /// <summary>
    /// Run shares out the lies in whole numbers: 2100 make 4 for each fighter, 2000 in all, and
    /// fewer than 500 make none.
    /// </summary>
    private const int Fighters = 500;

    private static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    private readonly AnswerTimes _times = new();
    private readonly ConcurrentBag<string> _victories = [];
    /// <summary>
    /// Only the server is given this clock. The fighters' pauses and the measuring go by real time,
    /// whatever is set here.
    /// </summary>
    private readonly Clock _clock = new();
    private int _won;
    private int _denied;
    private int _lies;
    private int _believed;

    public async Task<BlitzResult> Run(int players, int seconds, int lies)
    {
        var rules = ArenaTrial.OpenToAll(content);
        // No level, cooldown, daily limit or energy may hold up a fighter, who begins his next
        // battle as soon as the last is reported.
        var definition = rules.Catalogue.BlitzDefinition;
        (definition.UnlockLevel, definition.CooldownSeconds, definition.DailyFreeUseLimit, definition.EnergyCosts) = (1, 0, int.MaxValue, [0]);
        var server = Path.Combine(folder, "server");
        Directory.CreateDirectory(server);

        await using var running = await GameServer.Start(server, 0, _clock, Task.FromResult(rules));
        var team = new List<Fighter>();
        for (var i = 0; i < Fighters; i++) team.Add(await Fighter.Join(running, rules.Catalogue, i));
        // Exactly one event must be running, or Single throws. Its id, name and end are used for
        // all that follows.
        var now = (await team[0].Guest.Ask(RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Payload!.Events.Single();
        var file = Path.Combine(server, "players.db");
        // Comes after joining, because it copies the first fighter's rows, and before any battle,
        // so that the fighters' first scores find the boards already filled.
        Fill(file, players, now.ID!, team[0].Guest.UserId);

        // The lies also wake the server up.
        await Task.WhenAll(team.Select(fighter => Task.Run(() => Lie(fighter, now.ID!, lies / Fighters))));
        await Task.WhenAll(team.Select(fighter => Play(fighter, now.ID!, seconds)));

        // Puts the server one hour past the end: if three days are left, it jumps ahead by three
        // days and an hour, and its time runs on from there.
        _clock.Ahead = DateTimeOffset.FromUnixTimeSeconds(now.EndTime).AddHours(1) - TimeProvider.System.GetUtcNow();
        var end = Stopwatch.GetTimestamp();
        // Measured from the jump, so the time the server takes to notice the end is part of it.
        // Looking every 100 milliseconds can add about that much.
        using var books = Database.OpenForReading(file);
        while (books.Number("select exists(select 1 from score where place is null)") != 0) await Task.Delay(TimeSpan.FromMilliseconds(100), TimeProvider.System);
        var settlement = Stopwatch.GetElapsedTime(end).TotalSeconds;
        // By now its list can be read, and nobody sees it more slowly because it is long.
        await Task.WhenAll(team.Select(fighter => Read(fighter, now.ID!, seconds)));
        team.ForEach(static fighter => fighter.Guest.Dispose());

        // Two kinds of error are counted, since "and" binds tighter than "or": enough points but
        // no notice of a prize or several, and too few points but a notice all the same. With a
        // minimum of 100, somebody with 150 points and two notices counts, as does somebody with
        // 40 and one; 40 and none is right.
        var unpaid = books.Number("""
            select count(*) from score s where points >= ?1 and (select count(*) from notification n where n.player = s.player and n.code = ?2) <> 1
                or points < ?1 and exists(select 1 from notification n where n.player = s.player and n.code = ?2)
            """, definition.FindEvent(now.Name)!.MinRankingScore, (int)NotificationType.BlitzRankingReward);
        return new BlitzResult(_times.ByQuestion, _won, _denied, _lies, _believed, settlement, (int)unpaid);
    }

    /// <summary>Everybody is like the first fighter, and has some points already.</summary>
    private static void Fill(string file, int players, string tournament, string fighter)
    {
        using var books = Database.OpenForWriting(file);
        var first = PlayerStore.Key(fighter);
        // Locks the file for writing at once, as the server has it open too, and lets the whole
        // crowd appear in one step.
        books.Run("begin immediate");
        books.Run("create temp table crowd as with recursive n(i) as (select 1 union all select i + 1 from n where i < ?1) select i from n", players);
        // Each row gets random bytes of its own as device, while the record is the first
        // fighter's.
        books.Run("insert into player(id, device, record) select i, randomblob(32), record from crowd, player where id = ?1", first);
        books.Run("insert into wallet select i, 'Coin', 100 from crowd");
        // The id in the JSON has to fit the row's number, written in hexadecimal; the sums are
        // raised by 0 to 998 to tell the players apart.
        books.Run("insert into face(player, user, collection, team, defense) select i, json_set(user, '$.Id', printf('%x', i)), collection + i % 999, team + i % 999, defense from crowd, face where player = ?1", first);
        // Whole division puts players 1 to 49 on board 1, 50 to 99 on board 2, and so on. Points
        // run from 1 to 5000: player 1 gets 2920, player 2 gets 839. As 7919 and 5000 have no
        // common factor, points repeat only after 5000 players, so no two of the crowd are level
        // on one board. Tournaments.Add puts newcomers on the last board or begins another.
        books.Run("insert into score(player, event, board, points, at) select i, ?1, 1 + i / 50, i * 7919 % 5000 + 1, i from crowd", tournament);
        books.Run("commit");
    }

    /// <summary>
    /// The way of lying follows each fighter's own count, so four lies try each way once. A lie
    /// counts as believed when the server's verdict differs from the referee's here, in either
    /// direction.
    /// </summary>
    private async Task Lie(Fighter fighter, string tournament, int times)
    {
        for (var i = 0; i < times; i++)
        {
            var (match, duel) = await Begin(fighter, tournament);
            var (won, moves) = fighter.Play(duel);
            // A defeat called a victory, a cut report, what won somebody else's battle, and what wins from another seed.
            moves = (i % 4) switch
            {
                0 => won ? "" : moves,
                1 => moves[..(moves.Length / 2)],
                2 => _victories.FirstOrDefault() ?? "",
                _ => fighter.Play(duel with { Seed = duel.Seed + 2 }).Moves,
            };
            // By now the moves of a won battle have been replaced by the empty report, so it is
            // fought again to get them. Others use them in their third lie, or an empty report as
            // long as there are none.
            if (won && i % 4 == 0) _victories.Add(fighter.Play(duel).Moves);
            Interlocked.Increment(ref _lies);
            // Whatever wins by chance is a victory indeed.
            if ((await fighter.Finish(tournament, match, moves)).Won != fighter.Judge(duel, moves)) Interlocked.Increment(ref _believed);
        }
    }

    private async Task Play(Fighter fighter, string tournament, int seconds)
    {
        await Task.Delay(fighter.Dice.NextDouble() * _second, TimeProvider.System);
        // A round counts for three seconds because it makes three calls: opponents, start and
        // finish.
        for (var i = 0; i < seconds; i += 3)
        {
            var start = Stopwatch.GetTimestamp();
            var (match, duel) = await Begin(fighter, tournament, isTimed: true);
            var (won, moves) = fighter.Play(duel);
            // Begin made two calls, hence the 2. Computing the battle falls into this pause and
            // doesn't delay the round unless it takes longer.
            await AnswerTimes.Rest(start, 2);
            start = Stopwatch.GetTimestamp();
            var end = await _times.Take("finish", fighter.Finish(tournament, match, moves));
            if (won) Interlocked.Increment(ref _won);
            // The server gets the same claim of victory for lost battles, but only those won here
            // can be denied.
            if (won && !end.Won) Interlocked.Increment(ref _denied);
            await AnswerTimes.Rest(start);
        }
    }

    private async Task Read(Fighter fighter, string tournament, int seconds)
    {
        // Spreads the fighters over the first second, so that their calls don't arrive in one
        // burst.
        await Task.Delay(fighter.Dice.NextDouble() * _second, TimeProvider.System);
        for (var i = 0; i < seconds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            await _times.Take("leaderboard", fighter.Guest.Ask(RemoteCalls.GetBlitzLeaderboard, new BlitzLeaderboardRequest(tournament)));
            await AnswerTimes.Rest(start);
        }
    }

    /// <summary>
    /// Asks for opponents, takes one of the first three, and starts a match against him. At least
    /// three must be offered, or the index fails.
    /// </summary>
    private async Task<(string Match, Duel Duel)> Begin(Fighter fighter, string tournament, bool isTimed = false)
    {
        var asked = fighter.Guest.Ask(RemoteCalls.GetBlitzState, new BlitzStateRequest(tournament));
        var opponent = (isTimed ? await _times.Take("opponents", asked) : await asked).Payload!.Opponents[fighter.Dice.Next(3)];
        var begun = fighter.Guest.Ask(RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(tournament, opponent.ID));
        var match = (isTimed ? await _times.Take("start", begun) : await begun).Payload!.MatchID!;
        // The seed comes from the match's id and the teams are known, so the battle can be
        // computed without another call.
        return (match, new Duel(fighter.Team, Duel.Line(opponent.Characters!), Duel.SeedOf(match)));
    }

    private sealed class Fighter(Guest guest, Catalogue catalogue, List<CharacterPointerData> team, int seed)
    {
        public Guest Guest { get; } = guest;
        public Random Dice { get; } = new(seed);
        /// <summary>
        /// The same team that Join saved at the server. Begin builds every duel from it, so it must
        /// not change here alone, or honest reports would be about another battle.
        /// </summary>
        public List<CharacterPointerData> Team { get; } = team;

        public static async Task<Fighter> Join(GameServer server, Catalogue catalogue, int seed)
        {
            var guest = new Guest(server.Port, server.Key);
            await guest.SignIn();
            await guest.Connect();
            // Drawn before there is a fighter, since it is both saved at the server and handed to
            // the constructor; that is why Draw is static.
            var team = Draw(catalogue, seed);
            await guest.Ask(RemoteCalls.SaveBlitzTeam, new BlitzSaveTeamRequest(team.ConvertAll(static member => new CharacterPointerId { CharacterId = member.Character!.Id, SlotId = member.SlotId })));
            return new Fighter(guest, catalogue, team, seed);
        }

        public (bool Won, string Moves) Play(Duel duel)
        {
            using var rules = Current.Enter(catalogue);
            return Champion.Fight(duel);
        }

        /// <summary>
        /// Unlike in the arena's trial, the verdict is used: Lie compares it with the server's.
        /// </summary>
        public bool Judge(Duel duel, string moves)
        {
            using var rules = Current.Enter(catalogue);
            return Referee.IsWon(duel.CreateInput(), moves);
        }

        /// <summary>
        /// Always claims a victory, even for a lost battle, so the answer shows what the server
        /// made of the moves.
        /// </summary>
        public async Task<BlitzMatchFinishResponse> Finish(string tournament, string match, string moves) =>
            (await Guest.Ask(RemoteCalls.FinishBlitzMatch, new BlitzMatchFinishRequest(tournament, Won: true, match, moves))).Payload!;

        private static List<CharacterPointerData> Draw(Catalogue catalogue, int seed)
        {
            using var rules = Current.Enter(catalogue);
            return Duel.Line(GameTool.PickXRandom(new Rules.Core.Random(seed), catalogue.Characters.GetUserCharacters(), [], Rules.Levels.StageTeamUtility.SelectableSlots).Select(static animal => new CharacterDynamicData(animal, userInteracted: true)));
        }
    }

    /// <summary>
    /// Shifts only the time of day. Timers and timestamps are inherited unchanged, so a wait in the
    /// server isn't cut short by the jump.
    /// </summary>
    private sealed class Clock : TimeProvider
    {
        public TimeSpan Ahead { get; set; }

        /// <summary>
        /// System is the inherited TimeProvider.System here, not the namespace. Until Run sets
        /// Ahead it is zero, and this is the real time.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + Ahead;
    }
}
