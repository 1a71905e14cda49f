/*
 * Keeps a player's campaign energy, an amount in his Ledger, and beside it in player.Record.Energy
 * the day's purchases, the tries of each level and the times of growth and gifts. No timer runs:
 * Grow works out what the time since the last call has brought, and clears the day's counts when
 * the day has changed. Get, Purchase, RefreshAttempts and Charge therefore call Grow before they
 * look at amounts or counts, while Status only reads and relies on it. Energy comes in through
 * Give, which knows no cap, and goes out through Charge.
 */
using System.Globalization;
using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The energy that campaign battles cost, and the tries of the day.</summary>
internal static class CampaignEnergy
{
    /// <summary>So many of the first levels belong to the lessons.</summary>
    private const int TaughtLevels = 6;

    private static CampaignEnergyDefinition Definition => CampaignEnergyDefinition.Instance;

    public static void AddTo(CallTable calls)
    {
        // A change and not a read, because asking already books grown energy, gifts and level
        // rewards.
        calls.Change(RemoteCalls.GetCampaignEnergy, Get);
        calls.Change(RemoteCalls.PurchaseCampaignEnergy, Purchase);
        calls.Change(RemoteCalls.RefreshCampaignAttempts, RefreshAttempts);
    }

    public static GetCampaignEnergyResponse Get(Player player, GetCampaignEnergyRequest request)
    {
        // No name is allowed and gives a state without levels; an unknown name is refused before
        // anything is booked.
        var campaign = string.IsNullOrEmpty(request.Campaign) ? null
            : LevelCollection.Instance.GetCampaign(request.Campaign) ?? throw Refusal.Field("Campaign", "a campaign or none", request.Campaign);
        // Before the gift, because Grow fills only what is missing up to the cap. A gift given
        // first would use up that room; given afterwards, it comes on top.
        var (regenerated, refilled) = Grow(player);
        var gift = request.Login ? GiveLoginGift(player) : 0;
        return new GetCampaignEnergyResponse
        {
            Status = Status(player, campaign),
            LoginGift = gift,
            LevelUpEnergy = PayLevelUps(player),
            Regenerated = regenerated,
            MidnightRefill = refilled,
            FinalWallet = player.Ledger.FinalWallet,
        };
    }

    public static PurchaseCampaignEnergyResponse Purchase(Player player, PurchaseCampaignEnergyRequest request)
    {
        if (!Definition.Enabled) throw new Refusal(ErrorKeys.EnergyDisabled);
        // Moves the record to today first. Otherwise the purchase counted below would be added to
        // a past day's number and be wiped by the next Grow.
        Grow(player);
        // No price means that the list of prices is used up for today.
        var price = PurchasePrice(player) ?? throw new Refusal(ErrorKeys.EnergyPurchaseLimit);
        Pay(player, price);
        player.Record.Energy.Purchases++;
        // The values are set in this order, so the energy is given before Status reads the
        // balance.
        return new PurchaseCampaignEnergyResponse
        {
            Currency = price.Currency,
            Price = price.Price,
            Amount = Give(player, Definition.PurchaseAmount),
            Status = Status(player, null),
        };
    }

    /// <summary>Gives a level's tries of the day back, when there are none left.</summary>
    public static CampaignRefreshAttemptsResponse RefreshAttempts(Player player, CampaignRefreshAttemptsRequest request)
    {
        if (!Definition.Enabled) throw new Refusal(ErrorKeys.EnergyDisabled);
        if (LevelCollection.Instance.GetCampaign(request.Campaign) is not { } campaign || campaign.GetLevel(request.Level) is not { } level)
            throw Refusal.Field("Campaign", "a campaign's level", request.Campaign);
        Grow(player);
        var use = Use(player, campaign.Id, request.Level);
        // Only a level without tries left can be refreshed. An unwon lesson has a fresh count, so
        // with any daily tries it is refused here too.
        if (Remaining(level, use) > 0) throw new Refusal(ErrorKeys.AttemptRefreshNotNeeded);
        // Taken while Refreshes still has its old value, which picks the price; the count goes up
        // only after Pay has succeeded.
        var price = RefreshPrice(player, use) ?? throw new Refusal(ErrorKeys.AttemptRefreshLimit);
        Pay(player, price);
        (use.Attempts, use.Refreshes) = (0, use.Refreshes + 1);
        player.Record.Energy.Version++;
        // Asked for one existing level, with energy enabled, so Nodes holds exactly the one entry
        // that is read below.
        var status = Status(player, campaign, request.Level);
        return new CampaignRefreshAttemptsResponse
        {
            Campaign = campaign.Id,
            Level = request.Level,
            Currency = price.Currency,
            Price = price.Price,
            Node = status.Nodes[0],
            Energy = status,
        };
    }

