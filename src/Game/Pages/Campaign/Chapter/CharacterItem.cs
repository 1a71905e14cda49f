using System.Globalization;
using Cowbell.Game.BattleView.Info;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>One of those who wait in a level, with how many there are of him.</summary>
public sealed class CharacterItem : Component
{
    private CharacterSummaryView _summaryView = null!;
    private Label _txtCount = null!;

    /// <summary>Shows all who wait in a level.</summary>
    public static void ShowAll(Row row, LevelData level)
    {
        var kinds = level.GetAllEnemies().OfType<CharacterDynamicData>().Where(static enemy => enemy.GetCharacterData() is not null).GroupBy(static enemy => enemy.Id);
        row.Fill<CharacterItem, IGrouping<string?, CharacterDynamicData>>(kinds, static (item, kind) => item.SetItemData([.. kind]));
    }

    /// <param name="kind">All alike; of them whoever bears most is shown.</param>
    public void SetItemData(IReadOnlyCollection<CharacterDynamicData> kind)
    {
        var character = kind.First().GetCharacterData()!;
        _summaryView.SetData(character, kind.MaxBy(enemy => CharacterUtility.CalculateStats(character, enemy).Primary.Health));
        _txtCount.Object.Shown = kind.Count > 1;
        _txtCount.Text = string.Create(CultureInfo.InvariantCulture, $"x{kind.Count}");
    }
}
