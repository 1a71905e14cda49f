/*
 * Shows one potion with its name, picture and the number in the player's wallet, and passes a tap
 * on to whoever filled the tile; the count is read in SetItemData and doesn't follow the wallet
 * afterwards.
 */
using System.Globalization;

namespace Cowbell.Game.Pages.Elixirs;

/// <summary>A potion in the cupboard, and how many there are.</summary>
public sealed class ElixirItem : Component
{
    private Button _btnSelect = null!;
    private Label _txtName = null!, _txtCount = null!;
    private Image _iconLoader = null!;
    private Action<ElixirItem>? _onItemSelected;

    public ElixirData Data { get; private set; } = null!;

    public Button SelectButton => _btnSelect;

    public void SetItemData(ElixirData data, Action<ElixirItem> onItemSelected)
    {
        (Data, _onItemSelected) = (data, onItemSelected);
        _txtName.Text = data.Name;
        _txtCount.Text = UserWallet.Instance.GetElixir(data.BankItemId).ToString(CultureInfo.InvariantCulture);
        _iconLoader.Art = CurrencyCollection.GetCurrencyArt(data.BankItemId);
    }

    public void SetSelected(bool selected) => _btnSelect.Tone = Stage.Views.Style.Tones[selected ? "saffron" : "aubergine"];

    /// <summary>
    /// The callback is looked up at the tap, so a tile that is filled anew calls the latest one
    /// without another handler.
    /// </summary>
    protected override void Created() => _btnSelect.Tapped += () => _onItemSelected?.Invoke(this);
}
