using System.Xml.Linq;

namespace Cowbell;

/// <summary>
/// What a language changes in the look of the pages. Words of another length need another size; where that isn't enough, an element says
/// `en.font="36"` beside its `font`, and so for every other attribute.
/// </summary>
public sealed class LanguageData
{
    public string Name { get; init; } = "";

    /// <summary>Units that every text is larger, or smaller.</summary>
    public float FontSizeOffset { get; init; }

    /// <summary>Leaves in a file what is written for one language.</summary>
    internal static XElement Choose(XElement root, string locale)
    {
        foreach (var attribute in root.DescendantsAndSelf().Attributes().Where(IsOfLanguage).ToList())
        {
            var (of, name) = (attribute.Name.LocalName[..2], attribute.Name.LocalName[3..]);
            if (of == locale) attribute.Parent!.SetAttributeValue(name, attribute.Value);
            attribute.Remove();
        }
        return root;
    }

    // Names of components begin with a capital letter.
    private static bool IsOfLanguage(XAttribute attribute) =>
        attribute.Name.LocalName is [>= 'a' and <= 'z', >= 'a' and <= 'z', '.', _, ..];
}
