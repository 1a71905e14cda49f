namespace Cowbell;

/// <summary>
/// Tells which content is on this device and which is not. The game is installed whole, so newer catalogues never come and
/// nothing is fetched; what somebody has lost or deleted is an error that names the file.
/// </summary>
public sealed class ContentDelivery(params IReadOnlyList<ContentCatalog> catalogs)
{
    public IReadOnlyList<ContentCatalog> Catalogs { get; } = catalogs;

    /// <summary>How many bytes of these are missing.</summary>
    public AssetHandle<long> GetDownloadSize(IEnumerable<ContentLocation> locations) => Start(() => locations.Where(IsMissing).Sum(location => location.Size));

    /// <summary>Brings what is missing; the result is how many bytes came.</summary>
    public AssetHandle<long> Download(IEnumerable<ContentLocation> locations) => Start(() =>
        locations.FirstOrDefault(IsMissing) is { } lost ? throw new FileNotFoundException($"Expected '{lost.InternalId}' in the installed game, found no such file; install it anew.") : 0L);

    private bool IsMissing(ContentLocation location) => !Catalogs.Any(catalog => File.Exists(Path.Combine(catalog.Folder, location.InternalId)));

    private static AssetHandle<T> Start<T>(Func<T> answer)
    {
        var load = new AssetLoad<T>(null, _ => { });
        var handle = new AssetHandle<T>(load);
        load.Run(() => Task.FromResult(answer())).Go();
        return handle;
    }
}
