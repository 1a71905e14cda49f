/*
 * Opens the page templates under the content's `views` folder and checks them against the rest of
 * the content. `Open` builds the `Views` that make pages, and `Faults` uses the same route to test
 * them. Only when that finds nothing does it read the XML again for missing titles and unknown
 * currencies. `Nameless` stands apart, since it starts from the doors in code.
 */
using System.Xml.Linq;
using Cowbell.Game.App.Hud;
using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>The templates of all pages, with the game's classes and texts.</summary>
public static class PageTemplates
{
    /// <summary>What `check` asks: that each page can be made from its template, that the strip above it knows its title and what to count, and that whoever is led there reads its name.</summary>
    public static IReadOnlyList<ContentCheck> Checks { get; } = [new("pages can be made", Faults), new("doors have a name", Nameless)];

    public static Views Open(GameContent content) => Open(content.Root, content.Language, content.GetLabel);

    public static Views Open(string root, Language language, Func<string, string?> getLabel) =>
        new(Path.Combine(root, "views"), language.GetMetadata().Name, getLabel, typeof(PageTemplates).Assembly);

    /// <summary>
    /// Without a title attribute the key comes from the root element: `ShopPage` needs
    /// `ShopPage_Title`. Skipped are pages unknown to `UICollection`, those with the strip
    /// inactive, and those whose key is empty or `OwnTitle`.
    /// </summary>
    private static IEnumerable<ContentFault> Untitled(GameContent content) =>
        from file in Directory.EnumerateFiles(Path.Combine(content.Root, "views"), "*Page.xml", SearchOption.AllDirectories)
        let page = XDocument.Load(file).Root!
        let key = (string?)page.Attribute("HudData.TitleKey") ?? $"{page.Name}_Title"
        where new UICollection().UIViews.Any(view => view.Name == page.Name.LocalName) && (string?)page.Attribute("HudData.IsActive") != "false" && key is not ("" or HudData.OwnTitle) && content.LacksText(key)
        select new ContentFault(Path.GetRelativePath(content.Root, file), null, "title", $"a text {key}", content.FindMisplaced(key));

    /// <summary>
    /// A door's name may come from either source, so it is a fault only when both the texts and the
    /// labels lack the key.
    /// </summary>
    private static IEnumerable<ContentFault> Nameless(GameContent content) =>
        from door in Door.All
        let key = door.GetTitleKey(new UICollection())
        where content.LacksText(key) && content.GetLabel(key) is null
        select new ContentFault("code", null, door.GetType().Name, $"a text {key}", null);

    /// <summary>
    /// The attribute is a space-separated list, and each unknown entry gives its own fault; a
    /// template without it gives none.
    /// </summary>
    private static IEnumerable<ContentFault> Uncounted(GameContent content) =>
        from file in Directory.EnumerateFiles(Path.Combine(content.Root, "views"), "*.xml", SearchOption.AllDirectories)
        from item in ((string?)XDocument.Load(file).Root!.Attribute("HudData.BankItems"))?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? []
        where !content.Catalogue.BankDef.Currencies.ContainsKey(item)
        select new ContentFault(Path.GetRelativePath(content.Root, file), null, "HudData.BankItems", "a currency", item);

    private static IEnumerable<ContentFault> Faults(GameContent content)
    {
        IReadOnlyList<string> faults;
        // Faults arrive either as a returned list or inside a `ViewException`; both are reported
        // alike.
        try { faults = Open(content).Check(); }
        catch (ViewException wrong) { faults = wrong.Faults; }
        // Text before the first ": " is taken as the file, the rest as what was found: "A.xml: x:
        // y" gives `views/A.xml` and "x: y". Without a separator the whole text serves as both.
        return faults.Count == 0 ? Untitled(content).Concat(Uncounted(content)) : faults.Select(fault => fault.Split(": ", 2)).Select(fault => new ContentFault($"views/{fault[0]}", null, "template", "a page that can be made", fault[^1]));
    }
}
