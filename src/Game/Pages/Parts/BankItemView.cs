using System.Globalization;
using Cowbell.Game.Economy.Energy;

namespace Cowbell.Game.Pages.Parts;

/// <summary>What something costs: the thing and its amount, which turns red while the player has less.</summary>
public sealed class BankItemView : Component
{
    private Image _icon = null!, _enough = null!;
    private Label _amount = null!;

    /// <summary>The red that can be read where the tag lies.</summary>
    public Hue Lacking { get; set; }

    /// <summary>Whether a tick says that there is enough, for prices of several things.</summary>
    public bool Ticks { get; set; }

    /// <param name="price">Nothing is shown for what costs nothing.</param>
    public void SetItem(BankItem? price)
    {
        Object.Shown = price is { Value: > 0 };
        if (price is null) return;
        _icon.ShowPicture(price.Id);
        _amount.Text = price.Value.ToString("N0", CultureInfo.InvariantCulture);
        // Energy grows while he looks.
        var held = price.Id == BankItemId.CampaignEnergy && CampaignEnergyController.Instance is { IsEnabled: true, Energy: var energy } ? energy : UserWallet.Instance[price.Id];
        var isLacking = held < price.Value;
        _amount.Color = isLacking ? Lacking : null;
        _enough.Object.Shown = Ticks && !isLacking;
    }

    public void ShowCoins(long coins) => SetItem(new BankItem(BankItemId.Coin, coins));
}
