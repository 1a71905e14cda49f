/*
 * Gives the profile page as the view that this door stands for.
 */
namespace Cowbell.Game.Pages.Profile;

/// <summary>The player himself.</summary>
internal sealed class ProfileDoor : Door
{
    public override int ViewName => UIViewName.ProfilePage;
}
