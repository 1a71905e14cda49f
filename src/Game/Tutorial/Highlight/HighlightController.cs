using SkiaSharp;

namespace Cowbell.Game.Tutorial.Highlight;

/// <summary>How much is taken from what doesn't answer: nothing, so much that buttons look closed, or nearly all.</summary>
public enum Dimming { None, Calm, Dark }

/// <summary>
/// Dims the whole screen but for the things that the player shall look at or use, and waits for his tap where a story only goes on.
/// The holes stay on their things wherever these move.
/// </summary>
[Kept("Lessons light up whole controls.", nameof(UnmaskSprite), nameof(UnmaskSprites))]
public sealed class HighlightController : SceneSingleton<HighlightController>
{
    private static readonly byte[] _dimming = [0, 0x60, 0xA8];

    /// <summary>Whoever taps words away may tap once too often; whoever was about to when they went by themselves needs longer to see it.</summary>
    private const double DoubleTap = 0.35, Reaction = 0.9, Longest = 2;

    private readonly List<(HighlightHandle Handle, Action<Tint> Open)> _handles = [];
    private int _lastId;
    private Tint _imgHighlightBG = null!;
    private SkipPanel _skipPanel = null!;
    private Box _lateTaps = null!;
    private double _lateTapsEnd, _lateTapsLimit;

    /// <summary>Dims everything.</summary>
    public HighlightHandle ActivateHighlight() => Add(static _ => { });

    /// <summary>Leaves out what has the outline of a picture.</summary>
    public HighlightHandle UnmaskSprite(Image target) => UnmaskSprites([target]);

    /// <summary>Leaves out several pictures at once.</summary>
    public HighlightHandle UnmaskSprites(IReadOnlyList<Image> targets) => Add(tint =>
    {
        foreach (var target in targets) tint.OpenShape(target);
    });

    /// <summary>Leaves out a picture that stands in the world.</summary>
    public HighlightHandle UnmaskSprite(Prop target) => Add(tint =>
    {
        if (target.Sprite is not { } sprite) return;
        var area = sprite.Frame;
        var pivot = target.Pivot ?? sprite.Origin;
        area.Offset(-pivot.X, -pivot.Y);
        tint.Open(target.Object, area: area);
    });

    /// <summary>Leaves out the place of a control.</summary>
    public HighlightHandle UnmaskRect(Element target) => UnmaskRects([target]);

    /// <summary>Leaves out the places of several controls at once.</summary>
    public HighlightHandle UnmaskRects(IReadOnlyList<Element> targets) => Add(tint =>
    {
        foreach (var target in targets) tint.Open(target.Object, margin: 8);
    });

    /// <summary>Leaves out things themselves, and nothing of what is around them or shines through.</summary>
    public HighlightHandle ShowBright(IReadOnlyList<Element> things) => Add(tint =>
    {
        foreach (var thing in things) tint.Raise(thing.Object);
    });

    /// <summary>Leaves out what is only to be looked at.</summary>
    /// <param name="area">A place beside it instead, in its units.</param>
    public HighlightHandle UnmaskView(Element target, SKRect? area = null) => Add(tint => tint.Open(target.Object, area is null ? 8 : 0, area: area, passes: false));

    /// <summary>Whether a tap on it comes to nothing, because a lesson or a story is about something else.</summary>
    public bool Bars(SceneObject thing) => _imgHighlightBG.Active && !_imgHighlightBG.LetsThrough(thing);

    /// <summary>Without any colour, too, the holes are the only way for a tap.</summary>
    public void SetDimming(Dimming dimming) => _imgHighlightBG.Color = Stage.Views.Style.Tones["plum"].Base.WithAlpha(_dimming[(int)dimming]);

    /// <summary>Ends a handle; the screen is free with the last one.</summary>
    public void DisposeHandle(HighlightHandle handle)
    {
        if (_handles.RemoveAll(known => known.Handle == handle) > 0) Refresh();
    }

