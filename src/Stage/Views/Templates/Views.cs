using System.Reflection;

namespace Cowbell;

/// <summary>All pages and controls that are described in templates: makes them by class or name.</summary>
/// <param name="locale">The code of the language that the texts are in.</param>
public sealed class Views(string folder, string locale, Func<string, string?> texts, params IReadOnlyList<Assembly> assemblies)
{
    private readonly Dictionary<string, Template> _templates = [];
    private readonly List<string> _folders = [folder];
    private IReadOnlyList<Assembly> _assemblies = assemblies;
    private ViewSources _sources = new([folder], assemblies, locale, texts);
    private DateTime _saved = LastSaved([folder]);

    /// <summary>Whether the language runs from the left to the right, and counts with its own digits.</summary>
    public bool ReadsFromLeft { get; } = locale != "fa";

    public Stylesheet Style => _sources.Style;

    /// <summary>Makes a view below an object. `setUp` is called when its fields stand and everybody is created, before it is switched on.</summary>
    public T Make<T>(SceneObject parent, Action<T>? setUp = null) where T : Component
    {
        var thing = Template(_sources.TagOf(typeof(T))).Make();
        var view = thing.Get<T>()!;
        Enliven(thing, parent, setUp == null ? null : () => setUp(view));
        return view;
    }

    /// <summary>The same for whoever knows only the name.</summary>
    public SceneObject Make(string name, SceneObject parent, Action<SceneObject>? setUp = null)
    {
        var thing = Template(name).Make();
        Enliven(thing, parent, setUp == null ? null : () => setUp(thing));
        return thing;
    }

    /// <summary>Whether there is a view of this name.</summary>
    public bool Has(string name) => _sources.Names.Contains(name);

    /// <summary>The words of a label; null where nobody wrote them.</summary>
    public string? FindText(string key) => texts(key);

    /// <summary>Takes over a template that has come later than the others.</summary>
    public void Add(string file)
    {
        _sources.Add(file);
        _templates.Clear();
    }

    /// <summary>Takes in the templates of another program, and the classes that they name.</summary>
    public void Add(string more, Assembly code)
    {
        _folders.Add(more);
        _assemblies = [.. _assemblies, code];
        Reload();
    }

    /// <summary>Reads every template and tells all that is wrong, each with file, line and column.</summary>
    public IReadOnlyList<string> Check()
    {
        var faults = new List<string>();
        foreach (var name in _sources.Names)
        {
            if (_sources.IsFrame(name)) continue;
            try { faults.AddRange(Template(name).Missing); }
            catch (ViewException wrong) { faults.AddRange(wrong.Faults); }
        }
        return [.. faults.Distinct()];
    }

    /// <summary>Whether somebody saved a template or the stylesheet since they were read.</summary>
    public bool Outdated => LastSaved(_folders) != _saved;

    /// <summary>Reads all files anew; what lives already stays as it is. When they are broken, everything stays.</summary>
    public void Reload()
    {
        _saved = LastSaved(_folders);
        _sources = new ViewSources(_folders, _assemblies, locale, texts);
        _templates.Clear();
    }

    /// <summary>A view that is in no scene, to look at.</summary>
    internal SceneObject MakeApart(string name) => Template(name).Make();

    private static DateTime LastSaved(IEnumerable<string> folders) =>
        folders.SelectMany(static folder => new DirectoryInfo(folder).EnumerateFiles("*.xml", SearchOption.AllDirectories)).Max(static file => file.LastWriteTimeUtc);

    private static void Enliven(SceneObject thing, SceneObject parent, Action? setUp)
    {
        var shown = thing.Shown;
        thing.Shown = false;
        thing.Parent = parent;
        setUp?.Invoke();
        thing.Shown = shown;
    }

    private Template Template(string name)
    {
        if (_templates.TryGetValue(name, out var known)) return known;
        var template = _templates[name] = new TemplateReader(_sources, new FaultList()).Read(name);
        foreach (var missing in template.Missing) Stage.Playing?.Log(missing);
        return template;
    }
}
