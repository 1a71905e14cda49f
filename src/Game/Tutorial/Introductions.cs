using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Tutorial;

/// <summary>What is explained once, to whoever sees a page for the first time.</summary>
public static class Introductions
{
    /// <summary>The house's keeper says a line.</summary>
    /// <inheritdoc cref="TellOnce(int, UIView, Func{CancellationToken, Task})"/>
    public static Task TellOnce(int id, UIView page, string speaker, string words, bool onRight = false) =>
        TellOnce(id, page, showing => DialogController.Instance.TellAsync(speaker, words, showing, onRight));

    /// <param name="id">One of <see cref="TutorialType"/>. Whoever leaves before the end hears it again.</param>
    public static async Task TellOnce(int id, UIView page, Func<CancellationToken, Task> tell)
    {
        if (UserProfile.Instance.IsTutorialViewed(id)) return;
        var showing = page.Showing;
        await Frames.Until(() => page.IsFullyVisible, showing);
        await tell(showing);
        TutorialController.Instance.SetViewed(id);
    }
}
