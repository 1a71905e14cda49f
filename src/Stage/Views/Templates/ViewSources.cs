using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Cowbell;

/// <summary>What templates are made of: their files, the classes that they name, the stylesheet, and readers for all values.</summary>
internal sealed class ViewSources
{
    private const string StyleFile = "style.xml";

    private readonly Dictionary<string, string> _files = [];
    private readonly Dictionary<string, XElement> _read = [];
    private readonly Dictionary<string, Type> _types = [];
    private readonly Dictionary<Type, string> _tags;
    private readonly string _folder, _locale;

    /// <param name="folders">The first one has the stylesheet.</param>
    public ViewSources(IReadOnlyList<string> folders, IEnumerable<Assembly> assemblies, string locale, Func<string, string?> texts)
    {
        (_folder, _locale) = (folders[0], locale);
        foreach (var file in folders.SelectMany(static folder => Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories)).Select(path => Path.GetRelativePath(_folder, path)).Order(StringComparer.Ordinal))
            if (Path.GetFileName(file) != StyleFile && !_files.TryAdd(Path.GetFileNameWithoutExtension(file), file))
                throw new ViewException([$"{file}: expected a name of its own, found {_files[Path.GetFileNameWithoutExtension(file)]} too"]);
        foreach (var alike in assemblies.Prepend(typeof(Component).Assembly).Distinct().SelectMany(assembly => assembly.GetTypes())
                     .Where(type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && !type.ContainsGenericParameters && !type.IsNested).GroupBy(type => type.Name))
        {
            var isAlone = alike.Count() == 1;
            foreach (var type in alike) _types.Add(isAlone ? type.Name : $"{type.Namespace?.Split('.')[^1]}.{type.Name}", type);
        }
        _tags = _types.ToDictionary(entry => entry.Value, entry => entry.Key);

        var faults = new FaultList();
        Style = Stylesheet.Read(_folder, StyleFile, locale, texts, faults);
        faults.Throw();
        Values = new ValueReader(Style, locale, texts);
    }

    public Stylesheet Style { get; }

    public ValueReader Values { get; }

    /// <summary>All templates by name.</summary>
    public IEnumerable<string> Names => _files.Keys;

    /// <summary>Everything that can stand as an element.</summary>
    public IEnumerable<string> Tags => _files.Keys.Concat(_types.Keys).Distinct();

    public Type? TypeOf(string name) => _types.GetValueOrDefault(name);

    /// <summary>How templates call a class: by its name, or where several share it, with the last part of the namespace before it.</summary>
    public string TagOf(Type type) => _tags.GetValueOrDefault(type, type.Name);

    /// <summary>Where it lies in the folder of all templates.</summary>
    public string FileOf(string name) => _files[name];

    public void Add(string path)
    {
        var name = Path.GetFileNameWithoutExtension(path);
        _files[name] = Path.GetFullPath(path);
        _read.Remove(name);
    }

    /// <summary>Whether it lacks what its user writes, and can be read only there.</summary>
    public bool IsFrame(string name)
    {
        try { return Find(name)!.DescendantsAndSelf().Any(part => part.Name == "Slot" || part.Attributes().Any(attribute => attribute.Value.StartsWith('{'))); }
        catch (ViewException) { return false; }
    }

    public XElement? Find(string name)
    {
        if (_read.TryGetValue(name, out var known)) return known;
        return _files.TryGetValue(name, out var file) ? _read[name] = Load(_folder, file, _locale) : null;
    }

    /// <summary>Reads a template or the stylesheet, as it stands for one language.</summary>
    internal static XElement Load(string folder, string file, string locale)
    {
        try { return LanguageData.Choose(XDocument.Load(Path.Combine(folder, file), LoadOptions.SetLineInfo).Root!, locale); }
        catch (XmlException broken) { throw new ViewException([$"{file}({broken.LineNumber},{broken.LinePosition}): {broken.Message}"]); }
    }
}
