/*
 * Lets the player try on portraits and frames, save what he owns and buy a frame that is for sale.
 * _cosmetics holds what he has and wears, _selection what he is trying on; a tap on a tile changes
 * only the selection and then runs ShowSelection, which brings preview, texts, price and buttons
 * in line. Load must come before the selection is made and before ShowItems, as both read its
 * result. After a purchase both lists are loaded and filled again.
 */
using System.Globalization;
using Cowbell.Game.App.Kit;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Profile;

/// <summary>The player chooses his portrait and its frame, and sees at once how he looks. A frame that isn't his can be bought here, if it is sold.</summary>
public sealed class ProfileCosmeticsPopUp : UIView
{
    private UserAvatarView _preview = null!;
    private Grid _portraits = null!, _frames = null!;
    private Button _save = null!, _buy = null!, _close = null!;
    private BankItemView _price = null!;
    private Label _portraitName = null!, _portraitDescription = null!, _frameName = null!, _frameDescription = null!;
    private ProfileCosmeticsResponse _cosmetics = null!;
    private UserAvatarData _selection = null!;

    private static ProfileController Profiles => ProfileController.Instance;

    public override void Init()
    {
        Load();
        // A separate object, so that trying things on leaves the worn avatar unchanged; Chosen and
        // the save button compare against that one.
        _selection = new UserAvatarData { CharacterId = _cosmetics.Avatar!.CharacterId, FrameId = _cosmetics.Avatar.FrameId };
        ShowItems();
    }

    public override void RequestNavigateBack()
    {
        // While a save or a purchase runs the player can't leave by the close button or by going
        // back.
        if (!Actions.IsRunning) base.RequestNavigateBack();
    }

    protected override void Created()
    {
        // Both buttons share one runner, the same that is asked before going back.
        _save.Runs(Save, Actions);
        _buy.Runs(Buy, Actions);
        _close.Tapped += RequestNavigateBack;
    }

    /// <summary>
    /// Put together from the player's collection, wallet and profile as they stand now. It doesn't
    /// touch the selection, so a frame just bought stays selected.
    /// </summary>
    private void Load() => _cosmetics = Cosmetics.Of(UserCharacterCollection.Instance, UserWallet.Instance, Profiles.Self?.Avatar);

    /// <summary>His own come first.</summary>
    private void ShowItems()
    {
        Fill(_portraits, _cosmetics.Images, isFrame: false, _selection.CharacterId, id => _selection.CharacterId = id);
        Fill(_frames, _cosmetics.Frames, isFrame: true, _selection.FrameId, id => _selection.FrameId = id);
        ShowSelection();
    }

    /// <summary>
    /// Descending order puts true before false, and the sort is stable, so within each half the
    /// given order stays. The choice is stored before the display is renewed, since ShowSelection
    /// reads it from _selection.
    /// </summary>
    private void Fill(Grid grid, List<ProfileCosmeticData> items, bool isFrame, string selected, Action<string> select) =>
        grid.Fill<ProfileCosmeticItem, ProfileCosmeticData>(items.OrderByDescending(static item => item.IsOwned), (tile, item) => tile.SetItemData(item, isFrame, selected, id =>
        {
            select(id);
            ShowSelection();
        }));

    private void ShowSelection()
    {
        _preview.SetItemData(_selection);
        // The default portrait needs no gear tier, so its requirement is left empty.
        var isFirst = _selection.CharacterId == AvatarAssetCollection.Instance.DefaultImage;
        _portraitName.Text = CharacterCollection.Instance.GetCharacter(_selection.CharacterId)?.Name ?? DynamicTexts.GetText("Profile_DefaultPortrait");
        _portraitDescription.Text = isFirst ? "" : DynamicTexts.GetText("Profile_PortraitRequirement").WithParam(_cosmetics.RequiredGearTier);
        var frame = AvatarAssetCollection.Instance.FindFrame(_selection.FrameId);
        (_frameName.Text, _frameDescription.Text) = (frame?.Name ?? DynamicTexts.GetText("Profile_NoFrame"), frame?.Description ?? "");

        // A deal exists only for a frame that can be bought; then the buy button takes the place
        // of the save button, and without one the price is set to null.
        var deal = Cosmetics.CanBuyFrame(UserWallet.Instance, _selection.FrameId);
        (_buy.Object.Shown, _save.Object.Shown) = (deal is not null, deal is null);
        _price.SetItem(deal?.Price[0]);
        // Compares what would really be saved. With a portrait that isn't his and a new frame that
        // is, the pair is the old portrait and the new frame, so saving is possible; with only the
        // foreign portrait the pair is unchanged, and it isn't.
        _save.Usable = Chosen != (_cosmetics.Avatar!.CharacterId, _cosmetics.Avatar.FrameId);
    }

    /// <summary>What he can wear of it. Whatever isn't his was only tried on, and leaves the other half as it was.</summary>
    private (string CharacterId, string FrameId) Chosen =>
    (
        _cosmetics.Images.Exists(portrait => portrait.IsOwned && portrait.Id == _selection.CharacterId) ? _selection.CharacterId : _cosmetics.Avatar!.CharacterId,
        _cosmetics.Frames.Exists(frame => frame.IsOwned && frame.Id == _selection.FrameId) ? _selection.FrameId : _cosmetics.Avatar!.FrameId
    );

    private async Task Save()
    {
        // Sends the filtered pair, not the raw selection. The pop-up stays open if saving fails,
        // with the selection kept.
        if ((await Profiles.SaveCosmeticsAsync(Chosen.CharacterId, Chosen.FrameId, Showing)).IsSuccessful) await NavigationController.Instance.NavigateBackFrom(this);
    }

    private async Task Buy()
    {
        // The deal is looked up anew on the tap and must have exactly one price. A shortage ends
        // it here, before the player is asked.
        if (Cosmetics.CanBuyFrame(UserWallet.Instance, _selection.FrameId) is not { Price: [var price] } || ItemFinder.TellShortage([price])) return;
        var question = DynamicTexts.GetText("FramePurchaseConfirm").WithParams(_frameName.Text, price.Value.ToString("N0", CultureInfo.InvariantCulture), DynamicTexts.GetText<BankItem>(price.Id, "$_Title"));
        if (!await NoticePopUp.Instance.Ask(question, Showing)) return;
        await Profiles.PurchaseFrameAsync(_selection.FrameId, Showing);
        // The view may have gone while the purchase was awaited, and its parts must not be filled
        // then.
        if (!this.Alive()) return;
        // Runs whatever the purchase answered, so the tiles show what the player's data says and
        // not what was hoped for.
        Load();
        ShowItems();
    }
}
