/*
 * Fills the popup from a character's data and the player's own copy of it, if there is one. Init
 * looks that copy up once and hands it, or null, to CharacterUtility for both power and stats, so
 * the two describe the same state. Numbers are written with the invariant culture, whatever the
 * device is set to. Created ties the close button to a step back in navigation.
 */
using System.Globalization;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Animals;

/// <summary>All that an animal can, in numbers. Of one that hasn't joined, what it would bring along.</summary>
public sealed class CharacterStatsPopUp : UIView<CharacterData>
{
    private Button _btnClose = null!;
    private Image _imgIcon = null!;
    private Row _starLayout = null!;
    private Label _txtCharName = null!, _txtCharDesc = null!, _txtPower = null!;
    private Label _txtHealth = null!, _txtDamage = null!, _txtArmor = null!, _txtFocus = null!, _txtResistance = null!, _txtSpeed = null!;
    private Label _txtCritDamage = null!, _txtCritChance = null!, _txtDodgeChance = null!, _txtBlockChance = null!, _txtBlockAmount = null!, _txtAccuracy = null!;

    public override void Init()
    {
        var data = Data;
        // Null while the player doesn't have this animal; the stars below then fall back to
        // InitialRank.
        var owned = UserCharacterCollection.Instance.GetUserCharacterData(data.Id);
        (_txtCharName.Text, _txtCharDesc.Text) = (data.Name, data.Description);
        _imgIcon.Art = data.HeadArtLoader;
        _txtPower.Text = CharacterUtility.CalculatePower(data, owned).ToString(CultureInfo.InvariantCulture);
        CharacterStarItem.FillRow(_starLayout, data, owned?.RankLevel ?? data.InitialRank);

        var stats = CharacterUtility.CalculateStats(data, owned);
        foreach (var (label, value) in ((Label, int)[])
            [(_txtHealth, stats.Health), (_txtDamage, stats.Damage), (_txtArmor, stats.Armor), (_txtFocus, stats.Focus), (_txtResistance, stats.Resistance), (_txtSpeed, stats.Speed)])
            label.Text = value.ToString("N0", CultureInfo.InvariantCulture);
        // These values are already whole percents: the sign is only appended, so 25 reads 25%,
        // where the P format would make it 2,500%.
        foreach (var (label, percent) in ((Label, int)[])
            [
                (_txtCritDamage, stats.CritDamage), (_txtCritChance, stats.CritChance), (_txtDodgeChance, stats.DodgeChance),
                (_txtBlockChance, stats.BlockChance), (_txtBlockAmount, stats.BlockAmount), (_txtAccuracy, stats.Accuracy),
            ])
            label.Text = string.Create(CultureInfo.InvariantCulture, $"{percent}%");
    }

    protected override void Created() => _btnClose.Tapped += ClosePopUp;

    private static void ClosePopUp() => NavigationController.Instance.NavigateBack().Go();
}
