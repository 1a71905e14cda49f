using Cowbell.Game.App;

namespace Cowbell.Journeys.Tests;

/// <summary>The player's road from the first start on, by what he taps and sees.</summary>
public sealed class RoadTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-road-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void The_first_start_leads_home()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => NavigationController.Instance.CurrentViewName == UIViewName.HomePage);
    }
}
