namespace Cowbell.Workshop.Gallery;

/// <summary>
/// The gallery: lists of scenes, and the one that was chosen in the whole window. Esc leads back, ← and → to the neighbours,
/// F5 builds the scene anew, as saving a file does.
/// </summary>
public sealed class GalleryPage : Component
{
    private readonly List<string> _troubles = [];
    private readonly List<(string Text, Action Open)> _lines = [];
    private ScrollList _scenes = null!;
    private Box _start = null!;
    private Box _trouble = null!;
    private Label _errors = null!;
    private SceneObject? _shown;
    private GalleryEntry? _entry;
    private string _group = "";
    private int _chosen, _told;
    private FileSystemWatcher? _files;
    private volatile bool _saved;

    /// <summary>What went wrong in the scene that is shown.</summary>
    public IReadOnlyList<string> Errors => _troubles;

    /// <summary>The name of the scene that is shown; nothing while the list is.</summary>
    public string Scene => _entry?.Name ?? "";

    /// <summary>True when everything that was drawn so far is there with its pixels.</summary>
    public bool Complete
    {
        get
        {
            using var _ = Stage.Enter();
            return Pictures.Instance.Coming == 0 && Figures.Instance.Coming == 0;
        }
    }

    /// <summary>Shows a scene instead of the list.</summary>
    public void Open(string name)
    {
        using var _ = Stage.Enter();
        var wanted = GalleryScene.Find(name);
        List(wanted.Group);
        _chosen = _lines.FindIndex(line => line.Text == name);
        Open(wanted);
    }

    /// <summary>Builds the scene again, from files as they are now.</summary>
    public void Reload()
    {
        try { Stage.Views.Reload(); }
        catch (ViewException broken)
        {
            // The scene stays as it was until the file is whole again.
            _troubles.Clear();
            Note(broken);
            return;
        }
        if (_entry != null) Open(_entry);
    }

    protected override void Enabled()
    {
        Stage.Failed += Note;
        Stage.Input.Happened += Follow;
        List("");
        _files = Watch();
    }

    protected override void Disabled()
    {
        Stage.Failed -= Note;
        Stage.Input.Happened -= Follow;
        _files?.Dispose();
    }

    protected override void Update()
    {
        if (!_saved) return;
        _saved = false;
        if (Stage.Views.Outdated) Reload();
    }

    protected override void LateUpdate()
    {
        if (_trouble.Object.Shown == _troubles.Count > 0 && _told == _troubles.Count) return;
        _told = _troubles.Count;
        _trouble.Object.Shown = _told > 0;
        _errors.Text = string.Join("\n", _troubles.Take(6));
    }

    // First the groups, then what is in one; a group of one is its scene.
    private void List(string wanted)
    {
        _group = wanted;
        _chosen = 0;
        _lines.Clear();
        foreach (var part in GalleryScene.All.Where(entry => wanted.Length == 0 || entry.Group == wanted).GroupBy(entry => wanted.Length == 0 ? entry.Group : entry.Name))
            _lines.Add(part.Count() == 1 ? (part.First().Name, () => Open(part.First())) : ($"{part.Key}  ({part.Count()})", () => List(part.Key)));
        _scenes.Fill<GalleryRow>(_lines.Count, (row, index) => row.Show(_lines[index].Text, index == _chosen, () => Choose(index, open: true)));
        _scenes.Position = 0;
    }

    private void Choose(int index, bool open = false)
    {
        _chosen = (index + _lines.Count) % _lines.Count;
        if (open) _lines[_chosen].Open();
        if (_chosen >= _lines.Count) return;
        _scenes.Refresh();
        _scenes.Center(_chosen, 0.12);
    }

    private void Open(GalleryEntry wanted)
    {
        Close();
        _entry = wanted;
        _shown = new SceneObject("scene", Stage.Root) { Index = 0 };
        ShowList(false);
        try { wanted.Scene.Build(_shown, wanted.Variant); }
        catch (Exception error) { Note(error); }
    }

    private void Close()
    {
        if (_shown.Alive()) _shown.Destroy();
        (_shown, _entry) = (null, null);
        _troubles.Clear();
        ShowList(true);
    }

    /// <summary>Saving a template shows the change.</summary>
    private FileSystemWatcher Watch()
    {
        var watcher = new FileSystemWatcher(Path.Combine(ContentFolder.Written, "views")) { IncludeSubdirectories = true, EnableRaisingEvents = true };
        watcher.Changed += (_, _) => _saved = true;
        watcher.Renamed += (_, _) => _saved = true;
        return watcher;
    }

    private void ShowList(bool shown)
    {
        _start.Object.Shown = shown;
        Stage.Root.Find("title")!.Shown = shown;
    }

    // A scene that fails stays as far as it came, with its error in front of it.
    private void Note(Exception error)
    {
        _troubles.Add(error is ViewException ? error.Message : $"{error.GetType().Name}: {error.Message}");
        Stage.Log(error.ToString());
    }

    private void Follow(InputEvent happening)
    {
        // Who writes into a field means its caret.
        if (happening.Kind != InputKind.Key || (Stage.Taps.Focus is { Active: true } && happening.Key != Key.Escape)) return;
        var scene = _entry != null;
        switch (happening.Key)
        {
            case Key.Escape when scene: Close(); break;
            case Key.Escape when _group.Length > 0: List(""); break;
            case Key.Escape: Stage.Leave(); break;
            case Key.F5: Reload(); break;
            case Key.Left when scene: Choose(_chosen + 1, open: true); break;
            case Key.Right when scene: Choose(_chosen - 1, open: true); break;
            case Key.Down when !scene: Choose(_chosen + 1); break;
            case Key.Up when !scene: Choose(_chosen - 1); break;
            case Key.Enter when !scene: Choose(_chosen, open: true); break;
        }
    }
}
