/*
 * Shows how far a guest's download is, then loads his template and displays him. SetData is called
 * again whenever the controller reports a change: it drops what belongs to another address or
 * configuration, redraws through Refresh and starts LoadAsync once the download is Ready.
 * LoadAsync and Release share the handle, the instance and the two flags, so a new load may begin
 * only after Release or when none has run. A failed download is tried again by the controller, a
 * failed load by the slot.
 */
using System.Globalization;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Home;

/// <summary>The place of a guest at home. It says how far he is on his way; once he is there, a tap leads to his page.</summary>
public sealed class CharacterPreviewSlot : Component
{
    private const double ReadingTime = 2;
    private const double Megabyte = 1_048_576;

    private SceneObject _loadingPanel = null!, _displayPanel = null!;
    private Button _characterButton = null!, _retryButton = null!;
    private Slider _progressImage = null!;
    private Label _statusText = null!, _downloadSizeText = null!;
    private CharacterPreviewController? _controller;
    private AssetHandle<ObjectTemplate>? _assetHandle;
    private CancellationTokenSource? _loadCancellation;
    private string _address = "";
    private string? _characterId;
    private int _configurationVersion = -1;
    private bool _isLoading, _hasError;
    private SceneObject? _instance;

    /// <param name="address">The template that shows the guest; empty for nobody.</param>
    public void SetData(string address, string? characterId, CharacterPreviewController controller)
    {
        (_controller, _characterId) = (controller, characterId);
        // A new configuration version drops the guest even if the address is the same, because the
        // template behind it may have changed.
        if (address != _address || controller.ConfigurationVersion != _configurationVersion)
        {
            Release();
            (_address, _configurationVersion) = (address, controller.ConfigurationVersion);
        }
        Object.Shown = !string.IsNullOrWhiteSpace(address);
        if (!Object.Shown) return;
        Refresh();
        // This is reached on every change, so each condition counts: without _isLoading a second
        // load would start beside the first, and without _hasError a broken template would be
        // loaded again and again instead of waiting for the retry button.
        if (controller.State == CharacterPreviewController.DownloadState.Ready && !_isLoading && !_hasError && _instance is null) LoadAsync().Go();
    }

    protected override void Created()
    {
        _retryButton.Tapped += Retry;
        _characterButton.Tapped += ShowCharacter;
    }

    protected override void Destroyed() => Release();

    private void Refresh()
    {
        var (controller, state) = (_controller!, _controller!.State);
        // Both are needed: if the controller leaves Ready, the guest is hidden but kept, and comes
        // back without a new load.
        var isThere = _instance is not null && state == CharacterPreviewController.DownloadState.Ready;
        var isLost = _hasError || state == CharacterPreviewController.DownloadState.Failed;
        _displayPanel.Shown = _characterButton.Usable = isThere;
        _loadingPanel.Shown = !isThere;
        _retryButton.Object.Shown = isLost;
        // Once the download is Ready the bar stays full while the template is still loading.
        _progressImage.SetSilently(state == CharacterPreviewController.DownloadState.Ready ? 1 : controller.Progress);
        _downloadSizeText.Object.Shown = controller.TotalBytes > 0;
        _downloadSizeText.Text = DynamicTexts.GetText("HomePreview_DownloadSize").WithParams(Megabytes(controller.DownloadedBytes), Megabytes(controller.TotalBytes));
        // An error comes first, since a load can fail while the controller still says Ready.
        _statusText.Text = isLost ? DynamicTexts.GetText("HomePreview_Error") : state switch
        {
            CharacterPreviewController.DownloadState.Downloading => DynamicTexts.GetText("HomePreview_Downloading"),
            CharacterPreviewController.DownloadState.Ready => DynamicTexts.GetText("HomePreview_Loading"),
            _ => DynamicTexts.GetText("HomePreview_Calculating"),
        };

        // One decimal at most, and none if it is zero: 1,572,864 bytes give 1.5, and 2,097,152
        // give 2.
        static string Megabytes(long bytes) => (bytes / Megabyte).ToString("0.#", CultureInfo.InvariantCulture);
    }

    private async Task LoadAsync()
    {
        _isLoading = true;
        _loadCancellation = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        // Kept in a local, as Release replaces the field; this run must go on asking its own
        // token, not that of a later load.
        var token = _loadCancellation.Token;
        try
        {
            var handle = _assetHandle = Assets.Instance.Load(new AssetReference<ObjectTemplate>(_address));
            await Frames.Until(() => handle.IsDone, token);
            // A failed load is thrown into the catch below, so it ends the same way as an
            // exception from loading or making.
            _instance = handle.Status == AssetStatus.Succeeded ? handle.Result!.Make(_displayPanel) : throw handle.Error!;
        }
        catch (Exception error) when (!token.IsCancellationRequested)
        {
            LogManager.LogError($"{_address}: {error.Message}");
            _hasError = true;
        }
        // A cancelled run leaves the flags alone: Release resets them itself, and a newer load may
        // already have set _isLoading.
        if (token.IsCancellationRequested) return;
        _isLoading = false;
        Refresh();
    }

    private void Release()
    {
        // The order matters: cancelling first keeps a waiting load from making another guest, and
        // the instance goes before the template it was made from is released.
        _loadCancellation = _loadCancellation.CancelLastLoad();
        if (_instance.Alive()) _instance.Destroy();
        _assetHandle?.Release();
        (_instance, _assetHandle, _isLoading, _hasError) = (null, null, false, false);
    }

    private void Retry()
    {
        // Clears _hasError, without which SetData would refuse to load; with an unchanged address
        // it wouldn't call Release itself.
        Release();
        if (_controller!.State == CharacterPreviewController.DownloadState.Failed) _controller.Retry();
        else SetData(_address, _characterId, _controller);
    }

    private void ShowCharacter()
    {
        // An unknown character and an upgrade page that can't be opened yet get the same message.
        if (CharacterCollection.Instance.GetCharacter(_characterId) is { } character && NavigationController.Instance.CanOpen(UIViewName.UpgradePage))
            NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(character, UserCharacterCollection.Instance.GetUserCharacterData(character.Id)));
        else OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("CharacterPreview_ComingSoonToast"), ReadingTime);
    }
}
