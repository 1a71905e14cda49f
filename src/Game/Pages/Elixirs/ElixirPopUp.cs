using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Elixirs;

/// <summary>Lets the player take one of his potions along, or none. It may be opened with the one that he has chosen, and tells of every choice at once.</summary>
public sealed class ElixirPopUp : UIView<ElixirData>
{
    private readonly List<ElixirItem> _elixirItems = [];
    private Label _txtName = null!, _txtDescription = null!;
    private Image _iconLoader = null!;
    private SceneObject _empty = null!, _chosen = null!;
    private Row _layoutGroup = null!;
    private Button _btnDelete = null!, _btnClose = null!, _btnFind = null!;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static ElixirPopUp? Instance => NavigationController.FindOpen<ElixirPopUp>();

    public ElixirItem? FirstElixirItem => _elixirItems.FirstOrDefault();

    public Button CloseButton => _btnClose;

    public override void Init()
    {
        _elixirItems.Clear();
        _layoutGroup.Fill<ElixirItem, ElixirData>(ElixirCollection.Instance.GetAllElixirs().Where(static elixir => UserWallet.Instance.GetElixir(elixir.BankItemId) > 0), (tile, elixir) =>
        {
            tile.SetItemData(elixir, chosen => Choose(chosen.Data));
            _elixirItems.Add(tile);
        });
        (_empty.Shown, _chosen.Shown) = (_elixirItems.Count == 0, _elixirItems.Count > 0);
        // One that is used up is no longer chosen.
        Choose(_elixirItems.Find(tile => tile.Data.Id == DataOrDefault?.Id)?.Data);
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnDelete.Tapped += () => Choose(null);
        // Wherever there is one, there are all.
        _btnFind.Tapped += static () => ItemFinder.Find(new BankItem(ElixirCollection.Instance.GetAllElixirs()[0].BankItemId, 0));
    }

    private void Choose(ElixirData? elixir)
    {
        foreach (var tile in _elixirItems) tile.SetSelected(tile.Data == elixir);
        _btnDelete.Object.Shown = elixir is not null;
        _txtName.Text = elixir?.Name ?? DynamicTexts.GetText("ElixirPopUp_DefaultName");
        _txtDescription.Text = elixir?.Description ?? DynamicTexts.GetText("ElixirPopUp_DefaultDescription");
        _iconLoader.Art = elixir is null ? null : CurrencyCollection.GetCurrencyArt(elixir.BankItemId);
        Callback?.Invoke(elixir);
    }
}
