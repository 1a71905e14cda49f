namespace Cowbell.Game.Pages.Shop;

/// <summary>What is sold for rubies, and the rubies.</summary>
internal sealed class OffersDoor : Door
{
    public override int ViewName => UIViewName.OffersPage;
}
