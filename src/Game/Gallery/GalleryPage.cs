namespace Cowbell.Game.Gallery;

/// <summary>
/// The gallery: a list of scenes, and the one that was chosen in the whole window. Esc leads back, ← and → to the neighbours,
/// F5 builds the scene anew, as saving a file does.
/// </summary>
public sealed class GalleryPage : Component
{
    private readonly List<string> errors = [];
    private ScrollList _scenes = null!;
    private Box _start = null!;
    private Box _trouble = null!;
    private Label _errors = null!;
    private SceneObject? shown;
    private int chosen;

    /// <summary>What went wrong in the scene that is shown.</summary>
    public IReadOnlyList<string> Errors => errors;

    /// <summary>The name of the scene that is shown; nothing while the list is.</summary>
    public string Scene => shown.Alive() ? GalleryScene.All[chosen].Name : "";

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
        var index = GalleryScene.All.ToList().FindIndex(entry => entry.Name == name);
        if (index < 0) throw new ArgumentException($"The gallery has no scene '{name}'. Near it: {string.Join(", ", Near(name))}");
        Open(index);
    }

    /// <summary>Builds the scene again, from files as they are now.</summary>
    public void Reload()
    {
        try { Stage.Views.Reload(); }
        catch (ViewException broken)
        {
            // The scene stays as it was until the file is whole again.
            errors.Clear();
            Note(broken);
            return;
        }
        if (shown.Alive()) Open(chosen);
    }

    protected override void Enabled()
    {
        Stage.Failed += Note;
        Stage.Input.Happened += Follow;
        _scenes.Fill<GalleryRow>(GalleryScene.All.Count, (row, index) => row.Show(GalleryScene.All[index].Name, index == chosen, () => Open(index)));
        Watch().Go();
    }

    /// <summary>Saving a template shows the change.</summary>
    private async Task Watch()
    {
        while (true)
        {
            await Clock.Real.Delay(0.4, Showing);
            if (Stage.Views.Outdated) Reload();
        }
    }

    protected override void Disabled()
    {
        Stage.Failed -= Note;
        Stage.Input.Happened -= Follow;
    }

    protected override void LateUpdate()
    {
        _trouble.Object.Shown = errors.Count > 0;
        _errors.Text = string.Join("\n", errors.Take(6));
    }

    private static IEnumerable<string> Near(string name)
    {
        var near = GalleryScene.All.Select(entry => entry.Name).Where(known => known.Contains(name.Split('/')[0], StringComparison.OrdinalIgnoreCase)).ToArray();
        return near.Length > 0 ? near : GalleryScene.All.Select(entry => entry.Group).Distinct();
    }

    private void Open(int index)
    {
        Close();
        chosen = index;
        var (scene, variant) = GalleryScene.All[index];
        shown = new SceneObject("scene", Stage.Root) { Index = 0 };
        _start.Object.Shown = false;
        try { scene.Build(shown, variant); }
        catch (Exception error) { Note(error); }
    }

    private void Close()
    {
        if (shown.Alive()) shown.Destroy();
        errors.Clear();
        _start.Object.Shown = true;
        _scenes.Refresh();
    }

    // A scene that fails stays as far as it came, with its error in front of it.
    private void Note(Exception error)
    {
        errors.Add(error is ViewException ? error.Message : $"{error.GetType().Name}: {error.Message}");
        Stage.Log(error.ToString());
    }

    private void Follow(InputEvent happening)
    {
        // Who writes into a field means its caret.
        if (happening.Kind != InputKind.Key || (Stage.Taps.Focus is { Active: true } && happening.Key != Key.Escape)) return;
        var count = GalleryScene.All.Count;
        if (shown.Alive())
            switch (happening.Key)
            {
                case Key.Escape: Close(); break;
                case Key.Left: Open((chosen + 1) % count); break;
                case Key.Right: Open((chosen + count - 1) % count); break;
                case Key.F5: Reload(); break;
            }
        else
            switch (happening.Key)
            {
                case Key.Escape: Stage.Leave(); break;
                case Key.Down: Choose((chosen + 1) % count); break;
                case Key.Up: Choose((chosen + count - 1) % count); break;
                case Key.Enter: Open(chosen); break;
            }
    }

    private void Choose(int index)
    {
        chosen = index;
        _scenes.Refresh();
        _scenes.Center(index, 0.12);
    }
}
