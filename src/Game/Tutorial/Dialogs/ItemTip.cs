using System.Numerics;

namespace Cowbell.Game.Tutorial.Dialogs;

/// <summary>While a finger rests on something, a bubble says what that is. It goes when the finger lets go, or the thing itself does.</summary>
/// <param name="words">Asked for each time; null says nothing.</param>
/// <param name="edge">How far from its middle the bubble points to it: over it, or where the window ends there, below it.</param>
public sealed class ItemTip(Func<string?> words, float edge) : Component
{
    /// <summary>In this part of the window there is no room above a thing.</summary>
    private const float Upper = 0.4f;

    private DialogHandle _dialog;

    /// <summary>Says it until it is closed.</summary>
    public void Open()
    {
        Close();
        if (words() is not { Length: > 0 } text) return;
        var isBelow = Object.ScreenPlace.Y < Upper * Stage.Screen.Height;
        _dialog = DialogController.Instance.ShowDialog(new DialogMessageData
        {
            Type = DialogType.ItemTip, Message = text, Target = Object, Position = new Vector2(0, isBelow ? edge : -edge), IsBelow = isBelow, Singleton = true,
            ReverseScale = DialogController.ShareOf(Object) > 0.5f, ManualDispose = true, FollowTarget = true,
        });
    }

    protected override void Created() => Element.Of(Object)!.Held += isHeld =>
    {
        if (isHeld) Open();
        else Close();
    };

    protected override void Disabled() => Close();

    private void Close()
    {
        _dialog.Dispose();
        _dialog = default;
    }
}
