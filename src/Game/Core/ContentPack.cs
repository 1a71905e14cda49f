/*
 * Compares the server's files for a label with what is on the device, fetches the rest and hands
 * it to the game. Find asks for the list, and Take can narrow it to a new pack. Download fetches
 * in parts whatever neither the installed game nor the player's folder has, and Open registers the
 * files by extension. Open only passes paths on, so Download has to finish first.
 */
using System.Security.Cryptography;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.Net;

namespace Cowbell.Game.Core;

/// <summary>Content that the server has under one label. What of it the installed game lacks is fetched, and kept in the player's folder.</summary>
public sealed class ContentPack
{
    private readonly string _label;
    private readonly IReadOnlyList<ContentFile> _files;
    /// <summary>
    /// Both are worked out at first use and then stay: after a download this pack still reports the
    /// same MissingSize, while a new one compares again.
    /// </summary>
    private readonly Lazy<IReadOnlyList<ContentFile>> _fetched, _missing;

    private ContentPack(string label, IReadOnlyList<ContentFile> files)
    {
        (_label, _files) = (label, files);
        _fetched = new(() => [.. files.Where(static file => !IsIn(ContentFolder.Baked, file))]);
        _missing = new(() => [.. _fetched.Value.Where(static file => !IsIn(Folder, file))]);
    }

    public bool IsEmpty => _files.Count == 0;

    public IEnumerable<string> Names => _files.Select(static file => file.Name);

    /// <summary>What has to be fetched, in bytes.</summary>
    public long MissingSize => _missing.Value.Sum(static file => file.Size);

    private static string Folder => Path.Combine(Preferences.Instance.Folder, "packs");

    public static async Task<ContentPack> Find(string label, CancellationToken token)
    {
        var pack = await Ask(RemoteCalls.GetContentPack, new ContentPackRequest(label), token);
        // Names become paths below Folder, so a single bad one rejects the whole pack before
        // anything is written.
        if (pack.Files.Find(static file => !new AssetReference<string>(file.Name).RuntimeKeyIsValid()) is { } wrong) throw new InvalidDataException($"{label}: '{wrong.Name}' is no place for content.");
        return new ContentPack(label, pack.Files);
    }

    /// <summary>Those of its files that somebody wants.</summary>
    public ContentPack Take(Func<string, bool> isWanted) => new(_label, [.. _files.Where(file => isWanted(file.Name))]);

    /// <param name="progress">Told how many bytes are there.</param>
    public async Task Download(Action<long> progress, CancellationToken token)
    {
        var done = 0L;
        foreach (var file in _missing.Value)
        {
            using var content = new MemoryStream();
            // The bytes held so far are the next offset: with parts of 100, a file of 250 is asked
            // for at 0, 100 and 200. An empty part ends the loop early, and the hash then rejects
            // the short file.
            while (content.Length < file.Size)
            {
                var part = await Ask(RemoteCalls.GetContentPart, new ContentPartRequest(_label, file.Name, content.Length), token);
                if (part.Bytes.Length == 0) break;
                content.Write(part.Bytes);
                progress(done + content.Length);
            }
            // ToHexString writes capitals and the comparison is exact, so the server's hash needs
            // them too. Files kept before a failure stay.
            if (Convert.ToHexString(SHA256.HashData(content.ToArray())) != file.Hash) throw new InvalidDataException($"{file.Name} came damaged.");
            Keep(Path.Combine(Folder, file.Name), content.ToArray());
            done += file.Size;
        }
    }

    /// <summary>From now on the game finds all of it.</summary>
    public void Open()
    {
        // Goes through _fetched, not _missing, because files kept by an earlier download must be
        // registered as well.
        foreach (var path in _fetched.Value.Select(static file => Path.Combine(Folder, file.Name)))
            switch (Path.GetExtension(path))
            {
                case ".xml": Stage.Current.Views.Add(path); break;
                case ".entries": PictureIndex.Default.Add(Path.Combine(Folder, "pictures"), path); break;
                case ".body": Bestiary.Default.Add(path); break;
                case ".json": CardMotions.Default.Add(path); break;
            }
    }

    private static async Task<TReply> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request, CancellationToken token) where TRequest : RequestDTO
    {
        var response = await NetworkCaller.Invoke(() => call.Ask(request), CallType.NonForceRetry, token);
        // Checked before the result, so that a cancelled call ends as cancelled and not as an
        // IOException.
        token.ThrowIfCancellationRequested();
        return response.Result ?? throw new IOException($"{call.Name}: {response.ErrorMessage}");
    }

    private static bool IsIn(string folder, ContentFile file) => File.Exists(Path.Combine(folder, file.Name)) && ContentFile.Of(folder, file.Name) == file;

    private static void Keep(string path, byte[] content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // A new file takes its place whole.
        File.WriteAllBytes(path + ".tmp", content);
        File.Move(path + ".tmp", path, overwrite: true);
    }
}
