using System.Numerics;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>A bubble that points to somebody or something, on the side where there is room.</summary>
public sealed class CharacterDialogPanel : DialogPanel
{
    // From the bubble's edge to the tip of its tail.
    private const float Tail = 78, Gap = 26;
    private const float Highest = 190 - 540 + 26;

    private Box _bubble = null!;
    private Box _reverseTransforms = null!;
    private Label _txtText = null!, _txtGoOn = null!;

    public override Element Bubble => _bubble;

    public override void SetUp(DialogMessageData data)
    {
        base.SetUp(data);
        _txtText.Text = data.Message;
        _txtGoOn.Object.Shown = data.AsksForTap;
        _txtText.Width = Break(_txtText, data.WidestLine);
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

    protected override void LateUpdate()
    {
        if (Data.FollowTarget) Follow();
    }

    private void Follow()
    {
        var element = Element.Of(Object)!;
        var place = Data.Position;
        if (Data.Target.Alive() && Object.Parent is { } canvas) place += canvas.FromScreen(Data.Target.ScreenPlace);
        // The order of turns above the field stays readable.
        (element.X, element.Y) = (place.X, Data is { Type: DialogType.CharacterDialog, FollowTarget: true } ? Math.Max(place.Y, Highest + _bubble.Size.Y) : place.Y);
    }
}
