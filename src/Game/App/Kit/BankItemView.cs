using System.Globalization;
using Cowbell.Game.Core;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.App.Kit;

/// <summary>A thing that can lie in a wallet, and how much of it: in prices, prizes and costs.</summary>
public sealed class BankItemView : Component
{
    private Image _icon = null!;
    private Label _txtAmount = null!;

    public void SetItem(BankItem item)
    {
        _icon.Art = CurrencyCollection.GetCurrencyArt(item.Id);
        _txtAmount.Text = item.Value.ToString("N0", CultureInfo.InvariantCulture);
    }
}
