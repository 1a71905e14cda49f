namespace Cowbell.Game.Pages.Shop;

/// <summary>The grocer.</summary>
internal sealed class SuppliesDoor : Door
{
    public override int ViewName => UIViewName.SupplyPage;
}
