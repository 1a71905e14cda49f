/*
 * Turns the XML of a template, and of the templates it uses, into a Template of numbered nodes,
 * settings and view parts. Read begins with ReadView, which picks the class and the Place for a
 * file; Make builds one node and reaches its children through ReadAll, which leads back to Make or
 * ReadView. Numbers, names, view parts and elements to open gather in fields that are not reset,
 * so a reader serves for one call of Read. Mistakes are mainly collected while reading goes on,
 * and thrown together at the end.
 */
using System.Xml.Linq;

namespace Cowbell;

/// <summary>
/// Reads one template with all that it uses. Templates without a class of their own are taken over as they stand:
/// their `{title}` is what the user writes as `title`, and their names belong to the user's view.
/// </summary>
internal sealed class TemplateReader(ViewSources sources, FaultList faults)
{
    /// <summary>
    /// Entering a file adds one to Place.Depth, so a template that uses itself ends in a fault
    /// instead of recursing without end.
    /// </summary>
    private const int Deepest = 32;

    private readonly List<ViewPart> _views = [];
    private readonly List<(string Part, string File, XAttribute At)> _opened = [];
    private readonly HashSet<string> _names = [];
    private int _count;

    /// <summary>Where something is written: the file, the view that it belongs to, and who uses the file.</summary>
    private sealed record Place(string File, Type? View, ViewFields? Fields, XElement? User = null, Place? UserPlace = null, int Depth = 0);

    public Template Read(string name)
    {
        var root = sources.Find(name) ?? throw new ViewException([$"There is no view '{name}'{FaultList.Guess(name, sources.Names)}"]);
        var node = ReadView(name, root, null, new Place(sources.FileOf(name), null, null));
        // The names are complete only after the whole tree is read, so an element may open one
        // that is written further down.
        foreach (var (part, file, at) in _opened)
            if (!_names.Contains(part)) faults.Add(file, at, $"there is no element '{part}' to open{FaultList.Guess(part, _names)}");
        // Wherever a null node comes back, a fault that is not bearable was added, so Throw leaves
        // before `node!` is used. What is still in the list afterwards is bearable and goes along
        // as what the template is missing.
        faults.Throw();
        return new Template(node!, _count, _views, faults.All);
    }

    private IEnumerable<TemplateNode> ReadAll(IEnumerable<XElement> elements, Place place)
    {
        foreach (var element in elements)
            if (element.Name.LocalName == "Slot")
            {
                // What the user wrote inside comes here, and belongs to him.
                if (place.User == null) continue;
                foreach (var node in ReadAll(place.User.Elements(), place.UserPlace!)) yield return node;
            }
            else if (Read(element, place) is { } node) yield return node;
    }

    private TemplateNode? Read(XElement element, Place place)
    {
        var tag = element.Name.LocalName;
        if (place.Depth > Deepest) throw new ViewException([$"{place.File}: <{tag}> contains itself"]);
        // A template file goes before a class of the same name; the bare class is taken only where
        // there is no file.
        if (sources.Find(tag) is { } root) return ReadView(tag, root, element, place);
        if (sources.TypeOf(tag) is not { } type)
        {
            faults.Add(place.File, element, $"there is no <{tag}>{FaultList.Guess(tag, sources.Tags)}");
            return null;
        }
        // A view without a file of its own is written where it is used, and the names in it are its own.
        var fields = ViewFields.Any(type) ? new ViewFields(type) : null;
        // The children get the new fields, but the place around is passed as the user's, so the
        // element's own name still belongs to the view outside.
        return Make(element, type, null, fields == null ? place : place with { Fields = fields }, place, fields);
    }

    /// <summary>Reads the file of a view for somebody who uses it, or for itself.</summary>
    private TemplateNode? ReadView(string name, XElement root, XElement? user, Place place)
    {
        if (user != null && user.HasElements && !root.Descendants("Slot").Any())
            faults.Add(place.File, user, $"<{name}> has no <Slot/> for what is written in it");
        var file = sources.FileOf(name);
        if (root.Name.LocalName != name)
        {
            // The root is another class than the file name says, so this is a frame: View and
            // Fields of the user are handed on, and names in the frame are bound to the user's
            // class. The user and his place go along to fill `{…}` and Slot.
            var frame = new Place(file, place.View, place.Fields, user, place, place.Depth + 1);
            if (sources.TypeOf(root.Name.LocalName) is { } type) return Make(root, type, user, frame, place);
            faults.Add(file, root, $"there is no <{root.Name}>{FaultList.Guess(root.Name.LocalName, sources.Tags)}");
            return null;
        }
        if (sources.TypeOf(name) is not { } view)
        {
            faults.Add(file, root, $"there is no class {name}");
            return null;
        }
        var fields = new ViewFields(view);
        return Make(root, view, user, new Place(file, view, fields, user, place, place.Depth + 1), place, fields);
    }

