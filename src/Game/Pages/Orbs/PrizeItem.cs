using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>A line with something won, or with the odds of winning it.</summary>
public sealed class PrizeItem : Component
{
    private GameItemView _gameItem = null!;
    private Label _txtTitle = null!, _txtCount = null!, _txtChance = null!;

    /// <param name="owned">How much of it the player has now, where he shall read that.</param>
    public void SetItemData(BankItem prize, long? owned = null)
    {
        // Beside the tile there is room for a large number.
        Show(new BankItem(prize.Id, 0), owned is { } all ? DynamicTexts.GetText("CurrentItemCount").WithParam(all.ToString("N0", CultureInfo.InvariantCulture)) : "");
        _txtCount.Text = prize.Value >= 1 ? string.Create(CultureInfo.InvariantCulture, $"x{prize.Value:N0}") : "";
    }

    /// <param name="conditionalChance">Percent within the group.</param>
    /// <param name="finalChance">Percent all in all.</param>
    public void SetOdds(BankItem prize, double conditionalChance, double finalChance)
    {
        _txtCount.Text = "";
        Show(prize, DynamicTexts.GetText("OrbChamber_ItemOdds").WithParams(Percent(conditionalChance), Percent(finalChance)));

        static string Percent(double share) => share.ToString("0.###", CultureInfo.InvariantCulture);
    }

    private void Show(BankItem tile, string chance)
    {
        _gameItem.SetItemData(tile);
        _txtTitle.Text = DynamicTexts.GetText<BankItem>(tile.Id, "$_Title");
        _txtChance.Text = chance;
        _txtChance.Object.Shown = chance.Length > 0;
    }
}
