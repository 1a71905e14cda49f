using System.Numerics;

namespace Cowbell;

/// <summary>
/// Brings what the player does to the element that is meant. There is one finger: a press ends as a tap, a hold or a drag.
/// </summary>
public sealed class Taps
{
    private const float DragStart = 16;
    private const double HoldTime = 0.45;

    private readonly Stage stage;
    private readonly TapFinder finder;
    private Element? hit, pressed, dragged, hovered;
    private bool over, held;
    private Vector2 start, last, speed;
    private long lastTime, press;

    internal Taps(Stage stage)
    {
        this.stage = stage;
        finder = new TapFinder(stage);
        stage.Input.Happened += Follow;
    }

    /// <summary>Told of every tap on a usable button before the button itself: for the click that all of them make.</summary>
    public event Action<Button>? ButtonTapped;

    /// <summary>Where keys go; the next press elsewhere ends it.</summary>
    public Element? Focus { get; set; }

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
                Release(new Vector2(float.NaN));
                Hover(null);
                break;
        }
    }

    private void Press(Vector2 place)
    {
        Release(new Vector2(float.NaN));
        press++;
        (start, last, speed, lastTime) = (place, place, Vector2.Zero, stage.FrameTime.Now);
        held = false;
        hit = finder.At(place);
        Focus = null;
        var stopped = StopMoving(hit);
        pressed = stopped ? null : Nearest(hit, static element => element.Listens);
        if (pressed == null) return;
        over = true;
        pressed.PressChanged(true, pressed.Object.FromScreen(place));
        if (pressed.WaitsForHold)
            stage.FrameTime.Call(stage.FrameTime.Now + Clock.Ticks(HoldTime), number => Hold((long)number!), press);
    }

    private void Move(Vector2 place)
    {
        if (dragged != null) { DragOn(place, DragStep.Move); return; }
        if (hit == null) { Hover(finder.At(place)); return; }
        var way = (place - start) / Canvas.ScaleOf(stage.Screen);
        if (way.Length() > DragStart && !held && Nearest(hit, element => element.Follows(way)) is { } follower)
        {
            EndPress();
            dragged = follower;
            last = start;
            DragOn(start, DragStep.Begin);
            DragOn(place, DragStep.Move);
            return;
        }
        if (!pressed.Alive()) return;
        var inside = pressed.Holds(pressed.Object.FromScreen(place));
        if (inside == over) return;
        over = inside;
        pressed.PressChanged(over, pressed.Object.FromScreen(place));
    }

    private void Release(Vector2 place)
    {
        var (target, was) = (pressed, over && !held);
        if (dragged != null) DragOn(float.IsNaN(place.X) ? last : place, DragStep.End);
        EndPress();
        (hit, dragged) = (null, null);
        if (was && target is { Active: true } && target.Holds(target.Object.FromScreen(place))) target.TapNow();
    }

    private void Hold(long number)
    {
        if (number != press || !over || pressed is not { Active: true }) return;
        held = true;
        pressed.HoldNow(true);
    }

    private void EndPress()
    {
        var target = pressed;
        pressed = null;
        press++;
        if (!target.Alive()) return;
        if (over) target.PressChanged(false, target.Object.FromScreen(last));
        if (held) target.HoldNow(false);
    }

    private void DragOn(Vector2 place, DragStep step)
    {
        if (dragged is not { Active: true }) { dragged = null; return; }
        var time = Clock.Seconds(stage.FrameTime.Now - lastTime);
        var (here, before) = (dragged.Object.FromScreen(place), dragged.Object.FromScreen(last));
        // A finger that rested before it let go throws nothing.
        if (step == DragStep.Move && time > 0) speed = Vector2.Lerp((here - before) / (float)time, speed, 0.3f);
        else if (step == DragStep.End && time > 0.08) speed = Vector2.Zero;
        if (step != DragStep.End) lastTime = stage.FrameTime.Now;
        last = place;
        dragged.DragTo(new Drag(step, here, here - before, speed));
    }

    private void Turn(Vector2 place, float amount) => (Nearest(finder.At(place), static element => element is Scroll) as Scroll)?.WheelNow(amount);

    private void Hover(Element? element)
    {
        element = Nearest(element, static element => element.Listens);
        if (element == hovered) return;
        if (hovered.Alive()) hovered.HoverNow(false);
        hovered = element;
        hovered?.HoverNow(true);
    }

    private static bool StopMoving(Element? element)
    {
        var stopped = false;
        for (; element != null; element = element.Ground) stopped |= element.StopMoving();
        return stopped;
    }

    private static Element? Nearest(Element? element, Func<Element, bool> wanted)
    {
        while (element != null && !wanted(element)) element = element.Ground;
        return element;
    }
}
