namespace Cowbell;

/// <summary>
/// Keeps the pixels of all characters on a stage: painted on other threads for the size in which they are shown, shared by all figures
/// of one kind, gone with the last of these.
/// </summary>
public sealed class Figures : SceneSingleton<Figures>
{
    // Neighbouring sizes share their pixels; a little too many do no harm.
    private const float Step = 1.15f;

    private readonly Dictionary<(Species, int, int), Entry> _entries = [];
    private readonly HashSet<string> _reported = [];
    private readonly Workshop<BodyAtlas> _workshop = new();

    /// <summary>The characters that figures find by name.</summary>
    public Bestiary Book { get; set; } = Bestiary.Default;

    /// <summary>How many are still being painted.</summary>
    public int Coming => _workshop.Coming;

    /// <summary>Waits until everybody who was drawn can be seen, so that a scene can appear complete.</summary>
    public ValueTask Ready(CancellationToken token) => Frames.Until(() => Coming == 0, token);

    /// <summary>One kind of animal in one <see cref="Coat"/> at one density, and how many show it.</summary>
    internal sealed class Entry(Species species, int size, int coat)
    {
        public Species Species => species;
        public int Size => size;
        public int Coat => coat;
        public float Density => MathF.Pow(Step, size);
        public BodyAtlas? Atlas { get; set; }
        public int Users { get; set; }
    }

    internal static int SizeFor(float density) => (int)MathF.Ceiling(MathF.Log(Math.Max(density, 0.05f)) / MathF.Log(Step) - 0.01f);

    /// <summary>The animal of a name, or the ghost in its place. What is wrong with it or with a motion goes to the log, once.</summary>
    internal Species Find(string name)
    {
        var species = Book[name];
        foreach (var problem in Book.Problems) Report(problem.ToString());
        return species;
    }

    internal void Report(string problem)
    {
        if (_reported.Add(problem)) Stage.Log(problem);
    }

    internal Entry Take(Species species, int size, int coat)
    {
        if (!_entries.TryGetValue((species, size, coat), out var entry)) _entries[(species, size, coat)] = entry = new Entry(species, size, coat);
        if (entry.Users++ == 0) Paint(entry);
        return entry;
    }

    internal void Return(Entry entry)
    {
        if (--entry.Users > 0 || Dead) return;
        _entries.Remove((entry.Species, entry.Size, entry.Coat));
        entry.Atlas?.Dispose();
    }

    protected override void Update()
    {
        while (_workshop.Deliver(Stage)) { }
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _workshop.Close();
        foreach (var entry in _entries.Values) entry.Atlas?.Dispose();
        _entries.Clear();
    }

    // Without a graphics card's memory nobody waits for a frame, so the figure is there at once.
    private void Paint(Entry entry) =>
        _workshop.Order(() => BodyAtlas.Paint(entry.Species.Anatomy, entry.Density, Coat.Of(entry.Coat)), atlas => Receive(entry, atlas), atOnce: Stage.Graphics is null);

    private void Receive(Entry entry, BodyAtlas atlas)
    {
        if (entry.Users == 0)
        {
            atlas.Dispose();
            return;
        }
        if (Stage.Graphics is { } graphics) atlas.Upload(graphics);
        entry.Atlas = atlas;
    }
}
