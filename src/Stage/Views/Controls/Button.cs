using System.Numerics;

namespace Cowbell;

/// <summary>Something to press, with a text, an icon, or whatever else lies in it. It goes down under the finger.</summary>
public class Button : Box
{
    private Row? face;
    private Image? icon;
    private Label? label;
    private bool pressed;
    private float sunk, iconSize = 60;
    private Tween? sinking;

    /// <summary>Off: shown in ash, and taps do nothing.</summary>
    public bool Usable { get; set; } = true;

    /// <summary>What is heard when it is tapped, if it is not the usual click.</summary>
    public SoundName? Sound { get; set; }

    public string Text
    {
        get => label?.Text ?? "";
        set => Label.Text = value;
    }

    public Font Font
    {
        get => Label.Font;
        set => Label.Font = value;
    }

    public ArtName? Icon
    {
        get => icon?.Art;
        set => Picture.Art = value;
    }

    public float IconSize
    {
        get => iconSize;
        set
        {
            iconSize = value;
            if (icon != null) (icon.Width, icon.Height) = (value, value);
        }
    }

    /// <summary>Room between icon and text.</summary>
    public float Gap
    {
        get => Face.Gap;
        set => Face.Gap = value;
    }

    /// <summary>The text on it, made when somebody asks.</summary>
    public Label Label => label ??= Put<Label>("text", last: true);

    /// <summary>The icon on it, made when somebody asks; it stands before the text.</summary>
    public Image Picture
    {
        get
        {
            if (icon != null) return icon;
            icon = Put<Image>("icon", last: false);
            IconSize = iconSize;
            return icon;
        }
    }

    public override LookState State =>
        Usable ? (pressed ? LookState.Pressed : LookState.None) : LookState.Disabled;

    internal override bool Listens => true;

    internal override void TapNow()
    {
        if (!Usable) return;
        Stage.Taps.TellButton(this);
        base.TapNow();
    }

    private protected override Vector2 Shift => new(0, sunk);

    private Row Face => face ??= new SceneObject("face", Object) { Index = 0 }.Add<Row>();

    internal override void PressChanged(bool down, Vector2 place)
    {
        pressed = down && Usable;
        sinking?.Stop();
        var depth = pressed ? Look?.Sink ?? 0 : 0;
        sinking = this.Tween(static (button, y) => button.sunk = y, sunk, depth, pressed ? 0.08 : 0.14, pressed ? Ease.QuadOut : Ease.BackOut);
    }

    protected override void Disabled()
    {
        base.Disabled();
        sinking?.Stop();
        (pressed, sunk) = (false, 0);
    }

    private T Put<T>(string name, bool last) where T : Element, new()
    {
        var part = new SceneObject(name, Face.Object).Add<T>();
        if (!last) part.Object.Index = 0;
        return part;
    }
}
