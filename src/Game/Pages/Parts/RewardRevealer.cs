using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;

namespace Cowbell.Game.Pages.Parts;

/// <summary>
/// Lets a row of things that were won pop up one after the other, on a beat, with sparks and a sound each. A frame glides ahead of them,
/// and a scroll view that it stands on follows.
/// </summary>
public sealed class RewardRevealer : Component
{
    private const double PopDelay = 0.04, ScrollDuration = 0.22, ClosingPause = 0.4, HideTime = 0.18;
    private const float FollowPadding = 20, CursorMargin = 12;

    private Box? _cursor;

    /// <summary>Seconds from one to the next.</summary>
    public float Beat { get; set; } = 0.26f;

    /// <summary>Seconds that the frame, and the eye, have to get there.</summary>
    public float CursorTravel { get; set; } = 0.12f;

    /// <summary>The closing pause, in beats.</summary>
    public float CompleteBeats { get; set; } = 1.5f;

    public SoundName RevealSFX { get; set; } = new("prize");

    public SoundName? CompleteSFX { get; set; }

    /// <summary>An effect that bursts behind each.</summary>
    public string Burst { get; set; } = "prize";

    /// <summary>Whether a scroll view goes along.</summary>
    public bool FollowItems { get; set; } = true;

    public bool IsRevealing { get; private set; }

    public static void HideAll(IEnumerable<RewardRevealItem> items)
    {
        foreach (var item in items) item.Hide();
    }

    /// <summary>Ends when all are there. The end of the token ends it with an exception; what has begun to pop up is there at once.</summary>
    public async Task RevealAsync(IReadOnlyList<RewardRevealItem> items, CancellationToken token)
    {
        if (items.Count == 0) return;
        IsRevealing = true;
        HideAll(items);
        try
        {
            // Now everybody has his place.
            await Frames.After(FrameStage.Layout, token);
            var clock = Clock.Frame;
            var firstBeat = clock.Now + Clock.Ticks(CursorTravel);
            var last = Task.CompletedTask;
            for (var i = 0; i < items.Count; i++)
            {
                var beat = firstBeat + Clock.Ticks(Beat * i);
                await clock.Until(beat - Clock.Ticks(CursorTravel), token);
                FollowItem(items[i]);
                MoveCursorAsync(items[i].Object, token).Go();
                await clock.Until(beat, token);
                if (Burst.Length > 0) Effect.Play(Burst, items[i].Object.Parent!, items[i].Object.Origin + items[i].Object.Position).Object.Index = 0;
                new AudioPlayer(RevealSFX).Play();
                await clock.Delay(PopDelay, token);
                last = items[i].PlayAsync(token);
            }
            HideCursor();
            await last;
            await clock.Delay(Math.Max(0, Beat * CompleteBeats - ClosingPause), token);
            if (CompleteSFX is { } closing) new AudioPlayer(closing).Play();
        }
        finally
        {
            IsRevealing = false;
            DestroyCursor();
        }
    }

    protected override void Disabled() => DestroyCursor();

    private void FollowItem(RewardRevealItem item)
    {
        if (!FollowItems || Object.Get<Scroll>() is not { Longest: > 0 } scroll || Element.Of(item.Object) is not { } element) return;
        var sideways = scroll.Axis == Axis.Sideways;
        var place = scroll.Object.FromScreen(item.Object.ScreenPlace);
        var (at, room, size) = sideways ? (-place.X, scroll.Size.X, element.Size.X) : (place.Y, scroll.Size.Y, element.Size.Y);
        var past = at + size / 2 + FollowPadding - room / 2;
        var before = at - size / 2 - FollowPadding + room / 2;
        if (past > 0) scroll.Travel(scroll.Position + past, ScrollDuration);
        else if (before < 0) scroll.Travel(scroll.Position + before, ScrollDuration);
    }

    private async Task MoveCursorAsync(SceneObject target, CancellationToken token)
    {
        var place = target.Origin + target.Position;
        if (_cursor is null)
        {
            var size = Element.Of(target)!.Size + new Vector2(CursorMargin);
            // By its edges, so that the row makes no room for it.
            _cursor = new SceneObject("cursor", target.Parent) { Scale = Vector2.Zero }.Add(new Box { Look = Stage.Views.Style.Looks["prize-cursor"], Left = 0, Top = 0, Width = size.X, Height = size.Y, Input = false });
            _cursor.Rebuild();
            (_cursor.X, _cursor.Y) = (place.X - _cursor.Object.Origin.X, place.Y - _cursor.Object.Origin.Y);
            await new Sequence(this).ScaleTo(0, CursorTravel, _cursor.Object, Vector2.One, Ease.BackOut).Play().With(token);
            return;
        }
        var way = place - _cursor.Object.Origin;
        await new Sequence(this)
            .Change(0, CursorTravel, _cursor, static cursor => cursor.X, static (cursor, x) => cursor.X = x, _cursor.X + way.X, ease: Ease.QuadOut)
            .Change(0, CursorTravel, _cursor, static cursor => cursor.Y, static (cursor, y) => cursor.Y = y, _cursor.Y + way.Y, ease: Ease.QuadOut)
            .ScaleTo(0, CursorTravel / 2, _cursor.Object, new Vector2(0.7f), Ease.QuadOut)
            .ScaleTo(CursorTravel / 2, CursorTravel / 2, _cursor.Object, Vector2.One, Ease.QuadOut)
            .Play().With(token);
    }

    /// <summary>Lets it shrink away over the last one.</summary>
    private void HideCursor()
    {
        if (_cursor is { Object: var cursor }) new Sequence(this).ScaleTo(0, HideTime, cursor, Vector2.Zero, Ease.BackIn).Play();
    }

    private void DestroyCursor()
    {
        if (_cursor.Alive()) _cursor.Object.Destroy();
        _cursor = null;
    }
}
