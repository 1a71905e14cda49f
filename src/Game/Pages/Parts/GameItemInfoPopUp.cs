using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>What a thing is, and how many the player has. It is opened with the thing's id.</summary>
public sealed class GameItemInfoPopUp : UIView<string>
{
    private GameItemView _gameItem = null!;
    private Label _txtTitle = null!, _txtOwnedCount = null!, _txtDesc = null!;
    private Button _btnClose = null!;

    public override void Init()
    {
        _gameItem.SetItemData(new BankItem(Data, 0));
        _txtTitle.Text = DynamicTexts.GetText<BankItem>(Data, "$_Title");
        _txtDesc.Text = DynamicTexts.GetText<BankItem>(Data, "$_Desc");
        _txtOwnedCount.Text = DynamicTexts.GetText("CurrentItemCount").WithParam(UserWallet.Instance[Data].ToString("N0", CultureInfo.InvariantCulture));
    }

    /// <summary>What lies below it may keep the player, but not here.</summary>
    public override void RequestNavigateBack() => NavigationController.Instance.NavigateBackFrom(this).Go();

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;
}
