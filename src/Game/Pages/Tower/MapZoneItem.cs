/*
 * Shows one zone as a button with a number, a lock and a mark for being chosen. SetData must come
 * first, since SetSelectedIndex reads the lock and Index it leaves behind, and taps do nothing
 * without its data. A tap on a zone the player has reached goes back to the page through the
 * callback; an earlier one gets a message.
 */
using System.Globalization;

namespace Cowbell.Game.Pages.Tower;

/// <summary>A stretch of the map, which holds some levels.</summary>
public sealed class MapZoneItem : Component
{
    private const double ReadingTime = 3.5, UnlockTime = 0.5;

    private Button _btnZone = null!;
    private Label _txtZoneId = null!;
    private SceneObject _selectedObj = null!, _lockPanel = null!;
    private MapZoneData? _data;
    private Action<int>? _onSelect;
    private int _level;

    /// <summary>Its place on the map.</summary>
    public int Index { get; private set; }

    /// <summary>Where its stars come from.</summary>
    public SceneObject StarTrans => _btnZone.Object;

    public void SetData(MapZoneData data, int index, bool isPreview, int level, Action<int> onSelect)
    {
        (_data, Index, _level, _onSelect) = (data, index, level, onSelect);
        _lockPanel.Shown = isPreview || data.IsPreview || level < data.First;
        _txtZoneId.Object.Shown = !_lockPanel.Shown;
        _txtZoneId.Text = (index + 1).ToString(CultureInfo.InvariantCulture);
    }

    public void SetSelectedIndex(int selectedIndex)
    {
        _selectedObj.Shown = selectedIndex == Index;
        // The lock goes before the choice: a locked zone stays ash even when chosen.
        _btnZone.Tone = Stage.Views.Style.Tones[_lockPanel.Shown ? "ash" : selectedIndex == Index ? "turquoise" : "saffron"];
    }

    /// <summary>The lock springs off.</summary>
    public async Task PlayUnlockAnimation()
    {
        Sounds.Instance.Play("gate");
        // SetData has already hidden the lock of a zone just reached, so it is put back to be
        // faded away.
        _lockPanel.Shown = true;
        await this.Tween(static (item, opacity) => item._lockPanel.Opacity = opacity, 1, 0, UnlockTime, Ease.CubicOut);
        (_lockPanel.Shown, _lockPanel.Opacity) = (false, 1);
    }

    protected override void Created() => _btnZone.Tapped += () =>
    {
        if (_data is not { } zone) return;
        // Levels count from 0 but are spoken of from 1. A preview zone the player has reached can
        // still be chosen.
        if (_level < zone.First) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("MapZoneLockedToast").WithParam(zone.First + 1), ReadingTime);
        else _onSelect?.Invoke(Index);
    };
}
