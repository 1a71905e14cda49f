using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>A number or word that jumps up from a fighter, is read, and goes.</summary>
public sealed class FloatingText : Component
{
    /// <summary>Seconds for which it is seen.</summary>
    public const double Usual = 0.85;

    /// <summary>By the clock, however fast the battle runs.</summary>
    private const double Shortest = 0.7;

    /// <summary>After so long one has seen it.</summary>
    private const float Seen = 0.15f;

    /// <summary>Of blow upon blow each takes the place of the one before: several numbers would hide him.</summary>
    private const double Goes = 0.12;

    // What hits is seen first, then how hard.
    private const double Pause = 0.1;

    /// <summary>So much of what is past is seen.</summary>
    private const float Past = 0.4f;

    /// <summary>After so long, by the player's own clock, one has read a word and its number.</summary>
    private const double Read = 1.2;

    /// <summary>So soon it stands where it is read: on its way it would cross others.</summary>
    private const float Rises = 0.18f;

    private const float Margin = 16;

    /// <summary>Between the lines of a text there is so much less than their height.</summary>
    private const float Snug = 0.8f;

    /// <summary>So much of the window's height belongs to the displays at its top.</summary>
    private const float Top = 150 / 1080f;

    /// <summary>In the middle hangs the plate that says whose turn it is: half its width, how much lower words stay there, and where they begin to make way.</summary>
    private const float Plate = 125 / 1080f, BelowPlate = 64 / 1080f, Way = 60 / 1080f;

    /// <summary>There the player's cards begin.</summary>
    private const float Hand = 800 / 1080f;

    private Label _text = null!;
    private Tween? _flight, _lifting, _leaving;
    private float _lift, _room, _rise, _age, _top, _low;
    private double _time = Usual, _goes;
    private long _since;
    private bool _givesWay;

    public string Text => _text.Text;

    public Label Words => _text;

    /// <summary>Of whom it is said.</summary>
    public GameplayCharacterHud? Hud { get; set; }

    /// <summary>So much higher it stands, for somebody before him has words there.</summary>
    public float Lift { get; set; }

    /// <summary>It stands there until the player has his turn.</summary>
    public bool Lasts { get; set; }

    /// <summary>It says something about a number, and isn't one.</summary>
    public bool Explains { get; set; }

    /// <summary>Without it the number still says the most.</summary>
    public bool IsMinor => Explains && !IsOwed;

    /// <summary>Something newer stands in its place.</summary>
    public bool IsLifted => _room > 0;

    /// <summary>One sees it already: what comes now doesn't come with it, but after it.</summary>
    public bool HasBegun => _age > 0;

    /// <summary>One has had a glimpse of it.</summary>
    public bool IsSeen => Clock.Real.Now - _since > Clock.Ticks(Shortest);

    /// <summary>One has read it already.</summary>
    public bool IsRead => Clock.Real.Now - _since > Clock.Ticks(Read);

    /// <summary>It has to be read, however fast the battle runs and whoever acts next.</summary>
    public bool IsOwed { get; private set; }

    /// <summary>Others act now: it is still read, but nobody shall take it for their work.</summary>
    public bool IsPast { get; set; }

    /// <summary>Whatever is said beside it counts more.</summary>
    public bool Yields { get; set; }

    public bool Flies => _flight is { Running: true };

    /// <summary>It is there, and stays for its time.</summary>
    public bool Stays => Flies && _leaving is null && !_givesWay;

    /// <summary>So high above its place it comes to rest.</summary>
    public float Height => _rise + _room - Object.Position.Y;

    /// <param name="size">82 for blows, less for words.</param>
    /// <param name="rise">How high it rises.</param>
    /// <param name="pace">How much faster the battle runs than the clock.</param>
    /// <param name="isOwed">It has to be read, for as long as it says.</param>
    public void Fly(string text, Hue? color, float size, Vector2 from, float rise, double time, double pace, bool isOwed)
    {
        _flight?.Stop();
        _lifting?.Stop();
        _leaving?.Stop();
        (_leaving, _givesWay, IsPast, Yields) = (null, false, false, false);
        _lift = _room = _age = Lift = 0;
        (_goes, _since) = (0, Clock.Real.Now);
        (_rise, _time, IsOwed) = (rise, time, isOwed);
        (_text.Text, _text.Color, _text.Font) = (text, color, new Font(TextFont.Heading, size));
        Object.Position = from;
        Object.Opacity = 1;
        Object.Shown = true;
        _text.Object.Opacity = 0;
        StayInWindow();
        // In a fast battle all others hurry too, but one can still read them.
        _flight = this.Tween(static (flying, u) => flying.Move(u), 0, 1, isOwed ? _time * pace : Math.Max(_time * Math.Sqrt(pace), Shortest * pace), Ease.Line, Clock.Game).After(Pause);
    }

