using System.Globalization;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Game.BattleView.Info;

/// <summary>How far a card has come, or that it is still locked.</summary>
public sealed class CharacterPanelCardItem : Component
{
    private static readonly string[] _tones = ["common", "turquoise", "saffron"];

    private Label _txtLevel = null!;
    private Image _lockObj = null!;

    public void SetItemData(int index, CharacterData data, CharacterDynamicData dynamicData)
    {
        if (index < 0 || index >= data.Cards.Length) return;
        var card = data.Cards[index];
        var isLocked = dynamicData.GearLevel + 1 < card.UnlockGearLevel;
        _lockObj.Object.Shown = isLocked;
        _txtLevel.Text = isLocked ? "" : (dynamicData.GetCardLevel(card.Id) + 1).ToString(CultureInfo.InvariantCulture);
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[isLocked ? "ash" : _tones[Math.Min(index, _tones.Length - 1)]];
    }
}
