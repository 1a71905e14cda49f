using Cowbell.Game.BattleView.Info;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>One of those who wait in a level.</summary>
public sealed class CharacterItem : Component
{
    private CharacterSummaryView _summaryView = null!;

    public void SetItemData(CharacterDynamicData dynamicData)
    {
        if (dynamicData.GetCharacterData() is { } character) _summaryView.SetData(character, dynamicData);
    }
}
