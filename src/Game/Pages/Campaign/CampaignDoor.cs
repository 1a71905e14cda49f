namespace Cowbell.Game.Pages.Campaign;

/// <summary>The gate at which the tale begins.</summary>
internal sealed class CampaignDoor : Door
{
    public override int ViewName => UIViewName.CampaignPage;
}
