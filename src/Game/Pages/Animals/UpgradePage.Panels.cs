/*
 * Fills the rank, level and gear panels for one animal and decides which of their buttons can be
 * seen. ShowData calls the three Set methods in turn with the player's record; for an animal that
 * hasn't joined the record is null, the level and gear panels are hidden and the rank panel takes
 * the whole width. RefreshGearButtons redoes the gear buttons alone when the wallet or the
 * collection changes. HideUpgrades has to run after the Set methods, since SetLevelPanel and
 * SetGearPanel show their panels again for any animal that is owned.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

// How far the animal has come in each way, and whether the next step is possible.
public sealed partial class UpgradePage
{
    private const float HalfPanel = 402, WholePanel = 824;

    private Box _rankPanel = null!, _levelUpgradePanel = null!, _gearPanel = null!;
    private Row _starLayout = null!;
    private Image _rankShardLoader = null!, _avatarFrames = null!;
    private Slider _rankSlider = null!, _levelSlider = null!;
    private Label _txtJoinHint = null!, _txtRankProgress = null!, _txtLevel = null!, _txtLevelProgress = null!, _txtGearLevel = null!, _txtGearDone = null!;
    private Label _rankUpNotif = null!, _unlockNotif = null!, _levelUpNotif = null!, _gearNotif = null!;
    private BankItemView _txtRankUpPrice = null!, _txtUnlockPrice = null!;
    private Button _btnRankUpgrade = null!, _btnUnlock = null!, _btnFind = null!, _btnLevelUpgrade = null!, _btnGearUpgrade = null!, _btnBulkGearUpgrade = null!, _btnPutOn = null!;
    private UpgradeGearItem[] _gearItems = null!;

    private void SetRankPanel(CharacterData data, CharacterDynamicData? owned)
    {
        var progress = ShardProgress.Of(data, owned);
        var (isReady, isTop) = (progress.IsReady, progress.IsTop);

        _rankPanel.Width = owned is null ? WholePanel : HalfPanel;
        _rankShardLoader.Art = data.HeadArtLoader;
        _starLayout.Object.Shown = owned is not null;
        _txtJoinHint.Object.Shown = owned is null;
        _txtJoinHint.Text = isReady ? DynamicTexts.GetText("ShardsAreComplete") : DynamicTexts.GetText("ShardsAreMissing");
        // RankLevel needs a record. Without one the row is left as it was, which nobody sees
        // because it has just been hidden.
        if (owned is not null) CharacterStarItem.FillRow(_starLayout, data, owned.RankLevel);
        progress.Show(_txtRankProgress, _rankSlider);

        // At most one of these three shows: without enough shards it is the search, otherwise the
        // record decides between a new star and joining.
        _btnRankUpgrade.Object.Shown = owned is not null && isReady;
        _btnUnlock.Object.Shown = owned is null && isReady;
        _btnFind.Object.Shown = !isReady;
        _btnRankUpgrade.Usable = !isTop;
        // Both tags can carry the same fee, because their two buttons are never shown together.
        foreach (var tag in (BankItemView[])[_txtRankUpPrice, _txtUnlockPrice]) tag.SetItem(progress.Fee);
        // Also where the coins are still missing: he may want to save them for it.
        ShowGain(_rankUpNotif, isReady && !isTop, data, owned, static grown => grown.RankLevel++);
        _unlockNotif.Object.Shown = owned is null && progress.Deal.IsOpen;
    }

    private void SetLevelPanel(CharacterData data, CharacterDynamicData? owned)
    {
        _levelUpgradePanel.Object.Shown = owned is not null;
        if (owned is null) return;
        var upgrades = UpgradeDefinition.Instance;
        var level = owned.XPLevel;
        // Levels count from 0 in the record and from 1 on the page: XPLevel 4 reads "5".
        _txtLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        // Where only the commander's level holds it back, the page behind it says so.
        _btnLevelUpgrade.Usable = level < upgrades.GetLastLevel(data);
        _btnLevelUpgrade.Tone = Stage.Views.Style.Tones[Growth.CanTrain(owned, UserWallet.Instance).Obstacle is null ? "saffron" : "aubergine"];
        // The step tried out raises XP to the total at which the next level begins; XPLevel itself
        // isn't written.
        ShowGain(_levelUpNotif, Growth.CanTrain(owned, UserWallet.Instance).IsOpen, data, owned, static grown => grown.XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(grown.XPLevel + 1));

        // Both totals count from the very first level, so the bar needs the differences. If a
        // level begins at 100 and the next at 250, an animal with 130 XP shows "30/150" and a
        // slider at 0.2. At the top there is no span left; the check for less than 1 fills the
        // slider and avoids a division by zero.
        var begin = upgrades.GetAccumulatedCharacterXPForLevel(level);
        var span = upgrades.GetAccumulatedCharacterXPForLevel(level + 1) - begin;
        _txtLevelProgress.Text = span < 1 ? DynamicTexts.GetText("TopReached") : string.Create(CultureInfo.InvariantCulture, $"{owned.XP - begin}/{span}");
        _levelSlider.SetSilently(span < 1 ? 1 : (float)(owned.XP - begin) / span);
    }

    private void SetGearPanel(CharacterData data, CharacterDynamicData? owned)
    {
        _gearPanel.Object.Shown = owned is not null;
        if (owned is null) return;
        foreach (var item in _gearItems) item.SetItemData(data, owned);
        _txtGearLevel.Text = DynamicTexts.GetText("GearLevelTitle").WithParam(owned.GearLevel + 1);
        _avatarFrames.Art = GearArt.Portrait(owned.GearLevel);
        // Comes after the loop, because the buttons are decided by the Gear that SetItemData has
        // given each slot.
        SetGearButtons(data, owned);
    }

    private void RefreshGearButtons()
    {
        if (_data is not { RequiresVisualUpdate: false } data) return;
        // The record is read anew, but the slots aren't filled again: what follows works with the
        // Gear they already hold.
        _dynamicData = UserCharacterCollection.Instance.GetUserCharacterData(data.Id);
        SetGearButtons(data, _dynamicData);
    }

    private void SetGearButtons(CharacterData data, CharacterDynamicData? owned)
    {
        _btnGearUpgrade.Object.Shown = owned?.IsFullyEquipped() == true;
        _txtGearDone.Object.Shown = Array.TrueForAll(_gearItems, static place => place.Gear is null);
        _btnBulkGearUpgrade.Object.Shown = TryGetBulkUpgradePlan(data, owned, out _);
        var ready = _gearItems.Where(LiesReady).Select(static place => place.Index).ToArray();
        // Reads what the line for the bulk button has just set, so their order matters: where a
        // bulk plan exists, it takes the place of simply putting gear on.
        _btnPutOn.Object.Shown = ready.Length > 0 && !_btnBulkGearUpgrade.Object.Shown;
        ShowGain(_gearNotif, ready.Length > 0, data, owned, grown => (grown.CurrentGears ??= []).AddRange(ready));
    }

    /// <summary>What can be done right now says how much stronger the animal gets.</summary>
    private static void ShowGain(Label sign, bool isOpen, CharacterData data, CharacterDynamicData? owned, Action<CharacterDynamicData> grow)
    {
        sign.Object.Shown = isOpen && owned is not null;
        if (isOpen && owned is not null) sign.Text = DynamicTexts.GetText("PowerGain").WithParam(Potential.Gain(data, owned, grow));
    }

    /// <summary>Whether what the player has fills the open slots, and perhaps tiers beyond.</summary>
    private static bool TryGetBulkUpgradePlan(CharacterData? data, CharacterDynamicData? owned, [NotNullWhen(true)] out GearUpgradePlan? plan)
    {
        plan = null;
        // A missing record ends here as well: the comparison with false lets only an animal pass
        // that is owned and still has an open slot.
        if (data is not { RequiresVisualUpdate: false } || owned?.IsFullyEquipped() != false) return false;
        // Tries the nearest tier first and stops at the first plan that works. With GearLevel 2
        // and five upgrades the targets are 3, 4 and 5; without a list of upgrades there is no
        // round at all.
        for (var target = owned.GearLevel + 1; target <= (data.GearUpgrades?.Count ?? 0); target++)
            if (GearUpgradePlan.TryCreate(data, owned, target, out plan)) return true;
        return false;
    }

    private void HideUpgrades()
    {
        foreach (var part in (Component[])[_rankPanel, _levelUpgradePanel, _gearPanel]) part.Object.Shown = false;
    }
}
