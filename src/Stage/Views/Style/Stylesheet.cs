/*
 * Turns one XML file into the tables that controls take their look from. Read goes through the top
 * parts in the order written and hands each to a SheetReader, which sorts them by tag: tones,
 * motions, languages and looks are built at once by Fill, while whatever else there is stays XML
 * until StyleOf is asked for it. HueOf finds only the tones stored by then, so a tone has to stand
 * above what asks for it during the reading. Duplicates, unknown members and malformed values go
 * to the fault list, and the reading goes on.
 */
using System.Xml.Linq;

namespace Cowbell;

/// <summary>The look of all controls in one file: tones, looks, motions, and what each kind of element is like unless it says otherwise.</summary>
public sealed class Stylesheet
{
    /// <summary>
    /// A new shape needs its tag here and a constructor without parameters, since ShapeOf creates
    /// it through Activator.
    /// </summary>
    private static readonly Dictionary<string, Type> _shapes = new()
    {
        ["Box"] = typeof(BoxShape), ["Oval"] = typeof(OvalShape), ["Star"] = typeof(StarShape), ["Plate"] = typeof(PlateShape), ["Path"] = typeof(PathShape),
    };

    /// <summary>
    /// The style is "" for the usual one of a tag. Elements are kept as written, so their
    /// attributes aren't checked while the sheet is read.
    /// </summary>
    private readonly Dictionary<(string Tag, string Style), XElement> _styles = [];

    public Dictionary<string, Tone> Tones { get; } = [];

    public Dictionary<string, Skin> Looks { get; } = [];

    public Dictionary<string, Entrance> Entrances { get; } = [];

    /// <summary>The languages that need more than their words.</summary>
    public Dictionary<string, LanguageData> Languages { get; } = [];

    internal string File { get; private init; } = "";

    internal static Stylesheet Read(string folder, string file, string locale, Func<string, string?> texts, FaultList faults)
    {
        var sheet = new Stylesheet { File = file };
        var reader = new SheetReader(sheet, new ValueReader(sheet, locale, texts), faults);
        foreach (var part in ViewSources.Load(folder, file, locale).Elements()) reader.Read(part);
        return sheet;
    }

    /// <summary>A colour by the name of its tone, or of a part of it: `leaf`, `leaf.light`.</summary>
    public Hue HueOf(string name)
    {
        // `leaf` gives the base of the tone, `leaf.light` the part named by the second word.
        // Either way the colour is fixed and doesn't follow the tone that a look is drawn in.
        var words = name.Split('.');
        var tone = ValueReader.Known(Tones, words[0], "colour");
        return new Hue(words.Length == 1 ? tone.Base : tone[(TonePart)ValueReader.EnumOf(typeof(TonePart), words[1])]);
    }

    /// <summary>What is written for a kind of element; a named style replaces the usual one.</summary>
    internal IEnumerable<XAttribute> StyleOf(string tag, string? name) =>
        _styles.TryGetValue((tag, name ?? ""), out var style) ? style.Attributes().Where(attribute => attribute.Name != "style") : [];

    internal bool HasStyle(string tag, string name) => _styles.ContainsKey((tag, name));

    internal IEnumerable<string> StylesOf(string tag) => from key in _styles.Keys where key.Tag == tag select key.Style;

    private sealed class SheetReader(Stylesheet sheet, ValueReader values, FaultList faults)
    {
        private readonly HashSet<(string, string)> _read = [];

        public void Read(XElement part)
        {
            // With neither attribute the name is "", which makes the part the usual style of its
            // tag.
            var called = part.Attribute("name") ?? part.Attribute("style");
            var (kind, name) = (part.Name.LocalName, called?.Value ?? "");
            // The second would silently change whoever means the first.
            if (!_read.Add((kind, name))) faults.Add(sheet.File, part, $"<{kind}{(called is null ? "" : $" {called}")}> is there twice");
            // A duplicate is stored all the same and takes the place of the earlier one.
            switch (kind)
            {
                case "Tone": sheet.Tones[name] = Fill(new Tone(), part); break;
                case "Motion": sheet.Entrances[name] = Fill(new Entrance(), part); break;
                case "Language": sheet.Languages[name] = Fill(new LanguageData(), part); break;
                case "Look":
                    var look = Fill(new Skin(), part);
                    if (look.Tone is null) faults.Add(sheet.File, part, $"the look '{name}' names no tone");
                    // Inherited shapes come first and Skin.Draw keeps the order, so a look's own
                    // shapes lie on top. This must be done before anybody asks for Heeds or Reach,
                    // because Skin keeps their first answers.
                    look.Shapes = [.. look.Like?.Shapes ?? [], .. part.Elements().Select(ShapeOf).OfType<Shape>()];
                    sheet.Looks[name] = look;
                    break;
                default: sheet._styles[(kind, name)] = part; break;
            }
        }

        private Shape? ShapeOf(XElement part)
        {
            if (_shapes.TryGetValue(part.Name.LocalName, out var type)) return Fill((Shape)Activator.CreateInstance(type)!, part);
            faults.Add(sheet.File, part, $"there is no shape <{part.Name}>{FaultList.Guess(part.Name.LocalName, _shapes.Keys)}");
            return null;
        }

        private T Fill<T>(T thing, XElement part) where T : notnull
        {
            // Attributes are set in the order written. That matters for a look: setting Like
            // copies tones, sink and ink, so one of these written before it is overwritten, and
            // one written after it stays.
            foreach (var (name, value, at) in Written.On(part))
            {
                if (Member.Find(thing.GetType(), name) is not { } member)
                {
                    faults.Add(sheet.File, at, $"<{part.Name}> has no '{name}'{FaultList.Guess(name, Member.NamesOf(thing.GetType()))}");
                    continue;
                }
                // A malformed value costs only its own attribute. Exceptions of another type
                // aren't caught here and end the reading.
                try { member.Set(thing, values.Read(member.Type, value, null)); }
                catch (FormatException wrong) { faults.Add(sheet.File, at, $"{name}: {wrong.Message}"); }
            }
            return thing;
        }
    }
}

/// <summary>What an element says of itself; `size` stands for width and height.</summary>
internal readonly record struct Written(string Name, string Value, XAttribute At)
{
    public static IEnumerable<Written> On(XElement element) => On(element.Attributes());

    public static IEnumerable<Written> On(IEnumerable<XAttribute> attributes)
    {
        foreach (var attribute in attributes)
        {
            var name = attribute.Name.LocalName;
            if (name != "size") { yield return new Written(name, attribute.Value, attribute); continue; }
            // "40 20" gives width 40 and height 20; "40" has one part, which is both first and
            // last, so both are 40. Both carry the same attribute, so a fault in either points at
            // it.
            var sides = attribute.Value.Split(' ');
            yield return new Written("width", sides[0], attribute);
            yield return new Written("height", sides[^1], attribute);
        }
    }
}
