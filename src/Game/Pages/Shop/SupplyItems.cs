using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>A tab of the shop, with how many orbs can be opened there.</summary>
public sealed class SupplyTabButton : Component
{
    private Toggle _button = null!;
    private SceneObject _lockPanel = null!, _selectedTabUnderline = null!;
    private Label _txtTitle = null!;
    private NotifBadge _notif = null!;
    private Image _dynamicIcon = null!;
    private Action<string>? _selectCallback;
    private SupplyTabStatus? _status;

    public Button Button => _button;

    public string? TabId => _status?.Id;

    /// <param name="icon">Stands beside the name.</param>
    public void SetData(SupplyTabStatus status, ImageAsset? icon, bool isSelected, int orbs, Action<string> select)
    {
        (_status, _selectCallback) = (status, select);
        _txtTitle.Text = DynamicTexts.GetText<SupplyTabData>(status.Id!, "Supply_Tab_$");
        _button.SetSilently(isSelected);
        (_lockPanel.Shown, _selectedTabUnderline.Shown) = (status.Locked, isSelected);
        _dynamicIcon.ShowPicture(icon);
        _dynamicIcon.Object.Shown = _dynamicIcon.Art is not null;
        _notif.Show(status.Locked ? 0 : orbs);
    }

    protected override void Created() => _button.Tapped += () =>
    {
        // Which one is on the page decides.
        _button.SetSilently(_selectedTabUnderline.Shown);
        if (_status?.Id is { } id) _selectCallback?.Invoke(id);
    };
}

/// <summary>One of a tab's shelves, or a group of orbs.</summary>
public sealed class SupplyHeaderSubTab : Component
{
    private Button _button = null!;
    private NotifBadge _notif = null!;
    private Action<string>? _selectCallback;

    public Button Button => _button;

    public string? SubTabId { get; private set; }

    /// <param name="orbs">How many can be opened there.</param>
    public void SetData(string id, string name, bool isSelected, int orbs, Action<string> select)
    {
        (SubTabId, _selectCallback, _button.Text) = (id, select, name);
        _notif.Show(orbs);
        _button.Look = Stage.Views.Style.Looks[isSelected ? "shelf-chosen" : "shelf"];
    }

    protected override void Created() => _button.Tapped += () =>
    {
        if (SubTabId is { } id) _selectCallback?.Invoke(id);
    };
}

/// <summary>A thing on a shelf, with its price; once it is sold, with a stamp.</summary>
public sealed class SupplyItem : Component
{
    private const double ShortcutShineDuration = 2.5, StampTime = 0.22;
    private const int ShortcutShines = 2;
    private const float LeastBoard = 1300, BesideBoard = 620, Gap = 20, TallHeight = 664, UsualHeight = 322, LargePicture = 1.85f, InNiche = -186, BelowNiche = 292, AtTop = 18, OnPaper = 126, InMiddle = 30;

    private Label _txtName = null!, _txtUse = null!, _txtOwned = null!, _txtProgress = null!, _tip = null!;
    private Slider _progress = null!;
    private GameItemView _gameItem = null!;
    private BankItemView _txtPrice = null!;
    private Button _btnPurchase = null!;
    private SceneObject _purchasedState = null!, _shortcutShine = null!;
    private Action<SupplyItem>? _purchaseCallback;
    private Tween? _shine;

    /// <summary>In a wide window the things on the shelf are wider, too.</summary>
    private static float BoardWidth => Stage.Current.Screen is var screen ? Math.Max(LeastBoard, screen.Width * 1080f / screen.Height - BesideBoard) : LeastBoard;

    public SupplyOffer? Offer { get; private set; }

    public Button PurchaseButton => _btnPurchase;

    public SceneObject Picture => _gameItem.Object;

