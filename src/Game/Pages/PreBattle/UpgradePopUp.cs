/*
 * Shows an animal before and after an upgrade, side by side. Init takes an UpgradePopUpData with
 * the definition and both states, picks the star row or the pair of level texts, and then runs the
 * same Show method once for the old labels and once for the final ones. All numbers are calculated
 * anew from the two states, so the old state must still hold the values from before the upgrade.
 */
using System.Globalization;
using Cowbell.Game.App;
using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Pages.PreBattle;

/// <summary>An animal has grown: what it was, and what it is now.</summary>
public sealed class UpgradePopUp : UIView
{
    private static readonly AudioPlayer _upgradeSFX = new(new SoundName("cheer"));

    private CharacterFigure _character = null!;
    private SceneObject _levelPanel = null!, _rankPanel = null!;
    private Row _starLayout = null!;
    private Label _txtName = null!, _txtOldLevel = null!, _txtFinalLevel = null!, _txtOldPower = null!, _txtFinalPower = null!;
    private Label _txtOldHealth = null!, _txtFinalHealth = null!, _txtOldDamage = null!, _txtFinalDamage = null!, _txtOldArmor = null!, _txtFinalArmor = null!;
    private Label _txtOldFocus = null!, _txtFinalFocus = null!, _txtOldResistance = null!, _txtFinalResistance = null!;
    private Button _btnContinue = null!;

    public Button ContinueButton => _btnContinue;

    public override void Init()
    {
        // The pop-up can't be opened without its data: null or another type throws here, before
        // anything is shown.
        var data = (UpgradePopUpData)Data!;
        _upgradeSFX.Play();
        // Not awaited, so the texts below are filled while the figure is still being shown.
        _character.Show(data.Data, Showing, cheers: true).Go();
        _txtName.Text = data.Data.Name;
        _levelPanel.Shown = !data.IsRankUpgrade;
        _rankPanel.Shown = data.IsRankUpgrade;
        // A star upgrade shows only the new number of stars; gear and training share the level
        // panel and differ in the text.
        if (data.IsRankUpgrade)
            _starLayout.Fill<CharacterStarItem, int>(Enumerable.Range(0, data.Data.RankUpgrades?.Count ?? 0), (star, index) => star.SetData(index < data.FinalDynamicData.RankLevel));
        else
            (_txtOldLevel.Text, _txtFinalLevel.Text) = (LevelText(data, data.OldDynamicData), LevelText(data, data.FinalDynamicData));

        Show(data.Data, data.OldDynamicData, _txtOldHealth, _txtOldDamage, _txtOldArmor, _txtOldFocus, _txtOldResistance, _txtOldPower);
        Show(data.Data, data.FinalDynamicData, _txtFinalHealth, _txtFinalDamage, _txtFinalArmor, _txtFinalFocus, _txtFinalResistance, _txtFinalPower);
    }

    protected override void Created() => _btnContinue.Tapped += () => NavigationController.Instance.NavigateBack().Go();

    private static string LevelText(UpgradePopUpData data, CharacterDynamicData state) => data.IsGearUpgrade
        ? DynamicTexts.GetText("GearLevelTitle").WithParam(state.GearLevel + 1)
        : DynamicTexts.GetText("UpgradeLevel").WithParam(state.XPLevel + 1);

    /// <summary>
    /// The order of the labels is the contract: health, damage, armor, focus, resistance, power.
    /// Both calls in Init must keep it, or numbers land under the wrong heading.
    /// </summary>
    private static void Show(CharacterData data, CharacterDynamicData state, params ReadOnlySpan<Label> labels)
    {
        var stats = CharacterUtility.CalculateStats(data, state);
        // Must hold at least as many values as labels are passed, since the loop runs over the
        // labels; a seventh label without a value would throw.
        var values = (ReadOnlySpan<int>)[stats.Health, stats.Damage, stats.Armor, stats.Focus, stats.Resistance, CharacterUtility.CalculatePower(data, state)];
        for (var i = 0; i < labels.Length; i++) labels[i].Text = values[i].ToString(CultureInfo.InvariantCulture);
    }
}