    /// <param name="user">The element that uses this one from another file; what it says goes last.</param>
    private TemplateNode Make(XElement element, Type type, XElement? user, Place place, Place userPlace, ViewFields? fields = null)
    {
        var components = ComponentsOf(element, user, type, place);
        // A name that the user writes wins over the one on the root. It is noted where it was
        // written; the root's own name goes to the outer view if this element is a view itself, as
        // it can't be a field of itself.
        var (named, namedIn) = user?.Attribute("name") != null ? (user, userPlace) : (element, fields == null ? place : userPlace);
        var name = named.Attribute("name") is { } written ? Filled(written.Value, written, namedIn)?.Text : null;
        // The number is taken before the children are read, so it is the index of this object in
        // the array that Template.Make fills.
        var node = new TemplateNode(_count++, name ?? element.Name.LocalName, [.. components]);
        _names.Add(node.Name);
        if (name != null) namedIn.Fields?.Add(name, node, namedIn.File, named);
        var part = fields == null ? null : new ViewPart(node.Number, components.IndexOf(type));

        // The order decides who wins, since Write replaces an earlier setting of the same member:
        // first the stylesheet, then the element, then its user.
        Style(node, element, user, components[0], place);
        Write(node, Written.On(element), element, place, part);
        if (user != null)
        {
            // What the frame asks for as `{title}` is put in where it stands there, so the user's
            // `title` must not also be tried as a member of the root.
            var asked = AskedBy(element);
            Write(node, Written.On(user).Where(written => !asked.Contains(written.Name)), user, userPlace, part, asked);
        }

        // The children must be read before Bind, because they add the named elements that Bind
        // looks for. As their parts are also added to _views first, inner views are finished
        // before outer ones.
        node.Children.AddRange(ReadAll(element.Elements(), place));
        if (part == null) return node;
        fields!.Bind(part, place.File, element, faults);
        _views.Add(part);
        return node;
    }

    private List<Type> ComponentsOf(XElement element, XElement? user, Type type, Place place)
    {
        var components = new List<Type>();
        // A component that is no Element needs one beside it: what `is` names, or else a Box. It
        // goes first, and Make styles the node by the component at index 0.
        if (!type.IsSubclassOf(typeof(Element))) components.Add(TypeOf(element.Attribute("is")?.Value ?? "Box"));
        components.Add(type);
        // Components come from `with="A B"` and from attributes such as `A.size`, on the element
        // or its user; one that is there already is not added twice.
        foreach (var attribute in element.Attributes().Concat(user?.Attributes() ?? []))
            foreach (var extra in attribute.Name == "with" ? attribute.Value.Split(' ') : attribute.Name.LocalName.Split('.') is [var before, _] ? [before] : [])
            {
                var wanted = TypeOf(extra);
                if (components.Contains(wanted)) continue;
                components.Add(wanted);
                // Only the element's main class gets a ViewPart, so nothing would fill the fields
                // of an extra component.
                if (ViewFields.Any(wanted)) faults.Add(place.File, attribute, $"{extra} has fields to fill and needs an element of its own: <{extra}>");
            }
        return components;

        Type TypeOf(string name)
        {
            if (sources.TypeOf(name) is { } found) return found;
            // Box stands in so that reading can go on and find more faults; this fault still keeps
            // the template from being made.
            faults.Add(place.File, element, $"there is no component {name}{FaultList.Guess(name, sources.Tags)}");
            return typeof(Box);
        }
    }

