using Cowbell.Desktop.Commands;

namespace Cowbell.Tests;

public sealed class ContentTests
{
    /// <summary>Whoever adds a page, a card or a refusal and forgets its words or its drawing reads here what is missing.</summary>
    [Fact]
    public void Nothing_is_forgotten() => Assert.Equal("", string.Join("\n", Check.Find(ContentFolder.Written)));
}
