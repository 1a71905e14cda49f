using SkiaSharp;

namespace Cowbell.Game.Core;

/// <summary>
/// Shows a picture that has to come first: a placeholder while it is on its way, the picture when it is there, and a button to try
/// again when it failed. Only the latest load counts.
/// </summary>
[Kept("Pages show what a definition names through `DefinedPicture`.", nameof(GetResult), nameof(Load), nameof(Release), nameof(SetColor), nameof(SetMaterial))]
public abstract class ImageLoader<T> : Component where T : class
{
    private SceneObject? _loadingPanel;
    private SceneObject? _retryPanel;
    private Button? _btnRetry;
    private T? _silhouette;
    private CancellationTokenSource? _cts;
    private Action? _retryAction;
    private TaskCompletionSource<T>? _taskCompletionSource;

    /// <summary>A picture from the net that comes by itself whenever the object is switched on.</summary>
    public string Url { get; set; } = "";

    /// <summary>Where the picture is shown.</summary>
    protected abstract Component Display { get; }

    /// <summary>What is asked for, out of the sprite that came.</summary>
    protected abstract T? From(Sprite? sprite);

    protected abstract Sprite? ToSprite(T? result);

    private ISpriteHolder? Holder => Display.Alive() ? (ISpriteHolder)Display : null;

    /// <summary>Changes the picture's colours in any way.</summary>
    public void SetMaterial(SKColorFilter? material)
    {
        if (Holder is { } holder) holder.Filter = material;
    }

    public void SetColor(SKColor color)
    {
        if (Holder is { } holder) holder.Tint = color;
    }

    /// <summary>Shows a picture that is at hand.</summary>
    public void Load(T? result)
    {
        Show(_retryPanel, false);
        Show(_loadingPanel, false);
        _cts = _cts.CancelLastLoad();
        if (result is not null) _taskCompletionSource?.TrySetResult(result);
        ApplyResult(result);
    }

    /// <returns>True when the picture came and is shown.</returns>
    public Task<bool> Load(ImageAsset? imageAsset, CancellationToken ct) => imageAsset switch
    {
        LocalImageAsset local => Load(AssetCollection.Instance.GetLocalImageAsset(local.Id), ct),
        RemoteImageAsset remote => Load(remote.URL ?? "", ct),
        _ => Refuse(),
    };

    /// <inheritdoc cref="Load(ImageAsset, CancellationToken)"/>
    public Task<bool> Load(AddressableSpriteLoader? loader, CancellationToken ct) =>
        loader is null ? Refuse() : Begin(token => LoadAddressableInternal(loader, token), ct);

    /// <summary>Shows the outcome of a load that somebody has begun.</summary>
    /// <inheritdoc cref="Load(ImageAsset, CancellationToken)"/>
    public Task<bool> Load(Task<T?>? task, CancellationToken ct)
    {
        Show(_retryPanel, false);
        return task is null ? Refuse() : Begin(_ => task, ct);
    }

    /// <inheritdoc cref="Load(ImageAsset, CancellationToken)"/>
    public Task<bool> Load(Func<CancellationToken, Task<T?>> loadFunc, CancellationToken ct)
    {
        Show(_retryPanel, false);
        return Begin(loadFunc, ct);
    }

    /// <inheritdoc cref="Load(ImageAsset, CancellationToken)"/>
    public Task<bool> Load(string url, CancellationToken ct) => Begin(token => LoadFromUrlInternal(url, token), ct);

    /// <summary>The picture of the load in progress, also when it comes only after another try; the placeholder once the token ends; null where nothing was loaded.</summary>
    public async Task<T?> GetResult(CancellationToken ct)
    {
        if (_taskCompletionSource is not { } source)
            return null;
        try
        {
            return await source.Task.WaitAsync(ct);
        }
        catch (OperationCanceledException)
        {
            return GetPlaceholder();
        }
    }

    /// <summary>Forgets the picture; one that is on its way still comes.</summary>
    public void Release()
    {
        _taskCompletionSource = null;
        ApplyResult(GetPlaceholder());
    }

    public void SetSilhouette(T? silhouette)
    {
        _silhouette = silhouette;
        ApplyResult(GetPlaceholder());
    }

    public void SwitchToLoading()
    {
        Show(_retryPanel, false);
        Show(_loadingPanel, true);
        ApplyResult(GetPlaceholder());
    }

    protected override void Created()
    {
        if (_btnRetry.Alive()) _btnRetry.Tapped += () => _retryAction?.Invoke();
    }

    protected override void Enabled()
    {
        if (Url.Length > 0) Load(Url, Showing).Go();
    }

    protected override void Destroyed() => _cts = _cts.CancelLastLoad();

    /// <summary>Shows a picture, or nothing.</summary>
    private void ApplyResult(T? result)
    {
        if (Holder is not { } holder) return;
        holder.Sprite = ToSprite(result);
        Display.Object.Shown = holder.Sprite is { Alive: true };
    }

    /// <summary>What is seen while a picture is on its way, and after it failed to come: one clear pixel, unless somebody gave a better one.</summary>
    private T GetPlaceholder() => ToSprite(_silhouette) is { Alive: true } ? _silhouette! : From(Texture.Empty().ToSprite())!;

    private Task<bool> Begin(Func<CancellationToken, Task<T?>> loadFunc, CancellationToken ct)
    {
        // Who still waits for the picture before this one gets this one.
        if (_taskCompletionSource is null or { Task.IsCompleted: true }) _taskCompletionSource = new TaskCompletionSource<T>();
        _cts.CancelLastLoad();
        _cts = CancellationTokenSource.CreateLinkedTokenSource(ct, Lifetime);
        return LoadInternal(loadFunc, _cts.Token);
    }

    private async Task<bool> LoadInternal(Func<CancellationToken, Task<T?>> loadFunc, CancellationToken ct)
    {
        _retryAction = () => LoadInternal(loadFunc, ct).Go();
        if (ct.IsCancellationRequested)
            return false;
        try
        {
            var task = loadFunc(ct);
            if (!task.IsCompleted)
                SwitchToLoading();
            var result = await task;
            if (ct.IsCancellationRequested)
                return false;
            if (result is null)
                return Fail();
            Show(_retryPanel, false);
            Show(_loadingPanel, false);
            ApplyResult(result);
            _taskCompletionSource?.TrySetResult(result);
            return true;
        }
        catch (Exception error)
        {
            if (ct.IsCancellationRequested)
                return false;
            LogManager.LogWarning($"{Object.Name}: the picture did not come. {error.Message}");
            return Fail();
        }
    }

    /// <summary>There is nothing to load, and what was on its way isn't wanted any more.</summary>
    private Task<bool> Refuse()
    {
        (_cts, _retryAction) = (_cts.CancelLastLoad(), null);
        return Task.FromResult(Fail());
    }

    private bool Fail()
    {
        Show(_loadingPanel, false);
        Show(_retryPanel, true);
        ApplyResult(GetPlaceholder());
        return false;
    }

    private async Task<T?> LoadFromUrlInternal(string path, CancellationToken ct) =>
        await ImageProvider.Instance.GetSprite(path, ct) is { IsSuccessful: true } response ? From(response.Result) : null;

    private async Task<T?> LoadAddressableInternal(AddressableSpriteLoader loader, CancellationToken ct) => From(await loader.LoadAsset(ct));

    private static void Show(SceneObject? panel, bool shown)
    {
        if (panel.Alive()) panel.Shown = shown;
    }
}
