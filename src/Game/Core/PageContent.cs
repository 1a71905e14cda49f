using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>What only the screen needs of the content. Reading it takes no stage, so a program may do it while its window opens.</summary>
public sealed record PageContent(ContentCollections Collections, Views Views)
{
    public static PageContent Read(GameContent content) => new(ContentCollections.Read(content.Root), PageTemplates.Open(content));
}
