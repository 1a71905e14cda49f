using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>What a card does, in words, while a finger rests on it, or what somebody else plays.</summary>
public sealed class CardInfoPanel : Component
{
    private AnimatedPopUp _popUp = null!;
    private GameplayCard _card = null!;
    private Label _txtCardName = null!, _txtCardDesc = null!, _txtOdds = null!;
    private Image _imgPicture = null!;
    private Row _odds = null!;
    private HeadItem _aim = null!;
    private Box _lack = null!;
    private Label _txtLack = null!;
    private object? _shown;

    public bool IsPanelActive => _shown != null;

    /// <param name="about">For whom it is, or to whom it answers; nothing where its name is enough.</param>
    /// <param name="lack">What it waits for before it can be played, in words.</param>
    /// <param name="aim">At whom it is aimed.</param>
    /// <param name="odds">How likely it does that to him, in words.</param>
    public void ShowCardInfo(CardData card, int level, int damage, string? about = null, string? lack = null, GameplayCharacter? aim = null, string? odds = null)
    {
        _odds.Object.Shown = aim is not null && odds is not null;
        if (aim is not null) _aim.SetData(aim);
        _txtOdds.Text = odds ?? "";
        _card.SetCard(card, level, damage);
        _lack.Object.Shown = lack != null;
        _txtLack.Text = lack ?? "";
        Show(card, about is null ? card.Title : $"{about} {card.Title}", card.GetDescription(level));
    }

    public void ShowElixirInfo(ElixirData elixir) => Show(elixir, CurrencyCollection.GetCurrencyArt(elixir.BankItemId), elixir.Name, elixir.Description);

    /// <summary>What somebody suffers or enjoys without anybody's card.</summary>
    public void ShowStatusInfo(StatusMetadata status) => Show(status, StatusCollection.GetIcon(status.Type), status.Title, status.Description);

    public void HidePanel()
    {
        if (_shown is null) return;
        _shown = null;
        _popUp.Disable().Go();
    }

    private void Show(object what, ArtName? picture, string name, string? description)
    {
        _lack.Object.Shown = _odds.Object.Shown = false;
        _imgPicture.Art = picture;
        Show(what, name, description);
    }

    private void Show(object what, string name, string? description)
    {
        (_txtCardName.Text, _txtCardDesc.Text) = (name, description ?? "");
        (_card.Object.Shown, _imgPicture.Object.Shown) = (what is CardData, what is not CardData);
        if (_shown == what) return;
        _shown = what;
        _popUp.Enable().Go();
    }
}
