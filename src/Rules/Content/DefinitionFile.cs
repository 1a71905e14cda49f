/*
 * Lays one JSON file over a definition object that already exists and notes what can't be read as
 * faults; Read fills both Faults and IsRead, so it must run before either is asked.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Content;

/// <summary>One file with a definition, and what is wrong in it.</summary>
internal sealed class DefinitionFile(string name, DefinitionObject definition)
{
    private readonly List<ContentFault> _faults = [];

    public string Name => name;
    public DefinitionObject Definition => definition;
    public IReadOnlyList<ContentFault> Faults => _faults;

    /// <summary>Whether there was anything to read; single members may be missing.</summary>
    public bool IsRead { get; private set; }

    public void Read(string root)
    {
        var path = Path.Combine(root, name);
        if (!File.Exists(path))
        {
            _faults.Add(new ContentFault(name, null, "file", "a definition", "no such file"));
            return;
        }

        // Each call makes its own serializer, so neither the stricter handling nor the handler
        // below reaches the shared settings while other files are read in parallel.
        var serializer = JsonSerializer.Create(Serialization.Settings);
        serializer.MissingMemberHandling = MissingMemberHandling.Error;
        serializer.Error += (_, args) =>
        {
            // An error is told once for each record around it; the innermost knows best.
            if (args.CurrentObject != args.ErrorContext.OriginalObject) return;
            // Marking the error as handled below lets reading go on, so IsRead can be true
            // although faults were noted.
            _faults.Add(new ContentFault(name, definition.Key, args.ErrorContext.Path, "a member that can be read", args.ErrorContext.Error.Message));
            args.ErrorContext.Handled = true;
        };
        try
        {
            var text = File.ReadAllText(path);
            using var reader = new JsonTextReader(new StringReader(text));
            // Loaded whole before Populate, so that broken JSON or a doubled member throws before
            // the definition is touched.
            var json = JObject.Load(reader, new JsonLoadSettings { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error });
            using var members = json.CreateReader();
            serializer.Populate(members, definition);
            definition.Version = Fingerprint.VersionOf(text);
            IsRead = true;
        }
        catch (JsonReaderException error)
        {
            _faults.Add(new ContentFault(name, null, "file", "JSON", error.Message));
        }
    }
}
