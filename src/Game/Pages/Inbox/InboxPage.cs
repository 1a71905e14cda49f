/*
 * Shows the inbox as two tabs, with reward receipts behind one and all other letters behind the
 * other. Tab taps, the read filter and the controller's Changed event all end in Refresh, which
 * works everything out anew from Inbox.Messages, so only the chosen tab and the ids already
 * presented are remembered here. The page listens to the controller only between Enabled and
 * Disabled. On the reward tab, Refresh also hands unread receipts to a pop-up, which marks them as
 * read.
 */
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>The player's letters, and behind a second tab what was given to him without his doing. Opened with true, or with nothing else unread, it begins there.</summary>
public sealed class InboxPage : UIView<bool>
{
    private const double MoveTime = 0.15;
    private const float SelectedTabOffset = 36;

    /// <summary>
    /// Ids handed to the pop-up since Init. A receipt stays unread until it has been marked, and a
    /// Refresh in between would otherwise present it again.
    /// </summary>
    private readonly HashSet<string> _presentedRewards = [];
    private Button _messages = null!, _rewards = null!, _dailyReward = null!, _retry = null!;
    private Toggle _showRead = null!;
    private Scroll _scroll = null!;
    private Column _content = null!;
    private Label _empty = null!;
    private Image _postman = null!, _letters = null!;
    private SceneObject _nothing = null!, _lostLetter = null!, _filter = null!, _secondTabHeader = null!;
    private NotifBadge _messageBadge = null!, _rewardBadge = null!, _giftBadge = null!;
    private bool _isRewards;

    private static InboxController Inbox => InboxController.Instance;

    public override void Init()
    {
        _presentedRewards.Clear();
        // The badge at home has sent him here: he sees what it counted.
        var unread = Inbox.Messages.Where(Inbox.IsUnread).ToList();
        // TrueForAll is true for an empty list, so the count keeps an inbox with nothing unread on
        // the messages tab. Two unread receipts open the rewards; one receipt and one other letter
        // open the messages.
        Select(DataOrDefault || (unread.Count > 0 && unread.TrueForAll(IsReceipt)));
    }

    protected override void Created()
    {
        _messages.Tapped += () => Select(rewards: false);
        _rewards.Tapped += () => Select(rewards: true);
        _showRead.Changed += _ => Refresh();
        _retry.Tapped += Inbox.RequestRefresh;
        _dailyReward.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.DailyRewardsPopUp);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Inbox.Changed += Refresh;
        Door.Follow(this, () => _giftBadge.Show(WaitingGift.IsThere));
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (InboxController.TryGetInstance is { } inbox) inbox.Changed -= Refresh;
    }

    private void Select(bool rewards)
    {
        _isRewards = rewards;
        Choose(_messages, !rewards);
        Choose(_rewards, rewards);
        // Only choosing a tab goes back to the top; Refresh by itself doesn't set the position.
        _scroll.Position = 0;
        Refresh();
    }

    /// <summary>The chosen tab stands out.</summary>
    private void Choose(Button tab, bool chosen)
    {
        tab.Tone = Stage.Views.Style.Tones[chosen ? "saffron" : "aubergine"];
        // Starts from where the tab is now, so a tap during the movement causes no jump.
        this.Tween((_, x) => tab.X = x, tab.X, chosen ? SelectedTabOffset : 0, MoveTime, Ease.CubicOut);
    }

    private void Refresh()
    {
        // A lookup gives an empty sequence for a missing key, so both counts below work without a
        // check. They ignore the chosen tab and the filter.
        var unread = Inbox.Messages.Where(Inbox.IsUnread).ToLookup(IsReceipt);
        _messageBadge.Show(unread[false].Count());
        _rewardBadge.Show(unread[true].Count());

        // Receipts are listed whether read or not; other letters only while ReadAt is 0, unless
        // the toggle is on.
        var letters = Inbox.Messages.Where(letter => IsReceipt(letter) == _isRewards && (_isRewards || _showRead.IsOn || letter.ReadAt == 0)).ToList();
        _content.Fill<InboxMessageItem, InboxMessageData>(letters, static (item, letter) => item.SetData(letter));
        (_filter.Shown, _secondTabHeader.Shown) = (!_isRewards, _isRewards);

        _nothing.Shown = letters.Count == 0;
        // He carries what there is.
        _letters.Object.Shown = letters.Count > 0;
        _postman.Art = letters.Count > 0 ? new ArtName("inbox/character.Calf") : new ArtName("inbox.empty/character.Calf");
        (_lostLetter.Shown, _retry.Object.Shown) = (Inbox.HasError, Inbox.HasError);
        // An error goes before loading, and loading before emptiness, so an inbox that isn't
        // loaded yet is not called empty.
        _empty.Text = Inbox.HasError ? DynamicTexts.GetText("Inbox_LoadError")
            : !Inbox.IsLoaded ? DynamicTexts.GetText("Inbox_Loading")
            : _isRewards ? DynamicTexts.GetText("Inbox_EmptyRewards") : DynamicTexts.GetText("Inbox_EmptyMessages");
        if (_isRewards) ShowUnseenRewards().Go();
    }

    /// <summary>Whoever looks here sees by himself what has come since.</summary>
    private async Task ShowUnseenRewards()
    {
        // Tab and page may have changed during this frame, hence the check after it.
        await Frames.Next(Showing);
        if (!_isRewards || NavigationController.Instance.CurrentView != this) return;
        // Add stands last, so only unread receipts are noted, and it is false for an id already
        // presented. ToList runs this filter exactly once.
        var unseen = Inbox.Messages.Where(letter => IsReceipt(letter) && Inbox.IsUnread(letter) && _presentedRewards.Add(letter.Id!)).ToList();
        if (unseen.Count > 0) await NavigationController.Instance.NavigateToViewAsync(UIViewName.InboxRewardPopUp, unseen);
    }

    private static bool IsReceipt(InboxMessageData letter) => letter.Kind == InboxMessageKind.RewardReceipt;
}
