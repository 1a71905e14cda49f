using SkiaSharp;

namespace Cowbell;

/// <summary>What a stage knows of the host that shows it.</summary>
public sealed partial class Stage
{
    /// <summary>So many frames lie between two in which everything changes, where that is dear.</summary>
    private const int BetweenChanges = 4;

    private long _allChanged, _glided = -BetweenChanges, _scrolled = -BetweenChanges;

    /// <summary>The graphics memory that pictures may live in; null where the processor draws.</summary>
    public GRContext? Graphics { get; internal set; }

    /// <summary>Where each frame is seen; set by the host that shows the stage, null where nobody looks.</summary>
    public IEasel? Easel { get; set; }

    /// <summary>Whether nothing moves but what breathes by itself: then fewer frames are enough.</summary>
    public bool Rests => _gaze.Rests;

    /// <summary>Who had the last frame drawn anew, for those who ask why it took long; nobody where all of it was drawn without a look at the one before.</summary>
    public IReadOnlyList<Component> Changers => _gaze.Changers;

    /// <summary>
    /// Every second frame where the processor draws: whatever is slow or mere noise then stays as it was, all together, so that less has to be drawn.
    /// </summary>
    internal bool IsBetween => Easel is { Keeps: true } && !Rests && FrameCount % 2 != 0;

    /// <summary>The same for who stands at a place of the window: its halves take turns, so that no frame has all the work. While all of it changes they go together.</summary>
    internal bool IsBetweenAt(float x) => x > Screen.Width / 2f && FrameCount - _allChanged > 1 ? Easel is { Keeps: true } && !Rests && FrameCount % 2 == 0 : IsBetween;

    /// <summary>Whether a flash, or whatever else changes all that is seen, may do so in this frame. Where that is dear, every fourth one is enough, and several go together; how it ends it shows in any case.</summary>
    public bool MayChangeAll()
    {
        // Beside a gliding camera it costs nothing more.
        var isSoon = FrameCount - _allChanged < BetweenChanges && FrameCount - _glided > 2;
        if (FrameCount != _allChanged && (IsBetween || (Easel is { Keeps: true } && !Rests && isSoon))) return false;
        _allChanged = FrameCount;
        return true;
    }

    /// <summary>Whether what changes most of the window and goes on for a while may do so in this frame, such as a camera on its way: in every second one where that is dear, so that its steps stay even.</summary>
    public bool MayGlide()
    {
        if (IsBetween) return false;
        _allChanged = _glided = FrameCount;
        return true;
    }

    /// <summary>Whether the player moves something, or what he let go still runs: that is seen in every frame.</summary>
    private bool FollowsHand => Input.Pressed || FrameCount - _scrolled < BetweenChanges;

    /// <summary>Something was scrolled in this frame.</summary>
    internal void NoteScroll() => _scrolled = FrameCount;

    /// <summary>Has the next frame drawn whole.</summary>
    internal void Wake() => _gaze.Wake();

    /// <summary>Shakes what the player holds, with a strength up to 1 and for some seconds; null where he holds nothing of the kind, as at a window: its library knows no gamepad that shakes.</summary>
    public Action<float, double>? Pulse { get; set; }

    /// <summary>Tells the player something beside the game, with a title and a text, and answers whether the system could; null where there is no desktop.</summary>
    public Func<string, string, Task<bool>>? Notify { get; set; }

    /// <summary>True once the game has asked to be closed; its host ends after this frame.</summary>
    public bool Left { get; private set; }

    /// <summary>Closes the game, as the window's own button does.</summary>
    public void Leave() => Left = true;
}
