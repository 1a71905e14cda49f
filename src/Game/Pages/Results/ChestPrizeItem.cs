/*
 * Shows a chest with the art of its rarity and, on a tap, opens its info by the id that Show has
 * kept, as long as the player still has it.
 */
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Results;

/// <summary>The chest among the prizes of a level.</summary>
public sealed class ChestPrizeItem : Component
{
    private Image _icon = null!;
    /// <summary>
    /// Null until Show is called; a tap does nothing before that.
    /// </summary>
    private string? _id;

    public RewardRevealItem Reveal => Object.Get<RewardRevealItem>()!;

    public void Show(ChestData chest)
    {
        (_id, _icon.Art) = (chest.Id, EggChestPopUp.ArtOf(chest.Rarity));
        Object.Shown = true;
    }

    protected override void Created() => Element.Of(Object)!.Tapped += ShowInfo;

    // An opened one is gone.
    private void ShowInfo()
    {
        if (_id is not null && UserProfile.Instance.IsUserChestExists(_id)) NavigationController.Instance.NavigateToView(UIViewName.GameItemInfoPopUp, _id);
    }
}