    /// <summary>Takes a try and the level's price, for each time that it is played.</summary>
    public static void Charge(Player player, CampaignData campaign, int index, LevelData level, int times = 1)
    {
        // With energy disabled, battles cost nothing and tries aren't counted.
        if (!Definition.Enabled) return;
        // A new day or grown energy may be just what allows this battle, so it is booked before
        // the checks.
        Grow(player);
        // Applies to level indexes 0 to 5 of the first campaign while they have no stars.
        if (IsLesson(player, campaign.Id, index)) return;
        var use = Use(player, campaign.Id, index);
        // All or nothing: with 3 tries a day and 1 used, a batch of 3 is refused, though 2 would
        // still go. Tries and energy are both checked before either is taken.
        if (Remaining(level, use) < times) throw new Refusal(ErrorKeys.CampaignAttemptsExhausted);
        // Widened to long before multiplying, so a large batch can't overflow an int.
        var price = (long)level.Energy * times;
        if (player.Ledger[BankItemId.CampaignEnergy] < price) throw new Refusal(ErrorKeys.EnergyInsufficient);
        player.Ledger.Take(new BankItem(BankItemId.CampaignEnergy, price));
        use.Attempts += times;
        // Use returns a new object for a level not yet played today, and without this line its
        // count would be lost.
        player.Record.Energy.Levels[Key(campaign.Id, index)] = use;
        player.Record.Energy.Version++;
    }

    /// <summary>Gives the energy of every level that the player has reached since.</summary>
    public static long PayLevelUps(Player player)
    {
        var energy = player.Record.Energy;
        var sum = 0L;
        // PaidLevel goes up before its reward is read: from 3 to a level index of 5, the rewards
        // for 4 and 5 are added. Reaching the same level again pays nothing.
        for (var level = ProfileLevel.Index; energy.PaidLevel < level;) sum += UpgradeDefinition.Instance.GetLevelUpEnergyReward(++energy.PaidLevel);
        // PaidLevel has moved on even when energy is disabled, so levels reached meanwhile aren't
        // paid later.
        return Definition.Enabled ? Give(player, sum) : 0;
    }

