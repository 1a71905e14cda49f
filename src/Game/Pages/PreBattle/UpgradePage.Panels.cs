/*
 * Fills the three upgrade panels of the page: stars and shards, training level, and gear. Each Set
 * method takes the animal's definition and the player's own state of it, where null means that it
 * hasn't joined; then only the rank panel is shown, at full width, as the way to unlock it.
 * Levels, stars and gear count from 0 inside and are shown one higher where they appear as
 * numbers. RefreshGearButtons is the narrow path that reads the player's state anew and touches
 * nothing but the two gear buttons.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Pages.PreBattle;

// How far the animal has come in each way, and whether the next step is possible.
public sealed partial class UpgradePage
{
    /// <summary>
    /// Two halves make 812, which leaves 12 between them within the whole width of 824.
    /// </summary>
    private const float HalfPanel = 406, WholePanel = 824;

    private Box _rankPanel = null!, _levelUpgradePanel = null!, _gearPanel = null!;
    private Row _starLayout = null!;
    private Image _rankShardLoader = null!, _avatarFrames = null!;
    private Slider _rankSlider = null!, _levelSlider = null!;
    private Label _txtJoinHint = null!, _txtRankProgress = null!, _txtLevel = null!, _txtLevelProgress = null!, _txtGearLevel = null!;
    private Label _rankUpNotif = null!, _unlockNotif = null!, _levelUpNotif = null!;
    private PriceTag _txtRankUpPrice = null!, _txtUnlockPrice = null!;
    private Button _btnRankUpgrade = null!, _btnUnlock = null!, _btnFind = null!, _btnLevelUpgrade = null!, _btnGearUpgrade = null!, _btnBulkGearUpgrade = null!;
    private UpgradeGearItem[] _gearItems = null!;

    private void SetRankPanel(CharacterData data, CharacterDynamicData? owned)
    {
        var star = owned is null ? null : GetNextStar(owned);
        // An animal without a star table counts 0 stars, so once owned it is at the top at once.
        var isTop = owned is not null && owned.RankLevel >= (data.RankUpgrades?.Count ?? 0);
        // Before joining the animal's own number counts, afterwards that of the next star. Without
        // an entry for the star nothing is required, and the panel counts as ready.
        var required = owned is null ? data.RequiredShard : star?.RequiredShard ?? 0;
        var shards = UserWallet.Instance.GetShard(data.ShardId);
        var isReady = shards >= required || isTop;

        // The other two panels are hidden until the animal has joined, so this one takes their
        // room.
        _rankPanel.Width = owned is null ? WholePanel : HalfPanel;
        _rankShardLoader.Art = CharacterArt.Head(data);
        _starLayout.Object.Shown = owned is not null;
        _txtJoinHint.Object.Shown = owned is null;
        _txtJoinHint.Text = DynamicTexts.GetText(isReady ? "ShardsAreComplete" : "ShardsAreMissing");
        // With 2 of 5 stars the items 0 and 1 are set and 2 to 4 are not.
        if (owned is not null) _starLayout.Fill<CharacterStarItem, int>(Enumerable.Range(0, data.RankUpgrades?.Count ?? 0), (item, index) => item.SetData(index < owned.RankLevel));
        _txtRankProgress.Text = isTop ? DynamicTexts.GetText("TopReached") : Ratio(shards, required);
        // With 30 of 80 shards the bar stands at 0.375; at the top it is full whatever the wallet
        // holds.
        _rankSlider.SetSilently(isTop ? 1 : Share(shards, required));
        _rankSlider.FillTone = Stage.Views.Style.Tones[isReady ? "saffron" : "turquoise"];

        // Exactly one of the three buttons is shown: find while shards are missing, unlock when
        // they suffice for joining, rank upgrade when it is owned. At the top the last one stays
        // in sight but can't be used.
        _btnRankUpgrade.Object.Shown = owned is not null && isReady;
        _btnUnlock.Object.Shown = owned is null && isReady;
        _btnFind.Object.Shown = !isReady;
        _btnRankUpgrade.Usable = !isTop;
        // The entry for the next star is clamped to the table and so exists even at the top; null
        // keeps its cost from being shown as a price.
        _txtRankUpPrice.Show(isTop ? null : star?.Cost);
        _txtUnlockPrice.ShowCoins(data.UnlockPrice);
        _rankUpNotif.Object.Shown = owned is not null && isReady && !isTop;
        _unlockNotif.Object.Shown = owned is null && isReady;
    }

    private void SetLevelPanel(CharacterData data, CharacterDynamicData? owned)
    {
        _levelUpgradePanel.Object.Shown = owned is not null;
        if (owned is null) return;
        var upgrades = UpgradeDefinition.Instance;
        var (level, wallet) = (owned.XPLevel, UserWallet.Instance);
        _txtLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        // The cast of the first amount makes the whole sum a long, so four large amounts can't
        // overflow an int.
        var hasFood = (long)wallet.GetTrainingModule1() + wallet.GetTrainingModule2() + wallet.GetTrainingModule3() + wallet.GetTrainingModule4() > 0;
        // Food alone isn't enough: the level must also be below what the player's profile level
        // and the tables allow.
        _levelUpNotif.Object.Shown = hasFood && level < GetHighestTraining(data);

        // XP is a running total, so the start of the level is taken off both numbers. If the level
        // begins at 300, the next at 500 and the animal has 350, the text says 50/200 and the bar
        // stands at 0.25.
        var begin = upgrades.GetAccumulatedCharacterXPForLevel(level);
        var span = upgrades.GetAccumulatedCharacterXPForLevel(level + 1) - begin;
        // A span below 1 means that no further level follows; Share then gives a full bar,
        // matching the text.
        _txtLevelProgress.Text = span < 1 ? DynamicTexts.GetText("TopReached") : Ratio(owned.XP - begin, span);
        _levelSlider.SetSilently(Share(owned.XP - begin, span));
    }

    private void SetGearPanel(CharacterData data, CharacterDynamicData? owned)
    {
        _gearPanel.Object.Shown = owned is not null;
        if (owned is null) return;
        foreach (var item in _gearItems) item.SetItemData(data, owned);
        _txtGearLevel.Text = DynamicTexts.GetText("GearLevelTitle").WithParam(owned.GearLevel + 1);
        _avatarFrames.Art = GearArt.Portrait(owned.GearLevel);
        SetGearButtons(data, owned);
    }

    private void RefreshGearButtons()
    {
        // Nothing is done without an animal, or for one that still requires a visual update.
        if (_data is not { RequiresVisualUpdate: false } data) return;
        // The field is renewed along with the buttons, so code that reads it later sees the same
        // state that they show.
        _dynamicData = UserCharacterCollection.Instance.GetUserCharacterData(data.Id);
        SetGearButtons(data, _dynamicData);
    }

    private void SetGearButtons(CharacterData data, CharacterDynamicData? owned)
    {
        // The step to the next tier needs every slot filled, while the bulk plan below needs at
        // least one open.
        _btnGearUpgrade.Object.Shown = owned is not null && Enumerable.Range(0, _gearItems.Length).All(owned.IsGearEquipped);
        // Targets run from the next tier to the number of gear upgrades, and the first that yields
        // a plan is enough. At gear level 2 with 5 upgrades these are 3, 4 and 5; at level 5 there
        // are none, and the button stays hidden.
        _btnBulkGearUpgrade.Object.Shown = HasBulkUpgradePlan(data, owned);
    }

    /// <summary>Whether what the player has fills the open slots, and perhaps tiers beyond.</summary>
    private static bool HasBulkUpgradePlan(CharacterData? data, CharacterDynamicData? owned) =>
        data is { RequiresVisualUpdate: false } && owned is not null
        && !Enumerable.Range(0, GearSlots).All(owned.IsGearEquipped)
        && Enumerable.Range(owned.GearLevel + 1, Math.Max(0, (data.GearUpgrades?.Count ?? 0) - owned.GearLevel))
            .Any(target => GearUpgradePlan.TryCreate(data, owned, target, out _));

    private void HideUpgrades()
    {
        foreach (var part in (Component[])[_rankPanel, _levelUpgradePanel, _gearPanel]) part.Object.Shown = false;
    }

    /// <summary>What the next star takes. Beyond the table its last entry counts.</summary>
    private static RankUpgradeData? GetNextStar(CharacterDynamicData owned)
    {
        // Star 7 in a table of 5 asks for index 4. The inner maximum keeps the upper bound from
        // falling below 0 for an empty table, where Clamp would throw.
        var upgrades = UpgradeDefinition.Instance;
        return upgrades.GetRankUpgrade(Math.Clamp(owned.RankLevel, 0, Math.Max(0, upgrades.RankUpgrades.Count - 1)));
    }

    /// <summary>The level at which food stops helping: the player's own, or the end of the tables.</summary>
    internal static int GetHighestTraining(CharacterData data) => Math.Min(UpgradeDefinition.GetTrainingProfileLevel(ProfileLevel.Index), GetLastLevel(data));

    /// <summary>The end of the tables.</summary>
    internal static int GetLastLevel(CharacterData data) => Math.Min(data.XPUpgrades?.Count ?? 0, UpgradeDefinition.Instance.XPUpgrades.Count);

    private static string Ratio(long have, long need) => string.Create(CultureInfo.InvariantCulture, $"{have}/{need}");

    /// <summary>A bar is full where nothing is needed.</summary>
    private static float Share(long have, long need) => need < 1 ? 1 : (float)have / need;
}
