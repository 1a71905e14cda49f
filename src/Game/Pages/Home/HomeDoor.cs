using Cowbell.Game.Pages.Parts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Home;

/// <summary>A <see cref="Door"/> as it is seen at home: a house of the street, or a button beside it.</summary>
public sealed class HomeDoor : Component
{
    private const string Closed = "away";
    private const double ReadingTime = 3.5;

    /// <summary>So far below a button its name goes, and so far beside it.</summary>
    private const float NameHeight = 52, NameSide = 26;

    private SceneObject? _lockPanel, _closedPanel, _inside, _builder;
    private Label? _txtUnlockDesc;
    private Image? _imgIcon, _house, _scaffold;
    private Figure? _smith;
    private Label? _sign, _name;
    private Tone? _signTone;
    private NotifBadge _notif = null!;
    private SKColorFilter? _haze;

    /// <summary>Where it leads.</summary>
    public Door To { get; set; } = null!;

    public Button Button => Object.Get<Button>()!;

    /// <summary>What stands on its sign.</summary>
    public string Title => _sign?.Text ?? To.Title;

    /// <summary>Whether it is marked, because something waits there.</summary>
    public bool HasNews => _notif.Object.Shown;

    /// <summary>Whether something lies there to be taken.</summary>
    public bool HasPrize => HasNews && To.Badge.IsPrize;

    /// <summary>What lies over a house that isn't open yet, as on a hazy morning.</summary>
    public SKColor Haze { get; set; }

    /// <summary>A house stays where it is; a mere button to nowhere would be in the way.</summary>
    private bool IsHouse => _closedPanel is not null;

    protected override void Created()
    {
        Object.Name = $"{To.Name}Door";
        Button.Tapped += Enter;
        if (_name is not null) TakeTapsOnName(Button);
        _signTone = _sign?.Tone;
        Object.Shown = IsHouse || To.IsBuilt;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Door.Follow(this, Show);
    }

    private static void TakeTapsOnName(Button button)
    {
        button.Reach = NameHeight;
        button.TakesAt = place => place.Y >= -button.Size.Y / 2 && MathF.Abs(place.X) <= button.Size.X / 2 + NameSide;
    }

    private void Enter()
    {
        if (_sign is null || To.IsOpen) To.Enter();
        else if (To.IsLocked) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("HouseNeedsLevelToast").WithParams(_sign.Text, $"{To.UnlockLevel}"), ReadingTime);
        else OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("HouseNotReadyToast").WithParams(_sign.Text), ReadingTime);
    }

    private void Show()
    {
        var (isBuilt, isLocked) = (To.IsBuilt, To.IsLocked);
        if (_lockPanel is not null) _lockPanel.Shown = isLocked;
        if (_scaffold is not null) _scaffold.Object.Shown = isBuilt;
        if (_builder is not null) ShowBuilder(isBuilt && isLocked && !Door.All.Any(door => door.IsBuilt && door.IsLocked && door.UnlockLevel < To.UnlockLevel));
        if (_closedPanel is not null) _closedPanel.Shown = !isBuilt;
        // What doesn't open doesn't look like a button.
        if (_sign is not null) _sign.Tone = To.IsOpen ? _signTone : Stage.Views.Style.Tones[Closed];
        if (_inside is not null) _inside.Shown = isBuilt;
        if (_imgIcon is not null) _imgIcon.Grey = isBuilt && isLocked;
        if (_house is not null) _house.Filter = isBuilt ? null : _haze ??= SKColorFilter.CreateBlendMode(Haze, SKBlendMode.SrcATop);
        if (_txtUnlockDesc is not null) _txtUnlockDesc.Text = DynamicTexts.GetText("RequireProfileLevel").WithParam(To.UnlockLevel);
        _notif.Show(To.IsOpen ? To.Badge : Badge.None, isQuiet: _name is null);
    }

    /// <summary>The smith works on the house that opens next.</summary>
    private void ShowBuilder(bool isHere)
    {
        if (isHere && !_builder!.Shown) _smith!.Begin("Nail");
        _builder!.Shown = isHere;
    }
}
