using System.Numerics;
using SkiaSharp;

namespace Cowbell;

/// <summary>The way in which something scrolls. Sideways begins at the right.</summary>
public enum Axis { Down, Sideways }

/// <summary>
/// A window onto content that is longer than it. It is dragged, runs out, stops under a finger, and passes on drags across its axis.
/// What all fits lies at the beginning, or where `Align` says. It cuts only at the two ends of its axis, beyond the outlines there: at the sides it would cut badges.
/// </summary>
public class Scroll : Element
{
    private const float SideRoom = 64, EndRoom = 5, Friction = 4, SlowestRun = 20;

    private readonly FadedEdge _near = new(), _far = new();
    private Vector2 _content;
    private float _position, _speed, _settled = float.NaN;
    private Tween? _travel;
    private int _unclipped, _layer;

    public Axis Axis { get; set; }

    /// <summary>How long it grows with its content where nobody says how long it is.</summary>
    public float Most { get; set; } = float.PositiveInfinity;

    /// <summary>Over how many units its content fades towards an end behind which there is more.</summary>
    public float Fade { get; set; }

    /// <summary>False while only code may move it.</summary>
    public bool Draggable { get; set; } = true;

    /// <summary>Comes to rest only where one of its items lies in the middle, or at an end.</summary>
    public bool Settles { get; set; }

    /// <summary>Told when the position changed, by whomever.</summary>
    public event Action? Moved;

    /// <summary>How far it was scrolled from its beginning, in units.</summary>
    public float Position
    {
        get => _position;
        set
        {
            var clamped = Math.Clamp(value, 0, Longest);
            if (clamped == _position) return;
            _position = clamped;
            Stage.NoteScroll();
            Moved?.Invoke();
        }
    }

    /// <summary>The position as a share: 0 at the beginning, 1 at the end.</summary>
    public float Share
    {
        get => Longest > 0 ? _position / Longest : 0;
        set => Position = value * Longest;
    }

    /// <summary>How far it can be scrolled.</summary>
    public float Longest => Math.Max(0, Content[Along] - (Size - Pad.Size)[Along]);

    public bool Moving => _speed != 0 || _travel is { Running: true };

    /// <summary>How large all of the content is.</summary>
    private protected Vector2 Content
    {
        get => _content;
        set
        {
            _content = value;
            // Shorter content, or a larger window, may bring it back.
            Position = _position;
        }
    }

    private protected int Along => Axis == Axis.Down ? 1 : 0;

    internal override bool Catches => true;

    internal override bool Cuts => true;

    /// <summary>Scrolls until an item lies in the middle, as far as there is room.</summary>
    /// <param name="aside">So far beside it, to the right.</param>
    public Tween Center(Element item, double seconds = 0.25, float aside = 0) => Travel(PositionOf(item) + aside, seconds);

    /// <summary>Scrolls to a position in some time.</summary>
    public Tween Travel(float to, double seconds = 0.25)
    {
        StopMoving();
        return _travel = this.Tween(static (scroll, value) => scroll.Position = value, _position, Math.Clamp(to, 0, Longest), seconds, Ease.CubicOut);
    }

    internal override bool Follows(Vector2 way) =>
        base.Follows(way) || (Draggable && Longest > 0 && MathF.Abs(way[Along]) > MathF.Abs(way[1 - Along]));

    internal override void DragTo(Drag drag)
    {
        base.DragTo(drag);
        var forward = Axis == Axis.Down ? -1 : 1;
        Position += drag.Way[Along] * forward;
        _speed = drag.Step == DragStep.End ? drag.Speed[Along] * forward : 0;
        // It goes to where it would run out, not first there and then back.
        if (Settles && _speed != 0) Settle(_position + _speed / Friction);
    }

    internal override bool StopMoving()
    {
        var moved = MathF.Abs(_speed) > SlowestRun * 4;
        _speed = 0;
        _travel?.Stop();
        return moved;
    }

    internal void WheelNow(float amount)
    {
        if (!Draggable) return;
        StopMoving();
        Travel(_position - amount * 160, 0.15);
    }

    protected override void Update()
    {
        if (Settles && !Moving && _settled != _position && !Stage.Input.Pressed) Settle(_position);
        if (_speed == 0) return;
        var time = (float)Stage.FrameTime.Step;
        var before = _position;
        Position += _speed * time;
        _speed *= MathF.Exp(-Friction * time);
        if (MathF.Abs(_speed) < SlowestRun || _position == before) _speed = 0;
    }

    protected override void Disabled()
    {
        base.Disabled();
        StopMoving();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        _near.Forget();
        _far.Forget();
    }

    protected override Vector2 MeasureContent(Vector2 room)
    {
        var size = ContentSize(room);
        size[Along] = Math.Min(size[Along], Most - Pad.Size[Along]);
        return size;
    }