    private void Style(TemplateNode node, XElement element, XElement? user, Type type, Place place)
    {
        var tag = type.Name;
        var at = user?.Attribute("style") ?? element.Attribute("style");
        // A style from the user is taken as it is written, while one on the element may be `{…}`
        // and is filled from the user.
        var name = at == null ? null : at.Parent == user ? at.Value : Filled(at.Value, at, place)?.Text;
        if (name != null && !sources.Style.HasStyle(tag, name))
            faults.Add(place.File, at!, $"<{tag}> has no style '{name}'{FaultList.Guess(name, sources.Style.StylesOf(tag))}");
        Write(node, Written.On(sources.Style.StyleOf(tag, name)), element, new Place(sources.Style.File, null, null), null);
    }

    private void Write(TemplateNode node, IEnumerable<Written> all, XElement element, Place place, ViewPart? own, IEnumerable<string>? asked = null)
    {
        foreach (var (name, text, at) in all)
        {
            if (name is "name" or "style" or "is" or "with") continue;
            // A `{…}` that the user left out is skipped, so a value from the style or the class's
            // default stays.
            if (Filled(text, at, place) is not var (value, file, origin)) continue;
            if (Find(node, name) is not var (target, member))
            {
                faults.Add(place.File, at, $"<{element.Name}> has no '{name}'{FaultList.Guess(name, NamesOn(node).Concat(asked ?? []))}");
                continue;
            }
            object? read;
            try { read = sources.Values.Read(member.Type, value, place.View?.Name); }
            catch (MissingException missing)
            {
                faults.Add(file, origin, $"{name}: {missing.Message}", bearable: true);
                read = missing.StandIn;
            }
            catch (FormatException wrong)
            {
                faults.Add(file, origin, $"{name}: {wrong.Message}");
                continue;
            }
            if (read is PartName part) _opened.Add((part.Name, file, origin));
            // Members of a view class may want its fields; those of elements are simply there.
            var late = own != null && target >= 0 && !node.Components[target].Assembly.Equals(typeof(Component).Assembly);
            var settings = late ? own!.Settings : node.Settings;
            // Removing first leaves one setting for a member in this list, and the last one
            // written counts.
            settings.RemoveAll(earlier => earlier.Target == target && earlier.Member == member);
            settings.Add(new Setting(target, member, read));
        }
    }

    /// <summary>Puts in what the user of a frame wrote, and says where he did; null where he left it out.</summary>
    private static (string Text, string File, XAttribute At)? Filled(string text, XAttribute at, Place place)
    {
        // Only a text that is wholly in braces is filled; `a {b}` stays as it is. If the user
        // himself wrote `{…}`, the search goes on outwards, and the place returned is where the
        // final text stands, so that faults point there.
        if (!text.StartsWith('{') || !text.EndsWith('}')) return (text, place.File, at);
        return place.User?.Attribute(text[1..^1]) is { } written ? Filled(written.Value, written, place.UserPlace!) : null;
    }

    /// <summary>What a frame wants to be told: every `{name}` in it.</summary>
    private static HashSet<string> AskedBy(XElement frame) =>
        [.. from attribute in frame.DescendantsAndSelf().Attributes() where attribute.Value is ['{', .., '}'] select attribute.Value[1..^1]];

    private static (int, Member)? Find(TemplateNode node, string name)
    {
        // `A.size` looks only at component A. A plain name goes to the first component that has
        // it, and to the object itself, as −1, only if none does.
        if (name.Split('.') is [var type, var rest])
        {
            var index = Array.FindIndex(node.Components, component => component.Name == type);
            return index >= 0 && Member.Find(node.Components[index], Member.Written(rest)) is { } found ? (index, found) : null;
        }
        for (var i = 0; i < node.Components.Length; i++)
            if (Member.Find(node.Components[i], name) is { } found) return (i, found);
        return _objectMembers.TryGetValue(name, out var own) ? (-1, Member.Find(typeof(SceneObject), own)!) : null;
    }

    /// <summary>
    /// Names on the right must be found by Member on SceneObject, because Find uses the result
    /// without a check.
    /// </summary>
    private static readonly Dictionary<string, string> _objectMembers = new()
    {
        ["visible"] = "shown", ["opacity"] = "opacity", ["rotate"] = "angle", ["scale"] = "scale",
    };

    private static IEnumerable<string> NamesOn(TemplateNode node) =>
        node.Components.SelectMany(Member.NamesOf).Concat(_objectMembers.Keys).Concat(["name", "style", "size"]);
}
