using System.Numerics;

namespace Cowbell;

/// <summary>Something to press, with a text, an icon, or whatever else lies in it. It goes down under the finger.</summary>
public class Button : Box
{
    private Row? _face;
    private Image? _icon;
    private Label? _label;
    private bool _pressed;
    private float _sunk, _iconSize = 60;
    private Tween? _sinking;

    /// <summary>Off: shown in ash, and taps do nothing.</summary>
    public bool Usable { get; set; } = true;

    /// <summary>What is heard when it is tapped, if it is not the usual click; without a name nothing is.</summary>
    public SoundName? Sound { get; set; }

    public string Text
    {
        get => _label?.Text ?? "";
        set => Label.Text = value;
    }

    public Font Font
    {
        get => Label.Font;
        set => Label.Font = value;
    }

    public ArtName? Icon
    {
        get => _icon?.Art;
        set
        {
            Picture.Art = value;
            // Without an icon the text has the middle.
            Picture.Object.Shown = value is not null;
        }
    }

    public float IconSize
    {
        get => _iconSize;
        set
        {
            _iconSize = value;
            if (_icon != null) (_icon.Width, _icon.Height) = (value, value);
        }
    }

    /// <summary>Room between icon and text.</summary>
    public float Gap
    {
        get => Face.Gap;
        set => Face.Gap = value;
    }

    /// <summary>The text on it, made when somebody asks.</summary>
    public Label Label => _label ??= Put<Label>("text", last: true);

    /// <summary>The icon on it, made when somebody asks; it stands before the text.</summary>
    public Image Picture
    {
        get
        {
            if (_icon != null) return _icon;
            _icon = Put<Image>("icon", last: false);
            IconSize = _iconSize;
            return _icon;
        }
    }

    /// <summary>Lets a tap begin something that takes its time. No other tap counts until that has ended, in whatever way.</summary>
    /// <param name="among">What else may not run meanwhile; only this button's own action without it.</param>
    public void Runs(Func<Task> action, OneAtATime? among = null)
    {
        among ??= new OneAtATime();
        Tapped += () => among.Run(action).Go();
    }

    public override LookState State =>
        Usable ? (_pressed ? LookState.Pressed : LookState.None) : LookState.Disabled;

    internal override bool Listens => true;

    internal override void TapNow()
    {
        if (!Usable) return;
        Stage.Taps.TellButton(this);
        base.TapNow();
    }

    private protected override Vector2 Shift => new(0, _sunk);

    private Row Face => _face ??= new SceneObject("face", Object) { Index = 0 }.Add<Row>();

    internal override void PressChanged(bool down, Vector2 place)
    {
        _pressed = down && Usable;
        _sinking?.Stop();
        var depth = _pressed ? Look?.Sink ?? 0 : 0;
        _sinking = this.Tween(static (button, y) => button._sunk = y, _sunk, depth, _pressed ? 0.08 : 0.14, _pressed ? Ease.QuadOut : Ease.BackOut);
    }

    protected override void Disabled()
    {
        base.Disabled();
        _sinking?.Stop();
        (_pressed, _sunk) = (false, 0);
    }

    private T Put<T>(string name, bool last) where T : Element, new()
    {
        var part = new SceneObject(name, Face.Object).Add<T>();
        if (!last) part.Object.Index = 0;
        return part;
    }
}