    /// <param name="isTall">Whether it has the whole height of the board.</param>
    /// <param name="columns">How many stand beside each other.</param>
    /// <param name="gain">By how much it would make his team stronger at once, where the butcher recommends it; else 0.</param>
    public void SetItemData(SupplyOffer offer, bool isTall, int columns, int gain, Action<SupplyItem> purchase)
    {
        if (offer.Item?.Id != Offer?.Item?.Id) StopShortcutShine();
        (Offer, _purchaseCallback) = (offer, purchase);
        _txtName.Text = DynamicTexts.GetText<BankItem>(offer.Item!.Id, "$_Title");
        _txtName.Top = isTall ? BelowNiche : AtTop;
        _gameItem.SetItemData(offer.Item);
        _gameItem.Object.Scale = new(isTall ? LargePicture : 1.12f);
        Element.Of(_gameItem.Object)!.Y = isTall ? InNiche : -20;
        ShowBenefit(Benefit.Of(offer.Item), isTall && !offer.Purchased);
        _gameItem.Object.Opacity = offer.Purchased ? 0.4f : 1;
        _txtPrice.SetItem(offer.Price);
        _tip.Object.Shown = gain > 0;
        _tip.Text = DynamicTexts.GetText("PowerGain").WithParam(gain);
        // What he can have now is bright, and the best of it golden.
        _btnPurchase.Tone = Stage.Views.Style.Tones[gain > 0 ? "saffron" : offer.CanBuy(UserWallet.Instance).IsOpen ? "teal" : "aubergine"];
        _btnPurchase.Object.Shown = !offer.Purchased;
        _purchasedState.Shown = offer.Purchased;
        Element.Of(_purchasedState)!.Y = isTall ? OnPaper : InMiddle;
        var card = Element.Of(Object)!;
        (card.Width, card.Height) = ((BoardWidth - Gap * (columns - 1)) / columns, isTall ? TallHeight : UsualHeight);
        card.Look = Stage.Views.Style.Looks[isTall ? "offer-tall" : "offer"];
        card.Tone = Stage.Views.Style.Tones[offer.Purchased ? "sold" : "goods"];
    }

    /// <summary>It has just been sold.</summary>
    public void Stamp() => this.Tween(static (card, scale) => card._purchasedState.Scale = new(scale), 1.6f, 1, StampTime, Ease.BackOut);

    /// <summary>This is what the player has come for.</summary>
    public void PlayShortcutShine()
    {
        StopShortcutShine();
        _shortcutShine.Shown = true;
        _shine = this.Tween(static (card, time) => card.Shine(time), 0, ShortcutShines, ShortcutShineDuration * ShortcutShines, Ease.Line);
    }

    protected override void Created() => _btnPurchase.Tapped += () => _purchaseCallback?.Invoke(this);

    /// <param name="isShown">Whether there is room for it, and still a choice.</param>
    private void ShowBenefit(Benefit benefit, bool isShown)
    {
        (_txtUse.Object.Shown, _progress.Object.Shown, _txtOwned.Object.Shown) = (isShown, isShown && benefit.Owned is not null, isShown && benefit.Owned is null);
        _txtUse.Text = benefit.Words;
        if (benefit.Owned is not { } owned)
        {
            _txtOwned.Text = DynamicTexts.GetText("CurrentItemCount").WithParam(UserWallet.Instance[Offer!.Item!.Id].ToString("N0", CultureInfo.InvariantCulture));
            return;
        }
        _txtProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{owned:N0}/{benefit.Required:N0}");
        _progress.SetSilently(Math.Clamp((float)owned / Math.Max(1, benefit.Required), 0, 1));
    }

    private void Shine(float time)
    {
        _shortcutShine.Opacity = 0.25f + 0.75f * MathF.Abs(MathF.Sin(MathF.PI * time * 2));
        if (time >= ShortcutShines) StopShortcutShine();
    }

    private void StopShortcutShine()
    {
        _shine?.Stop();
        _shortcutShine.Shown = false;
    }
}
