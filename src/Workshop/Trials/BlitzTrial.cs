/*
 * Lets a tournament run its whole course on a server whose clock can be put forward. Run signs the
 * fighters in, adds a crowd with scores straight in the database, and has battles fought, first at
 * full speed and then at one step a second. Then it moves the clock past the end, waits until each
 * score has its place, and counts the players whose prize messages don't fit their points. The
 * base class drives the battles through Prepare, Look, Begin and Finish.
 */
using System.Diagnostics;
using Cowbell.Rules.Battle;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="BlitzTrial"/> found.</summary>
/// <param name="Settlement">Seconds from the tournament's end until all had their places and prizes.</param>
/// <param name="Unpaid">Players who weren't paid exactly once.</param>
public sealed record BlitzResult(DuelResult Duels, double Settlement, int Unpaid);

/// <summary>Fills a tournament, has many fight in it, and lets it end.</summary>
/// <param name="fighters">How many of those in the tournament fight.</param>
public sealed class BlitzTrial(string folder, string content, int fighters) : DuelTrial(folder, fighters)
{
    private readonly Clock _clock = new();
    private string _tournament = "";

    public async Task<BlitzResult> Run(int players, int seconds, int battles, int lies)
    {
        var rules = OpenToAll(content);
        // No cooldown, no daily limit worth the name and no energy cost, so that a fighter can
        // begin one battle after another.
        var definition = rules.Catalogue.BlitzDefinition;
        (definition.CooldownSeconds, definition.DailyFreeUseLimit, definition.EnergyCosts) = (0, int.MaxValue, [0]);

        await using var server = await Start(rules, _clock);
        var team = await Join(server, rules.Catalogue);
        var now = (await team[0].Guest.Ask(RemoteCalls.GetBlitzEvents, new BlitzEventsRequest())).Payload!.Events.Single();
        _tournament = now.ID!;
        using (var books = Database.OpenForWriting(File))
        {
            books.Run("begin immediate");
            Fill(books, players, team[0]);
            // Players 1 to 49 go to board 1, 50 to 99 to board 2, and so on. Points lie between 1
            // and 5000 and look shuffled: player 1 has 2920, player 2 has 839.
            books.Run("insert into score(player, event, board, points, at) select i, ?1, 1 + i / 50, i * 7919 % 5000 + 1, i from crowd", _tournament);
            books.Run("commit");
        }

        // The first battles also wake the server up.
        await Rush(team, battles, lies);
        await EachSecond(team, seconds, Play);

        // The server's time jumps to an hour after the end. It must come after the battles, which
        // need a running tournament.
        _clock.Ahead = DateTimeOffset.FromUnixTimeSeconds(now.EndTime).AddHours(1) - TimeProvider.System.GetUtcNow();
        var end = Stopwatch.GetTimestamp();
        // A score without a place isn't settled yet. It is looked at every 100 ms, so the measured
        // time is no finer than that.
        using var scores = Database.OpenForReading(File);
        while (scores.Number("select exists(select 1 from score where place is null)") != 0) await Task.Delay(TimeSpan.FromMilliseconds(100), TimeProvider.System);
        var settlement = Stopwatch.GetElapsedTime(end).TotalSeconds;
        // By now its list can be read.
        await EachSecond(team, seconds, fighter => Times.Take("leaderboard", fighter.Guest.Ask(RemoteCalls.GetBlitzLeaderboard, new BlitzLeaderboardRequest(_tournament))));
        team.ForEach(static fighter => fighter.Guest.Dispose());

        // Whoever has the minimum score must have exactly one reward message, and whoever has less
        // must have none; each score that breaks this counts.
        var unpaid = scores.Number("""
            select count(*) from score s where points >= ?1 and (select count(*) from notification n where n.player = s.player and n.code = ?2) <> 1
                or points < ?1 and exists(select 1 from notification n where n.player = s.player and n.code = ?2)
            """, definition.FindEvent(now.Name)!.MinRankingScore, (int)NotificationType.BlitzRankingReward);
        return new BlitzResult(Result, settlement, (int)unpaid);
    }

    private protected override Task Prepare(Fighter fighter) => fighter.Guest.Ask(RemoteCalls.SaveBlitzTeam,
        new BlitzSaveTeamRequest([.. Duel.Line(fighter.Team).Select(static member => new CharacterPointerId { CharacterId = member.Character!.Id, SlotId = member.SlotId })]));

    private protected override Task Look(Fighter fighter) => Times.Take("events", fighter.Guest.Ask(RemoteCalls.GetBlitzEvents, new BlitzEventsRequest()));

    private protected override async Task<(string Id, Duel Duel)?> Begin(Fighter fighter, bool isTimed)
    {
        var asked = fighter.Guest.Ask(RemoteCalls.GetBlitzState, new BlitzStateRequest(_tournament));
        // Picks among the first three opponents, so the server must offer at least three.
        var opponent = (isTimed ? await Times.Take("opponents", asked) : await asked).Payload!.Opponents[fighter.Dice.Next(3)];
        var match = (await fighter.Guest.Ask(RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(_tournament, opponent.ID).AtAnyPrice(BankItemId.BlitzCharge, BankItemId.PowerCore))).Payload!.MatchID!;
        // The answer gives only the match id here; the seed is derived from it, and the own side
        // is drawn again from the fighter's seed, as in Prepare.
        return (match, new Duel(Duel.Line(fighter.Team), Duel.Line(opponent.Characters!), Duel.SeedOf(match)));
    }

    private protected override async Task<bool> Finish(Fighter fighter, string match, string moves) =>
        (await fighter.Guest.Ask(RemoteCalls.FinishBlitzMatch, new BlitzMatchFinishRequest(_tournament, Won: true, match, moves))).Payload!.Won;

    private sealed class Clock : TimeProvider
    {
        public TimeSpan Ahead { get; set; }

        /// <summary>
        /// Only the time of day is shifted. Timestamps and timers come from the base class and run
        /// at their real pace.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + Ahead;
    }
}
