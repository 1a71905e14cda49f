/*
 * Runs the page template checks over the content in the source tree and expects no faults; joining
 * them puts each into the failure message.
 */
using System.Runtime.CompilerServices;
using Cowbell.Game.Core;
using Cowbell.Rules.Content;

namespace Cowbell.Game.Tests.Core;

public sealed class PageTemplateTests
{
    [Fact]
    public void Every_page_can_be_made_from_its_template() =>
        Assert.Equal("", string.Join("\n", GameContent.Read(Content()).Check(PageTemplates.Checks)));

    /// <summary>
    /// The compiler fills in the path of this source file. Four steps up lead past Core, Game and
    /// tests to the root, where content lies.
    /// </summary>
    private static string Content([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../../content"));
}
