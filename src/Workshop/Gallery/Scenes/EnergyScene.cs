/*
 * Shows the pop-ups for winning without a fight, its results, refreshing attempts and buying
 * energy, all over the chapter page of Campaign1. Each variant is a key of one table whose action
 * prepares the state and navigates. Count feeds a made-up server status into
 * CampaignEnergyController, and it has to run before the pop-up that reads it.
 */
using Cowbell.Game.Economy.Energy;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Gallery;

/// <summary>Winning without a fight, and buying what that takes.</summary>
internal sealed class EnergyScene : GalleryScene
{
    private const int Level = 4;

    /// <summary>
    /// The variants are read from these keys, so an entry added here appears in the gallery without
    /// further work. Build looks the action up directly and throws for an unknown key.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["auto-win"] = static () => AutoWin(energy: 107, remaining: 7),
        ["auto-win-few"] = static () => AutoWin(energy: 27, remaining: 2),
        ["auto-win-challenge"] = static () => NavigationController.Instance.NavigateToView(UIViewName.AutoWinPopUp, new ChallengeMission(ChallengeCollection.Instance.Challenges![0], 0)),
        ["won"] = static () => Won(3, new("XP", 24), new("Coin", 450), new("TrainingModule1", 9), new("Fox_Shard", 6)),
        ["won-much"] = static () => Won(10, [new("XP", 560), new("Coin", 2450), .. Enumerable.Range(1, 4).Select(static kind => new BankItem($"TrainingModule{kind}", 3 * kind)), new("Fox_Shard", 6), new("Dog_Shard", 2),
            new("bell-2_Gear", 1), new("collar-1_Gear", 3), new("shoe-1_Gear", 2), new("PowerCore", 5), new("ShopCredit", 12), new("Goat_Shard", 1), new("belt-1_Gear", 2), new("charm-1_Gear", 2)]),
        ["won-wanted"] = static () =>
        {
            // Fox_Shard is wanted 40 times, the wallet then gets 18, and the rewards bring 6 of it
            // among eleven other items.
            NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem("Fox_Shard", 40));
            UserWallet.Instance["Fox_Shard"] = 18;
            Won(6, new("XP", 48), new("Coin", 900), new("TrainingModule1", 9), new("TrainingModule2", 4), new("Fox_Shard", 6), new("collar-1_Gear", 3), new("shoe-1_Gear", 2), new("PowerCore", 5), new("Dog_Shard", 2), new("belt-1_Gear", 2), new("charm-1_Gear", 2), new("bell-2_Gear", 1));
        },
        ["won-nothing"] = static () => Won(1),
        ["won-missed"] = static () =>
        {
            // The counterpart of won-wanted: the wanted Fox_Shard is missing from the rewards.
            NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, new BankItem("Fox_Shard", 30));
            Won(3, new("XP", 24), new("Coin", 450), new("TrainingModule1", 9));
        },
        ["attempts"] = static () => Attempts(refreshes: 22),
        ["attempts-none"] = static () => Attempts(refreshes: 24),
        ["energy"] = static () => Purchase(BankItemId.CampaignEnergyRefill, energy: 47),
        ["energy-otherwise"] = static () => Purchase(BankItemId.PowerCore, energy: 47),
        ["energy-full"] = static () => Purchase(BankItemId.PowerCore, energy: 60),
        ["energy-none"] = static () => Purchase(null, energy: 47),
    };

    public override string Name => "energy";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 1.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = 99;
        UserWallet.Instance["Level"] = 8;
        // Opened before the variant's action, so that the pop-up has a page beneath it.
        NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, Campaign);
        _scenes[variant]();
    }

    private static CampaignData Campaign => LevelCollection.Instance.GetCampaign("Campaign1")!;

    /// <summary>
    /// Uses the same campaign and Level that Count writes into its node, so the pop-up finds the
    /// status of its own mission.
    /// </summary>
    private static CampaignMission Mission => new(Campaign, Level);

    /// <summary>
    /// At a cost of 10 a win, 107 energy would pay for ten, but 7 remaining attempts are the limit;
    /// 27 energy pays for two, and two remain. Energy 107 lies above the cap of 60, so no next
    /// refill time is given.
    /// </summary>
    private static void AutoWin(long energy, int remaining)
    {
        Count(new() { Energy = energy }, new() { Remaining = remaining, MaxAttempts = 10 });
        NavigationController.Instance.NavigateToView(UIViewName.AutoWinPopUp, Mission);
    }

    /// <summary>
    /// XP is read out of the rewards and also stays among them; without such an item it is 0.
    /// Calling with a count alone gives an empty list, as won-nothing does.
    /// </summary>
    private static void Won(int count, params List<BankItem> rewards) =>
        NavigationController.Instance.NavigateToView(UIViewName.AutoWinResultPopUp, new CampaignAutoWinResponse { Count = count, XP = rewards.Find(static reward => reward.Id == BankItemId.XP)?.Value ?? 0, Rewards = rewards });

    /// <summary>
    /// The limit is 24. With 22 refreshes used there is an offer for 50 PowerCore; with 24 Refresh
    /// is null, so nothing is left to buy.
    /// </summary>
    private static void Attempts(int refreshes)
    {
        Count(new() { Energy = 47 }, new() { Refreshes = refreshes, RefreshLimit = 24, Refresh = refreshes < 24 ? new() { Currency = BankItemId.PowerCore, Price = 50 } : null });
        NavigationController.Instance.NavigateToView(UIViewName.AttemptRefreshPopUp, Mission);
    }

    /// <summary>
    /// No currency means that the day's purchases are used up: 24 of 24, and no offer. Otherwise 4
    /// are used and the price is 100. Energy 60 equals the cap, so its next refill time is 0, while
    /// 47 gets 252.
    /// </summary>
    private static void Purchase(string? currency, long energy)
    {
        // The level status may be left empty, as Count fills in campaign, level and cost itself.
        Count(new() { Energy = energy, PurchasesToday = currency is null ? 24 : 4, Purchase = currency is null ? null : new() { Currency = currency, Price = 100 } }, new());
        NavigationController.Instance.NavigateToView(UIViewName.CampaignEnergyPurchasePopUp);
    }

    /// <summary>What the server says of energy, and of the level.</summary>
    private static void Count(CampaignEnergyStatus status, CampaignEnergyNodeStatus level) => CampaignEnergyController.Instance.ApplyLevelFinish(new LevelFinishResponse
    {
        Energy = status with
        {
            Enabled = true, StateVersion = 1, Cap = 60, NextEnergyTS = status.Energy < 60 ? 252 : 0, NextDayTS = 24135, RegenIntervalSeconds = 300, AutoWinMaxBatch = 10, AutoWinRequiredStars = 3, PurchaseLimit = 24, PurchaseAmount = 120,
            Nodes = [level with { Campaign = Campaign.Id, Level = Level, EnergyCost = 10 }],
        },
    });
}
