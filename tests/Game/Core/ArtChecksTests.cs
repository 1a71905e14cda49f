using Cowbell.Game.Core;
using Cowbell.Rules.Content;

namespace Cowbell.Game.Tests.Core;

public sealed class ArtChecksTests
{
    [Fact]
    public void The_drawings_of_the_game_have_no_faults() =>
        Assert.Empty(new GameContent(ContentFolder.Written).Check(ArtChecks.All));
}
