using System.Collections.Concurrent;

namespace Cowbell;

/// <summary>
/// The book of all characters: reads each from the baked content when somebody first asks for it. What it holds never changes,
/// so all stages share one. Whoever is missing or can't be read is replaced by the ghost donkey, and <see cref="Problems"/> says why.
/// </summary>
public sealed class Bestiary(string folder)
{
    private const string Ghost = "GhostDonkey";
    private static readonly Lazy<Bestiary> _common = new(() => new Bestiary(ContentFolder.Baked));

    private readonly ConcurrentDictionary<string, Lazy<Species>> _known = new();
    private readonly ConcurrentQueue<MotionProblem> _problems = new();
    private readonly Lazy<MotionLibrary> _motions = new(() => MotionLibrary.Load(Path.Combine(folder, "written", "motions")));

    /// <summary>That of the game's own content.</summary>
    public static Bestiary Default => _common.Value;

    public MotionLibrary Motions => _motions.Value;

    /// <summary>Every character that was baked.</summary>
    public IEnumerable<string> Names => Directory.EnumerateFiles(Path.Combine(folder, "characters"), "*.body").Select(file => Path.GetFileNameWithoutExtension(file)).Order(StringComparer.Ordinal);

    /// <summary>What was wrong with anything read so far.</summary>
    public IEnumerable<MotionProblem> Problems => Motions.Problems.Concat(_problems);

    public Species this[string name] => _known.GetOrAdd(name, static (name, book) => new Lazy<Species>(() => book.Read(name)), this).Value;

    /// <summary>Takes over a character who has come later than the others.</summary>
    public void Add(string body)
    {
        var name = Path.GetFileNameWithoutExtension(body);
        _known[name] = new Lazy<Species>(() => Read(name, body));
    }

    private Species Read(string name) => Read(name, Path.Combine(folder, "characters", name + ".body"));

    private Species Read(string name, string file)
    {
        try
        {
            using var stream = File.OpenRead(file);
            return new Species(Anatomy.Read(stream), Motions, _problems.Enqueue);
        }
        catch (Exception error) when (error is IOException or InvalidDataException && name != Ghost)
        {
            _problems.Enqueue(new(file, 1, $"the body of \"{name}\"", error.Message));
            return this[Ghost];
        }
    }
}
