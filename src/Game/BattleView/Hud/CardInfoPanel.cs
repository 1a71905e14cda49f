namespace Cowbell.Game.BattleView.Hud;

/// <summary>What a card does, in words, while a finger rests on it, or what somebody else plays.</summary>
public sealed class CardInfoPanel : Component
{
    private AnimatedPopUp _popUp = null!;
    private GameplayCard _card = null!;
    private Label _txtCardName = null!, _txtCardDesc = null!;
    private Image _imgElixir = null!;
    private Box _lack = null!;
    private Label _txtLack = null!;
    private object? _shown;

    public bool IsPanelActive => _shown != null;

    /// <param name="answered">The name of whoever has struck its owner, where it is an answer.</param>
    /// <param name="lack">What it waits for before it can be played, in words.</param>
    public void ShowCardInfo(CardData card, int level, int damage, string? answered = null, string? lack = null)
    {
        _card.SetCard(card, level, damage);
        _lack.Object.Shown = lack != null;
        _txtLack.Text = lack ?? "";
        Show(card, answered is null ? card.Title : DynamicTexts.GetText("CounterTitle").WithParams(answered, card.Title), card.GetDescription(level));
    }

    public void ShowElixirInfo(ElixirData elixir)
    {
        _lack.Object.Shown = false;
        _imgElixir.Art = CurrencyCollection.GetCurrencyArt(elixir.BankItemId);
        Show(elixir, elixir.Name, elixir.Description);
    }

    public void HidePanel()
    {
        if (_shown is null) return;
        _shown = null;
        _popUp.Disable().Go();
    }

    private void Show(object what, string name, string? description)
    {
        (_txtCardName.Text, _txtCardDesc.Text) = (name, description ?? "");
        (_card.Object.Shown, _imgElixir.Object.Shown) = (what is CardData, what is ElixirData);
        if (_shown == what) return;
        _shown = what;
        _popUp.Enable().Go();
    }
}
