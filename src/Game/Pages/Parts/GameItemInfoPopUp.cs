/*
 * Looks up the id in Data among the player's chests and takes one of two ways: a chest gets its
 * picture and a list of what is in it, anything else gets a tile, a title and a description. Both
 * ways end in ShowCount, which fills the line with how many the player has. Closing leaves this
 * view by way of the navigation controller.
 */
using System.Globalization;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Shop;

namespace Cowbell.Game.Pages.Parts;

/// <summary>What a thing is, and how many the player has. It is opened with the thing's id, which may be that of a chest he holds.</summary>
public sealed class GameItemInfoPopUp : UIView<string>
{
    private GameItemView _gameItem = null!;
    private Label _txtTitle = null!, _txtOwnedCount = null!, _txtDesc = null!;
    private Button _btnClose = null!;
    private Image _chest = null!;

    public override void Init()
    {
        var chest = UserProfile.Instance.GetChest(Data);
        (_gameItem.Object.Shown, _chest.Object.Shown) = (chest is null, chest is not null);
        if (chest is null) ShowThing();
        else ShowChest(chest);
    }

    private void ShowThing()
    {
        // With an amount of 0 the tile leaves its own count empty, as it writes one only from 1
        // up.
        _gameItem.SetItemData(new BankItem(Data, 0));
        _txtTitle.Text = DynamicTexts.GetText<BankItem>(Data, "$_Title");
        // Where this gives an owned number, the count reads like 1,200/3,000; otherwise it is the
        // plain number from the wallet.
        var use = Benefit.Of(new BankItem(Data, 0));
        var description = DynamicTexts.GetText<BankItem>(Data, "$_Desc");
        _txtDesc.Text = GearData.EndsWithGear(Data) ? $"{description}\n{use.Words}" : description;
        // What is collected has an aim.
        if (use.Owned is { } owned) ShowCount(string.Create(CultureInfo.InvariantCulture, $"{owned:N0}/{use.Required:N0}"));
        else ShowCount(UserWallet.Instance[Data]);
    }

    private void ShowChest(ChestData chest)
    {
        _chest.Art = EggChestPopUp.ArtOf(chest.Rarity);
        // Texts belong to a kind of chest, not to the one held, so the id comes from the first
        // listed chest of equal rarity. Without a match, title and description stay empty.
        var kind = ChestCollection.Instance.Chests?.Find(one => one.Rarity == chest.Rarity)?.Id;
        _txtTitle.Text = kind is null ? "" : DynamicTexts.GetText<ChestData>(kind, "$_Title");
        // Counts every held chest of this rarity, not just the one that was opened.
        ShowCount(UserProfile.Instance.Chests!.Count(one => one.Rarity == chest.Rarity));
        var content = Growth.MakeUseful((chest.Prizes ?? []).OfType<CurrencyItem>().Select(static item => item.Prize!))
            .Select(static item => $"{item.Value.ToString("N0", CultureInfo.InvariantCulture)} {DynamicTexts.GetText<BankItem>(item.Id, "$_Title")}");
        _txtDesc.Text = kind is null ? "" : $"{DynamicTexts.GetText<ChestData>(kind, "$_Desc")}\n{DynamicTexts.GetText("ChestContent").WithParam(string.Join(DynamicTexts.GetText("Comma"), content))}";
    }

    private void ShowCount(long count) => ShowCount(count.ToString("N0", CultureInfo.InvariantCulture));

    private void ShowCount(string count) => _txtOwnedCount.Text = DynamicTexts.GetText("CurrentItemCount").WithParam(count);

    /// <summary>What lies below it may keep the player, but not here.</summary>
    public override void RequestNavigateBack() => NavigationController.Instance.NavigateBackFrom(this).Go();

    protected override void Created() => _btnClose.Tapped += RequestNavigateBack;
}
