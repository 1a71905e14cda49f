/*
 * Shows one letter as a row of the list. SetData fills in the texts and marks and keeps the
 * letter, so that Update can count down its time by the server's clock and a tap can hand it to
 * the popup.
 */
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>A letter's line in the list. A tap opens it.</summary>
public sealed class InboxMessageItem : Component
{
    private Button _button = null!;
    private Label _title = null!, _preview = null!, _date = null!, _remaining = null!;
    private SceneObject _unread = null!, _read = null!, _reward = null!, _claimedMark = null!;
    private Row _expirePanel = null!;
    private InboxMessageData? _message;

    public void SetData(InboxMessageData message)
    {
        _message = message;
        _title.Text = message.Title?.Text ?? "";
        _preview.Text = message.Message?.Text ?? "";
        _date.Text = DateTimeUtility.FormatGameDate(message.SentAt);
        // Fills in the remaining time at once, not only with the next frame.
        Update();

        var (isRead, isReceipt) = (message.ReadAt != 0, message.Kind == InboxMessageKind.RewardReceipt);
        // One of three marks shows: prizes go before read and unread.
        var hasPrizes = isReceipt || message.Kind == InboxMessageKind.Reward;
        (_reward.Shown, _read.Shown, _unread.Shown) = (hasPrizes, !hasPrizes && isRead, !hasPrizes && !isRead);
        // A receipt is ticked once read, a reward once it is no longer pending.
        _claimedMark.Shown = isReceipt ? isRead : hasPrizes && message.TransactionState != InboxTransactionState.Pending;
        var tones = Stage.Views.Style.Tones;
        (_button.Tone, _expirePanel.Tone) = isRead ? (tones["read-letter"], tones["away"]) : (tones["letter"], tones["aubergine"]);
    }

    protected override void Created() => _button.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.InboxMessagePopUp, _message);

    protected override void Update()
    {
        if (_message is not null) _remaining.Text = InboxTimeUtility.Remaining(_message.ExpiresAt - InboxController.Instance.ServerTime);
    }
}
