using System.Globalization;

namespace Cowbell.Game.Pages.Arena;

/// <summary>One of a team, by his head and his level.</summary>
public sealed class ArenaFace : Component
{
    private Box _side = null!;
    private Image _head = null!;
    private Label _level = null!;

    public void SetItemData(CharacterDynamicData animal, string tone)
    {
        _side.Tone = Stage.Views.Style.Tones[tone];
        _head.Art = animal.GetCharacterData()?.HeadArtLoader;
        _level.Text = (animal.XPLevel + 1).ToString(CultureInfo.InvariantCulture);
    }
}
