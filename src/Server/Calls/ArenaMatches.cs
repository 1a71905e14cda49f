/*
 * Runs one arena battle from its start to its settlement. Start checks the offer drawn earlier by
 * Arena, takes the price and keeps the battle in the player's arena record. When the end is
 * reported, Decide replays it from the kept teams and seed, and Finish turns that verdict into a
 * victory or a defeat. Both Start, for a battle left open, and Finish close through Settle, which
 * frees the rival on the ladder and moves the battle from Match to LastMatch. At most one battle
 * is open per player.
 */
using Cowbell.Rules.Battle;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>Battles for a place on the arena's ladder. The server decides them: what the player says of their end is worth nothing.</summary>
internal static class ArenaMatches
{
    public const string Timeout = "Timeout";

    /// <summary>Whoever wins in the last second gets his report through.</summary>
    private const int ReportSeconds = 30;

    /// <summary>
    /// Finish believes the Won of its request, so it has to stay paired with Decide, which
    /// overwrites whatever the player sent.
    /// </summary>
    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.StartArenaMatch, Start);
        calls.Settle(RemoteCalls.FinishArenaMatch, Decide, Finish);
    }

    public static ArenaMatchResponse Start(Player player, ArenaStartRequest request, IOtherPlayers others)
    {
        // Open throws a refusal below the unlock level, before anything is changed.
        var (definition, arena, ladder, now) = (Arena.Open(), player.Record.Arena, others.Ladder, DateTimePro.UnixNow);
        // Nobody comes back to a battle that he has left.
        if (arena.Match is { } left) Settle(player, Close(left, left.Deadline <= now ? Timeout : null), others);
        if (arena.GetTeam(player, ArenaRole.Attack) is not { Count: > 0 } attackers) throw new Refusal(ErrorKeys.CharacterNotSelected);

        // Ranks are read only after the old battle is settled. A smaller number is the better
        // place, and 0 means not on the ladder, so such a player fails the comparison with his
        // rival's rank below.
        var rank = ladder.Rank(player.Id);
        // The rival must come from the offer whose version the player names, stand above him,
        // still hold the place he was offered with, and have a team. Anything else counts as a
        // stale offer.
        if (arena.Offer is not { } offer || offer.Version != request.SelectionVersion || offer.Rivals.Find(known => known.Id == request.OpponentID) is not { } rival
            || rank <= rival.Rank || ladder.Rank(rival.Id) != rival.Rank || Arena.FindTeam(rival.Id, others) is not { Count: > 0 } defenders)
            throw new Refusal(ErrorKeys.ArenaStaleOpponent);
        if (ladder.IsAttacked(rival.Id, now, now + definition.BattleSeconds + ReportSeconds)) throw new Refusal(ErrorKeys.ArenaOpponentLocked);

        // One charge if there is any, else PaidCost in PowerCore, and that only if the request
        // allows it. So nobody with 0 charges pays the dearer price unasked.
        var cost = player.Ledger[BankItemId.ArenaCharge] > 0 ? new BankItem(BankItemId.ArenaCharge, 1) : new BankItem(BankItemId.PowerCore, definition.PaidCost);
        if (player.Ledger[cost.Id] < cost.Value || (cost.Id == BankItemId.PowerCore && !request.AllowPaidEntry)) throw new Refusal(ErrorKeys.ArenaInsufficientEnergy);
        player.Ledger.Take(cost);

        // Both teams are kept with the battle, because Decide has to replay the same fight even if
        // a team is saved anew meanwhile.
        arena.Match = new ArenaMatchDTO
        {
            ID = Guid.NewGuid().ToString("D"),
            AttackerID = player.Id,
            DefenderID = rival.Id,
            AttackerRank = rank,
            DefenderRank = rival.Rank,
            AttackCharacters = attackers,
            DefenseCharacters = defenders,
            LocationID = definition.LocationIds.Count > 0 ? player.Dice.Choose(definition.LocationIds) : definition.LocationID,
            // 0 would have the screen draw one of its own.
            Seed = player.Dice.Next(1, int.MaxValue),
            Deadline = now + definition.BattleSeconds,
            Cost = cost,
        };
        // Ends at the same second as the span asked of IsAttacked above: the deadline plus the 30
        // seconds for the report.
        ladder.BeginAttack(player.Id, rival.Id, arena.Match.Deadline + ReportSeconds);
        return Answer(player, arena.Match, others);
    }

    /// <summary>
    /// Changes nothing but Won. Without an open battle of that ID it is false, and Finish then
    /// repeats the old answer or refuses.
    /// </summary>
    public static ArenaFinishRequest Decide(Player player, ArenaFinishRequest request) => request with
    {
        Won = player.Record.Arena.Match is { } match && match.ID == request.MatchID
            && Referee.IsWon(new Duel(Duel.Line(match.AttackCharacters!), Duel.Line(match.DefenseCharacters!), match.Seed).CreateInput(), request.Moves),
    };

    /// <summary>A victory exchanges the places, if the other's is still the better one. A defeat leaves them.</summary>
    public static ArenaMatchResponse Finish(Player player, ArenaFinishRequest request, IOtherPlayers others)
    {
        var arena = player.Record.Arena;
        // Begun anew in another window, it was settled there.
        if (arena.LastMatch is { } last && last.ID == request.MatchID) return Answer(player, last, others);
        // From here on a battle is counted, won or lost. A repeated report never gets this far,
        // since Settle has cleared Match.
        if (arena.Match is not { } match || match.ID != request.MatchID) throw new Refusal(ErrorKeys.BattleNotFound);
        DailyMissions.Count(player, DailyTaskType.PlayArena);
        Achievements.Count(player, AchievementMetric.CompleteArenaMatches);
        // Negative before the deadline. A victory at 30 still counts, at 31 it is closed as a
        // timeout; a defeat at -5 has no reason, at 0 it is a timeout.
        var late = DateTimePro.UnixNow - match.Deadline;
        return Answer(player, Settle(player, request.Won && late <= ReportSeconds ? Win(player, match, others) : Close(match, late >= 0 ? Timeout : null), others), others);
    }

    /// <summary>As a defeat; a victory says so afterwards.</summary>
    public static ArenaMatchDTO Close(ArenaMatchDTO match, string? reason) => match with
    {
        AttackCharacters = null, DefenseCharacters = null, Settled = true, Reason = reason, SubmittedAt = DateTimePro.UnixNow, RankAfter = match.AttackerRank, DefenderRankAfter = match.DefenderRank,
    };

    /// <summary>
    /// Ranks are read anew, for others may have moved during the battle. An attacker at 40 who
    /// beats the one at 30 takes 30; if that one has meanwhile fallen to 45, both stay where they
    /// are. The best rank is noted after the exchange, so that it sees the new place.
    /// </summary>
    private static ArenaMatchDTO Win(Player player, ArenaMatchDTO match, IOtherPlayers others)
    {
        var ladder = others.Ladder;
        if (ladder.Rank(match.DefenderID!) is > 0 and var better && better < ladder.Rank(player.Id)) ladder.Swap(player.Id, match.DefenderID!);
        Arena.NoteRank(player, ladder.Rank(player.Id));
        return Close(match, null) with { Won = true };
    }

    /// <summary>
    /// Expects the exchange of places to be done: it replaces the ranks that Close copied from the
    /// battle's start with those on the ladder now.
    /// </summary>
    private static ArenaMatchDTO Settle(Player player, ArenaMatchDTO match, IOtherPlayers others)
    {
        var (arena, ladder) = (player.Record.Arena, others.Ladder);
        ladder.EndAttack(player.Id);
        arena.Match = null;
        return arena.LastMatch = match with { RankAfter = ladder.Rank(player.Id), DefenderRankAfter = ladder.Rank(match.DefenderID!) };
    }

    /// <summary>
    /// Call it after all changes, since state and wallet are read at this moment.
    /// </summary>
    private static ArenaMatchResponse Answer(Player player, ArenaMatchDTO match, IOtherPlayers others) => new()
    {
        ServerTime = DateTimePro.UnixNow, Match = match, State = Arena.Describe(player, others), FinalWallet = player.Ledger.FinalWallet,
    };
}
