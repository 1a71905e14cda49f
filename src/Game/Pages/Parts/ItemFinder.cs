using System.Globalization;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Parts;

/// <summary>Helps the player to what he lacks: it says what is missing, how much, and where it is found.</summary>
public static class ItemFinder
{
    private const double ReadingTime = 3.5;

    /// <summary>Leads to the places where a thing is found.</summary>
    public static void Find(BankItem wanted)
    {
        var navigation = NavigationController.Instance;
        if (navigation.CanOpen(UIViewName.ShortcutPage)) navigation.NavigateToView(UIViewName.ShortcutPage, wanted);
        else if (FindOrb(wanted.Id) is { } orb && navigation.CanOpen(UIViewName.OrbChamberPage))
            NoticePopUp.Instance.Confirmation(DynamicTexts.GetText("FoundInOrb").WithParams(TitleOf(wanted.Id), orb.Title, PlaceOf(wanted.Id)),
                () => navigation.NavigateToView(UIViewName.OrbChamberPage, orb.Id), confirmText: DynamicTexts.GetText("OrbChamber_Find"), cancelText: DynamicTexts.GetText("OrbChamber_Cancel"));
        else OverlayScreen.Instance.ShowMessage($"{TitleOf(wanted.Id)}: {PlaceOf(wanted.Id)}", ReadingTime);
    }

    /// <summary>Tells the first part of a price that the player can't pay.</summary>
    /// <returns>False where nothing is missing.</returns>
    public static bool TellShortage(IEnumerable<BankItem> price)
    {
        if (Aggregator.Aggregate(price).Find(item => UserWallet.Instance[item.Id] < item.Value) is not { } missing) return false;
        var count = (missing.Value - UserWallet.Instance[missing.Id]).ToString("N0", CultureInfo.InvariantCulture);
        OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("ItemShortage").WithParams(TitleOf(missing.Id), PlaceOf(missing.Id), count), ReadingTime);
        return true;
    }

    /// <summary>One that may hold it, best one that the player can open now.</summary>
    private static OrbData? FindOrb(string item) => OrbDefinition.Instance.GetSupplyOrbs().Where(orb => !orb.IsLocked && orb.ContainsItem(item)).MaxBy(static orb => Math.Sign(orb.AffordableCount));

    private static string TitleOf(string id) => DynamicTexts.GetText<BankItem>(id, "$_Title");

    /// <summary>The nearest level that gives it; the shop has everything sooner or later.</summary>
    private static string PlaceOf(string id)
    {
        if (id == BankItemId.Coin) return DynamicTexts.GetText("FoundInBattles");
        var levels = LevelCollection.Instance.FindItemInCampaign(id);
        if ((levels.FindLast(level => level.IsUnlocked) ?? levels.FirstOrDefault()) is not { } found) return DynamicTexts.GetText("FoundInSupplies");
        return DynamicTexts.GetText("FoundInLevel").WithParams(DynamicTexts.GetText<CampaignData>(found.CampaignId, "$_Title"), StringUtility.GetCampaignLevel(found.Level));
    }
}
