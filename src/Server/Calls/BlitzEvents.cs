/*
 * Shows tournaments and their boards, pays milestones on request, and at day's end pays the
 * places, announces what comes next and clears out old tournaments. Points and boards live in the
 * store of tournaments; ranks are worked out anew from them by Rank, for the screens as well as
 * for the payment. That is why Rank has to give the same result each time. Payment goes board by
 * board, with a single number as its cursor between calls.
 */
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>The tournaments of the week: which there are, who leads them, and what they pay.</summary>
internal static class BlitzEvents
{
    private const int LongestList = 100;

    /// <summary>How many a player sees above him, and below.</summary>
    private const int Neighbours = 5;

    /// <summary>Days after which nobody sees a tournament any more.</summary>
    private const int Kept = 21;

    private const int ClearedAtOnce = 50;

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetActiveBlitzEvents, (player, _, others) => Get(player, others, isOver: false));
        calls.Read(RemoteCalls.GetBlitzEvents, (player, _, others) => Get(player, others, isOver: true));
        calls.Read(RemoteCalls.GetBlitzLeaderboard, GetLeaderboard);
        calls.Change(RemoteCalls.ClaimBlitzMilestone, Claim);
    }

    /// <summary>
    /// These jobs share a form: they get the midnight that is due and the cursor so far, and return
    /// the next cursor, or null when they are through. Clearing keeps no position, so it returns 0
    /// for as long as Clear says true.
    /// </summary>
    public static void AddTo(Agenda agenda)
    {
        agenda.AtDaysEnd("blitz", PayBoard, comesAgain: true);
        agenda.AtDaysEnd("blitz letters", Announce);
        agenda.AtDaysEnd("old blitz", (store, due, _) => store.Tournaments.Clear(due.AddDays(-Kept), ClearedAtOnce) ? 0 : null);
    }

    /// <summary>On the last day before it, until it begins. What a server has slept through is no news any more.</summary>
    private static long? Announce(PlayerStore store, DateTimeOffset due, long upTo)
    {
        using var rules = store.EnterRules();
        // A midnight other than today's is being caught up on, and its news is dropped.
        if (due != DateTimePro.Today || upTo == Agenda.Everybody) return null;
        // At Tuesday's midnight this picks what starts on Wednesday. The letter is sent once, to
        // no single player.
        foreach (var tournament in Tournament.All(due).Where(tournament => tournament.Start == due.AddDays(1)))
            store.Letters.Send(null, new Letter
            {
                Title = "Inbox_BlitzComingTitle", Message = "Inbox_BlitzComingMessage", Days = (tournament.Start - DateTimePro.UtcNowOffset).TotalDays, ButtonType = InboxButtonType.Blitz, Data = tournament.Event.Id,
            });
        return null;
    }

    /// <param name="isOver">Whether those of the last days are wanted, too.</param>
    public static BlitzEventsResponse Get(Player player, IOtherPlayers others, bool isOver)
    {
        var all = Tournament.All(DateTimePro.Today).OrderBy(tournament => tournament.StartTime).ToList();
        // Reversed, so that the one begun last comes first. Tournaments without any board, in
        // which nobody played, are left out.
        var ended = all.Where(tournament => isOver && tournament.IsOver && others.Tournaments.LastBoard(tournament.Id) > 0).Reverse();
        return new BlitzEventsResponse
        {
            ServerTime = DateTimePro.UnixNow,
            Events = [.. all.Where(tournament => tournament is { HasBegun: true, IsOver: false }).Concat(ended).Select(tournament => Describe(tournament, player, others))],
            UpcomingEvents = [.. all.Where(tournament => !tournament.HasBegun).Select(tournament => Describe(tournament, player, others))],
        };
    }

    public static BlitzLeaderboardResponse GetLeaderboard(Player player, BlitzLeaderboardRequest request, IOtherPlayers others)
    {
        // Nobody sees the places before they are final.
        var tournament = Tournament.All(DateTimePro.Today).FirstOrDefault(tournament => tournament.Id == request.EventID && tournament.IsOver) ?? throw Refusal.Field("EventID", "an event that is over", request.EventID);
        var board = Rank(tournament, player, others);
        // Negative for whoever took no part: he sees the top of board 1 and no neighbours.
        var own = board.FindIndex(entry => entry.User!.Id == player.Id);
        // The window is 11 entries long. Index 20 shows places 16 to 26; at index 2 the negative
        // Skip drops nothing, so places 1 to 11 appear, with more neighbours below than above.
        return new BlitzLeaderboardResponse
        {
            EventID = tournament.Id,
            Top = [.. board.Take(LongestList)],
            AroundUser = own < 0 ? [] : [.. board.Skip(own - Neighbours).Take(2 * Neighbours + 1)],
        };
    }

    /// <summary>Pays a milestone that the player has reached.</summary>
    public static BlitzClaimMilestoneResponse Claim(Player player, BlitzClaimMilestoneRequest request, IOtherPlayers others)
    {
        var tournament = Tournament.Find(request.EventID);
        var milestone = tournament.Event.Milestones?.At(request.Index) ?? throw Refusal.Field("Index", "a milestone", request.Index);
        // Refuses whoever has no score, too few points, or has claimed this index before.
        if (others.Tournaments.Find(tournament.Id, player.Id) is not { } score || score.Points < milestone.RequiredScore || score.Claimed.Contains(request.Index))
            throw new Refusal(ErrorKeys.MilestoneNotClaimable);
        // The claim is stored before the prizes are given, and the same list goes into the answer.
        score.Claimed.Add(request.Index);
        others.Tournaments.Claim(tournament.Id, player.Id, score.Claimed);
        // Ledger and answer both get this list, not the milestone's own, so the player is shown
        // what he was given.
        var prizes = Growth.MakeUseful(milestone.Rewards);
        player.Ledger.Give(prizes);
        return new BlitzClaimMilestoneResponse { EventID = tournament.Id, ClaimedMilestones = score.Claimed, Rewards = prizes };
    }

    /// <summary>
    /// A player without a score gets 0 points and no claims. The winner is the first of the board
    /// that Rank picks for him, so players on different boards can see different winners.
    /// </summary>
    private static BlitzEventSummary Describe(Tournament tournament, Player player, IOtherPlayers others)
    {
        var score = others.Tournaments.Find(tournament.Id, player.Id);
        return new BlitzEventSummary
        {
            ID = tournament.Id,
            Name = tournament.Event.Id,
            StartTime = tournament.StartTime,
            EndTime = tournament.EndTime,
            IsEnded = tournament.IsOver,
            Score = score?.Points ?? 0,
            ClaimedMilestones = score?.Claimed ?? [],
            Winner = tournament.IsOver ? Rank(tournament, player, others).FirstOrDefault() : null,
        };
    }

    /// <summary>The board on which a player stands; the first one for whoever wasn't there.</summary>
    private static List<BlitzLeaderboardEntry> Rank(Tournament tournament, Player player, IOtherPlayers others)
    {
        var board = others.Tournaments.Find(tournament.Id, player.Id)?.Board ?? 1;
        return Rank(tournament, board, others.Tournaments.Board(tournament.Id, board));
    }

    /// <summary>Everybody on a board by his points. Where players are few, the computer's fill it up.</summary>
    private static List<BlitzLeaderboardEntry> Rank(Tournament tournament, long board, List<Contestant> players)
    {
        // Seeded with tournament and board, so that the computer's scores come out alike on each
        // call. Otherwise the places shown could differ from those paid.
        var dice = new Rules.Core.Random($"{tournament.Id}/{board}");
        // Later bots tend to do better: the upper bound of the draw is 8 for the first and 26 for
        // the tenth. The query is lazy and draws as it is read, so it must be read just once.
        var computers = BotCollection.Instance.Bots.Select((bot, strength) => new BlitzLeaderboardEntry
        {
            User = new User { Id = bot.ID, DisplayName = bot.Name, Avatar = bot.Profile.Avatar },
            Score = BlitzMatches.PointsAfter(dice.Next(1, 8 + 2 * strength)),
        });
        // The sort is stable and players come before computers, so a player wins a tie against a
        // computer. Equal scores still get different places. On a full board Take gets 0 or less
        // and adds nobody.
        return [.. players.Select(player => new BlitzLeaderboardEntry { User = player.User, Score = player.Points })
            .Concat(computers.Take(BlitzDefinition.Instance.TournamentMaxSize - players.Count))
            .OrderByDescending(entry => entry.Score).Select((entry, place) => entry with { Rank = place + 1 })];
    }

    /// <summary>One board after the other, in all tournaments that ended at this midnight.</summary>
    private static long? PayBoard(PlayerStore store, DateTimeOffset due, long upTo)
    {
        using var rules = store.EnterRules();
        // The cursor holds an index into this list, so its order has to be the same on each call.
        var ended = Tournament.All(due).Where(tournament => tournament.Close == due).ToList();
        var (index, board) = Unpack(upTo);
        if (index >= ended.Count) return null;
        var tournament = ended[index];
        // Boards count from 1. A cursor of 0 means tournament 0 with no board done, so board 1 is
        // next; past the last board the cursor moves to the following tournament.
        if (++board > store.Tournaments.LastBoard(tournament.Id)) return Pack(index + 1, 0);

        var players = store.Tournaments.Board(tournament.Id, board);
        // Whoever has a place already got it while the clock was ahead.
        var unpaid = players.Where(player => player.Place is null).Select(player => player.User.Id).ToHashSet();
        // Ranks the whole board, those already paid and the computers included, for all of them
        // count towards a place. Only players without a place are then paid.
        var all = Rank(tournament, board, players);
        foreach (var entry in all.Where(entry => unpaid.Contains(entry.User!.Id))) Pay(store, tournament, entry, all.Count);
        return Pack(index, board);
    }

    /// <summary>How far the payment is, as the one number that an agenda keeps: the tournament and its last board.</summary>
    private static long Pack(int tournament, long board) => (long)tournament * int.MaxValue + board;

    /// <summary>
    /// Reverses Pack: tournament 1, board 3 is packed as 2147483650, and divides back into 1 and 3.
    /// It holds as long as board numbers stay below int.MaxValue.
    /// </summary>
    private static (int Tournament, long Board) Unpack(long upTo) => ((int)(upTo / int.MaxValue), upTo % int.MaxValue);

    private static void Pay(PlayerStore store, Tournament tournament, BlitzLeaderboardEntry entry, int players)
    {
        var id = entry.User!.Id!;
        // Comes before the check for prizes, so that a player who wins nothing has his place
        // recorded, too, and is skipped when the board comes again.
        store.Tournaments.Settle(tournament.Id, id, entry.Rank);
        if (entry.Score < tournament.Event.MinRankingScore || FindPrizes(tournament.Event, entry.Rank, players) is not { } prizes) return;
        store.Pay(id, prizes, Gifts.Blitz, NotificationType.BlitzRankingReward, new BlitzRankingRewardNotification
        {
            EventID = tournament.Id,
            Rank = entry.Rank,
            Message = new RichString("Blitz_RankingReward_Message", [new StringInfoParam { Value = entry.Rank }]),
            Rewards = prizes,
        });
    }

    /// <summary>Those of the first band in which a place lies.</summary>
    private static List<BankItem>? FindPrizes(BlitzEventDefinition tournament, long place, int players) => tournament.RankingRewards?.Find(band =>
    {
        // A place as such, or as a percentage of the board rounded up: of 30, place 3 is 329 / 30
        // = 10 and place 4 is 429 / 30 = 14, so a band from 1 to 10 pays three. Place 1 never
        // becomes 0, and the last is 100. Both ends of a band belong to it; outside all bands
        // there is no prize.
        var number = band.RangeType == BlitzRankingRangeType.FixedRank ? place : (place * 100 + players - 1) / players;
        return number >= band.From && number <= band.To;
    })?.Rewards;
}
