namespace Cowbell;

/// <summary>All motions and manners, read once. A file that can't be read is named in <see cref="Problems"/> and the others go on.</summary>
public sealed class MotionLibrary
{
    public const string Rest = "Idle";

    private const string Stances = "stances.json";

    private readonly List<MotionProblem> _problems = [];
    private readonly Dictionary<string, MotionScript> _scripts = [];
    private readonly Dictionary<string, Manner> _manners;

    /// <summary>Takes the files of `content/motions`: their names and texts.</summary>
    public MotionLibrary(IEnumerable<(string File, string Text)> files)
    {
        _manners = new() { [""] = Manner.Plain };
        foreach (var (file, text) in files)
        {
            try
            {
                if (Path.GetFileName(file) == Stances) _manners = Manner.ReadAll(file, text);
                else if (MotionScript.Read(file, text) is var script) _scripts.Add(script.Name, script);
            }
            catch (MotionException error) { _problems.Add(error.Problem); }
        }
        foreach (var script in _scripts.Values.Where(static script => script.Like != null).ToArray())
        {
            if (_scripts.TryGetValue(script.Like!, out var other) && other.Like is null) _scripts[script.Name] = script.On(other);
            else _problems.Add(new(script.File, 1, "\"like\" to name a motion that is like no other", $"\"{script.Like}\""));
        }
        foreach (var script in _scripts.Values)
            if (script.Next is { } next && !_scripts.ContainsKey(next)) _problems.Add(new(script.File, 1, "\"next\" to name a motion", $"\"{next}\""));
        foreach (var (character, manner) in _manners)
            foreach (var own in manner.Motions.Where(own => !_scripts.ContainsKey(own))) _problems.Add(new(Stances, 1, $"\"{character}\" to change a motion that there is", $"\"{own}\""));
        // Where even the plainest motion is missing, everybody stands still instead of failing.
        _scripts.TryAdd(Rest, new MotionScript { Name = Rest, File = "", Duration = 1, Loop = 0 });
    }

    /// <summary>What was wrong with the files.</summary>
    public IReadOnlyList<MotionProblem> Problems => _problems;

    public IEnumerable<string> Names => _scripts.Keys.Order(StringComparer.Ordinal);

    public static MotionLibrary Load(string folder) =>
        new(Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal).Select(file => (file, File.ReadAllText(file))));

    internal Manner MannerOf(string character) => _manners.TryGetValue(character, out var own) ? own : _manners[""];

    /// <summary>All motions as one character does them.</summary>
    internal Dictionary<string, Motion> MotionsFor(string character, Action<MotionProblem>? doubt) =>
        _scripts.Values.ToDictionary(script => script.Name, script => new Motion(script, MannerOf(character), doubt));
}
