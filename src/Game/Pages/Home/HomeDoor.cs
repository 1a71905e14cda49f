using Cowbell.Game.App;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Texts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Home;

/// <summary>A <see cref="Door"/> as it is seen at home: a house of the street, or a button beside it.</summary>
public sealed class HomeDoor : Component
{
    private SceneObject? _lockPanel, _closedPanel, _inside;
    private Label? _txtUnlockDesc;
    private Image? _imgIcon;
    private NotifBadge _notif = null!;
    private SKColorFilter? _haze;

    /// <summary>Where it leads.</summary>
    public Door To { get; set; } = null!;

    public Button Button => Object.Get<Button>()!;

    /// <summary>What lies over a house that isn't open yet, as on a hazy morning.</summary>
    public SKColor Haze { get; set; }

    /// <summary>A house stays where it is; a mere button to nowhere would be in the way.</summary>
    private bool IsHouse => _closedPanel is not null;

    protected override void Created()
    {
        Object.Name = $"{To.Name}Door";
        Button.Tapped += To.Enter;
        Object.Shown = IsHouse || To.IsBuilt;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Door.Follow(this, Show);
    }

    private void Show()
    {
        var (isBuilt, isLocked) = (To.IsBuilt, To is { IsBuilt: true, IsLocked: true });
        if (_lockPanel is not null) _lockPanel.Shown = isLocked;
        if (_closedPanel is not null) _closedPanel.Shown = !isBuilt;
        if (_inside is not null) _inside.Shown = isBuilt;
        if (_imgIcon is not null) (_imgIcon.Grey, _imgIcon.Filter) = (isLocked, isBuilt ? null : _haze ??= SKColorFilter.CreateBlendMode(Haze, SKBlendMode.SrcATop));
        if (_txtUnlockDesc is not null) _txtUnlockDesc.Text = DynamicTexts.GetText("RequireProfileLevel").WithParam(To.UnlockLevel);
        _notif.Show(To.IsOpen ? To.Badge : Badge.None);
    }
}
