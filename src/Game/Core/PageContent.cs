using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>What only the screen needs of the content. Reading it takes no stage, so a program may do it while its window opens.</summary>
public sealed record PageContent(ContentCollections Collections, Views Views)
{
    public static PageContent Read(GameContent content) => Read(content.Root, content.Language, content.GetLabel);

    /// <summary>The same for whoever still waits for the rest: words are asked for when a page is made.</summary>
    public static PageContent Read(string root, Language language, Func<string, string?> getLabel) => new(ContentCollections.Read(root), PageTemplates.Open(root, language, getLabel));
}
