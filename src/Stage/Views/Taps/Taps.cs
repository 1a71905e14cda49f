/*
 * Follows one finger from press to release and decides which element hears of it. Press asks the
 * TapFinder for the topmost element and walks down its Ground chain to the nearest that listens;
 * from then on a timer may turn the press into a hold, Move into a drag, and Release into a tap if
 * neither happened. A drag may go to another element than the press, so the element hit, the one
 * pressed and the one dragged are kept apart. While nothing is hit, moves only change what is
 * hovered.
 */
using System.Numerics;

namespace Cowbell;

/// <summary>
/// Brings what the player does to the element that is meant. There is one finger: a press ends as a tap, a hold or a drag.
/// </summary>
public sealed class Taps
{
    /// <summary>
    /// In units of the canvas, not pixels: where the screen's scale is 2, the finger must go more
    /// than 32 pixels.
    /// </summary>
    private const float DragStart = 16;
    private const double HoldTime = 0.45;

    private readonly Stage _stage;
    private readonly TapFinder _finder;
    /// <summary>
    /// `_hit` stays until the release, even when nobody listens, because a drag is sought from
    /// there. `_pressed` is emptied as soon as a drag begins.
    /// </summary>
    private Element? _hit, _pressed, _dragged, _hovered;
    private bool _over, _held;
    private Vector2 _start, _last, _speed;
    /// <summary>
    /// `_press` changes whenever a press begins or ends, so a hold timer that carries an older
    /// number does nothing.
    /// </summary>
    private long _lastTime, _press;

    internal Taps(Stage stage)
    {
        _stage = stage;
        _finder = new TapFinder(stage);
        stage.Input.Happened += Follow;
    }

    /// <summary>Told of every tap on a usable button before the button itself: for the click that all of them make.</summary>
    public event Action<Button>? ButtonTapped;

    /// <summary>When the last finger came down, by the real clock. A tap may have been meant for what was there then.</summary>
    public long PressedAt { get; private set; }

    /// <summary>Where keys go; the next press elsewhere ends it.</summary>
    public Element? Focus { get; set; }

    /// <summary>
    /// An event can be raised only inside its own class, so buttons come through here.
    /// </summary>
    internal void TellButton(Button button) => ButtonTapped?.Invoke(button);

    private void Follow(InputEvent happening)
    {
        var place = happening.Place;
        switch (happening.Kind)
        {
            case InputKind.Press: Press(place); break;
            case InputKind.Move: Move(place); break;
            case InputKind.Release: Release(place); break;
            case InputKind.Wheel: Turn(place, happening.Amount); break;
            case InputKind.Key or InputKind.Text:
                if (Focus is { Active: true } writing) writing.KeyNow(happening);
                break;
            case InputKind.Leave:
                // NaN is a place on no element: each comparison in Holds fails, so the press ends
                // without a tap.
                Release(new Vector2(float.NaN));
                Hover(null);
                break;
        }
    }

    private void Press(Vector2 place)
    {
        // Ends a press whose release never came, before its state is overwritten.
        Release(new Vector2(float.NaN));
        _press++;
        PressedAt = _stage.RealTime.Now;
        (_start, _last, _speed, _lastTime) = (place, place, Vector2.Zero, _stage.FrameTime.Now);
        _held = false;
        _hit = _finder.At(place);
        // Emptied before the element is told, so that it can take the focus in answer to this
        // press.
        Focus = null;
        // A finger that stops something moving makes no tap or hold, but `_hit` remains, so it can
        // still drag.
        var stopped = StopMoving(_hit);
        _pressed = stopped ? null : Nearest(_hit, static element => element.Listens);
        if (_pressed == null) return;
        _over = true;
        _pressed.PressChanged(true, _pressed.Object.FromScreen(place));
        if (_pressed.WaitsForHold)
            _stage.FrameTime.Call(_stage.FrameTime.Now + Clock.Ticks(HoldTime), number => Hold((long)number!), _press);
    }

