/*
 * Sends a wanderer with a fixed seed on 250 steps, with and without lessons, and expects Walk to
 * return null; with lessons, the server's books must show no wrong payment either.
 */
using Cowbell.Desktop;
using Cowbell.Workshop;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

public sealed class WandererTests
{
    // `wander` does the same for longer, `wander moments` from each step of the lessons on.
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_taps_about_wildly_finds_home_again(bool learns)
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-wander-");
        // Closed at the end of this block, before the books are opened from the same folder.
        using (var wanderer = new Wanderer(folder.FullName, seed: 1, learns))
        {
            Assert.Null(wanderer.Walk(250));
            if (learns) Assert.True(wanderer.Learnt > 1);
        }
        if (learns)
        {
            using var books = new GiftBooks(ConnectedGame.ServerOf(folder.FullName), ContentFolder.Written);
            Assert.Empty(books.FindWrongPayments());
        }
        folder.Delete(recursive: true);
    }
}
