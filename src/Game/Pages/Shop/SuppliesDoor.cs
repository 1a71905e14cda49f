using Cowbell.Game.Services.Orbs;

namespace Cowbell.Game.Pages.Shop;

/// <summary>The butcher, who sells everything else too.</summary>
internal sealed class SuppliesDoor : Door
{
    public override int ViewName => UIViewName.SupplyPage;

    public override string GetTitleKey(UICollection views) => "Supply_Title";

    /// <summary>How many orbs the player's fragments open.</summary>
    public override Badge Badge => Badge.ToTake(OrbNavigationUtility.GetOpenableSupplyOrbCount());
}
