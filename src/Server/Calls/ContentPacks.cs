/*
 * Serves files from a folder in parts, listed under labels by its catalog. A game first asks for
 * the files of a label, then fetches each by name and start position until it has the whole size.
 */
namespace Cowbell.Server.Calls;

/// <summary>Content for games that are older than this server. They ask by label, and get nothing else.</summary>
internal sealed class ContentPacks
{
    /// <summary>A longer part would hold up the player's other calls.</summary>
    private const int LongestPart = 48 * 1024;

    private readonly string _folder;
    private readonly ILookup<string, ContentFile> _files;

    private ContentPacks(string folder)
    {
        _folder = folder;
        // Tabs part the columns: the first is the file's name, the third its labels, separated by
        // spaces. A file with two labels is entered twice.
        _files = (from line in File.ReadLines(Path.Combine(folder, "catalog.txt"))
                  let parts = line.Split('\t')
                  from label in parts[2].Split(' ', StringSplitOptions.RemoveEmptyEntries)
                  select (label, ContentFile.Of(folder, parts[0]))).ToLookup(entry => entry.label, entry => entry.Item2);
    }

    public static void AddTo(CallTable calls)
    {
        if (calls.Packs is not { } folder) return;
        // The catalog is read at the first request and then kept, so later changes to it go
        // unnoticed.
        var packs = new Lazy<ContentPacks>(() => new ContentPacks(folder));
        calls.Read(RemoteCalls.GetContentPack, (_, request) => new ContentPackResponse { Files = [.. packs.Value._files[request.Label ?? ""]] });
        calls.Read(RemoteCalls.GetContentPart, (_, request) => packs.Value.Read(request));
    }

    private ContentPartResponse Read(ContentPartRequest request)
    {
        // Only names that the catalog lists under this label reach the path below.
        var file = _files[request.Label ?? ""].FirstOrDefault(file => file.Name == request.File) ?? throw Refusal.Field("File", "one of the label's", request.File);
        if (request.Start < 0 || request.Start > file.Size) throw Refusal.Field("Start", $"0 to {file.Size}", request.Start);
        using var stream = File.OpenRead(Path.Combine(_folder, file.Name));
        stream.Position = request.Start;
        // Of 100,000 bytes, a start at 98,304 brings the last 1,696; a start at the very end
        // brings an empty part.
        var part = new byte[Math.Min(LongestPart, file.Size - request.Start)];
        stream.ReadExactly(part);
        return new ContentPartResponse { Bytes = part };
    }
}
