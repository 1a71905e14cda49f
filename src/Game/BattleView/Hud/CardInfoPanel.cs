using Cowbell.Rules.Definitions;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>What a card does, in words, while a finger rests on it.</summary>
public sealed class CardInfoPanel : Component
{
    private GameplayCard _card = null!;
    private Label _txtCardName = null!, _txtCardDesc = null!;
    private CardData? _cardData;
    private Tween? _motion;

    public bool IsPanelActive => _cardData != null;

    public void ShowCardInfo(CardData card, int level)
    {
        _txtCardName.Text = card.Title;
        _txtCardDesc.Text = card.GetDescription(level) ?? "";
        _card.SetCard(card, level);
        if (_cardData == card) return;
        _cardData = card;
        Object.Shown = true;
        Move(1);
    }

    public void HidePanel()
    {
        if (_cardData is null) return;
        _cardData = null;
        Move(0);
    }

    private void Move(float to)
    {
        _motion?.Stop();
        _motion = this.Tween(static (panel, shown) =>
        {
            panel.Object.Opacity = shown;
            panel.Object.Scale = new(0.85f + 0.15f * shown);
            if (shown == 0 && !panel.IsPanelActive) panel.Object.Shown = false;
        }, 1 - to, to, 0.16);
    }
}
