namespace Cowbell.Game.BattleView.Hud;

/// <summary>What a card does, in words, while a finger rests on it.</summary>
public sealed class CardInfoPanel : Component
{
    private AnimatedPopUp _popUp = null!;
    private GameplayCard _card = null!;
    private Label _txtCardName = null!, _txtCardDesc = null!;
    private CardData? _cardData;

    public bool IsPanelActive => _cardData != null;

    public void ShowCardInfo(CardData card, int level, int damage)
    {
        _txtCardName.Text = card.Title;
        _txtCardDesc.Text = card.GetDescription(level) ?? "";
        _card.SetCard(card, level, damage);
        if (_cardData == card) return;
        _cardData = card;
        _popUp.Enable().Go();
    }

    public void HidePanel()
    {
        if (_cardData is null) return;
        _cardData = null;
        _popUp.Disable().Go();
    }
}
