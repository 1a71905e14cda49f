using Cowbell.Rules.Battle;
using Cowbell.Rules.Levels;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>The arena's ladder: a player's teams and place on it, whom he may challenge, and what his place pays every midnight.</summary>
internal static class Arena
{
    private const int TeamSize = StageTeamUtility.SelectableSlots;
    private const int Listed = 100;
    private const int ListedAround = 25;

    /// <summary>So many may try to take one's place.</summary>
    private const int RivalsOfANight = 5;

    /// <summary>As many as hold the writer up for a few hundredths of a second: each of them has to defend his place.</summary>
    private const int PaidAtOnce = 5;

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetArenaState, (player, _, others) => Describe(player, others));
        calls.Read(RemoteCalls.GetArenaLeaderboard, (player, _, others) => GetLeaderboard(player, others));
        calls.Change(RemoteCalls.SaveArenaTeam, SaveTeam);
        calls.Change(RemoteCalls.GetArenaOpponents, GetOpponents);
    }

    public static void AddTo(Agenda agenda) => agenda.AtDaysEnd("arena", Pay);

    public static ArenaStateResponse Describe(Player player, IOtherPlayers others)
    {
        var (definition, arena, now) = (Open(), player.Record.Arena, DateTimePro.UnixNow);
        var isOver = arena.Match is { } match && match.Deadline <= now;
        var charges = player.Ledger[BankItemId.ArenaCharge];
        return new ArenaStateResponse
        {
            ServerTime = now,
            Rank = others.Ladder.Rank(player.Id),
            AttackTeam = arena.Teams.GetValueOrDefault(ArenaRole.Attack),
            DefenseTeam = arena.Teams.GetValueOrDefault(ArenaRole.Defense),
            AttackPower = Face.PowerOf(arena.GetTeam(player, ArenaRole.Attack)),
            DefensePower = Face.PowerOf(arena.GetTeam(player, ArenaRole.Defense)),
            Charges = (int)charges,
            RechargeAt = charges < definition.DailyCharges ? player.Ledger[BankItemId.DuePrefix + BankItemId.ArenaCharge] : 0,
            ResetTime = DateTimePro.NextDay.ToUnixTimeSeconds(),
            Cost = charges > 0 ? null : new BankItem(BankItemId.PowerCore, definition.PaidCost),
            NextPayout = DateTimePro.NextDay.ToUnixTimeSeconds(),
            PendingMatch = isOver ? null : arena.Match,
            LastMatch = isOver ? ArenaMatches.Close(arena.Match!, ArenaMatches.Timeout) : arena.LastMatch,
        };
    }

    /// <summary>Whoever has his first defence stands on the ladder from then on.</summary>
    public static ArenaStateResponse SaveTeam(Player player, ArenaTeamRequest request, IOtherPlayers others)
    {
        Open();
        if (request.Role is not (ArenaRole.Attack or ArenaRole.Defense)) throw Refusal.Field("Role", $"{ArenaRole.Attack} or {ArenaRole.Defense}", request.Role);
        if (request.Characters is not { Count: TeamSize } team) throw Refusal.Field("Characters", $"{TeamSize} animals", request.Characters?.Count);
        foreach (var member in team)
            if (member?.GetCharacterData() is not { IsBotOnly: false } animal || player.Record.Characters.IsCharacterUnlocked(animal.Id) is null)
                throw Refusal.Field("CharacterId", "an owned character", member?.CharacterId);
        if (!team.Select(member => member.SlotId).Order().SequenceEqual(Enumerable.Range(0, TeamSize)) || team.DistinctBy(member => member.CharacterId).Count() < TeamSize)
            throw Refusal.Field("Characters", $"everybody once, in the places 0 to {TeamSize - 1}", null);

        player.Record.Arena.Teams[request.Role] = team;
        if (request.Role == ArenaRole.Defense && others.Ladder.Rank(player.Id) == 0) NoteRank(player, others.Ladder.Enter(player.Id));
        return Describe(player, others);
    }

    /// <summary>Those whom he was offered last, as long as nobody of them has moved; else new ones.</summary>
    public static ArenaOpponentsResponse GetOpponents(Player player, ArenaOpponentsRequest request, IOtherPlayers others)
    {
        Open();
        var (arena, rank) = (player.Record.Arena, others.Ladder.Rank(player.Id));
        var known = arena.Offer?.Rivals ?? [];
        var seats = known.ConvertAll(rival => others.Ladder.Find(rival.Id));
        // Whoever has lost his place at night climbs from where he is now.
        var isValid = known.Count > 0 && arena.Offer!.Rank == rank && Enumerable.Range(0, known.Count).All(i => seats[i]?.Rank == known[i].Rank);
        if (request.Refresh || !isValid)
        {
            seats = Draw(player, rank, others);
            arena.Offer = new ArenaOffer(Guid.NewGuid().ToString("D"), seats.ConvertAll(seat => new ArenaRival(seat!.Id, seat.Rank)), rank);
        }
        // Who sits at the top has nobody to fight: to hold the place is his battle of the day.
        if (rank == 1) DailyMissions.Count(player, DailyTaskType.PlayArena);
        return new ArenaOpponentsResponse
        {
            ServerTime = DateTimePro.UnixNow,
            SelectionVersion = arena.Offer!.Version,
            Opponents = seats.ConvertAll(seat => Show(seat!, FindTeam(seat!.Id, others))),
            Changed = !known.Select(rival => rival.Id).ToHashSet().SetEquals(arena.Offer.Rivals.Select(rival => rival.Id)),
        };
    }

    public static ArenaLeaderboardResponse GetLeaderboard(Player player, IOtherPlayers others)
    {
        Open();
        var rank = others.Ladder.Rank(player.Id);
        return new ArenaLeaderboardResponse
        {
            ServerTime = DateTimePro.UnixNow,
            Rank = rank,
            Top = others.Ladder.Between(1, Listed).ConvertAll(static seat => Show(seat)),
            AroundUser = rank == 0 ? [] : others.Ladder.Between(rank - ListedAround, rank + ListedAround).ConvertAll(static seat => Show(seat)),
        };
    }

    /// <summary>The team that holds somebody's place, as it is now; empty for whoever has left.</summary>
    public static List<CharacterDynamicData> FindTeam(string id, IOtherPlayers others) => Residents.Holder(id) is { } resident ? Residents.Team(resident) : others.FindDefense(id);

    public static void NoteRank(Player player, int rank)
    {
        var arena = player.Record.Arena;
        if (arena.BestRank == 0 || rank < arena.BestRank) arena.BestRank = rank;
    }

    public static ArenaDefinition Open()
    {
        var definition = ArenaDefinition.Instance;
        return definition.IsUnlocked() ? definition : throw new Refusal(ErrorKeys.RequireProfileLevel, definition.UnlockLevel);
    }

    /// <summary>Near the top the next ones above; further down one from each band, so that a good player needn't beat everybody.</summary>
    private static List<Seat?> Draw(Player player, int rank, IOtherPlayers others)
    {
        var definition = ArenaDefinition.Instance;
        if (rank <= definition.TopAdjacentLimit) return [.. others.Ladder.Between(rank - definition.OpponentBands.Count, rank - 1)];
        return [.. definition.OpponentBands.Select(band => (First: (int)Math.Ceiling(rank * (1 - band.Max)), Last: (int)Math.Floor(rank * (1 - band.Min))))
            .Select(band => player.Dice.Next(band.First, Math.Min(band.Last, rank - 1) + 1)).Distinct().Order().SelectMany(place => others.Ladder.Between(place, place))];
    }

    private static ArenaParticipantDTO Show(Seat seat, List<CharacterDynamicData>? team = null)
    {
        var (user, power) = seat.Holder < 0 && Residents.Show(seat.Holder) is { } resident ? (resident.User, resident.DefensePower) : (seat.Face, seat.Power);
        return new ArenaParticipantDTO { User = user, Rank = seat.Rank, TeamPower = (int)power, Characters = team };
    }

    /// <summary>
    /// At night those of the computer want to rise, too: whoever holds a place above them is challenged by one after the other, the nearest first,
    /// until somebody has beaten his defence. So a place is held by who is strong enough for it, and the first one has something to win back.
    /// </summary>
    /// <returns>Who has taken the place, or null when it was held, and whether anybody came for it.</returns>
    private static (Seat? Winner, bool IsWanted) Defend(PlayerStore store, Seat own, string day)
    {
        var rivals = store.Ladder.Between(own.Rank + 1, own.Rank + RivalsOfANight).TakeWhile(static seat => seat.Holder < 0).ToList();
        if (rivals.Count == 0 || Duel.Line(store.FindDefense(own.Id)) is not { Count: > 0 } defenders) return (null, false);
        var winner = rivals.Find(rival => Referee.IsWon(new Duel(Duel.Line(Residents.Team(rival.Holder)), defenders, Duel.SeedOf($"{day} {rival.Id} {own.Id}")).CreateInput()));
        if (winner is not null) store.Ladder.Swap(winner.Id, own.Id);
        return (winner, true);
    }

    /// <summary>Everybody gets what his place is worth at that moment, and a new day's tickets; then he has to defend it. A letter tells him of both.</summary>
    private static long? Pay(PlayerStore store, DateTimeOffset due, long upTo)
    {
        using var rules = store.EnterRules();
        var next = store.Ladder.After(upTo, PaidAtOnce);
        // The day that has ended.
        var day = due.AddDays(-1).ToString("yyyy-MM-dd", System.Globalization.CultureInfo.InvariantCulture);
        foreach (var seat in next)
        {
            var tickets = new BankItem(BankItemId.ArenaCharge, ArenaDefinition.Instance.DailyCharges);
            var (winner, isWanted) = Defend(store, seat, day);
            if (ArenaDefinition.Instance.DailyRewards?.Find(band => band?.From <= seat.Rank && seat.Rank <= band.To)?.Rewards is not { Count: > 0 } prizes)
            {
                // His place pays nothing, but he fights on.
                store.Pay(seat.Id, [tickets], Gifts.Arena);
                continue;
            }
            // Who took his place is news, and no prize.
            var loss = winner is { } taken ? new Letter { Title = "Inbox_ArenaLostTitle", Message = "Inbox_ArenaLostMessage", Values = [seat.Rank, Show(taken).User!.DisplayName!, taken.Rank], ButtonType = InboxButtonType.Arena } : null;
            if (loss is not null) store.Letters.Send(seat.Id, loss);
            var letter = (loss, isWanted) switch
            {
                (null, true) => OfDay(new Letter { Title = "Inbox_ArenaHeldTitle", Message = "Inbox_ArenaHeldMessage", Values = [seat.Rank] }, InboxConfig.Instance.ArenaHeld),
                _ => OfDay(new Letter { Title = "Inbox_ArenaRewardTitle", Message = "Inbox_ArenaRewardMessage", Values = [seat.Rank] }, InboxConfig.Instance.ArenaPaid),
            };
            (letter.Resources, letter.IsGranted, letter.ButtonType) = (prizes, true, InboxButtonType.Arena);
            store.Letters.Send(seat.Id, letter);
            store.Pay(seat.Id, [.. prizes, tickets], Gifts.Arena, NotificationType.ArenaDailyReward, new ArenaDailyRewardNotification { Day = day, Rank = seat.Rank, Rewards = prizes, Message = (loss ?? letter).Announce().Message });
        }
        return next.Count == PaidAtOnce ? next[^1].Holder : null;

        // It comes every morning: the same words would soon be read no more.
        Letter OfDay(Letter usual, List<Letter> others) =>
            (int)(due.ToUnixTimeSeconds() / (24 * 60 * 60) % (others.Count + 1)) is > 0 and var turn ? others[turn - 1].With(usual.Values) : usual;
    }
}
