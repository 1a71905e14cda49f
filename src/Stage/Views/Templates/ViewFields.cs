using System.Reflection;
using System.Xml.Linq;

namespace Cowbell;

/// <summary>The named elements of one view, and the fields of its class that they belong to.</summary>
internal sealed class ViewFields(Type view)
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private readonly List<Named> _elements = [];

    private readonly record struct Named(string Name, int Place, TemplateNode Node, string File, XElement At);

    /// <summary>Whether a class has fields that a template must fill.</summary>
    public static bool Any(Type view) => FieldsOf(view).Exists(field => !IsOptional(field));

    /// <summary>Notes an element; "_slots.3" is the fourth of `_slots`.</summary>
    public void Add(string written, TemplateNode node, string file, XElement at)
    {
        var dot = written.LastIndexOf('.');
        if (dot > 0 && int.TryParse(written[(dot + 1)..], out var place)) _elements.Add(new Named(written[..dot], place, node, file, at));
        else _elements.Add(new Named(written, _elements.Count, node, file, at));
    }

    /// <summary>Brings fields and elements together, and tells what is left over on either side.</summary>
    public void Bind(ViewPart part, string file, XElement at, FaultList faults)
    {
        var fields = FieldsOf(view);
        foreach (var field in fields)
        {
            var several = ViewPart.ItemOf(field.FieldType);
            var wanted = several ?? field.FieldType;
            var found = _elements.Where(element => element.Name == NameOf(field)).OrderBy(element => element.Place).ToList();
            if (found.Count == 0)
            {
                if (!IsOptional(field))
                    faults.Add(file, at, $"{view.Name}.{NameOf(field)} finds no <{wanted.Name} name=\"{NameOf(field)}\">{FaultList.Guess(NameOf(field), _elements.Select(element => element.Name))}");
                continue;
            }
            if (found.Count > 1 && several == null) faults.Add(found[1].File, found[1].At, $"'{NameOf(field)}' is there twice, and {view.Name} has one field for it");
            foreach (var element in found)
                if (wanted != typeof(SceneObject) && !element.Node.Components.Any(wanted.IsAssignableFrom))
                    faults.Add(element.File, element.At, $"{view.Name}.{NameOf(field)} is a {wanted.Name}, but here is a <{element.At.Name}>");
            part.Bind(field, [.. found.Select(element => element.Node.Number)]);
        }
        foreach (var element in _elements)
            if (element.Name.StartsWith('_') && !fields.Exists(field => NameOf(field) == element.Name))
                faults.Add(element.File, element.At, $"{view.Name} has no field '{element.Name}'{FaultList.Guess(element.Name, fields.Select(NameOf))}");
    }

    /// <summary>
    /// All fields `_name` and properties `Name` that may hold an element, those of base classes too: reflection gives private ones
    /// only class by class. Fields named otherwise are the code's own.
    /// </summary>
    private static List<FieldInfo> FieldsOf(Type view)
    {
        var fields = new List<FieldInfo>();
        for (var level = view; level != null && level != typeof(Component) && level.Assembly != typeof(Component).Assembly; level = level.BaseType)
            fields.AddRange(level.GetFields(Own).Where(field => !field.IsInitOnly && HoldsPart(field.FieldType) && field.Name[0] is ('_' or '<')));
        return fields;
    }

    /// <summary>The compiler keeps a property `Name` in a field `&lt;Name&gt;…`.</summary>
    private static string NameOf(FieldInfo field) => field.Name[0] == '<' ? field.Name[1..field.Name.IndexOf('>')] : field.Name;

    private static bool HoldsPart(Type type)
    {
        type = ViewPart.ItemOf(type) ?? type;
        return type == typeof(SceneObject) || type.IsSubclassOf(typeof(Component));
    }

    private static bool IsOptional(FieldInfo field) => new NullabilityInfoContext().Create(field).ReadState == NullabilityState.Nullable;
}
