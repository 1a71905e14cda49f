/*
 * Fills one tile in two steps that build on each other. SetItemData stores the animal with the
 * player's own data for it and paints the tile; SetEligibility may then overwrite the level, the
 * reason and the colour, so it has to come second. SetGrey reads the stored DynamicData, which is
 * why the fields are set before anything is drawn. A tap hands the whole tile to the callback, and
 * the page decides there what it means.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Team;

/// <summary>The tile of an animal from which teams are made. Grey are those who can't come.</summary>
public sealed class CharacterItem : Component
{
    /// <summary>Without stars and power.</summary>
    private const int LowTile = 272;

    private Button _btnSelect = null!;
    private Image _imgIcon = null!;
    private Row _starLayout = null!;
    private Label _txtName = null!, _txtPower = null!, _txtLevel = null!, _txtReason = null!;
    private SceneObject _power = null!;
    private Action<CharacterItem>? _selectCallback;

    public CharacterData Data { get; private set; } = null!;

    /// <summary>Null for an animal that the player doesn't own.</summary>
    public CharacterDynamicData? DynamicData { get; private set; }

    /// <summary>He isn't there yet, but the player has all that he wants for coming.</summary>
    public static bool Joins(CharacterData data, CharacterDynamicData? owned) => owned is null && Growth.CanJoin(data, UserWallet.Instance).IsOpen;

    public void SetItemData(CharacterData data, CharacterDynamicData? dynamicData, Action<CharacterItem>? selectCallback)
    {
        (Data, DynamicData, _selectCallback) = (data, dynamicData, selectCallback);
        _imgIcon.Art = data.HeadArtLoader;
        _txtName.Text = data.Name;
        _power.Shown = _starLayout.Object.Shown = dynamicData is not null;
        // XPLevel counts from 0, so an XPLevel of 4 is shown as level 5.
        Write(_txtLevel, dynamicData is null ? "" : DynamicTexts.GetText("UpgradeLevel").WithParam(dynamicData.XPLevel + 1));
        var joins = Joins(data, dynamicData);
        Write(_txtReason, joins ? DynamicTexts.GetText("StageTeam_Joins") : "");
        SetGrey(dynamicData is null && !joins);
        // Power and stars are worked out from the player's own data, so without it the tile ends
        // here, lower and with both hidden.
        if (dynamicData is null)
        {
            Element.Of(Object)!.Height = LowTile;
            return;
        }
        _txtPower.Text = CharacterUtility.CalculatePower(data, dynamicData).ToString(CultureInfo.InvariantCulture);
        CharacterStarItem.FillRow(_starLayout, data, dynamicData.RankLevel);
    }

    /// <summary>Says why somebody who is there can't come along.</summary>
    public void SetEligibility(bool eligible)
    {
        if (eligible) return;
        Write(_txtLevel, "");
        Write(_txtReason, Data.RequiresVisualUpdate ? DynamicTexts.GetText("CharacterUpdateRequiredTitle") : DynamicTexts.GetText("StageTeam_Ineligible"));
        SetGrey(true);
    }

    protected override void Created() => _btnSelect.Tapped += ExecuteSelectCharacter;

    private void ExecuteSelectCharacter() => _selectCallback?.Invoke(this);

    private static void Write(Label label, string text)
    {
        label.Text = text;
        label.Object.Shown = text.Length > 0;
    }

    private void SetGrey(bool isGrey)
    {
        _imgIcon.Grey = isGrey;
        // Without own data GearLevel counts as 0, so one who can join gets the frame colour of
        // gear 0, or "common" where no frame is found.
        _btnSelect.Tone = Stage.Views.Style.Tones[isGrey ? "ash" : ContentCollections.Instance.GetAvatarFrameData(DynamicData?.GearLevel ?? 0)?.Color ?? "common"];
    }
}
