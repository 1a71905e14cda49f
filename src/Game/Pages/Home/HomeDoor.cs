using Cowbell.Game.App;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Texts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Home;

/// <summary>
/// A way from home to a page: a house of the street, or a button beside it. A house behind whose door nothing is yet
/// has no sign and says so when tapped; one that is locked says from which level on it opens.
/// </summary>
public sealed class HomeDoor : Component
{
    /// <summary>Houses that aren't open yet stand back, as if it were a hazy morning there.</summary>
    private static readonly SKColorFilter _haze = SKColorFilter.CreateBlendMode(new SKColor(0x73F0D9B8), SKBlendMode.SrcATop);

    private SceneObject? _sign, _lockPanel;
    private Label? _txtUnlockDesc;
    private Image? _imgIcon;
    private NotifBadge _notif = null!;
    private Func<bool>? _isUnlocked;
    private int _unlockLevel;
    private bool _exists;

    public NotifBadge Badge => _notif;

    public Button Button => Object.Get<Button>()!;

    /// <summary>Whether the player is let in.</summary>
    public bool IsOpen => _exists && _isUnlocked?.Invoke() != false;

    /// <summary>Where it leads.</summary>
    /// <param name="isUnlocked">Without it the door is never locked.</param>
    /// <param name="data">What the page is opened with.</param>
    /// <param name="detour">Another page, while that one has nothing to offer.</param>
    public void LeadTo(int viewName, Func<bool>? isUnlocked = null, int unlockLevel = 0, Func<object>? data = null, Func<int?>? detour = null)
    {
        (_isUnlocked, _unlockLevel) = (isUnlocked, unlockLevel);
        _exists = NavigationController.Instance.CanOpen(viewName);
        // A house stays where it is; a mere button would be in the way.
        if (_sign is null) Object.Shown = _exists;
        else _sign.Shown = _exists;
        if (_imgIcon is not null) _imgIcon.Filter = _exists ? null : _haze;
        Button.Tapped += () =>
        {
            if (!_exists) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("FeatureNotReadyError"), stayDuration: 3);
            else if (IsOpen && detour?.Invoke() is { } other) NavigationController.Instance.NavigateToView(other);
            else if (IsOpen) NavigationController.Instance.NavigateToView(viewName, data?.Invoke());
            else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("RequireProfileLevelError").WithParams($"{_unlockLevel}"));
        };
    }

    public void RefreshLock()
    {
        if (!_exists) return;
        var locked = _isUnlocked?.Invoke() == false;
        if (_lockPanel is not null) _lockPanel.Shown = locked;
        if (_imgIcon is not null) _imgIcon.Grey = locked;
        if (_txtUnlockDesc is not null) _txtUnlockDesc.Text = DynamicTexts.GetText("RequireProfileLevel").WithParam(_unlockLevel);
    }
}
