namespace Cowbell.Game.Core;

/// <summary>Brings the game's content up to date before its pages need it: all but animals that are not out yet, and previews, which come when somebody asks for them.</summary>
public static class StartupAddressableDownloader
{
    private const string FutureCharacters = "FutureCharacters";

    /// <param name="previewLabel">The label of content that is left for later; none for an empty one.</param>
    /// <param name="progress">Told of the bytes that are there, and of all.</param>
    public static async Task DownloadAsync(ContentDelivery delivery, string? previewLabel, Action<long, long> progress, CancellationToken token)
    {
        string[] excluded = string.IsNullOrWhiteSpace(previewLabel) ? [FutureCharacters] : [FutureCharacters, previewLabel];
        var left = delivery.Catalogs.SelectMany(catalog => excluded.SelectMany(label => catalog.Locate(label))).Select(IdOf).ToHashSet();
        var wanted = delivery.Catalogs.SelectMany(catalog => catalog.Keys.SelectMany(key => catalog.Locate(key)))
            .Where(location => left.Add(IdOf(location))).ToList();
        if (wanted.Count == 0)
        {
            progress(0, 0);
            return;
        }
        var total = await Finish(delivery.GetDownloadSize(wanted), token);
        progress(0, total);
        if (total < 1) return;
        await Finish(delivery.Download(wanted), token);
        progress(total, total);
    }

    /// <summary>One piece of content, whichever catalogue lists it.</summary>
    private static string IdOf(ContentLocation location) => $"{location.InternalId}|{location.ProviderId}|{location.ResourceType.FullName}";

    /// <summary>Waits for one step of a delivery.</summary>
    internal static async Task<T> Finish<T>(AssetHandle<T> handle, CancellationToken token)
    {
        try
        {
            await Frames.Until(() => handle.IsDone, token);
            return handle.Status == AssetStatus.Succeeded ? handle.Result! : throw handle.Error!;
        }
        finally
        {
            handle.Release();
        }
    }
}
