/*
 * Turns a thing from the shop into a sentence and an action that opens the fitting page. After
 * goes by the kind of thing bought and looks at what the player has now, so the purchase must be
 * in the wallet before it is called. InsteadOf is asked about an offer, before anything is bought.
 * Both give null where there is nothing to suggest, and nothing opens until Go is called.
 */
using Cowbell.Game.Pages.Animals;

namespace Cowbell.Game.Pages.Shop;

/// <summary>What a purchase has made possible, or what else is good for the player, in the butcher's words, and the way there.</summary>
internal sealed record NextStep(string Words, Action Go)
{
    /// <summary>Null where it has made nothing possible yet.</summary>
    public static NextStep? After(BankItem bought)
    {
        var wallet = UserWallet.Instance;
        // The first kind that fits decides, even when its answer is null. Shards of an animal he
        // doesn't own can only lead to joining, those of one he owns only to a star.
        if (CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == bought.Id) is { } animal)
            return Owned(animal) is not { } own ? Growth.CanJoin(animal, wallet).IsOpen ? To(animal, DynamicTexts.GetText("Shop_Next_Join")) : null
                : Growth.CanAddStar(own, wallet).IsOpen ? To(animal, DynamicTexts.GetText("Shop_Next_Star")) : null;
        if (GearData.EndsWithGear(bought.Id))
            return Benefit.FindUndressed(bought.Id) is { } wearer ? To(wearer, DynamicTexts.GetText("Shop_Next_Gear")) : null;
        if (UpgradeDefinition.Instance.GetFood(bought.Id) is not null) return Benefit.FindHungry() is { } hungry ? To(hungry, DynamicTexts.GetText("Shop_Next_Food")) : null;
        // Having the fragments isn't enough: the orb must be unlocked and at least one whole orb
        // there.
        if (OrbDefinition.Instance.Orbs?.Find(orb => orb.Cost?.Id == bought.Id) is { } orb) return orb is { IsLocked: false, OrbCount: > 0 } ? new NextStep(DynamicTexts.GetText("Shop_Next_Orb"), () => NavigationController.Instance.NavigateToView(UIViewName.OrbChamberPage, orb.Id)) : null;
        return bought.Id switch
        {
            BankItemId.PachinkoToken => Through(UIViewName.PachinkoPage, DynamicTexts.GetText("Shop_Next_Token")),
            BankItemId.CampaignEnergyRefill => Through(UIViewName.CampaignPage, DynamicTexts.GetText("Shop_Next_Energy")),
            _ => null,
        };
    }

    /// <summary>In place of another such piece: the one that he has and nobody wears.</summary>
    public static NextStep? InsteadOf(BankItem offered) => GearData.EndsWithGear(offered.Id) && Benefit.FindUndressed(offered.Id) is { } animal
        ? To(animal, DynamicTexts.GetText("Shop_Next_Owned").WithParams(DynamicTexts.GetText<BankItem>(offered.Id, "$_Title"), animal.Name)) : null;

    private static CharacterDynamicData? Owned(CharacterData animal) => UserCharacterCollection.Instance.GetUserCharacterData(animal.Id);

    /// <summary>
    /// The animal's data is looked up when Go runs, not when the step is made, so the page gets its
    /// state at the time of the tap.
    /// </summary>
    private static NextStep To(CharacterData animal, string words) =>
        new(words.WithParam(animal.Name), () => NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(animal, Owned(animal))));

    /// <summary>
    /// Null where the page has no door or the door is closed, so no step leads to a place he can't
    /// enter yet.
    /// </summary>
    private static NextStep? Through(int page, string words) => Door.To(page) is { IsOpen: true } door ? new NextStep(words, door.Enter) : null;
}
