using System.Globalization;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>A chapter in the strip of chapters. One that is locked can be looked at too.</summary>
public sealed class ChapterItem : Component
{
    private const double FadeTime = 0.6;

    private Button _btnSelect = null!;
    private Label _txtChapter = null!;
    private SceneObject _lockObj = null!;
    private Action<ChapterItem>? _onClick;

    /// <summary>Counted from 0.</summary>
    public int Index { get; private set; }

    public void SetItemData(int index, bool isLocked, Action<ChapterItem> onClick)
    {
        (Index, _onClick) = (index, onClick);
        SetSelected(false);
        _txtChapter.Text = (index + 1).ToString(CultureInfo.InvariantCulture);
        _lockObj.Shown = isLocked;
    }

    public void SetSelected(bool selected) => _btnSelect.Tone = Stage.Views.Style.Tones[selected ? "saffron" : "aubergine"];

    public void HideLock() => _lockObj.Shown = false;

    /// <summary>Lets the lock fade away. Afterwards it is gone, however this ended.</summary>
    public async Task PlayUnlockAsync(CancellationToken token)
    {
        _lockObj.Shown = true;
        try
        {
            await this.Tween(static (item, opacity) => item._lockObj.Opacity = opacity, 1, 0, FadeTime, Ease.CubicOut).With(token);
        }
        finally
        {
            if (_lockObj.Alive()) (_lockObj.Opacity, _lockObj.Shown) = (1, false);
        }
    }

    protected override void Created() => _btnSelect.Tapped += () => _onClick?.Invoke(this);
}
