using System.Globalization;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>One of those who wait in a level, with how many there are of him.</summary>
public sealed class CharacterItem : Component
{
    private CharacterSummaryView _summaryView = null!;
    private Label _txtCount = null!;

    /// <param name="kind">All alike; the strongest of them is shown.</param>
    public void SetItemData(IReadOnlyCollection<CharacterDynamicData> kind)
    {
        var character = kind.First().GetCharacterData()!;
        _summaryView.SetData(character, kind.MaxBy(enemy => CharacterUtility.CalculatePower(character, enemy)));
        _txtCount.Object.Shown = kind.Count > 1;
        _txtCount.Text = string.Create(CultureInfo.InvariantCulture, $"x{kind.Count}");
    }
}
