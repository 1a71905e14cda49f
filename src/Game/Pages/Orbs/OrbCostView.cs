/*
 * Shows a currency's icon beside an amount, or beside balance and amount as in "1,200/300"; both
 * SetCost overloads only format the text and leave the drawing to Show.
 */
using System.Globalization;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>What an orb costs.</summary>
public sealed class OrbCostView : Component
{
    private Image _icon = null!;
    private Label _txtAmount = null!;

    public void SetCost(string currencyId, long amount) => Show(currencyId, string.Create(CultureInfo.InvariantCulture, $"{amount:N0}"));

    /// <summary>The same beside what the player has.</summary>
    public void SetCost(string currencyId, long amount, long balance) => Show(currencyId, string.Create(CultureInfo.InvariantCulture, $"{balance:N0}/{amount:N0}"));

    private void Show(string currencyId, string text)
    {
        _icon.Art = CurrencyCollection.GetCurrencyArt(currencyId);
        _txtAmount.Text = text;
        // Runs after icon and text are set; the object must carry an Element.
        Element.Of(Object)!.Rebuild();
    }
}
