using Cowbell.Server.Trials;

namespace Cowbell.Tests;

/// <summary>Live matches between players whose lines are cut, who leave, fall silent, and say what makes no sense.</summary>
public sealed class LiveBattleTests
{
    [Fact]
    public async Task MatchesEndAlikeForBothWhateverHappens()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        var result = await new LiveTrial(folder.FullName, TestServer.FindContent(), players: 8, trouble: 0.05, nonsense: 2, thought: TimeSpan.Zero, pace: 20).Run(12);
        folder.Delete(recursive: true);
        Assert.Empty(result.Faults);
        Assert.Equal(0, result.Apart);
        Assert.InRange(result.Ended, 6, 12);
        Assert.True(result is { Cuts: > 0, Nonsense: > 0 });
    }
}
