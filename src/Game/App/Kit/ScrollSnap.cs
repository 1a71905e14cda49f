namespace Cowbell.Game.App.Kit;

/// <summary>Lets a scroll view rest only where a page begins. A short drag comes back, a longer one turns one page.</summary>
public sealed class ScrollSnap : Component
{
    private Scroll _scroll = null!;
    private float _startPos;
    private int _asked;

    /// <summary>Told of the page on which it comes to rest.</summary>
    public event Action<int>? OnSelectedIndexChanged;

    /// <summary>Units from one page to the next.</summary>
    public float ItemSize { get; set; } = 1;

    /// <summary>Items on one page.</summary>
    public int RowCount { get; set; } = 1;

    /// <summary>How far a drag must go to turn the page.</summary>
    public float MoveThreshold { get; set; } = 100;

    public double SlideTime { get; set; } = 0.3;

    /// <summary>The page that is shown or on its way.</summary>
    public int SelectedIndex { get; private set; }

    public bool IsScrolling => _scroll.Moving;

    private int LastPage => Math.Max(0, (int)MathF.Round(_scroll.Longest / ItemSize));

    /// <summary>Slides to the page of an item.</summary>
    public void SetTarget(int item) => GoTo(item / RowCount, SlideTime, notify: true);

    public void SetTargetWithoutNotify(int item) => GoTo(item / RowCount, SlideTime, notify: false);

    /// <summary>Shows the page of an item at once.</summary>
    public void SetTargetImmidiate(int item)
    {
        // The content may have been filled a moment ago.
        _scroll.Rebuild();
        GoTo(item / RowCount, 0, notify: true);
    }

    protected override void Created()
    {
        _scroll = Object.Get<Scroll>() ?? throw new InvalidOperationException($"{nameof(ScrollSnap)} belongs on a <Scroll>, and '{Object.Name}' is none.");
        _scroll.Dragged += Follow;
    }

    private void Follow(Drag drag)
    {
        if (drag.Step == DragStep.Begin) _startPos = _scroll.Position;
        if (drag.Step == DragStep.End) Settle(++_asked).Go();
    }

    // The scroll view has its own way to run out; it ends before this begins.
    private async Task Settle(int asked)
    {
        await Frames.After(FrameStage.Input, Showing);
        if (asked != _asked) return;
        var way = _scroll.Position - _startPos;
        var nearest = (int)MathF.Round(_scroll.Position / ItemSize);
        if (nearest == SelectedIndex && MathF.Abs(way) > MoveThreshold) nearest += Math.Sign(way);
        GoTo(Math.Clamp(nearest, 0, LastPage), SlideTime, notify: true);
    }

    private void GoTo(int page, double seconds, bool notify)
    {
        if (page < 0 || page > LastPage) return;
        _asked++;
        SelectedIndex = page;
        if (seconds > 0) _scroll.Travel(page * ItemSize, seconds);
        else _scroll.Position = page * ItemSize;
        if (notify) OnSelectedIndexChanged?.Invoke(page);
    }
}
