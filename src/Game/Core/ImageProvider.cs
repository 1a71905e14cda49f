using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Core;

/// <summary>
/// Fetches pictures that the server names by URL. Each is downloaded once: it stays in memory until <see cref="ClearLocalCachedImages"/>,
/// and on the disk for the next run. A failure is an answer with a clear picture, never an exception.
/// </summary>
public sealed class ImageProvider(string folder, HttpClient http)
{
    private const int Found = 200, Failed = 400, MostBytes = 16 << 20;

    private readonly Dictionary<string, Texture> _textures = [];
    private readonly Dictionary<string, Task<Texture>> _coming = [];
    private readonly Texture _empty = Texture.Empty();

    public static ImageProvider Instance => Current.Get<ImageProvider>();

    /// <summary>How long a download may stand still.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(5);

    public async Task<Response<Sprite>> GetSprite(string path, CancellationToken ct, bool skipCache = false)
    {
        var response = await GetTexture(path, ct, skipCache);
        var sprite = response.Result!.ToSprite();
        return response.IsSuccessful ? Response<Sprite>.Success(sprite, Found) : Response<Sprite>.Error(sprite, response.ErrorMessage, Failed);
    }

    /// <param name="skipCache">Downloads in any case, and keeps nothing.</param>
    public async Task<Response<Texture>> GetTexture(string path, CancellationToken ct, bool skipCache = false)
    {
        try
        {
            return Response<Texture>.Success(await (skipCache ? Download(path, null) : Take(path)).WaitAsync(ct), Found);
        }
        catch (Exception error)
        {
            return Response<Texture>.Error(_empty, error.Message, Failed);
        }
    }

    /// <summary>Forgets the pictures in memory; those on the disk stay.</summary>
    public void ClearLocalCachedImages() => _textures.Clear();

    /// <summary>What a URL's picture is known by: the URL without its scheme.</summary>
    public static string ValidateImagePath(string url)
    {
        var colon = url.IndexOf(':', StringComparison.Ordinal);
        return (colon < 0 ? url : url[Math.Min(colon + 3, url.Length)..]).Replace('?', '_').Replace('*', '_');
    }

    // Who asks while a picture is on its way waits for the same one.
    private Task<Texture> Take(string path)
    {
        var key = ValidateImagePath(path);
        if (_textures.TryGetValue(key, out var known))
            return Task.FromResult(known);
        return _coming.TryGetValue(key, out var coming) ? coming : _coming[key] = Fetch(path, key);
    }

    private async Task<Texture> Fetch(string path, string key)
    {
        try
        {
            var file = FileOf(key);
            return _textures[key] = await Outside.Run(() => Read(file)) ?? await Download(path, file);
        }
        finally
        {
            _coming.Remove(key);
        }
    }

    private async Task<Texture> Download(string path, string? file)
    {
        try
        {
            return await Outside.Run(async () =>
            {
                var bytes = await Receive(path);
                var texture = Texture.Decode(bytes) ?? throw new InvalidDataException("Texture is null");
                if (file is not null)
                    Save(file, bytes);
                return texture;
            });
        }
        catch (Exception error)
        {
            LogManager.LogError($"Download Texture Failed: {path} | {error.Message}");
            throw;
        }
    }

    private async Task<byte[]> Receive(string path)
    {
        if (!Uri.TryCreate(path, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
            throw new InvalidDataException($"Expected the address of a picture in the net, found '{path}'");
        using var patience = new CancellationTokenSource(Patience);
        try
        {
            using var answer = await http.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, patience.Token);
            answer.EnsureSuccessStatusCode();
            await using var stream = await answer.Content.ReadAsStreamAsync(patience.Token);
            using var received = new MemoryStream();
            var buffer = new byte[64 << 10];
            while (await stream.ReadAsync(buffer, patience.Token) is > 0 and var count)
            {
                received.Write(buffer, 0, count);
                if (received.Length > MostBytes)
                    throw new InvalidDataException($"Expected a picture of at most {MostBytes} bytes");
                patience.CancelAfter(Patience);
            }
            return received.ToArray();
        }
        catch (OperationCanceledException) when (patience.IsCancellationRequested)
        {
            throw new TimeoutException("No Progress Change");
        }
    }

    // A URL is somebody else's text, so nothing of it is in the file's name.
    private string FileOf(string key) => Path.Combine(folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key))));

    private static async Task<Texture?> Read(string file)
    {
        if (!File.Exists(file))
            return null;
        var texture = Texture.Decode(await File.ReadAllBytesAsync(file));
        if (texture is null)
            File.Delete(file);
        return texture;
    }

    // Moved into place when it is whole, so nobody ever reads half of it. Without it the picture is downloaded again next time.
    private static void Save(string file, byte[] bytes)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            var whole = $"{file}.{Guid.NewGuid():N}";
            File.WriteAllBytes(whole, bytes);
            File.Move(whole, file, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogManager.LogWarning($"The picture can't be kept in {file}: {error.Message}");
        }
    }
}
