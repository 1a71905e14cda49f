/*
 * Puts a scene's name on a button and passes each tap to the callback of the latest Show, as the
 * handler is attached once.
 */
namespace Cowbell.Workshop.Gallery;

/// <summary>A scene's name in the gallery's list.</summary>
public sealed class GalleryRow : Component
{
    private Button _open = null!;
    private Action? _opened;

    public void Show(string name, bool chosen, Action opened)
    {
        _open.Text = name;
        _open.Tone = Stage.Views.Style.Tones[chosen ? "saffron" : "aubergine"];
        _opened = opened;
    }

    protected override void Created() => _open.Tapped += () => _opened?.Invoke();
}
