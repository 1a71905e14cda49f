using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>The player can't pay for something: does he want to see where more is found? It may be opened with what he lacks; else those are gems.</summary>
public sealed class GotoShopPopUp : UIView<BankItem>
{
    private Button _btnClose = null!, _btnShop = null!;

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnShop.Runs(OpenShop, Actions);
    }

    private async Task OpenShop()
    {
        var wanted = DataOrDefault ?? new BankItem(BankItemId.PowerCore, 0);
        if (await NavigationController.Instance.NavigateBackFrom(this)) ItemFinder.Find(wanted);
    }
}
