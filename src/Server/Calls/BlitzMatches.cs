/*
 * Runs a tournament's battles around player.Record.Blitz, which holds the step reached, the
 * opponents on offer, the open match and the uses of each animal. GetState calls Enter, then
 * Leave, and stores an offer; Start takes an opponent from that offer, charges the team and stores
 * a match. Decide fights that match again from the reported moves, and Finish hands the result to
 * Settle, which books the points and moves the step. An offer holds only for the team power and
 * the price it was made with, and Settle throws it away together with the match.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>Battles in a tournament: the player's five against others of about their strength, for points.</summary>
internal static class BlitzMatches
{
    private const int TeamSize = StageTeamUtility.SelectableSlots;
    /// <summary>
    /// A stored step counts levels across the tiers: step 7 is tier 1, level 2, both counted from
    /// 0. Another value here would give another meaning to steps already stored.
    /// </summary>
    private const int LevelsOfATier = 5;
    /// <summary>
    /// What an even opponent is worth, before his offset and the level's multiplier.
    /// </summary>
    private const int PointsOfAWin = 100;

    /// <summary>A defeat takes this part of what a victory had brought.</summary>
    private const int PartOfADefeat = 4;

    /// <summary>
    /// Use hands this one object out for animals without an entry, so it must not be changed in
    /// place.
    /// </summary>
    private static readonly BlitzUse _fresh = new(0, 0);

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetBlitzCharacterUsage, (player, _) => GetUsage(player));
        calls.Change(RemoteCalls.SaveBlitzTeam, SaveTeam);
        // This has to be a change: asking for the state settles a match left open and stores the
        // offer that Start checks later.
        calls.Change(RemoteCalls.GetBlitzState, GetState);
        calls.Change(RemoteCalls.StartBlitzMatch, Start);
        // Decide runs ahead of the write, so fighting a battle again holds up nobody. Finish gets
        // the request that Decide returns.
        calls.Settle(RemoteCalls.FinishBlitzMatch, Decide, Finish);
    }

    /// <summary>What so many victories bring, one after the other.</summary>
    public static long PointsAfter(int wins) => Enumerable.Range(0, wins).Sum(step => Multiply(PointsOfAWin, step));

    /// <summary>
    /// Added as a read, so it must not write: Use sets a past day's count to 0 in a copy and leaves
    /// the record to Tire.
    /// </summary>
    public static BlitzCharacterUsageResponse GetUsage(Player player) => new()
    {
        ServerTime = DateTimePro.UnixNow,
        Characters = [.. from animal in player.Record.Characters.Characters ?? [] let use = Use(player, animal.Id) select new BlitzCharacterUsage
        {
            CharacterID = animal.Id, DailyUses = use.Times, CooldownEndTime = RestsUntil(use), CanUseForFree = PriceOf(use) == 0, Cost = PriceOf(use),
        }],
    };

    public static BlitzTeamResponse SaveTeam(Player player, BlitzSaveTeamRequest request)
    {
        if (request.Characters is not { Count: TeamSize } team) throw Refusal.Field("Characters", $"{TeamSize} animals", request.Characters?.Count);
        Teams.Keep(player, BlitzDefinition.TeamGroup, team);
        // The power is taken from the team read back, not from the request, so it is worked out
        // the same way as the one GetState and Start compare.
        return new BlitzTeamResponse { TeamPower = PowerOf(Team(player)) };
    }

    public static BlitzStateResponse GetState(Player player, BlitzStateRequest request, IOtherPlayers others)
    {
        var tournament = Enter(player, request.EventID);
        // Has to come before the offer is looked at: settling clears the offer and moves the step,
        // on which the opponents' strength and points depend.
        Leave(player, tournament, others);
        var (blitz, team) = (player.Record.Blitz, Team(player));
        var power = PowerOf(team);
        // A missing offer differs from any power, so it is made anew too. With the same power the
        // old one stays, and asking again brings no other opponents. An incomplete team is offered
        // none.
        if (blitz.Offer?.Power != power) blitz.Offer = new BlitzOffer(power, team.Count == TeamSize ? FindOpponents(player, power, others) : [], null);
        // Set anew each time, because the player's charges, the uses and the day can change the
        // price while the power stays. Start compares its own price with this one.
        blitz.Offer = blitz.Offer with { Cost = Price(player, team) };
        var score = others.Tournaments.Find(tournament.Id, player.Id);
        // The offer keeps plain points, and only the copies in the reply are multiplied. Storing
        // the multiplied ones would make Settle multiply twice.
        return new BlitzStateResponse
        {
            EventID = tournament.Id,
            EventName = tournament.Event.Id,
            EventEndTime = tournament.EndTime,
            TierIndex = blitz.Step / LevelsOfATier,
            LevelIndex = blitz.Step % LevelsOfATier,
            ScoreMultiplier = Level(blitz.Step).ScoreMultiplier,
            Score = score?.Points ?? 0,
            ClaimedMilestones = score?.Claimed ?? [],
            TeamPower = power,
            Opponents = [.. blitz.Offer.Opponents.Select(opponent => opponent with { WinPoints = Multiply(opponent.WinPoints, blitz.Step) })],
            Cost = blitz.Offer.Cost,
        };
    }

    public static BlitzMatchStartResponse Start(Player player, BlitzMatchStartRequest request, IOtherPlayers others)
    {
        var tournament = Enter(player, request.EventID);
        var (blitz, team) = (player.Record.Blitz, Team(player));
        // One resting animal stops the whole team, before anything is paid or settled.
        if (team.Exists(member => RestsUntil(Use(player, member.Character!.Id)) > 0)) throw new Refusal(ErrorKeys.BlitzInsufficientEnergy);
        // Worked out before Tire counts this battle; afterwards it would be the price of the next
        // one.
        var cost = Price(player, team);
        // Another window may have fought already, or changed the team for which they were chosen; and nobody pays a price that he has not seen.
        if (blitz.Offer is not { } offer || offer.Opponents.Find(known => known.ID == request.OpponentID) is not { Characters: { } line } opponent || offer.Power != PowerOf(team) || cost?.Id != offer.Cost?.Id || cost?.Value != offer.Cost?.Value)
            throw new Refusal(ErrorKeys.BlitzOpponentGone);
        if (cost is not null) Pay(player, cost);

        // A match still open is lost now, which can lower the step and so the multiplier of the
        // new match. It also clears the offer, but the opponent is already held in a local
        // variable.
        Leave(player, tournament, others);
        foreach (var member in team) Tire(player, member.Character!.Id!);
        var id = player.NameBattle();
        // The points are stored plain, for Settle to multiply. The seed follows from the battle's
        // id, and Decide builds its input from this stored duel, not from the report.
        blitz.Match = new BlitzMatch(id, tournament.Id, opponent.WinPoints, new Duel(team, Duel.Line(line), Duel.SeedOf(id)));
        var places = tournament.Event.LocationIds is { Count: > 0 } own ? own : BlitzDefinition.Instance.LocationIds;
        return new BlitzMatchStartResponse
        {
            MatchID = id, EventID = tournament.Id, Cost = cost, LocationId = player.Dice.Choose(places),
        };
    }

    /// <summary>What the player says of the end is worth nothing: his moves decide.</summary>
    public static BlitzMatchFinishRequest Decide(Player player, BlitzMatchFinishRequest request)
    {
        // Without the matching match there is nothing to fight again. The request goes on as a
        // defeat, and Finish refuses it.
        if (player.Record.Blitz.Match is not { } match || match.Id != request.MatchID) return request with { Won = false };
        // Refused before it is fought again: it can be reported as often as somebody likes.
        Tournament.Find(match.Tournament);
        return request with { Won = Referee.IsWon(match.Duel.CreateInput(), request.Moves) };
    }

    public static BlitzMatchFinishResponse Finish(Player player, BlitzMatchFinishRequest request, IOtherPlayers others)
    {
        var blitz = player.Record.Blitz;
        // Settle clears the match, so a second report of the same battle ends here. A repeated
        // operation doesn't get this far: ChangingCall returns its first reply.
        if (blitz.Match is not { } match || match.Id != request.MatchID) throw new Refusal(ErrorKeys.BattleNotFound);
        return Settle(player, Tournament.Find(match.Tournament), match, request.Won, others);
    }

    /// <summary>Whoever looks into the lobby, or begins another battle, has left the last one: it is lost, as if he had given it up.</summary>
    private static void Leave(Player player, Tournament tournament, IOtherPlayers others)
    {
        // Only a match of the same tournament is settled; one of another tournament stays as it
        // is.
        if (player.Record.Blitz.Match is { } left && left.Tournament == tournament.Id) Settle(player, tournament, left, isWon: false, others);
    }

    /// <summary>A victory scores and leads a level up, where there is more to win from stronger ones. A defeat leads a level down and takes a little.</summary>
    private static BlitzMatchFinishResponse Settle(Player player, Tournament tournament, BlitzMatch match, bool isWon, IOtherPlayers others)
    {
        var blitz = player.Record.Blitz;
        var (before, total) = (blitz.Step, others.Tournaments.Find(tournament.Id, player.Id)?.Points ?? 0);
        // The sign is applied first and the division cuts towards zero: a match worth 110 costs
        // 110 / 4, so -27.
        var plain = isWon ? match.Points : -match.Points / PartOfADefeat;
        // A defeat never takes more than the player has. With 20 points in all, -27 becomes -20,
        // and the total ends at 0. The multiplier is that of the step before the move.
        var points = Math.Max(Multiply(plain, before), -total);
        if (points != 0) others.Tournaments.Add(tournament.Id, player.Id, points, DateTimePro.UnixNow, BlitzDefinition.Instance.TournamentMaxSize);
        if (isWon) Achievements.Count(player, AchievementMetric.WinBlitzBattles);
        DailyMissions.Count(player, DailyTaskType.PlayBlitz);
        // One step up or down, within the levels that exist: three tiers give steps 0 to 14. At
        // least one tier is needed, since Clamp throws when the upper bound lies below the lower.
        blitz.Step = Math.Clamp(before + (isWon ? 1 : -1), 0, BlitzDefinition.Instance.Tiers.Count * LevelsOfATier - 1);
        (blitz.Match, blitz.Offer) = (null, null);
        // ScoreBefore and ScoreAfter are this battle's points without and with the multiplier and
        // the limit at zero; the player's sums are in the two TotalScore values.
        return new BlitzMatchFinishResponse
        {
            MatchID = match.Id,
            EventID = tournament.Id,
            Won = isWon,
            PointsAwarded = points,
            ScoreBefore = plain,
            ScoreAfter = points,
            TotalScoreBefore = total,
            TotalScoreAfter = total + points,
            TierIndexBefore = before / LevelsOfATier,
            TierIndexAfter = blitz.Step / LevelsOfATier,
            LevelIndexBefore = before % LevelsOfATier,
            LevelIndexAfter = blitz.Step % LevelsOfATier,
            ScoreMultiplierBefore = Level(before).ScoreMultiplier,
            ScoreMultiplierAfter = Level(blitz.Step).ScoreMultiplier,
        };
    }

    /// <summary>Each tournament begins at the bottom.</summary>
    private static Tournament Enter(Player player, string? id)
    {
        if (!BlitzDefinition.Instance.IsUnlocked()) throw new Refusal(ErrorKeys.RequireProfileLevel, BlitzDefinition.Instance.UnlockLevel);
        var tournament = Tournament.Find(id);
        if (!tournament.IsOpen) throw new Refusal(ErrorKeys.BlitzEventEnded);
        var blitz = player.Record.Blitz;
        // Reset before the callers read the step. A stored offer goes too, because its opponents
        // were chosen for the old step.
        if (blitz.Tournament != tournament.Id) (blitz.Tournament, blitz.Step, blitz.Offer) = (tournament.Id, 0, null);
        return tournament;
    }

    /// <summary>Some weaker ones and some stronger ones, who are worth more.</summary>
    private static List<BlitzOpponent> FindOpponents(Player player, int power, IOtherPlayers others)
    {
        var opponents = new List<BlitzOpponent>();
        // The level shifts the whole field. With power 1000, a multiplier of 1.5 and an offset of
        // 0.25, an opponent of 1875 is looked for.
        var fair = power * Level(player.Record.Blitz.Step).EnemyPowerMultiplier;
        foreach (var offset in BlitzDefinition.Instance.OpponentPowerOffsets)
        {
            var opponent = Challengers.Find(player, (long)(fair * (1 + offset)), [.. opponents.Select(known => known.ID!)], others);
            // Only the offset counts here, so 0.25 makes 125 points and -0.25 makes 75. The
            // level's multiplier is left to GetState and Settle.
            opponents.Add(opponent with { WinPoints = (long)Math.Round(PointsOfAWin * (1 + offset)) });
        }
        return opponents;
    }

    private static List<CharacterPointerData> Team(Player player) => player.Profile.GetGameplayCharactersData(BlitzDefinition.TeamGroup);

    private static int PowerOf(List<CharacterPointerData> team) => Face.PowerOf(team.Select(member => member.Character!));

    /// <summary>
    /// A step without a definition gets the default values of a new one instead of failing.
    /// </summary>
    private static BlitzTierLevelDefinition Level(int step) => BlitzDefinition.Instance.GetTierLevel(step / LevelsOfATier, step % LevelsOfATier) ?? new BlitzTierLevelDefinition();

    /// <summary>
    /// Math.Round takes halves to the even number: 27 points at 1.5 are 40.5 and become 40.
    /// </summary>
    private static long Multiply(long points, int step) => (long)Math.Round(points * Level(step).ScoreMultiplier);

    /// <summary>Null when everybody goes for nothing. Whoever hasn't enough of the events' own energy pays as much in gems.</summary>
    private static BankItem? Price(Player player, List<CharacterPointerData> team)
    {
        var sum = team.Sum(member => PriceOf(Use(player, member.Character!.Id)));
        // The price is never split. With 5 charges and a sum of 8, all 8 are asked in PowerCore,
        // and whether the player has them is left to Pay.
        return sum == 0 ? null : new BankItem(player.Ledger[BankItemId.BlitzCharge] >= sum ? BankItemId.BlitzCharge : BankItemId.PowerCore, sum);
    }

    private static void Pay(Player player, BankItem cost)
    {
        // The refusal carries the id of the amount that is short, whichever of the two it is.
        if (player.Ledger[cost.Id] < cost.Value)
            throw new Refusal(new ApiError { StatusCode = Refusal.BadRequest, ServerErrorMessage = cost.Id, RichMessage = new RichString(ErrorKeys.BlitzInsufficientEnergy) });
        player.Ledger.Take(cost);
    }

    /// <summary>
    /// The count holds only for the stored day, but RestedTS is kept, so a rest begun before
    /// midnight goes on after it.
    /// </summary>
    private static BlitzUse Use(Player player, string? animal) =>
        player.Record.Blitz.Uses.GetValueOrDefault(animal ?? "", _fresh) is var use && player.Record.Blitz.Day == DateTimePro.DayNumber ? use : use with { Times = 0 };

    private static void Tire(Player player, string animal)
    {
        var blitz = player.Record.Blitz;
        if (blitz.Day != DateTimePro.DayNumber)
        {
            // All counts have to go to 0 before Day moves on; otherwise yesterday's uses of the
            // other animals would pass for today's.
            foreach (var (id, old) in blitz.Uses) blitz.Uses[id] = old with { Times = 0 };
            blitz.Day = DateTimePro.DayNumber;
        }
        blitz.Uses[animal] = new BlitzUse(Use(player, animal).Times + 1, DateTimePro.UnixNow + BlitzDefinition.Instance.CooldownSeconds);
    }

    private static long PriceOf(BlitzUse use)
    {
        var definition = BlitzDefinition.Instance;
        // The place in the cost list, which is -1 for a free first use. With costs 2 and 4 and the
        // first use free, the battles of a day cost 0, 2, 4, 4 and so on.
        var paid = use.Times - (definition.FirstDailyUseFree ? 1 : 0);
        return paid < 0 || definition.EnergyCosts.Count == 0 ? 0 : definition.EnergyCosts[Math.Min(paid, definition.EnergyCosts.Count - 1)];
    }

    /// <summary>0 for whoever can fight. After a day's last battle he sleeps until the next.</summary>
    private static long RestsUntil(BlitzUse use)
    {
        // Counts all of the day's battles, free or paid, and goes before the shorter rest below.
        if (use.Times >= BlitzDefinition.Instance.DailyFreeUseLimit) return DateTimePro.NextDay.ToUnixTimeSeconds();
        // Beyond a whole rest it can only lie where the clock was ahead.
        return use.RestedTS > DateTimePro.UnixNow && use.RestedTS <= DateTimePro.UnixNow + BlitzDefinition.Instance.CooldownSeconds ? use.RestedTS : 0;
    }
}
