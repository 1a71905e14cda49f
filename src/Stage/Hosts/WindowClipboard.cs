using Raylib_cs;

namespace Cowbell;

/// <summary>The system's own clipboard, as long as there is a window.</summary>
internal sealed class WindowClipboard : Clipboard
{
    public override string Text
    {
        get => Raylib.GetClipboardText_();
        set => Raylib.SetClipboardText(value);
    }
}
