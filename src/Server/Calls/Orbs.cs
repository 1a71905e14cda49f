/*
 * Opens orbs for a player, and works out the state of the timed orb that costs a charge instead of
 * currency. Open checks the request, takes the payment, draws, credits the rewards and then stores
 * the outcome in UnseenOrb on the player's record; State, GetResult and Acknowledge work on that
 * one slot. OpenGift shares Draw and Give with it, but stores nothing and answers with the rewards
 * directly. Charges are nowhere kept as a number: they follow from TimedOrbSince and the clock, so
 * spending one means moving that time.
 */
namespace Cowbell.Server.Calls;

/// <summary>The orbs. What comes out is drawn and given here at once, and kept until the player has seen it; before that he opens no other.</summary>
internal static class Orbs
{
    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetOrbState, (player, _) => State(player));
        calls.Change(RemoteCalls.OpenOrbs, Open);
        calls.Read(RemoteCalls.GetOrbResult, GetResult);
        calls.Change(RemoteCalls.AcknowledgeOrbResult, Acknowledge);
        calls.Change(RemoteCalls.OpenOrb, OpenGift);
    }

    public static OrbResponse State(Player player) => new()
    {
        DefinitionVersion = OrbDefinition.Instance.Version,
        Result = player.Record.UnseenOrb,
        Timed = TimedOrbDefinition.Instance.IsActive ? Timed(player) : null,
    };

    public static OrbResponse Open(Player player, OpenOrbRequest request)
    {
        if (string.IsNullOrEmpty(request.OperationId)) throw Refusal.Field("OperationId", "a name", request.OperationId);
        if (request.Count is < 1 or > OrbData.MostAtOnce) throw Refusal.Field("Count", $"1 to {OrbData.MostAtOnce}", request.Count);
        if (OrbDefinition.Instance.GetOrbData(request.OrbId) is not { } orb) throw Refusal.Field("OrbId", "an orb", request.OrbId);
        // The record has room for one result, and a further opening would overwrite it. A game
        // that repeats an opening whose answer it lost is stopped here before it pays again, and
        // can fetch the outcome through GetResult under the same OperationId.
        if (player.Record.UnseenOrb is not null) throw new Refusal(ErrorKeys.OrbPendingResult);
        // Stands before the payment, so that a request made with another version of the definition
        // costs nothing.
        if (request.DefinitionVersion != OrbDefinition.Instance.Version) throw new Refusal(ErrorKeys.OrbDefinitionChanged);

        // Stays null when a charge pays; otherwise it records the first item of the deal's price.
        BankItem? cost = null;
        if (request.PaymentMethod == OrbPayment.Timer) UseCharge(player, orb, request.Count);
        else
        {
            var deal = orb.CanOpen(request.Count, request.PaymentMethod, player.Ledger);
            player.Ledger.Pay(deal);
            cost = deal.Price[0];
        }
        var pillars = Draw(player, orb, request.Count);
        // Draw has merged repeats within a pillar only. The same item can still come out of two
        // pillars, so the flattened list is aggregated before it is credited, while Pillars keeps
        // the outcomes apart.
        var rewards = Aggregator.Aggregate(pillars.SelectMany(static pillar => pillar).Select(static outcome => new BankItem(outcome.Id!, outcome.Value)));
        Give(player, rewards, request.Count);
        player.Record.UnseenOrb = new OrbOperationResult
        {
            OperationId = request.OperationId,
            OrbId = orb.Id,
            DefinitionVersion = request.DefinitionVersion,
            Count = request.Count,
            PaymentMethod = request.PaymentMethod,
            Cost = cost,
            Pillars = pillars,
            Rewards = rewards,
        };
        return State(player);
    }

    /// <summary>What an opening brought, as long as the player hasn't seen it. Where there is nothing, the opening can be asked for again under its name.</summary>
    public static OrbResponse GetResult(Player player, OrbOperationRequest request) =>
        State(player) with { Result = player.Record.UnseenOrb is { } unseen && unseen.OperationId == request.OperationId ? unseen : null };

    /// <summary>The player has seen it. To say so again does no harm, and never ends another opening.</summary>
    public static void Acknowledge(Player player, OrbOperationRequest request)
    {
        if (player.Record.UnseenOrb?.OperationId == request.OperationId) player.Record.UnseenOrb = null;
    }

    /// <summary>Opens one that nobody sells, and tells at once what was in it.</summary>
    public static ChestResponse OpenGift(Player player, ChestRequest request)
    {
        // HasValidCost belongs to this check because the cost is taken below without a look for
        // null. A locked gift passes here and gets a refusal of its own.
        if (OrbDefinition.Instance.GetOrbData(request.Id) is not { IsGift: true, Enabled: true, HasValidCost: true } orb) throw Refusal.Field("Id", "a gift", request.Id);
        if (orb.IsLocked) throw new Refusal(ErrorKeys.OrbLocked);
        player.Ledger.Take(orb.Cost!);
        // With a count of 1 a pillar yields one outcome at most.
        var rewards = Draw(player, orb, 1).SelectMany(static pillar => pillar).Select(static outcome => new BankItem(outcome.Id!, outcome.Value)).ToList();
        Give(player, rewards, 1);
        return new ChestResponse { Currencies = rewards };
    }

    /// <summary>One prize of each pillar for each orb; what comes out of a pillar more than once is put together.</summary>
    private static List<List<OrbOutcome>> Draw(Player player, OrbData orb, int count) => (orb.Pillars ?? []).ConvertAll(pillar =>
    {
        // Each draw has two steps: first a group by its item's chance, then a reward within it.
        // Items without rewards are left out beforehand, so the first step can't land on an empty
        // group. A null pillar gives an empty list and so keeps its position among the others.
        var groups = (pillar?.Items ?? []).OfType<OrbPillarItem>().Select(static item => new Group(item.Chance, item.OpenRewards)).Where(static group => group.Rewards.Count > 0).ToList();
        var outcomes = new Dictionary<string, OrbOutcome>();
        for (var i = 0; i < count; i++)
        {
            // When either step yields nothing, this pillar stops, and what it has drawn so far
            // stays.
            if (player.Dice.Draw(groups, static group => group.Chance) is not { } group || player.Dice.Draw(group.Rewards, static reward => reward.Chance) is not { } prize) break;
            var known = outcomes.GetValueOrDefault(prize.Id) ?? new OrbOutcome { Id = prize.Id };
            // Three orbs that bring 10 of A, 5 of B and 10 of A end as A with Value 20 and
            // Occurrences 2, and B with 5 and 1.
            outcomes[prize.Id] = known with { Value = known.Value + prize.Value, Occurrences = known.Occurrences + 1 };
        }
        return outcomes.Values.ToList();
    });

    private static void Give(Player player, List<BankItem> rewards, int orbs)
    {
        // The mission and the achievement count orbs opened, not prizes received.
        player.Ledger.Give(rewards);
        DailyMissions.Count(player, orbs, DailyTaskType.OpenOrb);
        Achievements.Count(player, AchievementMetric.OrbsOpened, orbs);
    }

    /// <summary>
    /// Spends a charge by moving TimedOrbSince. With an interval of 3600 and at most 3 charges, a
    /// start 9000 seconds ago means 2 charges; it moves to 5400 seconds ago, which leaves 1 charge
    /// and the 1800 seconds already gathered. From a full store the start becomes 7200 seconds ago:
    /// 2 charges, and a whole interval until the next.
    /// </summary>
    private static void UseCharge(Player player, OrbData orb, int count)
    {
        var definition = TimedOrbDefinition.Instance;
        if (!definition.IsActive || orb is not { Enabled: true, IsTimed: true } || orb.Id != definition.OrbId) throw Refusal.Field("OrbId", "the free orb", orb.Id);
        if (count != 1) throw Refusal.Field("Count", "1 free orb", count);
        if (orb.IsLocked) throw new Refusal(ErrorKeys.OrbLocked);
        var charges = Charges(player);
        if (charges < 1) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        // A full one hasn't been charging: the next charge begins now.
        player.Record.TimedOrbSince = charges == definition.MaxCharges
            ? DateTimePro.UnixNow - (charges - 1) * definition.IntervalSeconds
            : player.Record.TimedOrbSince + definition.IntervalSeconds;
    }

    private sealed record Group(float Chance, IReadOnlyList<WeightedBankItem> Rewards);

    /// <summary>
    /// Counts whole intervals since TimedOrbSince. The clamp keeps a long absence at MaxCharges,
    /// and a start that lies ahead of the clock at 0.
    /// </summary>
    private static int Charges(Player player) =>
        (int)Math.Clamp((DateTimePro.UnixNow - player.Record.TimedOrbSince) / TimedOrbDefinition.Instance.IntervalSeconds, 0, TimedOrbDefinition.Instance.MaxCharges);

    private static TimedOrbStatus Timed(Player player)
    {
        // NextChargeAt is 0 when full. Otherwise, with a start of 1000, an interval of 3600 and 1
        // charge, it is 1000 + 2 * 3600 = 8200.
        var definition = TimedOrbDefinition.Instance;
        var charges = Charges(player);
        return new TimedOrbStatus
        {
            OrbId = definition.OrbId,
            Charges = charges,
            MaxCharges = definition.MaxCharges,
            IntervalSeconds = definition.IntervalSeconds,
            NextChargeAt = charges == definition.MaxCharges ? 0 : player.Record.TimedOrbSince + (charges + 1) * definition.IntervalSeconds,
            ServerTime = DateTimePro.UnixNow,
        };
    }
}
