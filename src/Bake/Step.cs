namespace Cowbell.Bake;

/// <summary>One kind of content that the build prepares, as jobs that run side by side.</summary>
abstract class Step
{
    /// <summary>The folder below the output that everything of this step goes to.</summary>
    public abstract string Name { get; }

    /// <summary>The source files of the baker that decide how this comes out: a change in one of them makes everything anew.</summary>
    public abstract IReadOnlyList<string> Recipe { get; }

    public abstract IEnumerable<Job> Jobs(string content);

    /// <summary>Joins what the jobs made, an index for example; called when any of it is new.</summary>
    public virtual void Join(string folder) { }
}

/// <summary>Work that depends on nothing but its sources: done anew only when one of them, or the baker, has changed.</summary>
/// <param name="Name">Unique in its step.</param>
/// <param name="Sources">Files below the content folder.</param>
sealed record Job(string Name, IReadOnlyList<string> Sources, Action<Product> Make);

/// <summary>Takes what a job makes: files for the game, and faults for whoever wrote the content.</summary>
sealed class Product(string folder)
{
    private readonly List<string> _files = [];
    private readonly List<(string File, ContentException Fault)> _faults = [];

    public IReadOnlyList<string> Files => _files;
    public IReadOnlyList<(string File, ContentException Fault)> Faults => _faults;

    public void Save(string name, ReadOnlySpan<byte> bytes)
    {
        var file = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file + ".new", bytes);
        File.Move(file + ".new", file, overwrite: true);
        _files.Add(name);
    }

    /// <summary>The build shows it as an error at this place, and goes on.</summary>
    public void Fault(string file, ContentException fault) => _faults.Add((file, fault));
}