    /// <summary>The state as the game shows it, with all levels of a campaign or just one.</summary>
    public static CampaignEnergyStatus Status(Player player, CampaignData? campaign, int? onlyLevel = null)
    {
        var definition = Definition;
        var record = player.Record.Energy;
        var now = DateTimePro.UnixNow;
        var held = player.Ledger[BankItemId.CampaignEnergy];
        var cap = Cap;
        // Purchases, gifts and level rewards can lift the balance over the cap; then nothing is
        // missing, rather than less than nothing.
        var missing = Math.Max(0, cap - held);
        // A full store counts from now, so FullAtTS is now. With 3 missing, GrownTS 1000 and an
        // interval of 300, the next point comes at 1300 and the last at 1900.
        var grownTS = missing == 0 ? now : record.GrownTS;
        // Levels are listed only with energy enabled and a campaign given; onlyLevel narrows them
        // to one index.
        return new CampaignEnergyStatus
        {
            Enabled = definition.Enabled,
            ServerTS = now,
            DayKey = DateTimePro.ZoneNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture),
            NextDayTS = DateTimePro.NextDay.ToUnixTimeSeconds(),
            DefinitionVersion = definition.Version,
            StateVersion = record.Version,
            Energy = held,
            Cap = cap,
            CommanderLevel = ProfileLevel.Index + 1,
            NextEnergyTS = grownTS + definition.RegenIntervalSeconds,
            FullAtTS = grownTS + missing * definition.RegenIntervalSeconds,
            RegenIntervalSeconds = definition.RegenIntervalSeconds,
            Refill = player.Ledger[BankItemId.CampaignEnergyRefill],
            PowerCore = player.Ledger[BankItemId.PowerCore],
            PurchasesToday = PurchasesToday(player),
            PurchaseLimit = definition.PurchasePrices.Count,
            PurchaseAmount = definition.PurchaseAmount,
            Purchase = PurchasePrice(player),
            LoginGiftAmount = definition.LoginGiftAmount,
            NextGiftWindowTS = NextGiftWindow,
            AutoWinMaxBatch = definition.AutoWinMaxBatch,
            AutoWinRequiredStars = definition.AutoWinRequiredStars,
            Nodes = definition.Enabled ? [.. (campaign?.Levels ?? []).Index()
                .Where(level => onlyLevel is null || onlyLevel == level.Index).Select(level => Node(player, campaign!.Id, level.Index, level.Item))] : [],
        };
    }

    /// <summary>
    /// A number from a past day counts as 0, even where Grow hasn't cleared it.
    /// </summary>
    private static int PurchasesToday(Player player) => player.Record.Energy is { } energy && energy.Day == DateTimePro.DayNumber ? energy.Purchases : 0;

    /// <summary>What the next purchase costs; null when there is none left today.</summary>
    private static CampaignEnergyQuote? PurchasePrice(Player player) =>
        PurchasesToday(player) is var purchases && purchases < Definition.PurchasePrices.Count ? Quote(player, Definition.PurchasePrices[purchases], Definition.PurchaseCurrencies) : null;

    /// <summary>
    /// Beyond the end of the list the last cost repeats: costs 50 and 100 with a limit of 4 give
    /// 50, 100, 100, 100, then null. An empty list allows no refresh.
    /// </summary>
    private static CampaignEnergyQuote? RefreshPrice(Player player, LevelUse use) =>
        use.Refreshes < Definition.AttemptRefreshDailyLimit && Definition.AttemptRefreshCosts is { Count: > 0 } costs
            ? Quote(player, costs[Math.Min(use.Refreshes, costs.Count - 1)], [Definition.AttemptRefreshCurrency]) : null;

    private static void Pay(Player player, CampaignEnergyQuote price)
    {
        // Quote names the last currency when none covers the price, so it is this check that
        // refuses whoever can't pay.
        if (player.Ledger[price.Currency!] < price.Price) throw new Refusal(ErrorKeys.InsufficientCurrency);
        player.Ledger.Take(price.Item);
    }

    /// <summary>The first currency that pays the price; the last one, where none does.</summary>
    private static CampaignEnergyQuote Quote(Player player, long price, IReadOnlyList<string> currencies) => new()
    {
        Currency = currencies.FirstOrDefault(currency => player.Ledger[currency] >= price) ?? currencies[^1],
        Price = price,
    };

    private static CampaignEnergyNodeStatus Node(Player player, string campaign, int index, LevelData level)
    {
        // For an unwon lesson this is a fresh count, so all its tries show as left.
        var use = Use(player, campaign, index);
        return new CampaignEnergyNodeStatus
        {
            Campaign = campaign,
            Level = index,
            EnergyCost = IsLesson(player, campaign, index) ? 0 : level.Energy,
            MaxAttempts = level.DailyAttempts,
            Remaining = Remaining(level, use),
            Refreshes = use.Refreshes,
            RefreshLimit = Definition.AttemptRefreshDailyLimit,
            Refresh = RefreshPrice(player, use),
        };
    }

    /// <summary>Brings energy and counts up to now: a point for each interval, and a full store with every new day.</summary>
    private static (long Regenerated, long Refilled) Grow(Player player)
    {
        var energy = player.Record.Energy;
        var now = DateTimePro.UnixNow;
        if (!Definition.Enabled || Definition.RegenIntervalSeconds < 1)
        {
            // The clock goes along while nothing grows, so turning energy on later doesn't pay for
            // the time before.
            energy.GrownTS = now;
            return default;
        }

        var missing = Math.Max(0, Cap - player.Ledger[BankItemId.CampaignEnergy]);
        // Whole intervals only. A clock that was set back gives 0 instead of taking energy away.
        var points = Math.Max(0, now - energy.GrownTS) / Definition.RegenIntervalSeconds;
        var regenerated = Give(player, Math.Min(missing, points));
        // The unfinished interval is kept: with GrownTS 1000, an interval of 300 and now 1700, two
        // points come and GrownTS becomes 1600, so 100 seconds still count. Once full, time isn't
        // saved up, and growth starts anew when energy is spent.
        energy.GrownTS = points >= missing ? now : energy.GrownTS + points * Definition.RegenIntervalSeconds;

        if (energy.Day == DateTimePro.DayNumber) return (regenerated, 0);
        energy.Day = DateTimePro.DayNumber;
        energy.Purchases = 0;
        energy.Levels.Clear();
        // The store is about to be full, so a part of an interval from yesterday doesn't count on.
        energy.GrownTS = now;
        energy.Version++;
        // Only the rest up to the cap: with 20 missing and 5 just grown, 15 are given. The two
        // parts are reported separately.
        return (regenerated, Give(player, missing - regenerated));
    }

    /// <summary>
    /// Where the level has no entry of its own, the last entry's cap holds; with no entries at all
    /// it is 0.
    /// </summary>
    private static long Cap => (UpgradeDefinition.Instance.LevelUpgrades.At(ProfileLevel.Index) ?? UpgradeDefinition.Instance.LevelUpgrades.LastOrDefault())?.EnergyCap ?? 0;

    /// <summary>Once for each window of the day in which the player comes.</summary>
    private static long GiveLoginGift(Player player)
    {
        // GiftTS holds the start of the window last paid, not the time of the visit, so a second
        // visit in the same window gets nothing.
        if (!Definition.Enabled || GiftWindow is not { } window || player.Record.Energy.GiftTS >= window) return 0;
        player.Record.Energy.GiftTS = window;
        return Give(player, Definition.LoginGiftAmount);
    }

    /// <summary>
    /// Today's latest window that has begun, or null before the first; the cast makes Max return
    /// null instead of throwing. With windows at 8 and 12, a first visit at 13 is paid for 12 only.
    /// </summary>
    private static long? GiftWindow => Windows(DateTimePro.Today).Where(start => start <= DateTimePro.UnixNow).Select(start => (long?)start).Max();

    /// <summary>
    /// Tomorrow's windows are added for the time after today's last: with 8 and 18, at 19 it is
    /// tomorrow at 8. Without any hours it is 0.
    /// </summary>
    private static long NextGiftWindow => Windows(DateTimePro.Today).Concat(Windows(DateTimePro.NextDay))
        .Where(start => start > DateTimePro.UnixNow).DefaultIfEmpty().Min();

    private static IEnumerable<long> Windows(DateTimeOffset day) => Definition.LoginGiftWindowStartHours.Select(hour => day.AddHours(hour).ToUnixTimeSeconds());

    /// <summary>
    /// Doesn't look at the cap; Grow limits its own amounts. Returns what was really given, for the
    /// replies, and leaves Version alone when that is nothing.
    /// </summary>
    private static long Give(Player player, long amount)
    {
        if (amount <= 0) return 0;
        player.Ledger.Give(new BankItem(BankItemId.CampaignEnergy, amount));
        player.Record.Energy.Version++;
        return amount;
    }

    /// <summary>
    /// A fresh count, which isn't stored, stands for a lesson, another day or a level not yet
    /// charged.
    /// </summary>
    private static LevelUse Use(Player player, string campaign, int level) =>
        !IsLesson(player, campaign, level) && player.Record.Energy is { } energy && energy.Day == DateTimePro.DayNumber
        && energy.Levels.TryGetValue(Key(campaign, level), out var use) ? use : new LevelUse();

    /// <summary>Nobody is kept from his lessons: until it is won, such a level takes neither energy nor tries, however often he loses or leaves it.</summary>
    internal static bool IsLesson(Player player, string campaign, int index) =>
        index < TaughtLevels && campaign == LevelCollection.Instance.GetCampaign(0)!.Id && player.Profile.GetLevelStarCount(campaign, index) == 0;

    /// <summary>
    /// Stops at 0 when more tries were used than the level now allows.
    /// </summary>
    private static int Remaining(LevelData level, LevelUse use) => Math.Max(0, level.DailyAttempts - use.Attempts);

    /// <summary>
    /// Charge writes and Use reads under this key in the stored record, so another form would lose
    /// the day's counts. The level is its index from 0.
    /// </summary>
    private static string Key(string campaign, int level) => string.Create(CultureInfo.InvariantCulture, $"{campaign}/{level}");
}
