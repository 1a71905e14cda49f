using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Tutorial;

/// <summary>What is explained once, to whoever sees a page for the first time.</summary>
public static class Introductions
{
    /// <param name="id">One of <see cref="TutorialType"/>. Whoever leaves before the end hears it again.</param>
    public static async Task TellOnce(int id, UIView page, Func<CancellationToken, Task> tell)
    {
        if (UserProfile.Instance.IsTutorialViewed(id)) return;
        var showing = page.Showing;
        await Frames.Until(() => page.IsFullyVisible, showing);
        await tell(showing);
        Note(id);
    }

    /// <summary>He has heard it, and won't again.</summary>
    public static void Note(int id)
    {
        UserProfile.Instance.SetViewedTutorial(id);
        Orders.Tell(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(id), CallType.NonForceRetry, Orders.Instance.Player).Go();
    }
}