    protected override void PlaceContent(Vector2 room, Vector2 middle)
    {
        Content = ContentSize(room);
        foreach (var child in Flowing)
        {
            var size = child.Measure(Across(child, room));
            var free = Math.Max(0, (room - size)[Along]) * (Axis == Axis.Down ? Align.Y ?? 0 : 1 - (Align.X ?? 1));
            child.Place(PlaceOf(room, middle, free, size), size);
            var items = child.Object.Children;
            for (var i = 0; i < items.Count; i++) items[i].Unseen = IsAway(items[i], child.Object.Origin);
        }
    }

    /// <summary>The middle of something that begins so far from the content's beginning.</summary>
    private protected Vector2 PlaceOf(Vector2 room, Vector2 middle, float begin, Vector2 size)
    {
        middle[Along] += Axis == Axis.Down
            ? (size.Y - room.Y) / 2 + begin - _position
            : (room.X - size.X) / 2 - begin + _position;
        return middle;
    }

    protected override void Draw(Sheet sheet)
    {
        base.Draw(sheet);
        _unclipped = sheet.Canvas.Save();
        // What all fits may grow over the edge for a moment.
        if (Longest == 0) return;
        var window = Window;
        var sideways = Axis == Axis.Sideways;
        FadeTowards(sheet, _near, window, atFar: sideways, Math.Min(_position, Fade));
        FadeTowards(sheet, _far, window, atFar: !sideways, Math.Min(Longest - _position, Fade));
        if (_near.Wipes || _far.Wipes) sheet.Canvas.SaveLayer(window, null);
        _layer = sheet.Canvas.Save();
        sheet.Canvas.ClipRect(window, antialias: true);
    }

    protected override void DrawOver(Sheet sheet)
    {
        if (_near.Wipes || _far.Wipes)
        {
            sheet.Canvas.RestoreToCount(_layer);
            _near.Wipe(sheet);
            _far.Wipe(sheet);
        }
        sheet.Canvas.RestoreToCount(_unclipped);
        _near.Fade(sheet);
        _far.Fade(sheet);
        base.DrawOver(sheet);
    }

    private void Settle(float wanted)
    {
        var nearest = wanted;
        var least = float.PositiveInfinity;
        foreach (var child in Flowing)
            foreach (var item in new Flow(child.Object.Children))
            {
                var place = Math.Clamp(WayTo(item), 0, Longest);
                if (MathF.Abs(place - wanted) >= least) continue;
                (nearest, least) = (place, MathF.Abs(place - wanted));
            }
        _speed = 0;
        if (MathF.Abs(nearest - _position) < 1) _settled = _position;
        else Travel(nearest, 0.4);
    }

    /// <summary>How large all of it is in a room.</summary>
    private protected virtual Vector2 ContentSize(Vector2 room)
    {
        var largest = Vector2.Zero;
        foreach (var child in Flowing) largest = Vector2.Max(largest, child.Measure(Across(child, room)));
        return largest;
    }

    /// <summary>Where its content can be seen.</summary>
    private SKRect Window
    {
        get
        {
            var window = Area;
            if (Axis == Axis.Down) window.Inflate(SideRoom, EndRoom);
            else window.Inflate(EndRoom, SideRoom);
            return window;
        }
    }

    /// <param name="atFar">At the right or the bottom, instead of the left or the top.</param>
    private void FadeTowards(Sheet sheet, FadedEdge end, SKRect window, bool atFar, float length)
    {
        if (length <= 0) return;
        // Also of the pixels that the edge only cuts through nothing shall be left.
        window.Inflate(2, 2);
        if (Axis == Axis.Down) end.Keep(sheet, new(window.Left, atFar ? window.Bottom : window.Top), new(window.Width, 0), new(0, atFar ? -length : length));
        else end.Keep(sheet, new(atFar ? window.Right : window.Left, window.Top), new(0, window.Height), new(atFar ? -length : length, 0));
    }

    private float PositionOf(Element item)
    {
        // The way from the window's middle to the item, whatever lies between them and has just been changed.
        Rebuild();
        return WayTo(item);
    }

    private float WayTo(Element item)
    {
        var away = Object.FromScreen(item.Object.ScreenPlace);
        return Axis == Axis.Down ? _position + away.Y : _position - away.X;
    }

    // Nobody draws or touches what lies far outside of the window.
    private bool IsAway(SceneObject item, Vector2 from) =>
        Element.Of(item) is { } element && MathF.Abs((from + item.Origin)[Along]) > (Size[Along] + element.Size[Along]) / 2 + SideRoom * 2;

    private Vector2 Across(Element child, Vector2 room)
    {
        var given = ShareOf(child, room);
        given[Along] = float.NaN;
        return given;
    }
}
