using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>Helps the player to what he lacks: it says what is missing and how much, and leads to where it is found.</summary>
public static class ItemFinder
{
    /// <summary>Shows the places where a thing is found.</summary>
    /// <param name="wanted">With how many the player needs in all; none where he only looks.</param>
    public static void Find(BankItem wanted) => NavigationController.Instance.NavigateToView(UIViewName.ShortcutPage, wanted);

    /// <summary>Tells the first part of a price that the player can't pay, and offers to look for it.</summary>
    /// <returns>False where nothing is missing.</returns>
    public static bool TellShortage(IEnumerable<BankItem> price)
    {
        if (Aggregator.Aggregate(price).Find(item => UserWallet.Instance[item.Id] < item.Value) is not { } missing) return false;
        var count = (missing.Value - UserWallet.Instance[missing.Id]).ToString("N0", CultureInfo.InvariantCulture);
        NoticePopUp.Instance.Confirmation(DynamicTexts.GetText("ItemShortage").WithParams(DynamicTexts.GetText<BankItem>(missing.Id, "$_Title"), count),
            () => Find(missing), confirmText: DynamicTexts.GetText("OrbChamber_Find"), cancelText: DynamicTexts.GetText("OrbChamber_Cancel"));
        return true;
    }
}