    /// <summary>Goes before its time.</summary>
    public void Leave(double seconds = Goes)
    {
        if (!Flies || Object.Opacity < 1) return;
        _leaving = this.Tween(static (flying, left) =>
        {
            flying.Object.Opacity = left;
            // All others are over soon.
            if (left <= 0 && flying.Lasts) flying.End();
        }, 1, 0, seconds, Ease.Line, Clock.Game);
    }

    /// <summary>How large it is drawn, in pixels of the window.</summary>
    public float Scale => Vector2.TransformNormal(Vector2.UnitY, Object.ToScreen).Length();

    /// <summary>Where it comes to rest, in pixels of the window, when it stands so much higher.</summary>
    public SKRect PlaceAt(float lift)
    {
        var half = _text.Size / 2 * new Vector2(1, Snug);
        var middle = new Vector2(_text.X, Math.Clamp(-_rise - _room, _top, _low) - lift);
        var (from, to) = (Vector2.Transform(middle - half, Object.ToScreen), Vector2.Transform(middle + half, Object.ToScreen));
        return new SKRect(from.X, from.Y, to.X, to.Y);
    }

    /// <summary>Goes before its time, but not before one has read it.</summary>
    public void LeaveOnceRead(double seconds = Goes)
    {
        if (IsRead) Leave(seconds);
        else _goes = seconds;
    }

    /// <summary>Goes for something newer, as soon as one has seen it.</summary>
    public void GiveWay() => _givesWay = true;

    /// <summary>Moves up by a line for one that comes after it.</summary>
    public void MakeRoom(float line)
    {
        _lifting?.Stop();
        _room += line;
        _lifting = this.Tween(static (flying, lift) => flying._lift = lift, _lift, _room, Pause, Ease.QuadOut, Clock.Game);
    }

    // Springs open, rises, and fades at the end.
    private void Move(float u)
    {
        var time = _age = u * (float)_time;
        var grown = time < 0.1f ? 0.6f + 0.55f * time / 0.1f : 1.15f - 0.15f * Math.Min(1, (time - 0.1f) / 0.08f);
        _text.Object.Scale = new Vector2(grown);
        _text.Y = -_rise * Ease.QuadOut.At(Math.Min(1, time / Rises)) - _lift - Lift;
        _text.Object.Opacity = Math.Clamp(((float)_time - time) / 0.2f, 0, IsPast ? Past : 1);
        StayInWindow();
        if (_givesWay && _leaving is null && time > Seen) Leave();
        else if (_goes > 0 && _leaving is null && IsRead) Leave(_goes);
        if (u >= 1) Object.Shown = false;
    }

    private void End()
    {
        _flight?.Stop();
        Object.Shown = false;
    }

    // Whoever stands at the edge is still heard.
    private void StayInWindow()
    {
        var half = _text.Size.X / 2;
        var (left, right) = (Object.FromScreen(Vector2.Zero).X + Margin + half, Object.FromScreen(new Vector2(Stage.Screen.Width, 0)).X - Margin - half);
        _text.X = left < right ? Math.Clamp(0, left, right) : 0;
        var height = Stage.Screen.Height;
        var place = Vector2.Transform(new Vector2(_text.X, 0), Object.ToScreen).X;
        var width = Vector2.TransformNormal(new Vector2(half, 0), Object.ToScreen).Length();
        var free = (Math.Abs(place - Stage.Screen.Width / 2f) - width) / height - Plate;
        _top = Object.FromScreen(new Vector2(0, height * (Top + BelowPlate * Math.Clamp(1 - free / Way, 0, 1)))).Y;
        // Where there is no room above it, the older one goes for the newer.
        if (_lift > 0) _text.Object.Opacity *= Math.Clamp(1 - (_top - _text.Y) / _text.Font.Size, 0, 1);
        // Below the foremost lies the hand.
        _low = Math.Max(_top, Object.FromScreen(new Vector2(0, height * Hand)).Y);
        _text.Y = Math.Clamp(_text.Y, _top, _low);
    }
}
