/*
 * Keeps one counter in step with the wallet through two paths that share _itemCount, the amount
 * last shown. Wallet changes go through the parameterless Follow, which compares the new amount
 * with _itemCount and tells a loss. Reward signals go through the other Follow, which sets
 * _underAnim to hold the first path off until Done shows the wallet's amount again. SetItemData
 * binds the counter to an id; before that, Follow does nothing.
 */
using System.Globalization;
using Cowbell.Game.Economy.Rewards;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.App.Hud;

/// <summary>The counter of one thing that the player owns. What is spent shows at once; what is won counts up while it flies in.</summary>
public sealed class BankItemHud : Component
{
    private const string Gain = "leaf", Loss = "pomegranate";

    private Label _txtAmount = null!, _txtToast = null!;
    private Image _icon = null!;
    private SceneObject _plus = null!;
    private Button _button = null!;
    private RewardType _rewardType = RewardType.None;
    private bool _underAnim;
    private long _itemCount, _coming;
    private int _landed, _pieces = 1;
    private Tween? _toast;

    /// <summary>False where nobody should be led away.</summary>
    public bool LeadsToShop { get; set; } = true;

    /// <summary>The id of what is counted.</summary>
    public string ItemId { get; private set; } = "";

    /// <summary>Whether it keeps to itself what has been won but not seen yet.</summary>
    public bool HidesGains
    {
        get;
        set
        {
            field = value;
            Follow();
        }
    }

    public SceneObject IconTrans => _icon.Object;

    private long InWallet => UserWallet.Instance[ItemId];

    public void SetItemData(string bankItemId)
    {
        _plus.Shown = _button.Input = LeadsToShop;
        _rewardType = RewardController.TypeOf(bankItemId);
        (ItemId, _underAnim) = (bankItemId, false);
        _icon.Art = CurrencyCollection.GetCurrencyArt(bankItemId);
        // Comes before HidesGains, whose setter runs Follow: measured against the previous item's
        // count, a smaller amount here would be told as a loss.
        Show(InWallet);
        HidesGains = false;
    }

    protected override void Created() => _button.Tapped += () => ItemFinder.Find(new BankItem(ItemId, 0));

    protected override void Enabled()
    {
        Listen<StorageObjectUpdated>(UserWallet.Instance.ObjectName, _ => Follow());
        Listen<AnimateRewardUpdate>(Follow);
        Follow();
    }

    private void Follow()
    {
        if (_underAnim || ItemId.Length == 0) return;
        var amount = InWallet;
        // With 100 shown and 150 in the wallet the counter stays at 100; clearing HidesGains runs
        // Follow again and shows 150.
        if (HidesGains && amount > _itemCount) return;
        // Must precede Show, which overwrites the _itemCount that the difference is taken from.
        if (amount < _itemCount) Tell((amount - _itemCount).ToString("N0", CultureInfo.InvariantCulture), Loss, 0);
        Show(amount);
    }

    private void Follow(AnimateRewardUpdate news)
    {
        if (news.RewardType != _rewardType || _rewardType == RewardType.None) return;
        switch (news.SignalType)
        {
            case SignalType.Initialize:
                (_underAnim, _coming, _landed, _pieces) = (true, news.Amount, 0, Math.Max(1, news.TotalSteps));
                // Takes the reward as already in the wallet, so the count starts from the amount
                // without it.
                Show(InWallet - _coming);
                if (news.ShowToast) TellGain(news.Amount);
                break;
            case SignalType.ShowToast:
                _underAnim = true;
                TellGain(news.Amount);
                break;
            case SignalType.Update:
                // Counted from the whole, so that many pieces add up to it to the last coin.
                _landed = Math.Min(_landed + 1, _pieces);
                // With 110 in the wallet, 10 coming and 3 pieces, it shows 103, 106 and 110.
                // Int128 keeps the product from overflowing before the division.
                Show(InWallet - _coming + (long)((Int128)_coming * _landed / _pieces));
                break;
            case SignalType.Done:
                _underAnim = false;
                Show(InWallet);
                break;
        }
    }

    private void Show(long amount)
    {
        _itemCount = amount;
        _txtAmount.Text = amount.ToString("N0", CultureInfo.InvariantCulture);
    }

    private void TellGain(long amount)
    {
        if (amount != 0) Tell("+" + amount.ToString("N0", CultureInfo.InvariantCulture), Gain, 0.5);
    }

    /// <summary>A number that comes out below the counter, is read, and fades.</summary>
    private void Tell(string text, string tone, double after)
    {
        // Otherwise the earlier tween would go on moving the same label.
        _toast?.Stop();
        _txtToast.Text = text;
        _txtToast.Color = new Hue(Stage.Views.Style.Tones[tone].Light);
        _txtToast.Object.Opacity = 0;
        _txtToast.Object.Shown = true;
        _toast = this.Tween(static (counter, time) => counter.MoveToast(time), 0, 1, 1.4, Ease.Line).After(after);
    }

    private void MoveToast(float time)
    {
        var toast = _txtToast.Object;
        toast.Position = new(0, 26 * Ease.CubicOut.At(Math.Min(1, time * 4)));
        // Full from an eighth of the time until four fifths, then fading to nothing at the end.
        toast.Opacity = Math.Clamp(Math.Min(time * 8, (1 - time) * 5), 0, 1);
        toast.Shown = time < 1;
    }
}
