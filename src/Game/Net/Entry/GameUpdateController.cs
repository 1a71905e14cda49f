using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Game.Net.Entry;

/// <summary>Hears of newer games from every answer of the server, and tells the player: at once where he must update, else at home.</summary>
public sealed class GameUpdateController : SceneSingleton<GameUpdateController>
{
    private UpdateReleaseData? _pending;
    private bool _isOpening;
    private bool _isShown;
    private int _shownOptionalVersion;

    /// <summary>The player may not go on with this game.</summary>
    public static bool IsMandatoryPending => Instance._pending is { IsMandatory: true };

    public static void Receive(UpdateReleaseData? update) => Instance.Take(update);

    /// <summary>True when the error was a demand to update or to begin anew, which is then under way.</summary>
    public static bool ReceiveError(ApiError? error)
    {
        const int upgradeRequired = 426;
        if (GameEntryController.ReceiveError(error)) return true;
        if (error is not { StatusCode: upgradeRequired, RichMessage.Key: ErrorKeys.GameUpdateRequired }) return false;
        try
        {
            if (Serialization.Deserialize<UpdateReleaseData>(error.ServerErrorMessage ?? "") is not { IsMandatory: true, Version: >= 1 } release) return false;
            Receive(release);
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>What the server has refused, as whoever asked gets to know it: when he does, its demands are already followed.</summary>
    public static ApiException Refuse(ApiError error)
    {
        ReceiveError(error);
        return new ApiException(error);
    }

    public static void ResetState()
    {
        var controller = Instance;
        controller._pending = null;
        controller._isOpening = controller._isShown = false;
        controller._shownOptionalVersion = 0;
    }

    protected override void Update()
    {
        if (_pending is null || _isOpening || _isShown || Neighbour.Screen is not { CanOpenPages: true } screen) return;
        if (_pending.IsMandatory || screen.IsHomeShown) Open(screen, _pending).Go();
    }

    private void Take(UpdateReleaseData? update)
    {
        if (update is null || !update.IsMandatory && update.Version <= _shownOptionalVersion) return;
        if (_pending is { IsMandatory: true } && (!update.IsMandatory || update.Version <= _pending.Version)) return;
        if (_pending is not null && (_pending.Version, _pending.IsMandatory) == (update.Version, update.IsMandatory)) return;
        _pending = update;
        _isShown = false;
    }

    private async Task Open(IConnectionScreen screen, UpdateReleaseData release)
    {
        _isOpening = true;
        try
        {
            await screen.ShowUpdate(release);
            if (_pending != release) return;
            if (release.IsMandatory)
            {
                _isShown = true;
                return;
            }
            _shownOptionalVersion = release.Version;
            _pending = null;
        }
        finally
        {
            _isOpening = false;
        }
    }
}