    private void Move(Vector2 place)
    {
        if (_dragged != null) { DragOn(place, DragStep.Move); return; }
        if (_hit == null) { Hover(_finder.At(place)); return; }
        // Measured from where the press began, so slow moves add up until they are long enough for
        // a drag.
        var way = (place - _start) / Canvas.ScaleOf(_stage.Screen);
        // A finger that rests asks for something, and seldom takes it along.
        var isFree = !_held || (_pressed.Alive() && _pressed.TornOff?.Invoke(_pressed.Object.FromScreen(place)) == true);
        if (way.Length() > DragStart && isFree && Nearest(_hit, element => element.Follows(way)) is { } follower)
        {
            // Lets go of the pressed look first; with `_pressed` empty, the release can't become a
            // tap as well.
            EndPress();
            _dragged = follower;
            // Begin is told at the starting place with no way gone, and the Move after it covers
            // the whole distance, so nothing of the first 16 units is lost.
            _last = _start;
            DragOn(_start, DragStep.Begin);
            DragOn(place, DragStep.Move);
            return;
        }
        if (!_pressed.Alive()) return;
        var inside = _pressed.Holds(_pressed.Object.FromScreen(place));
        if (inside == _over) return;
        _over = inside;
        _pressed.PressChanged(_over, _pressed.Object.FromScreen(place));
    }

    private void Release(Vector2 place)
    {
        // Remembered now, because EndPress empties `_pressed`. The tap comes last, when all state
        // is cleared, and only if the element is still active and under the finger.
        var (target, was) = (_pressed, _over && !_held);
        if (_dragged != null) DragOn(float.IsNaN(place.X) ? _last : place, DragStep.End);
        EndPress();
        (_hit, _dragged) = (null, null);
        if (was && target is { Active: true } && target.Holds(target.Object.FromScreen(place))) target.TapNow();
    }

    private void Hold(long number)
    {
        // A finger that has slid off when the time is up causes no hold, even if it comes back
        // later.
        if (number != _press || !_over || _pressed is not { Active: true }) return;
        _held = true;
        _pressed.HoldNow(true);
    }

    private void EndPress()
    {
        // The state is changed before anybody is told, so a handler that leads back here finds no
        // press to end again.
        var target = _pressed;
        _pressed = null;
        _press++;
        if (!target.Alive()) return;
        if (_over) target.PressChanged(false, target.Object.FromScreen(_last));
        if (_held) target.HoldNow(false);
    }

    private void DragOn(Vector2 place, DragStep step)
    {
        // An element switched off during its drag is dropped without an End.
        if (_dragged is not { Active: true }) { _dragged = null; return; }
        // Steps at the same moment leave the speed alone, which avoids dividing by zero. Otherwise
        // the new speed counts for 0.7 and the old for 0.3: after 100, a step at 200 gives 170.
        var time = Clock.Seconds(_stage.FrameTime.Now - _lastTime);
        // Both places go through the element's present position, so its own movement since the
        // last step isn't taken for the finger's.
        var (here, before) = (_dragged.Object.FromScreen(place), _dragged.Object.FromScreen(_last));
        // A finger that rested before it let go throws nothing.
        if (step == DragStep.Move && time > 0) _speed = Vector2.Lerp((here - before) / (float)time, _speed, 0.3f);
        else if (step == DragStep.End && time > 0.08) _speed = Vector2.Zero;
        if (step != DragStep.End) _lastTime = _stage.FrameTime.Now;
        _last = place;
        _dragged.DragTo(new Drag(step, here, here - before, _speed));
    }

    private void Turn(Vector2 place, float amount) => (Nearest(_finder.At(place), static element => element is Scroll) as Scroll)?.WheelNow(amount);

    private void Hover(Element? element)
    {
        // Compared only after finding the listener, so going from one part of a button to another
        // doesn't tell it anything.
        element = Nearest(element, static element => element.Listens);
        if (element == _hovered) return;
        if (_hovered.Alive()) _hovered.HoverNow(false);
        _hovered = element;
        _hovered?.HoverNow(true);
    }

    private static bool StopMoving(Element? element)
    {
        var stopped = false;
        // `|=` calls StopMoving on the whole chain, even after one has said true.
        for (; element != null; element = element.Ground) stopped |= element.StopMoving();
        return stopped;
    }

    private static Element? Nearest(Element? element, Func<Element, bool> wanted)
    {
        while (element != null && !wanted(element)) element = element.Ground;
        return element;
    }
}
