using Cowbell.Rules.Content;
using Cowbell.Rules.Core;

namespace Cowbell.Game.Core;

/// <summary>The templates of all pages, with the game's classes and texts.</summary>
public static class PageTemplates
{
    /// <summary>What `check` asks: that each page can be made from its template.</summary>
    public static IReadOnlyList<ContentCheck> Checks { get; } = [new("pages can be made", Faults)];

    public static Views Open(GameContent content) =>
        new(Path.Combine(content.Root, "views"), content.Language.GetMetadata().Name, key => content.StaticTable.GetValueOrDefault(key), typeof(PageTemplates).Assembly);

    private static IEnumerable<ContentFault> Faults(GameContent content)
    {
        IReadOnlyList<string> faults;
        try { faults = Open(content).Check(); }
        catch (ViewException wrong) { faults = wrong.Faults; }
        return faults.Select(fault => fault.Split(": ", 2)).Select(fault => new ContentFault($"views/{fault[0]}", null, "template", "a page that can be made", fault[^1]));
    }
}
