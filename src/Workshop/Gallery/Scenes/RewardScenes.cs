/*
 * Stages the popups for daily gifts, level-ups, unlocked characters, orbs and egg chests over the
 * home HUD. Each variant is an action that prepares what its popup reads, such as the wallet, the
 * profile or the server's answer, and then opens it through Open. Egg and Claim go further: they
 * start a task that waits and then taps the egg or claims the rewards on the popup that has just
 * opened.
 */
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Orbs;

namespace Cowbell.Workshop.Gallery;

/// <summary>The popups that hand out prizes, over the page from which they come.</summary>
internal sealed class RewardScenes : GalleryScene
{
    /// <summary>
    /// The order matters, because variants take the first one, two or three entries. Coins occur
    /// twice, once as a small and once as a very large amount.
    /// </summary>
    private static readonly BankItem[] _loot =
    [
        new("Fox_Shard", 20), new(BankItemId.Coin, 500), new("Healer_Elixir", 1), new(BankItemId.PowerCore, 10), new(BankItemId.TrainingModule1, 12),
        new("bell-2_Gear", 1), new("rug_frame", 1), new(BankItemId.Coin, 1_250_000),
    ];

    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["daily"] = () => Daily(taken: 4, today: false),
        ["daily-taken"] = () => Daily(taken: 24, today: true),
        ["daily-new"] = () => Daily(taken: 0, today: false),
        ["levelup"] = () => LevelUp(4),
        ["levelup-several"] = () => LevelUp(6, several: 3),
        ["levelup-high"] = () => LevelUp(99),
        ["levelup-empty"] = () =>
        {
            // All scenes share the content.
            var level = UpgradeDefinition.Instance.LevelUpgrades[0]!;
            // The rewards are missing only while the popup is being opened and are put back right
            // after, so that the other variants still find them.
            var rewards = level.Rewards;
            level.Rewards = null;
            LevelUp(1);
            level.Rewards = rewards;
        },
        ["levelup-waiting"] = () => Claim(new SampleConnection(null)),
        ["levelup-refused"] = () => Claim(new SampleConnection(SampleConnection.Refusal)),
        ["character-ready"] = () => CharacterReady("Fox"),
        ["character-ready-long"] = () => CharacterReady("Kuala"),
        ["orb-info"] = () => Open(UIViewName.OrbInfoPopUp, Orb("orb-bell")),
        ["orb-info-odds"] = () =>
        {
            // The odds belong to a second step inside the popup, so it is opened first and then
            // asked for the first item of the first pillar.
            Open(UIViewName.OrbInfoPopUp, Orb("orb-bell"));
            ((OrbInfoPopUp)NavigationController.Instance.CurrentView!).OnInfoRequested(Orb("orb-bell").Pillars![0]!, Orb("orb-bell").Pillars![0]!.Items![0]!);
        },
        ["orb-info-empty"] = () => Open(UIViewName.OrbInfoPopUp, new OrbData { Id = "orb-leaf", TitleKey = "orb-leaf_Title" }),
        ["orb-reward"] = () => Open(UIViewName.OrbRewardPopUp, new OrbRewardPopUpData(_loot[..2], IsBulkOpening: false)),
        ["orb-reward-many"] = () => Open(UIViewName.OrbRewardPopUp, new OrbRewardPopUpData(_loot, IsBulkOpening: true)),
        ["egg"] = () => Egg(ChestRarity.Common, isTapped: false),
        ["egg-epic"] = () => Egg(ChestRarity.Epic, isTapped: false),
        ["egg-waiting"] = () => Egg(ChestRarity.Elixir, isTapped: true),
        ["egg-refused"] = () => Egg(ChestRarity.Elixir, isTapped: true, SampleConnection.Refusal),
        ["egg-open"] = () => Egg(ChestRarity.Common, isTapped: true, new ChestResponse { Characters = ["Calf"], Currencies = [.. _loot[..3]] }),
        ["egg-open-many"] = () => Egg(ChestRarity.Epic, isTapped: true, new ChestResponse { Currencies = [.. _loot] }),
        ["egg-open-one"] = () => Egg(ChestRarity.Elixir, isTapped: true, new ChestResponse { Currencies = [.. _loot[..1]] }),
    };

    public override string Name => "rewards";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    /// <summary>
    /// Larger than the 5.5 that Claim waits before it claims, so that the picture can show what
    /// became of it.
    /// </summary>
    public override double PictureAfter => 8;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        _scenes[variant]();
    }

    private static void Open(int view, object? data) => NavigationController.Instance.NavigateToView(view, data);

    private static void LevelUp(int level, int several = 1)
    {
        // The last level the player has seen. LevelUp(6, several: 3) sets 3, which leaves 4, 5 and
        // 6 as new; with the default of 1 only the level itself is new.
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = level - several;
        Open(UIViewName.LevelUpPopUp, level);
    }

    private static void CharacterReady(string id) => Open(UIViewName.CharacterUnlockedPopUp, CharacterCollection.Instance.GetCharacter(id));

    /// <param name="taken">How many gifts of this month.</param>
    private static void Daily(int taken, bool today)
    {
        var month = MissionCollection.Instance.GetMonthlyReward(DateTimeUtility.GetMonth(DateTimePro.ZoneNow))!;
        // With no gifts taken the player counts as registered just now; otherwise as registered
        // one second after the start of Unix time, long before this month.
        UserProfile.Instance.RegisteredTS = taken == 0 ? DateTimePro.UnixNow : 1;
        // The last gift was taken now or exactly a day ago, which decides whether today's is still
        // to be had.
        var last = DateTimePro.UnixNow - (today ? 0 : 24 * 60 * 60);
        // Step counts from 0, so 4 gifts taken are step 3. With none taken no record is written at
        // all, since the step would be -1.
        if (taken > 0) UserProfile.Instance.UpdateDailyReward(month.Id, new UserDailyReward { Step = taken - 1, LastStepTS = last, EndTS = long.MaxValue });
        Open(UIViewName.DailyRewardsPopUp, null);
    }

    private static OrbData Orb(string id) => OrbDefinition.Instance.GetOrbData(id)!;

    /// <param name="content">What the server answers; nothing for one that takes its time.</param>
    private static void Egg(ChestRarity rarity, bool isTapped, object? content = null)
    {
        // The answer is installed before the popup opens, and the tap follows only when the popup
        // is the current view, which the cast below relies on.
        GameContext.Instance.Put<IConnection>(new SampleConnection(content));
        Open(UIViewName.EggChestPopUp, new ChestData { Id = "sample", Rarity = rarity });
        if (isTapped) Tap((EggChestPopUp)NavigationController.Instance.CurrentView!).Go();
    }

    private static void Claim(SampleConnection server)
    {
        // The connection goes in before the storage is installed and the popup opened, so that
        // neither meets the one of an earlier scene.
        GameContext.Instance.Put<IConnection>(server);
        // After a lost answer the game looks what became of it.
        StorageApi.Install();
        LevelUp(3);
        Later((LevelUpPopUp)NavigationController.Instance.CurrentView!).Go();

        static async Task Later(LevelUpPopUp popUp)
        {
            // The wait leaves the popup time to play its opening before the claim, and is given
            // the popup's lifetime.
            await Clock.Frame.Delay(5.5, popUp.Lifetime);
            await popUp.ClaimRewards();
        }
    }

    private static async Task Tap(EggChestPopUp egg)
    {
        // A short wait, so that the egg is seen whole before it is tapped.
        await Clock.Frame.Delay(0.4, egg.Lifetime);
        egg.TapOnEgg();
    }
}
