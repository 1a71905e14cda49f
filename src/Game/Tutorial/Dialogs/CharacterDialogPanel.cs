using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A bubble that points to somebody or something, on the side where there is room.</summary>
public sealed class CharacterDialogPanel : DialogPanel
{
    /// <summary>From the bubble's corner to the tip of its tail.</summary>
    internal const float Tail = 78;

    /// <summary>From there to what it points to.</summary>
    private const float Gap = 34;

    /// <summary>The height of the tag that asks for a tap.</summary>
    private const float GoOn = 48;

    /// <summary>What is beyond the window can't be read: anything else is better.</summary>
    private const float Beyond = 100;

    /// <summary>Hardly wider than the target is what belongs to it.</summary>
    private const float Belongs = 1.3f;

    /// <summary>Such a share of one thing may be hidden before lines become so short.</summary>
    private const float Bearable = 0.1f, Narrow = 430;

    /// <summary>Above this lies the order of turns: whoever speaks on his way takes his bubble no higher.</summary>
    private const float Highest = 130 - 540;

    /// <summary>Nobody's mouth is farther below the upper end of what belongs to him.</summary>
    private const float Mouth = 90;

    /// <summary>There the player's cards begin: whoever stands right above them has his bubble before his legs.</summary>
    private const float Hand = 800 - 540;

    // What is said in passing is smaller.
    private const float Small = 34;
    private static readonly Edges _little = new(8, 24, 9, 24);

    private Vector2 _size;

    private Box _bubble = null!;
    private Box _reverseTransforms = null!;
    private Label _txtText = null!, _txtGoOn = null!;

    private readonly record struct Side(bool IsBeside, bool IsBelow, bool IsReversed);

    public override Element Bubble => _bubble;

    /// <summary>There is no side on which it would cover nothing that must be seen.</summary>
    public bool IsInTheWay { get; private set; }

    public override void SetUp(DialogMessageData data)
    {
        base.SetUp(data);
        _txtGoOn.Object.Shown = data.AsksForTap;
        if (data.IsTimedGameplay) (_txtText.Font, _bubble.Pad) = (_txtText.Font with { Size = Small }, _little);
        IsInTheWay = FindRoom() >= Bearable;
        _reverseTransforms.Object.Scale = new Vector2(data.ReverseScale ? -1 : 1, data.IsBelow ? -1 : 1);
        if (data.IsBelow) (_bubble.Top, _bubble.Bottom) = (_bubble.Bottom, null);
        if (data.IsBeside)
        {
            _reverseTransforms.Look = Stage.Views.Style.Looks["bubble-beside"];
            _bubble.Bottom = null;
        }
        var side = data.IsBeside ? Gap : -Tail;
        if (data.ReverseScale) _bubble.Right = side;
        else _bubble.Left = side;
        Follow();
    }

    // Where long lines hide something on every side, short ones may not.
    private float FindRoom()
    {
        var hidden = TakeFreestSide(Data.WidestLine);
        if (hidden < Bearable || Data.WidestLine <= Narrow) return hidden;
        return TakeFreestSide(Narrow) is var less && less < hidden ? less : TakeFreestSide(Data.WidestLine);
    }

    // The usual side first, and then above, beside and below.
    private float TakeFreestSide(float widest)
    {
        _txtText.Text = Data.Message;
        _txtText.Width = Break(_txtText, widest);
        _size = _txtText.SizeWithin(_txtText.Width.Units ?? widest) + _bubble.Pad.Size + new Vector2(0, Data.AsksForTap ? GoOn : 0);

        var (data, canvas) = (Data, Object.Parent!);
        var half = Element.Of(canvas)!.Size / 2;
        var (window, spares, given) = (new SKRect(-half.X, -half.Y, half.X, half.Y), data.Spares.Select(InCanvas).ToList(), FindPlace());
        var frame = data.Frame ?? (spares.Count > 0 && data.Target is { } thing && Element.Of(thing) is { } element ? BattleWords.FrameOf(element) : null);
        var target = frame is { } seen ? InCanvas(seen) : default;
        // What belongs to it, such as the signs over his bars, isn't hidden by its own bubble.
        if (spares.Find(spare => SKRect.Inflate(spare, 1, 1).Contains(target) && spare.Width < target.Width * Belongs) is { IsEmpty: false } whole) target = whole;
        Side usual = new(data.IsBeside, data.IsBelow, data.ReverseScale);
        Side[] sides = [usual, usual with { IsReversed = !usual.IsReversed }];
        if (frame is not null) sides = [.. sides, new(false, false, false), new(false, false, true), new(true, false, false), new(true, false, true), new(false, true, false), new(false, true, true)];
        var chosen = sides.MinBy(Hides);
        (data.IsBeside, data.IsBelow, data.ReverseScale) = (chosen.IsBeside, chosen.IsBelow, chosen.IsReversed);
        data.Position += TipOf(chosen) - given;
        return Hides(chosen);

        Vector2 TipOf(Side side) => frame is null ? given
            : side.IsBeside ? new(side.IsReversed ? target.Left : target.Right, Math.Min(target.MidY, target.Top + Mouth)) : new(target.MidX, !side.IsBelow ? target.Top : data.Frame is null ? target.Bottom : Math.Min(target.Bottom, Hand - Gap - _size.Y));

        float Hides(Side side)
        {
            var (tip, way) = (TipOf(side), side.IsReversed ? -1 : 1);
            var near = tip.X + way * (side.IsBeside ? Gap : -Tail);
            var top = Math.Max(Ceiling, side.IsBeside ? tip.Y - _size.Y / 2 : side.IsBelow ? tip.Y + Gap : tip.Y - Gap - _size.Y);
            var own = new SKRect(near, top, near + way * _size.X, top + _size.Y).Standardized;
            return spares.Sum(spare => Share(spare, own)) + Beyond * (1 - Share(own, window));
        }

        SKRect InCanvas(SKRect place)
        {
            var (from, to) = (canvas.FromScreen(new Vector2(place.Left, place.Top)), canvas.FromScreen(new Vector2(place.Right, place.Bottom)));
            return new SKRect(from.X, from.Y, to.X, to.Y).Standardized;
        }

        static float Share(SKRect place, SKRect cover) => SKRect.Intersect(place, cover) is { IsEmpty: false } hidden ? hidden.Width * hidden.Height / (place.Width * place.Height) : 0;
    }

    protected override void LateUpdate()
    {
        if (Data.FollowTarget) Follow();
    }

    private float Ceiling => Data is { Type: DialogType.CharacterDialog, FollowTarget: true } ? Highest : float.MinValue;

    private Vector2 FindPlace() => Data.Target.Alive() && Object.Parent is { } canvas ? Data.Position + canvas.FromScreen(Data.Target.ScreenPlace) : Data.Position;

    private void Follow()
    {
        var (element, place) = (Element.Of(Object)!, FindPlace());
        (element.X, element.Y) = (place.X, Math.Max(place.Y, Ceiling + (Data.IsBeside ? _size.Y / 2 : Data.IsBelow ? -Gap : _size.Y + Gap)));
    }
}
