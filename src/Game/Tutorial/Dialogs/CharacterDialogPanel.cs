using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A bubble that points to somebody or something, on the side where there is room.</summary>
public sealed class CharacterDialogPanel : DialogPanel
{
    /// <summary>From the bubble's edge to the tip of its tail.</summary>
    internal const float Tail = 78;

    private const float Gap = 26;

    /// <summary>The height of the tag that asks for a tap.</summary>
    private const float GoOn = 48;

    /// <summary>What is beyond the window can't be read: anything else is better.</summary>
    private const float Beyond = 100;

    /// <summary>Hardly wider than the target is what belongs to it.</summary>
    private const float Belongs = 1.3f;

    /// <summary>Such a share of one thing may be hidden before lines become so short.</summary>
    private const float Bearable = 0.1f, Narrow = 430;

    private const float Highest = 190 - 540 + 26;

    /// <summary>There the player's cards begin, and so far below his feet the ring ends in which somebody stands.</summary>
    private const float Hand = 806 - 540, BelowFeet = 20;

    // What is said in passing is smaller. Where it reaches up to the plate that says whose turn it is, it leaves the middle of the window free.
    private const float Small = 34, HalfPlate = 135, Aside = 60, BesidePlate = 130 - 540 + 26;
    private static readonly Edges _little = new(8, 24, 9, 24);

    private bool _leavesMiddle;
    private Vector2 _size;

    private Box _bubble = null!;
    private Box _reverseTransforms = null!;
    private Label _txtText = null!, _txtGoOn = null!;

    public override Element Bubble => _bubble;

    /// <summary>There is no side on which it would cover nobody who must be seen.</summary>
    public bool IsInTheWay { get; private set; }

    public override void SetUp(DialogMessageData data)
    {
        base.SetUp(data);
        _txtText.Text = data.Message;
        _txtGoOn.Object.Shown = data.AsksForTap;
        if (data.IsTimedGameplay) (_txtText.Font, _bubble.Pad) = (_txtText.Font with { Size = Small }, _little);
        BreakInto(data.WidestLine);
        if (!data.IsTimedGameplay && data.Spares.Count > 0 && data.Target is { } target && Element.Of(target) is { } thing) FindRoom(thing);
        _reverseTransforms.Object.Scale = new Vector2(data.ReverseScale ? -1 : 1, data.IsBelow ? -1 : 1);
        if (data.IsBelow) (_bubble.Top, _bubble.Bottom) = (_bubble.Bottom, null);
        if (data.IsBeside)
        {
            _reverseTransforms.Look = Stage.Views.Style.Looks["bubble-beside"];
            _bubble.Bottom = null;
        }
        var side = data.IsBeside ? Gap : -Tail;
        _leavesMiddle = data.IsTimedGameplay && LeavesMiddle(data);
        if (!data.IsTimedGameplay && !data.IsBeside && !HasRoom(1) && HasRoom(-1)) _reverseTransforms.Object.Scale *= new Vector2(-1, 1);
        var hides = data.IsTimedGameplay && Covers(data.Spares);
        if (hides && data.Ground is { } ground) StandBelow(ground);
        else if (hides)
        {
            _reverseTransforms.Object.Scale *= new Vector2(-1, 1);
            IsInTheWay = _leavesMiddle || !HasRoomOutside(FindPlace()) || Covers(data.Spares);
        }
        if (_reverseTransforms.Object.Scale.X < 0) _bubble.Right = side;
        else _bubble.Left = side;
        Follow();
    }

    /// <summary>Whether it hides one of these places, in pixels of the window.</summary>
    public bool Covers(IReadOnlyList<SKRect> places)
    {
        if (places.Count == 0 || Object.Parent is not { } canvas) return false;
        var tip = FindPlace();
        var own = SKRect.Create(_reverseTransforms.Object.Scale.X > 0 ? tip.X - Tail : tip.X + Tail - _size.X, Data.IsBelow ? tip.Y + Gap : tip.Y - _size.Y, _size.X, _size.Y);
        return places.Any(place =>
        {
            var (start, end) = (canvas.FromScreen(new Vector2(place.Left, place.Top)), canvas.FromScreen(new Vector2(place.Right, place.Bottom)));
            return own.IntersectsWith(new SKRect(start.X, start.Y, end.X, end.Y));
        });
    }

    // At his feet, towards the middle, if nothing is hidden there and the hand stays free.
    private void StandBelow(SceneObject ground)
    {
        var (data, canvas, above, scale) = (Data, Object.Parent!, Data.Position, _reverseTransforms.Object.Scale);
        data.Position += canvas.FromScreen(ground.ScreenPlace) + new Vector2(0, BelowFeet) - FindPlace();
        data.IsBelow = true;
        _reverseTransforms.Object.Scale = new Vector2(data.ReverseScale ? -1 : 1, -1);
        if (FindPlace().Y + Gap + _size.Y > Hand || Covers(data.Spares)) (data.Position, data.IsBelow, _reverseTransforms.Object.Scale) = (above, false, scale);
        else (_bubble.Top, _bubble.Bottom, _leavesMiddle) = (_bubble.Bottom, null, false);
    }