    /// <summary>Lets a tap anywhere go on, or no longer. Whoever speaks says so: <see cref="Dialogs.DialogMessageData.AsksForTap"/>.</summary>
    /// <inheritdoc cref="SkipPanel.SetActive"/>
    public void SetSkipPanelActive(bool state, bool isNeeded = true)
    {
        var wasThere = _skipPanel.Object.Shown;
        _skipPanel.SetActive(state, isNeeded);
        if (state) _lateTaps.Object.Shown = false;
        else if (wasThere) TakeLateTaps(_skipPanel.IsTapped);
    }

    /// <summary>Words have just gone: taps that were still meant for them reach nothing that lay beneath.</summary>
    /// <param name="isTapped">Whether the player has tapped them away, and not they gone by themselves.</param>
    /// <param name="words">Where they stood, if they kept him from nothing elsewhere.</param>
    public void TakeLateTaps(bool isTapped, Element? words = null)
    {
        if (words is null) (_lateTaps.Width, _lateTaps.Height, _lateTaps.X, _lateTaps.Y) = (new(null, 1), new(null, 1), 0, 0);
        else
        {
            var place = _lateTaps.Object.Parent!.FromScreen(words.Object.ScreenPlace);
            (_lateTaps.Width, _lateTaps.Height, _lateTaps.X, _lateTaps.Y) = (words.Size.X, words.Size.Y, place.X, place.Y);
        }
        _lateTapsEnd = Clock.Real.Time + (isTapped ? DoubleTap : Reaction);
        _lateTapsLimit = Clock.Real.Time + Longest;
        _lateTaps.Object.Shown = true;
    }

    /// <summary>Words are there that go with a tap.</summary>
    public bool HasWords => _skipPanel.Object.Shown;

    /// <summary>When words that go with a tap were there last, by the real clock.</summary>
    public long LastWords => _skipPanel.GoneAt;

    /// <summary>They went by themselves, and no tap has said that they were read.</summary>
    public bool HavePassed => !_skipPanel.IsTapped;

    /// <summary>Waits until the player has tapped anywhere.</summary>
    public async Task WaitForTap(CancellationToken token)
    {
        var taps = _skipPanel.Taps;
        SetSkipPanelActive(true);
        try { await Frames.Until(() => _skipPanel.Taps != taps, token); }
        finally { SetSkipPanelActive(false); }
    }

    /// <summary>Waits for a tap that the player made on purpose: one in the panel's first moments doesn't count.</summary>
    public async Task OnSkipAsync(CancellationToken token = default)
    {
        var taps = _skipPanel.Taps;
        await Frames.Until(() => _skipPanel.Taps != taps, token);
    }

    protected override void Created()
    {
        var canvas = new SceneObject("highlight", Object).Add<Canvas>();
        canvas.PutOn(UILayer.Tutorial);
        _imgHighlightBG = new SceneObject("dimming", canvas.Object) { Shown = false }.Add(new Tint { Left = 0, Right = 0, Top = 0, Bottom = 0 });
        _imgHighlightBG.Tapped += static () => HandController.TryGetInstance?.Insist();
        _skipPanel = Stage.Views.Make<SkipPanel>(canvas.Object);
        _skipPanel.PutOn(UILayer.Tutorial, 2);
        _lateTaps = new SceneObject("late-taps", canvas.Object) { Shown = false }.Add(new Box());
        _lateTaps.PutOn(UILayer.Tutorial, 1);
        // Whoever still taps away hasn't looked yet; but who never stops shall get on, too.
        _lateTaps.Tapped += () => _lateTapsEnd = Math.Clamp(Clock.Real.Time + DoubleTap, _lateTapsEnd, _lateTapsLimit);
    }

    protected override void Update()
    {
        if (_lateTaps.Object.Shown && Clock.Real.Time > _lateTapsEnd) _lateTaps.Object.Shown = false;
    }

    private HighlightHandle Add(Action<Tint> open)
    {
        var handle = new HighlightHandle(++_lastId);
        _handles.Add((handle, open));
        SetDimming(Dimming.Dark);
        Refresh();
        return handle;
    }

    private void Refresh()
    {
        _imgHighlightBG.CloseAll();
        foreach (var (_, open) in _handles) open(_imgHighlightBG);
        _imgHighlightBG.Object.Shown = _handles.Count > 0;
    }
}
