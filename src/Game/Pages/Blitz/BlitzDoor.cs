/*
 * Ties the tournaments to a door: its badge and its answer about items are asked of
 * BlitzRewardController at each read, its unlock level of BlitzDefinition.
 */
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>The cart that is always in a hurry.</summary>
internal sealed class BlitzDoor : Door
{
    public override int ViewName => UIViewName.BlitzHomePage;

    public override int UnlockLevel => BlitzDefinition.Instance.UnlockLevel;

    public override Badge Badge => Badge.ToTake(BlitzRewardController.Instance.GetClaimableCount());

    public override string Picture => "places/home-street/building-blitz";

    public override bool Gives(string item) => BlitzRewardController.Instance.Gives(item);
}