    private void BreakInto(float widest)
    {
        _txtText.Text = Data.Message;
        _txtText.Width = Break(_txtText, widest);
        _size = _txtText.SizeWithin(_txtText.Width.Units ?? widest) + _bubble.Pad.Size + new Vector2(0, Data.AsksForTap ? GoOn : 0);
    }

    // Where long lines hide something on every side, short ones may not.
    private void FindRoom(Element thing)
    {
        var hidden = TakeFreestSide(thing);
        if (hidden < Bearable || Data.WidestLine <= Narrow) return;
        BreakInto(Narrow);
        if (TakeFreestSide(thing) < hidden) return;
        BreakInto(Data.WidestLine);
        TakeFreestSide(thing);
    }

    // The usual side first, and then above, beside and below.
    private float TakeFreestSide(Element thing)
    {
        var data = Data;
        var canvas = Object.Parent!;
        var half = Element.Of(canvas)!.Size / 2;
        var (target, window, spares) = (InCanvas(BattleWords.FrameOf(thing)), new SKRect(-half.X, -half.Y, half.X, half.Y), data.Spares.Select(InCanvas).ToList());
        // What belongs to it, such as the signs over his bars, isn't hidden by its own bubble.
        if (spares.Find(spare => SKRect.Inflate(spare, 1, 1).Contains(target) && spare.Width < target.Width * Belongs) is { IsEmpty: false } whole) target = whole;
        (bool IsBeside, bool IsBelow, bool IsReversed) usual = (data.IsBeside, data.IsBelow, data.ReverseScale);
        var chosen = new[] { usual, usual with { IsReversed = !usual.IsReversed }, (false, false, false), (false, false, true), (true, false, false), (true, false, true), (false, true, false), (false, true, true) }.MinBy(Hides);
        (data.IsBeside, data.IsBelow, data.ReverseScale) = chosen;
        data.Position = TipOf(chosen) - canvas.FromScreen(thing.Object.ScreenPlace);
        return Hides(chosen);

        Vector2 TipOf((bool IsBeside, bool IsBelow, bool IsReversed) side) =>
            side.IsBeside ? new(side.IsReversed ? target.Left : target.Right, target.MidY) : new(target.MidX, side.IsBelow ? target.Bottom : target.Top);

        float Hides((bool IsBeside, bool IsBelow, bool IsReversed) side)
        {
            var (tip, way) = (TipOf(side), side.IsReversed ? -1 : 1);
            var near = tip.X + way * (side.IsBeside ? Gap : -Tail);
            var top = side.IsBeside ? tip.Y - _size.Y / 2 : side.IsBelow ? tip.Y + Gap : tip.Y - Gap - _size.Y;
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

    // Who stands far back speaks over his own side, if there is room.
    private bool LeavesMiddle(DialogMessageData data)
    {
        var place = FindPlace();
        if (place.Y >= Highest + _size.Y || !HasRoomOutside(place)) return false;
        _reverseTransforms.Object.Scale = new Vector2(data.ReverseScale ? 1 : -1, 1);
        return true;
    }

    private bool HasRoomOutside(Vector2 place) => Math.Abs(place.X) + _size.X - Tail <= Stage.Screen.Width / Canvas.ScaleOf(Stage.Screen) / 2;

    /// <param name="way">1 for the side on which it is, -1 for the other.</param>
    private bool HasRoom(int way) => FindPlace().X * _reverseTransforms.Object.Scale.X * way + _size.X - Tail <= Stage.Screen.Width / Canvas.ScaleOf(Stage.Screen) / 2;

    private Vector2 FindPlace() => Data.Target.Alive() && Object.Parent is { } canvas ? Data.Position + canvas.FromScreen(Data.Target.ScreenPlace) : Data.Position;

    private void Follow()
    {
        var element = Element.Of(Object)!;
        var place = FindPlace();
        var highest = Highest;
        var toRight = _reverseTransforms.Object.Scale.X;
        // On his way through the middle he has it above his head.
        if (_leavesMiddle && HalfPlate + Tail - place.X * toRight is var aside and < Aside)
        {
            highest = BesidePlate;
            place.X += Math.Max(0, aside) * toRight;
        }
        // The order of turns above the field stays readable.
        (element.X, element.Y) = (place.X, Data is { Type: DialogType.CharacterDialog, FollowTarget: true } ? Math.Max(place.Y, highest + _bubble.Size.Y) : place.Y);
    }
}
