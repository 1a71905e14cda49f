using System.Globalization;

namespace Cowbell;

/// <summary>Everything that the game can load, found by its address or by a label that names several things at once.</summary>
public sealed class ContentCatalog
{
    private static readonly Lazy<ContentCatalog> _own = new(() => new ContentCatalog(ContentFolder.Baked));

    private readonly Dictionary<string, List<ContentLocation>> _locations = [];

    /// <summary>Reads the list that the build wrote into a content folder.</summary>
    public ContentCatalog(string folder)
    {
        Folder = folder;
        foreach (var line in File.ReadLines(Path.Combine(folder, "catalog.txt")))
        {
            var parts = line.Split('\t');
            var location = new ContentLocation(parts[0], "installed", TypeOf(parts[0]), long.Parse(parts[1], CultureInfo.InvariantCulture));
            foreach (var key in parts[2].Split(' ', StringSplitOptions.RemoveEmptyEntries).Append(AddressOf(parts[0])))
            {
                if (!_locations.TryGetValue(key, out var known))
                    _locations.Add(key, known = []);
                known.Add(location);
            }
        }
    }

    /// <summary>The game's own.</summary>
    public static ContentCatalog Own => _own.Value;

    public string Folder { get; }

    /// <summary>All addresses and labels.</summary>
    public IReadOnlyCollection<string> Keys => _locations.Keys;

    /// <summary>What an address or label stands for, of one type or of any; empty where it stands for nothing.</summary>
    public IReadOnlyList<ContentLocation> Locate(string key, Type? type = null) =>
        !_locations.TryGetValue(key, out var found) ? [] : type is null ? found : found.FindAll(location => location.ResourceType == type);

    /// <summary>Reads a text by its address, such as `texts/static`.</summary>
    public async Task<string> ReadText(string address)
    {
        var location = Locate(address, typeof(string)) is [var only] ? only : throw new FileNotFoundException($"Expected a text at '{address}', found none in {Folder}.");
        return await Outside.Run(() => File.ReadAllTextAsync(Path.Combine(Folder, location.InternalId)));
    }

    // `written/texts/static.csv` is known as `texts/static`, `pictures/cards/Dog-1.pack` as `cards/Dog-1`.
    private static string AddressOf(string file)
    {
        var start = file.IndexOf('/', StringComparison.Ordinal) + 1;
        var end = file.LastIndexOf('.');
        return file.StartsWith("written/", StringComparison.Ordinal) || file.StartsWith("pictures/", StringComparison.Ordinal) ? file[start..end] : file[..end];
    }

    private static Type TypeOf(string file) =>
        file.StartsWith("pictures/", StringComparison.Ordinal) ? typeof(Sprite)
        : file.StartsWith("sound/", StringComparison.Ordinal) ? typeof(Sound)
        : file.StartsWith("written/views/", StringComparison.Ordinal) ? typeof(ObjectTemplate)
        : file.StartsWith("written/", StringComparison.Ordinal) ? typeof(string)
        : typeof(Stream);
}
