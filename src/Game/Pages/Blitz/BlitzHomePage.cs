/*
 * Fetches the tournaments, hands them to BlitzRewardController and fills one BlitzEventItem for
 * each. A tap on a row's play or review button comes back through its callback to OpenEvent, which
 * picks the finish page, the battle page or first the choice of a name. A row keeps its entry and
 * works out the time left from it in Update, while its badge is also renewed on DoorsUpdated.
 */
using System.Globalization;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>The tournaments beside the track: first those that run, behind them those that are over.</summary>
public sealed class BlitzHomePage : UIView
{
    private Row _content = null!;
    private Scroll _scrollRect = null!;
    private SceneObject _emptyState = null!, _scenery = null!;

    public override void Init() => LoadEventsAsync(Showing).Go();

    private async Task LoadEventsAsync(CancellationToken showing)
    {
        var response = await NetworkCaller.Invoke(static () => RemoteCalls.GetBlitzEvents.Ask(new BlitzEventsRequest()), CallType.ForceCancel, showing);
        if (showing.IsCancellationRequested || response.Result is not { } events) return;
        // Must come before SetData: while the rows are filled, each running one asks this
        // controller how many prizes can be claimed.
        BlitzRewardController.Instance.SetEvents(events);
        SetData([.. events.Events.Select(static summary => new BlitzEventItemData(summary))]);
    }

    private void SetData(IReadOnlyList<BlitzEventItemData> events)
    {
        // False sorts before true, so running tournaments come first. OrderBy is stable and keeps
        // the server's order within both groups.
        _content.Fill<BlitzEventItem, BlitzEventItemData>(events.OrderBy(static entry => entry.IsEnded), static (item, entry) => item.SetData(entry, OpenEvent));
        (_emptyState.Shown, _scenery.Shown) = (events.Count == 0, events.Count == 1);
        _scrollRect.Position = 0;
    }

    /// <summary>Whoever plays for a place in the list needs a name there.</summary>
    private static void OpenEvent(BlitzEventItemData entry)
    {
        var navigation = NavigationController.Instance;
        if (entry.IsEnded) navigation.NavigateToView(UIViewName.BlitzFinishPage, entry);
        else if (!string.IsNullOrWhiteSpace(GameServerManager.Instance.User?.DisplayName)) navigation.NavigateToView(UIViewName.BlitzBattlePage, entry);
        else navigation.NavigateToView(UIViewName.ChangeDisplayNamePopUp, true, callback: named =>
        {
            // The battle page opens only if the pop-up hands back true; with any other result the
            // player stays on this page.
            if (named is true) navigation.NavigateToView(UIViewName.BlitzBattlePage, entry);
        });
    }
}

/// <summary>One tournament: how far the player has come, how long it goes on, and the way to it.</summary>
public sealed class BlitzEventItem : Component
{
    private Label _txtTitle = null!, _txtSubtitle = null!, _txtInfo = null!, _txtMilestone = null!, _txtTimer = null!, _txtProgress = null!;
    private Image _artworkLoader = null!;
    private Slider _progress = null!;
    private Button _btnInfo = null!, _btnPlay = null!, _btnReview = null!;
    private SceneObject _infoPanel = null!, _activeEventPanel = null!, _finishedEventPanel = null!;
    private NotifBadge _rewardNotification = null!;
    private BlitzEventItemData _data = null!;
    private Action<BlitzEventItemData>? _onSelected;

    /// <summary>
    /// Sets everything that depends on the entry, including the closed info panel, so that a row
    /// can be given another tournament without keeping traces of the last.
    /// </summary>
    public void SetData(BlitzEventItemData data, Action<BlitzEventItemData> onSelected)
    {
        (_data, _onSelected) = (data, onSelected);
        (_txtTitle.Text, _txtSubtitle.Text, _txtInfo.Text, _txtMilestone.Text) = (data.Title, data.Subtitle, data.Description, data.MilestoneLabel);
        _txtProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{data.Progress:N0}/{data.Target:N0}");
        // Without a next milestone the target is 0, and the bar stays empty instead of dividing by
        // it. A score of 250 towards 1,000 gives 0.25; one above the target stops at 1.
        _progress.Value = data.Target < 1 ? 0 : Math.Clamp((float)data.Progress / data.Target, 0, 1);
        _artworkLoader.ShowPicture(data.Artwork);
        _artworkLoader.Grey = data.IsEnded;
        _txtTitle.Tone = Stage.Views.Style.Tones[data.IsEnded ? "ash" : "teal"];
        (_activeEventPanel.Shown, _finishedEventPanel.Shown) = (!data.IsEnded, data.IsEnded);
        SetInfoActive(false);
        RefreshRewardNotification();
    }

    protected override void Created()
    {
        _btnInfo.Tapped += () => SetInfoActive(!_infoPanel.Shown);
        _btnPlay.Tapped += SelectEvent;
        _btnReview.Tapped += SelectEvent;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<DoorsUpdated>(_ => RefreshRewardNotification());
    }

    protected override void Update()
    {
        // An ended tournament shows the other panel and needs no countdown. IsEnded comes from the
        // summary and not from the clock, so a row can have no time left and still count as
        // running.
        if (_data.IsEnded) return;
        var left = _data.EndsAtUnixSeconds - DateTimePro.UnixNow;
        // In the last minutes the battles that have begun are still fought, and the places aren't final.
        _btnPlay.Usable = left > 0;
        _txtTimer.Text = left > 0 ? TimeHelper.GetRemainingTimeString(TimeSpan.FromSeconds(left)) : DynamicTexts.GetText("Blitz_Info_Completed");
    }

    private void SelectEvent() => _onSelected?.Invoke(_data);

    private void SetInfoActive(bool active)
    {
        _infoPanel.Shown = active;
        _btnInfo.Tone = Stage.Views.Style.Tones[active ? "saffron" : "aubergine"];
    }

    /// <summary>
    /// An ended tournament shows no badge here, whatever the controller counts for it.
    /// </summary>
    private void RefreshRewardNotification() => _rewardNotification.Show(_data.IsEnded ? 0 : BlitzRewardController.Instance.GetClaimableCount(_data.Id));
}
