namespace Cowbell.Game.Economy.Energy;

/// <summary>Why a level can't be begun just now.</summary>
public enum CampaignStartBlocker { None = 0, NoAttempts = 1, NotEnoughEnergy = 2 }

public enum AutoWinButtonState { Enabled = 0, Disabled = 1, Hidden = 2 }

public enum CampaignEnergyPurchaseState { Purchasable = 0, LimitReached = 1 }

/// <summary>What the fight button of a level offers.</summary>
public enum ChapterFightButtonState { Default = 0, EnergyCost = 1, Refresh = 2 }

/// <summary>How often a level can be won without a fight: once, three times, or as often as possible.</summary>
public readonly record struct AutoWinOptions(AutoWinButtonState Single, AutoWinButtonState Triple, AutoWinButtonState Variable, int VariableCount);

/// <summary>
/// Reckons with the server's energy between two of its answers: a point comes with each interval, up to the cap.
/// All times are Unix seconds of the server; 0 stands for none.
/// </summary>
public static class CampaignEnergyRules
{
    private const int Triple = 3;

    /// <summary>The points that have come since the server said how many there were.</summary>
    public static long GetRegenTicks(CampaignEnergyStatus status, long now) =>
        status is { NextEnergyTS: > 0, RegenIntervalSeconds: > 0 } && now >= status.NextEnergyTS && status.Energy < status.Cap
            ? (now - status.NextEnergyTS) / status.RegenIntervalSeconds + 1
            : 0;

    public static long GetDisplayedEnergy(CampaignEnergyStatus? status, long now) => status switch
    {
        null => 0,
        _ when GetRegenTicks(status, now) is > 0 and var ticks => Math.Min(status.Cap, status.Energy + ticks),
        _ => status.Energy,
    };

    /// <summary>When the next point comes; none when the energy is full, and where it doesn't grow.</summary>
    public static long GetNextEnergyTS(CampaignEnergyStatus? status, long now) =>
        status is { NextEnergyTS: > 0, RegenIntervalSeconds: > 0 } && GetDisplayedEnergy(status, now) < status.Cap
            ? status.NextEnergyTS + GetRegenTicks(status, now) * status.RegenIntervalSeconds
            : 0;

    /// <summary>When there will be so much energy; a new day brings it too.</summary>
    public static long GetEnergyTS(CampaignEnergyStatus status, long energy, long now)
    {
        if (GetNextEnergyTS(status, now) is not (> 0 and var next)) return status.NextDayTS;
        var time = next + (energy - GetDisplayedEnergy(status, now) - 1) * status.RegenIntervalSeconds;
        return status.NextDayTS > 0 ? Math.Min(time, status.NextDayTS) : time;
    }

    public static bool IsFull(CampaignEnergyStatus? status, long now) => GetNextEnergyTS(status, now) < 1;

    public static long GetRemainingSeconds(long targetTS, long now) => targetTS < 1 ? 0 : Math.Max(0, targetTS - now);

    /// <summary>When to say that the energy is full; a new day fills it too.</summary>
    public static long GetFullNotificationTS(CampaignEnergyStatus? status) => status switch
    {
        not { Enabled: true, FullAtTS: > 0 } => 0,
        { NextDayTS: < 1 } => status.FullAtTS,
        _ => Math.Min(status.FullAtTS, status.NextDayTS),
    };

    public static CampaignStartBlocker GetStartBlocker(CampaignEnergyNodeStatus? node, long energy) => node switch
    {
        null => CampaignStartBlocker.None,
        { Remaining: < 1 } => CampaignStartBlocker.NoAttempts,
        _ when energy < node.EnergyCost => CampaignStartBlocker.NotEnoughEnergy,
        _ => CampaignStartBlocker.None,
    };

    public static AutoWinOptions GetAutoWinOptions(long energy, long energyCost, int remaining, int maxBatch)
    {
        var affordable = energyCost >= 1 ? energy / energyCost : 0;
        var most = (int)Math.Max(0, Math.Min(affordable, Math.Min(maxBatch, remaining)));
        return new AutoWinOptions(State(1), State(Triple), most > Triple ? AutoWinButtonState.Enabled : AutoWinButtonState.Hidden, most);

        AutoWinButtonState State(int count) => remaining >= count && maxBatch >= count ? AutoWinButtonState.Enabled : AutoWinButtonState.Disabled;
    }

    public static bool HasEnoughEnergy(long energy, long energyCost, int count) => energy >= energyCost * count;

    public static bool IsAutoWinUnlocked(bool isMissionUnlocked, int bestStars, int requiredStars) => isMissionUnlocked && bestStars >= requiredStars;

    public static ChapterFightButtonState GetFightState(CampaignEnergyNodeStatus? node) =>
        node is { Remaining: < 1 } ? ChapterFightButtonState.Refresh : node is { EnergyCost: 0 } ? ChapterFightButtonState.Default : ChapterFightButtonState.EnergyCost;

    public static CampaignEnergyPurchaseState GetPurchaseState(CampaignEnergyQuote? quote) =>
        quote is null ? CampaignEnergyPurchaseState.LimitReached : CampaignEnergyPurchaseState.Purchasable;

    public static bool HasEnoughCurrency(CampaignEnergyQuote? quote, long balance) => quote is not null && balance >= quote.Price;

    public static bool HasRefreshLimit(CampaignEnergyNodeStatus? node) => node is { RefreshLimit: > 0 };

    public static int GetRemainingRefreshes(CampaignEnergyNodeStatus? node) => HasRefreshLimit(node) ? Math.Max(0, node!.RefreshLimit - node.Refreshes) : 0;

    public static bool IsRefreshLimitReached(CampaignEnergyNodeStatus? node) => HasRefreshLimit(node) && node!.Refreshes >= node.RefreshLimit;

    public static int GetRemainingPurchases(CampaignEnergyStatus? status) => status is null ? 0 : Math.Max(0, status.PurchaseLimit - status.PurchasesToday);
}
