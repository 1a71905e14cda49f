using Cowbell.Desktop;

namespace Cowbell.Journeys.Tests;

public sealed class WandererTests
{
    // `wander` does the same for longer.
    [Fact]
    public void Whoever_taps_about_wildly_finds_home_again()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-wander-");
        using (var wanderer = new Wanderer(folder.FullName, seed: 1)) Assert.Null(wanderer.Walk(250));
        folder.Delete(recursive: true);
    }
}
