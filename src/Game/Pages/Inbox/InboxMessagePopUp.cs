/*
 * Shows one letter at a time and lets the player claim its prizes, follow its button or link, or
 * step to its neighbours. Init and Move go through Show, which sets the letter and calls Refresh;
 * Refresh runs again when the inbox reports a change and derives the buttons from the letter's
 * state. Ways out that the player chooses call MarkRead while _data still holds the letter that he
 * leaves. Update counts down by server time and closes the popup at expiry, unless an action is
 * running.
 */
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Blitz;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Inbox;

/// <summary>One letter, with what can be done with it. It counts as read when the player leaves it.</summary>
public sealed class InboxMessagePopUp : UIView<InboxMessageData>
{
    private Button _beside = null!, _close = null!, _claim = null!, _go = null!, _link = null!, _previous = null!, _next = null!;
    private Label _title = null!, _message = null!, _date = null!, _remaining = null!, _claimedText = null!;
    private SceneObject _claimed = null!, _resourceScroll = null!;
    private Row _resources = null!;
    private Scroll _scroll = null!;
    private Image _header = null!;
    /// <summary>
    /// Refresh swaps in the inbox's present copy, so this can be newer than Data.
    /// </summary>
    private InboxMessageData _data = null!;

    private static InboxController Inbox => InboxController.Instance;

    private long SecondsLeft => _data.ExpiresAt - Inbox.ServerTime;

    public override void Init() => Show(Data);

    public override void RequestNavigateBack()
    {
        MarkRead();
        base.RequestNavigateBack();
    }

    public override void RequestNavigateHome()
    {
        MarkRead();
        base.RequestNavigateHome();
    }

    protected override void Created()
    {
        _close.Tapped += RequestNavigateBack;
        _beside.Tapped += RequestNavigateBack;
        _claim.Runs(Claim, Actions);
        _claimedText.Text = DynamicTexts.GetText("Inbox_Claimed");
        _go.Tapped += Go;
        _link.Tapped += () => WebPageIntent.Open(_data.Url);
        _previous.Tapped += () => Move(-1);
        _next.Tapped += () => Move(1);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Inbox.Changed += Refresh;
    }

    protected override void Disabled()
    {
        base.Disabled();
        // The controller may be gone before the popup, so it is only asked for if it still exists.
        if (InboxController.TryGetInstance is { } inbox) inbox.Changed -= Refresh;
    }

    protected override void Update()
    {
        _remaining.Text = InboxTimeUtility.Remaining(SecondsLeft);
        // What is on its way still comes.
        if (SecondsLeft <= 0 && !Actions.IsRunning) Actions.Run(Expire).Go();
    }

    private void Show(InboxMessageData letter)
    {
        // Whoever follows it elsewhere comes back to this one.
        _data = Data = letter;
        _scroll.Position = 0;
        // A remote picture without a valid address counts as none.
        var header = letter.HeaderImage is RemoteImageAsset { URL: var url } && !WebLink.IsValid(url) ? null : letter.HeaderImage;
        _header.ShowPicture(header);
        if (header is not RemoteImageAsset) _header.Art ??= new ArtName("inbox-message/_header");
        Refresh();
    }

    private void Refresh()
    {
        // Looked up by Id, since the inbox may hold another object for the same letter by now. If
        // the letter has left the list, the last known one stays.
        _data = Inbox.Messages.FirstOrDefault(letter => letter.Id == _data.Id) ?? _data;
        _title.Text = _data.Title?.Text ?? "";
        _message.Text = _data.Message?.Text ?? "";
        _date.Text = DateTimeUtility.FormatGameDate(_data.SentAt);

        var isHere = SecondsLeft > 0;
        _claim.Object.Shown = isHere && _data is { Kind: InboxMessageKind.Reward, TransactionState: InboxTransactionState.Pending };
        _go.Object.Shown = isHere && _data.ButtonType is InboxButtonType.Arena or InboxButtonType.Blitz;
        _link.Object.Shown = isHere && _data.ButtonType == InboxButtonType.LinkWithText && WebLink.IsValid(_data.Url);
        // The mark gives way to a button: a claimed letter with a valid link and time left shows
        // only the link.
        _claimed.Shown = _data.TransactionState is InboxTransactionState.Claimed or InboxTransactionState.Granted && !_go.Object.Shown && !_link.Object.Shown;
        _link.Text = _data.ButtonText?.Text ?? "";

        // What he has already stays to be read.
        var prizes = _data.Resources ?? [];
        _resourceScroll.Shown = prizes.Count > 0;
        _resources.Fill<GameItemView, BankItem>(prizes, static (tile, prize) => tile.SetItemData(prize));
        (_previous.Usable, _next.Usable) = (Neighbour(-1) is not null, Neighbour(1) is not null);
    }

    private async Task Claim()
    {
        // Without a claimed letter the popup stays open as it is; if it was closed meanwhile,
        // nothing more happens.
        if (await Inbox.ClaimAsync(_data.Id!) is not { } letter || !this.Alive()) return;
        // He has read it, and what was in it is his: afterwards he is back among the others.
        MarkRead();
        var navigation = NavigationController.Instance;
        if (await navigation.NavigateBackFrom(this)) await navigation.NavigateToViewAsync(UIViewName.InboxRewardPopUp, new List<InboxMessageData> { letter });
    }

    /// <summary>
    /// Leaves without RequestNavigateBack, so the letter isn't marked as read here. The error
    /// appears only if the popup really went.
    /// </summary>
    private async Task Expire()
    {
        if (await NavigationController.Instance.NavigateBackFrom(this)) OverlayScreen.Instance.ShowError(DynamicTexts.GetText(ErrorKeys.LetterIsExpired));
    }

    /// <summary>Where it leads to a closed door, that says what it thinks of it.</summary>
    private void Go()
    {
        MarkRead();
        var door = Door.To(_data.ButtonType == InboxButtonType.Arena ? UIViewName.ArenaHomePage : UIViewName.BlitzHomePage);
        // Only a letter that names an event, with Blitz unlocked, looks among the upcoming ones; a
        // name not found there gives an error.
        if (_data.Data is not { } announced || !BlitzDefinition.Instance.IsUnlocked()) door.Enter();
        else if (BlitzRewardController.Instance.UpcomingEvents.FirstOrDefault(coming => coming.Name == announced) is { } summary)
            NavigationController.Instance.NavigateToView(UIViewName.BlitzModeInfoPage, new BlitzInfoPageData(new BlitzEventItemData(summary)));
        else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("Blitz_Info_Unavailable"));
    }

    private void Move(int offset)
    {
        if (Actions.IsRunning || Neighbour(offset) is not { } letter) return;
        // Must come before Show, which replaces _data; otherwise the new letter would be marked
        // instead of the old.
        MarkRead();
        Show(letter);
    }

    /// <summary>The next one of the same tab.</summary>
    private InboxMessageData? Neighbour(int offset)
    {
        // Receipts form one family, all other kinds the second. From the first letter, at index 0,
        // an offset of -1 asks for index -1 and gives null, which makes the arrow unusable.
        var family = Inbox.Messages.Where(letter => letter.Kind == InboxMessageKind.RewardReceipt == (_data.Kind == InboxMessageKind.RewardReceipt)).ToList();
        return family.ElementAtOrDefault(family.FindIndex(letter => letter.Id == _data.Id) + offset);
    }

    // Nobody waits for that.
    private void MarkRead()
    {
        // Zero means unread, so a letter already read sends nothing again.
        if (_data.ReadAt == 0) Inbox.MarkReadAsync(_data.Id!).Go();
    }
}
