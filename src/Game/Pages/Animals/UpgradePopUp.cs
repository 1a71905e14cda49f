/*
 * Celebrates one step of growth by setting the values before it beside those after it. Init
 * chooses between stars and level texts, fills the pairs of labels from the two records in Data,
 * and lets OfferNext decide whether another animal can be fed at once. That choice waits in _next
 * and _isFull until the player taps; FeedNext then leaves the pop-up and hands the animal to the
 * Train method of UpgradePage.
 */
using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Animals;

/// <summary>An animal has grown: what it was, and what it is now.</summary>
public sealed class UpgradePopUp : UIView<UpgradePopUpData>
{
    private static readonly AudioPlayer _starSFX = new(new SoundName("cheer")), _upgradeSFX = new(new SoundName("equip"));

    private CharacterFigure _character = null!;
    private SceneObject _levelPanel = null!, _rankPanel = null!;
    private Row _starLayout = null!;
    private Label _txtName = null!, _txtOldLevel = null!, _txtFinalLevel = null!, _txtOldPower = null!, _txtFinalPower = null!;
    private Label _txtOldHealth = null!, _txtFinalHealth = null!, _txtOldDamage = null!, _txtFinalDamage = null!, _txtOldArmor = null!, _txtFinalArmor = null!;
    private Label _txtOldFocus = null!, _txtFinalFocus = null!, _txtOldResistance = null!, _txtFinalResistance = null!;
    private Button _btnContinue = null!, _btnNext = null!;
    private Image _imgNext = null!;
    private CharacterData? _next;
    private bool _isFull;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static UpgradePopUp? Instance => NavigationController.FindOpen<UpgradePopUp>();

    public Button ContinueButton => _btnContinue;

    public override void Init()
    {
        var data = Data;
        (data.IsRankUpgrade ? _starSFX : _upgradeSFX).Play();
        _character.LoadCharacterArt(data.Data, Showing, cheers: true).Go();
        _txtName.Text = data.Data.Name;
        _levelPanel.Shown = !data.IsRankUpgrade;
        _rankPanel.Shown = data.IsRankUpgrade;
        if (data.IsRankUpgrade)
            CharacterStarItem.FillRow(_starLayout, data.Data, data.FinalDynamicData.RankLevel);
        else
            (_txtOldLevel.Text, _txtFinalLevel.Text) = (LevelText(data, data.OldDynamicData), LevelText(data, data.FinalDynamicData));

        // Both states go through the same calculation, so any difference between them comes from
        // the growth alone.
        var (before, after) = (ValuesOf(data.Data, data.OldDynamicData), ValuesOf(data.Data, data.FinalDynamicData));
        // The pairs are matched with the numbers by position only. Their order has to be that of
        // ValuesOf, with power at the end; a value added or moved in one place must be added or
        // moved in the other.
        var labels = new (Label Old, Label Final)[]
        {
            (_txtOldHealth, _txtFinalHealth), (_txtOldDamage, _txtFinalDamage), (_txtOldArmor, _txtFinalArmor),
            (_txtOldFocus, _txtFinalFocus), (_txtOldResistance, _txtFinalResistance), (_txtOldPower, _txtFinalPower),
        };
        for (var i = 0; i < labels.Length; i++)
        {
            labels[i].Old.Text = before[i].ToString(CultureInfo.InvariantCulture);
            labels[i].Final.Text = after[i].ToString(CultureInfo.InvariantCulture);
            // The colour of growth is only for what has grown.
            if (after[i] <= before[i]) labels[i].Final.Color = null;
        }
        OfferNext(data);
    }

    protected override void Created()
    {
        _btnContinue.Tapped += ClosePopUp;
        _btnNext.Runs(FeedNext, Actions);
    }

    /// <summary>After a meal the next hungry one can be served at once; lessons go their own way.</summary>
    private void OfferNext(UpgradePopUpData data)
    {
        // A star or a piece of gear that leaves XPLevel as it was doesn't count as a meal, and so
        // offers nobody else.
        var isMeal = data.FinalDynamicData.XPLevel > data.OldDynamicData.XPLevel;
        // Without a tutorial controller the pattern doesn't match, and the offer is made. It also
        // needs an open UpgradePage; without one _next stays null and the button hidden.
        _next = isMeal && TutorialController.TryGetInstance is not ({ IsTutorialActive: true } or { IsServingMeal: true }) ? UpgradePage.Instance?.FindNextHungry() : null;
        _btnNext.Object.Shown = _next is not null;
        if (_next is not null) _imgNext.Art = _next.HeadArtLoader;
        // True once the new level reaches the highest training open to this animal at the player's
        // profile level: with a limit of 9, level 9 is full and level 8 isn't.
        _isFull = data.FinalDynamicData.XPLevel >= UpgradeDefinition.Instance.GetHighestTraining(data.Data, ProfileLevel.Index);
    }

    private async Task FeedNext()
    {
        // Keeps the animal in a local, so that the choice outlasts the wait for the pop-up to
        // close.
        if (_next is not { } next) return;
        await NavigationController.Instance.NavigateBackFrom(this);
        // Whoever has fed one as much as he may eat does so with the others.
        UpgradePage.Instance?.Train(next, isServedMost: _isFull);
    }

    private static void ClosePopUp() => NavigationController.Instance.NavigateBack().Go();

    /// <summary>
    /// Either level counts from 0 in the record and from 1 in the text: GearLevel 2 is shown as 3.
    /// </summary>
    private static string LevelText(UpgradePopUpData data, CharacterDynamicData state) => data.IsGearUpgrade
        ? DynamicTexts.GetText("GearLevelTitle").WithParam(state.GearLevel + 1)
        : DynamicTexts.GetText("UpgradeLevel").WithParam(state.XPLevel + 1);

    private static int[] ValuesOf(CharacterData data, CharacterDynamicData state)
    {
        var stats = CharacterUtility.CalculateStats(data, state);
        return [stats.Health, stats.Damage, stats.Armor, stats.Focus, stats.Resistance, CharacterUtility.CalculatePower(data, state)];
    }
}
