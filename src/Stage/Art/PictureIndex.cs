using System.Collections.Concurrent;
using System.IO.Compression;
using SkiaSharp;

namespace Cowbell;

/// <summary>
/// All baked pictures by address; read once and shared by all stages.
/// `cards/Dog-1` is a whole drawing, `places/bazaar-night/sky` one group of a drawing, `places/bazaar-night/sky+far` several as one,
/// `characters/Dog/head` a portrait. For groups of screens `screens/` is left out: `win/stars`. Case doesn't matter.
/// </summary>
public sealed class PictureIndex
{
    private static readonly ConcurrentDictionary<string, Lazy<PictureIndex>> _opened = new();

    private readonly string _folder;
    private readonly ConcurrentDictionary<string, PictureEntry> _entries;
    private readonly ConcurrentDictionary<string, PictureEntry[]> _joined = new(StringComparer.OrdinalIgnoreCase);

    private PictureIndex(string folder)
    {
        _folder = folder;
        _entries = new(File.ReadLines(Path.Combine(folder, "index.txt")).Select(PictureEntry.Parse).Select(entry => KeyValuePair.Create(entry.Address, entry)), StringComparer.OrdinalIgnoreCase);
    }

    /// <summary>The game's own pictures.</summary>
    public static PictureIndex Default => Open(Path.Combine(ContentFolder.Baked, "pictures"));

    public IReadOnlyCollection<PictureEntry> All => [.. _entries.Values];

    public static PictureIndex Open(string folder) => _opened.GetOrAdd(folder, static path => new Lazy<PictureIndex>(() => new PictureIndex(path))).Value;

    /// <summary>Takes over the pictures of a file that has come later than the others, from a folder like this one.</summary>
    public void Add(string folder, string entries)
    {
        foreach (var entry in File.ReadLines(entries).Select(PictureEntry.Parse)) _entries[entry.Address] = entry with { Pack = Path.GetFullPath(Path.Combine(folder, entry.Pack)) };
        _joined.Clear();
    }

    public bool Has(string address) => Find(address).Length > 0;

    /// <summary>The pictures behind an address, back to front; none if one of them is missing.</summary>
    public IReadOnlyList<PictureEntry> this[string address] => Find(address);

    /// <summary>"; did you mean 'win/stars'?": a group of the drawing that was named, the same name elsewhere, or one that is written nearly so.</summary>
    internal string Guess(string address)
    {
        var name = '/' + address[(address.LastIndexOf('/') + 1)..];
        var meant = _entries.Keys.FirstOrDefault(known => known.StartsWith(address + '/', StringComparison.OrdinalIgnoreCase))
            ?? _entries.Keys.FirstOrDefault(known => known.EndsWith(name, StringComparison.OrdinalIgnoreCase));
        return meant is null ? FaultList.Guess(address, _entries.Keys) : $"; did you mean '{meant}'?";
    }

    /// <summary>Whether a picture writes letters, and so carries the whole font with it.</summary>
    public bool HasText(PictureEntry entry)
    {
        // What was fetched later may have been cleared away meanwhile.
        if (!File.Exists(Path.Combine(_folder, entry.Pack))) return false;
        // A picture lists its fonts after this mark, their number first.
        using var data = Unpack(entry);
        var bytes = data is null ? default : data.AsSpan();
        for (int next; (next = bytes.IndexOf("cfpt"u8)) >= 0; bytes = bytes[(next + 8)..])
            if (BitConverter.ToInt32(bytes[(next + 4)..]) != 0)
                return true;
        return false;
    }

    /// <summary>Reads a picture; any thread may do so. Null when the file is damaged.</summary>
    internal SKPicture? Read(PictureEntry entry)
    {
        using var data = Unpack(entry);
        return data is null ? null : SKPicture.Deserialize(data);
    }

    private SKData? Unpack(PictureEntry entry)
    {
        var packed = new byte[entry.Length];
        using (var file = File.OpenHandle(Path.Combine(_folder, entry.Pack)))
            if (RandomAccess.Read(file, packed, entry.Start) < entry.Length)
                return null;
        try
        {
            using var inflate = new DeflateStream(new MemoryStream(packed), CompressionMode.Decompress);
            return SKData.Create(inflate);
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }

    private PictureEntry[] Find(string address)
    {
        if (_entries.TryGetValue(address, out var entry))
            return [entry];
        return _joined.GetOrAdd(address, static (address, entries) =>
        {
            var slash = address.LastIndexOf('/') + 1;
            var groups = address[slash..].Split('+');
            var found = groups.Select(group => entries.GetValueOrDefault(address[..slash] + group)).OfType<PictureEntry>().ToArray();
            return found.Length == groups.Length ? found : [];
        }, _entries);
    }
}
