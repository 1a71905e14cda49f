using System.Globalization;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>A card to look at: its picture, name and price, and how hard it hits.</summary>
public sealed class GameplayCard : Component
{
    private Image _imgBackground = null!;
    private Label _txtName = null!, _txtMana = null!, _txtDamage = null!;
    private Row _damage = null!;

    public void SetCard(CardData card, int level, int damage)
    {
        _imgBackground.Art = card.CardArtLoader;
        _txtName.Text = card.Title;
        _txtMana.Text = (card.GetLevelData(level)?.RequiredMana ?? 0).ToString(CultureInfo.InvariantCulture);
        _damage.Object.Shown = damage > 0;
        _txtDamage.Text = damage.ToString(CultureInfo.InvariantCulture);
    }
}
