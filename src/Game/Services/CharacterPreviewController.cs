/*
 * Loads the content pack for two preview characters on demand and reports its progress through
 * State, the byte counts and Changed. RequestPreview takes over the current definition and starts
 * a download if the state is Idle; from there it goes through Calculating, and Downloading if
 * bytes are missing, to Ready or Failed. A changed definition cancels the running download and
 * goes back to Idle. Until the first request, updates of the definition are ignored.
 */
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Services;

/// <summary>
/// Fetches the two guests who show at home what is coming: animals that aren't out yet. Their pack is left out when the game starts,
/// and comes when somebody first wants to see them.
/// </summary>
public sealed class CharacterPreviewController : SceneSingleton<CharacterPreviewController>
{
    /// <summary>
    /// Compared as a whole, by value: a difference in any of the four makes it another set and
    /// voids the download.
    /// </summary>
    private (bool IsEnabled, string Label, string Left, string Right) _configuration;
    private CancellationTokenSource? _downloadCancellation;
    private bool _hasRequested;

    public enum DownloadState { Idle = 0, Calculating = 1, Downloading = 2, Ready = 3, Failed = 4 }

    /// <summary>Told after every change that can be seen.</summary>
    public event Action? Changed;

    public DownloadState State { get; private set; }

    /// <summary>Raised with every other set of guests.</summary>
    public int ConfigurationVersion { get; private set; }

    public long DownloadedBytes { get; private set; }
    public long TotalBytes { get; private set; }

    /// <summary>
    /// Stays 0 while the size is unknown and also when nothing was missing, so completion is to be
    /// read from State. 25 of 100 bytes give 0.25.
    /// </summary>
    public float Progress => TotalBytes < 1 ? 0 : Math.Clamp(DownloadedBytes / (float)TotalBytes, 0, 1);
    public bool IsEnabled => _configuration.IsEnabled;
    public string LeftPrefabAddress => _configuration.Left;
    public string RightPrefabAddress => _configuration.Right;
    public string? LeftCharacterId { get; private set; }
    public string? RightCharacterId { get; private set; }

    /// <summary>Somebody wants to see them.</summary>
    public void RequestPreview()
    {
        _hasRequested = true;
        ApplyDefinition();
        // A failed download isn't started again by another request; that takes Retry, or a new
        // configuration, which sets Idle.
        if (IsEnabled && State == DownloadState.Idle) StartDownload();
    }

    public void Retry()
    {
        if (IsEnabled && State == DownloadState.Failed) StartDownload();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<StorageObjectUpdated>(CharacterPreviewDefinition.Instance.ObjectName, _ =>
        {
            if (_hasRequested) RequestPreview();
        });
    }

    protected override void Destroyed() => _downloadCancellation = _downloadCancellation.CancelLastLoad();

    private void ApplyDefinition()
    {
        var definition = CharacterPreviewDefinition.Instance;
        var wanted = (definition.IsEnabled, definition.PackLabel, definition.LeftPrefabAddress, definition.RightPrefabAddress);
        // The character IDs are compared apart from the configuration: if only they differ,
        // Changed is told, but the download goes on and the version stays.
        var areOthers = (LeftCharacterId, RightCharacterId) != (definition.LeftCharacterId, definition.RightCharacterId);
        (LeftCharacterId, RightCharacterId) = (definition.LeftCharacterId, definition.RightCharacterId);
        if (wanted != _configuration)
        {
            _configuration = wanted;
            _downloadCancellation = _downloadCancellation.CancelLastLoad();
            ConfigurationVersion++;
            (State, DownloadedBytes, TotalBytes) = (DownloadState.Idle, 0, 0);
        }
        else if (!areOthers) return;
        Changed?.Invoke();
    }

    private void StartDownload()
    {
        _downloadCancellation.CancelLastLoad();
        // Linked to Lifetime, so the download also ends with this object.
        _downloadCancellation = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        (DownloadedBytes, TotalBytes) = (0, 0);
        Enter(DownloadState.Calculating);
        // Each download keeps its own token, by which it can tell that it was cancelled even after
        // a newer one has begun.
        DownloadAsync(_downloadCancellation.Token).Go();
    }

    private async Task DownloadAsync(CancellationToken token)
    {
        try
        {
            if (string.IsNullOrWhiteSpace(_configuration.Label)) throw new InvalidOperationException("Home character preview pack label is empty.");
            var pack = await ContentPack.Find(_configuration.Label, token);
            if (pack.IsEmpty) throw new InvalidOperationException("Home character preview pack has no prefab locations.");
            // With 0 bytes missing the Downloading state is skipped and the pack is opened at
            // once.
            TotalBytes = pack.MissingSize;
            if (TotalBytes > 0)
            {
                Enter(DownloadState.Downloading);
                await pack.Download(bytes =>
                {
                    // The callback's number replaces the last one; it is not added to it.
                    DownloadedBytes = bytes;
                    Changed?.Invoke();
                }, token);
            }
            // Opened before Ready is told, so that listeners to Changed find the pack open.
            pack.Open();
            // Errors after a cancellation pass the filter below by, so an abandoned download can't
            // put Failed over the state of its successor.
            Enter(DownloadState.Ready);
        }
        catch (Exception error) when (!token.IsCancellationRequested)
        {
            LogManager.LogError($"The guests at home didn't come: {error.Message}");
            Enter(DownloadState.Failed);
        }
    }

    private void Enter(DownloadState state)
    {
        State = state;
        Changed?.Invoke();
    }
}
