using System.Numerics;
using SkiaSharp;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A bubble that points to somebody or something, on the side where there is room.</summary>
public sealed class CharacterDialogPanel : DialogPanel
{
    /// <summary>From the bubble's edge to the tip of its tail.</summary>
    internal const float Tail = 78;

    private const float Gap = 26;
    private const float Highest = 190 - 540 + 26;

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
        _txtText.Width = Break(_txtText, data.WidestLine);
        _reverseTransforms.Object.Scale = new Vector2(data.ReverseScale ? -1 : 1, data.IsBelow ? -1 : 1);
        if (data.IsBelow) (_bubble.Top, _bubble.Bottom) = (_bubble.Bottom, null);
        if (data.IsBeside)
        {
            _reverseTransforms.Look = Stage.Views.Style.Looks["bubble-beside"];
            _bubble.Bottom = null;
        }
        var side = data.IsBeside ? Gap : -Tail;
        _size = _txtText.SizeWithin(_txtText.Width.Units ?? data.WidestLine) + _bubble.Pad.Size;
        _leavesMiddle = data.IsTimedGameplay && LeavesMiddle(data);
        if (!data.IsTimedGameplay && !data.IsBeside && !HasRoom(1) && HasRoom(-1)) _reverseTransforms.Object.Scale *= new Vector2(-1, 1);
        if (Covers(data.Spares))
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
        var own = SKRect.Create(_reverseTransforms.Object.Scale.X > 0 ? tip.X - Tail : tip.X + Tail - _size.X, tip.Y - _size.Y, _size.X, _size.Y);
        return places.Any(place =>
        {
            var (start, end) = (canvas.FromScreen(new Vector2(place.Left, place.Top)), canvas.FromScreen(new Vector2(place.Right, place.Bottom)));
            return own.IntersectsWith(new SKRect(start.X, start.Y, end.X, end.Y));
        });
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
