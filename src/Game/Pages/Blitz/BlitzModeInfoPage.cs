/*
 * Shows one tournament on three tabs: milestones, places and prizes. Init asks the server for the
 * state of a running event; for one that hasn't begun or has ended it builds the state from the
 * page's own data. Either way RenderState keeps it in _state and paints the page, and a successful
 * claim goes through RenderState again. The final leaderboard is fetched apart from that, and only
 * for an ended event. Update counts down from _state, so the clock rests until there is one.
 */
using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>Everything about one tournament: its milestones, which are claimed here, the prizes for its places, and how it ended.</summary>
public sealed class BlitzModeInfoPage : UIView<BlitzInfoPageData>
{
    private const string Unknown = "—";

    private readonly AudioPlayer _claimSFX = new(new SoundName("chest-open"));
    private BlitzMilestonesPanel _milestonesPanel = null!;
    private BlitzLeaderboardPanel _leaderboardPanel = null!;
    private BlitzRankingPanel _rankingPanel = null!;
    private Toggle _milestone = null!, _leaderboard = null!, _ranking = null!;
    private NotifBadge _milestoneNotification = null!;
    private Image _infoArtworkLoader = null!;
    private Label _remainingTimeText = null!, _remainingTimeLabel = null!, _scoreText = null!, _completedText = null!, _rankRequirementText = null!;
    private Button _rules = null!;
    private BlitzStateResponse? _state;
    private bool _wasUpcoming, _leaderboardLoading, _leaderboardLoaded;

    private BlitzEventItemData Event => Data.Event;

    private bool IsRunning => !Event.IsEnded && !Event.IsUpcoming;

    /// <summary>Whoever comes back finds the page as he left it.</summary>
    public override void Init()
    {
        // _state is set by the first RenderState, so a page already painted keeps its tabs and
        // numbers. After a failed load it is still null, and the next Init asks again.
        if (_state is not null) return;
        foreach (var label in (Label[])[_remainingTimeText, _scoreText, _completedText]) label.Text = Unknown;
        Note("");
        // Event.IsUpcoming can change while the page is open. This remembers how it was, so that
        // Update can notice the start.
        _wasUpcoming = Event.IsUpcoming;
        if (_wasUpcoming) _remainingTimeLabel.Text = DynamicTexts.GetText("Inbox_BlitzStartsIn");
        _leaderboard.Object.Shown = Event.IsEnded;
        (Data.InitialTab switch { BlitzInfoTab.Ranking => _ranking, BlitzInfoTab.Leaderboard when Event.IsEnded => _leaderboard, _ => _milestone }).IsOn = true;
        if (IsRunning) LoadStateAsync(Showing).Go();
        else RenderState(new BlitzStateResponse { EventID = Event.Id, EventName = Event.Summary.Name, EventEndTime = Event.EndsAtUnixSeconds, Score = Event.Progress, ClaimedMilestones = Event.Summary.ClaimedMilestones });
    }

    protected override void Created()
    {
        base.Created();
        _rules.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.BlitzInfoPopUp);
        _leaderboard.Changed += isOn =>
        {
            if (isOn) LoadLeaderboardAsync(Showing).Go();
        };
    }

    protected override void Update()
    {
        // For an ended event RenderState has already written the closing words, which a countdown
        // would overwrite.
        if (_state is not { } state || Event.IsEnded) return;
        var until = _wasUpcoming ? Event.Summary.StartTime : state.EventEndTime;
        // Clamped at 0, so a clock that has run past the moment shows no negative time.
        _remainingTimeText.Text = TimeHelper.GetRemainingTimeShortString(TimeSpan.FromSeconds(Math.Max(0, until - DateTimePro.UnixNow)));
        if (!_wasUpcoming || Event.IsUpcoming) return;
        // It has just begun, and can be played.
        _wasUpcoming = false;
        NavigationController.Instance.NavigateToView(UIViewName.BlitzHomePage);
    }

    private async Task LoadStateAsync(CancellationToken showing)
    {
        var response = await BlitzRewardController.Instance.GetStateAsync(Event.Id, showing);
        // Whoever left during the request gets nothing painted; a later Init starts over.
        if (showing.IsCancellationRequested) return;
        if (response.Result is { } state) RenderState(state);
        else Note(DynamicTexts.GetText("Blitz_Info_Unavailable"));
    }

    private void RenderState(BlitzStateResponse state)
    {
        // Kept before the definition is looked up, so that the countdown runs even for an event
        // without one.
        _state = state;
        var (score, definition) = (Math.Max(0, state.Score), BlitzDefinition.Instance.FindEvent(state.EventName));
        _scoreText.Text = score.ToString("N0", CultureInfo.InvariantCulture);
        if (Event.IsEnded) _remainingTimeText.Text = DynamicTexts.GetText("Blitz_Info_Completed");
        if (definition is null)
        {
            Note(DynamicTexts.GetText("Blitz_Info_Unavailable"));
            return;
        }
        _infoArtworkLoader.ShowPicture(definition.InfoArtwork);
        var milestones = definition.Milestones ?? [];
        // A null milestone isn't counted as reached, since null <= score is false, but it is part
        // of the total: 100, 200 and null at a score of 150 give "1/3".
        _completedText.Text = string.Create(CultureInfo.InvariantCulture, $"{milestones.Count(milestone => milestone?.RequiredScore <= score)}/{milestones.Count}");
        Note(score < definition.MinRankingScore
            ? DynamicTexts.GetText("Blitz_Info_RankingRequirement").WithParam(definition.MinRankingScore.ToString("N0", CultureInfo.InvariantCulture)) : "");
        _milestoneNotification.Show(IsRunning ? BlitzMilestoneUtility.GetClaimableCount(definition, score, state.ClaimedMilestones) : 0);
        // Without a callback there is nothing to claim with, so the milestones of an event that
        // isn't running are just shown.
        _milestonesPanel.Render(milestones, score, state.ClaimedMilestones, IsRunning ? item => Actions.Run(() => ClaimMilestoneAsync(item)).Go() : null);
        _rankingPanel.Render(definition.RankingRewards);
        // Init turns the tab on before there is a state, and LoadLeaderboardAsync does nothing
        // then. This is the second chance for a tab that is already open.
        if (_leaderboard.IsOn) LoadLeaderboardAsync(Showing).Go();
    }

    private void Note(string words) => (_rankRequirementText.Text, _rankRequirementText.Object.Shown) = (words, words.Length > 0);

    private async Task ClaimMilestoneAsync(BlitzMilestoneItem item)
    {
        // Made before the request and disposed on each way out, also when the claim fails and it
        // was never started.
        using var flight = new PrizeFlight(item);
        var response = await BlitzRewardController.Instance.ClaimAsync(_state!.EventID!, item.Index);
        if (!this.Alive() || response?.Result is not { } claim) return;
        _claimSFX.Play();
        flight.Start().Go();
        await item.PlayClaimAsync(Lifetime);
        // Just the claimed list changes; score and end time stay as they were loaded. The
        // animation may outlast the page, hence the second look.
        if (this.Alive()) RenderState(_state with { ClaimedMilestones = claim.ClaimedMilestones });
    }

    private async Task LoadLeaderboardAsync(CancellationToken showing)
    {
        if (_state is null || !Event.IsEnded || _leaderboardLoading || _leaderboardLoaded) return;
        _leaderboardLoading = true;
        var response = await NetworkCaller.Invoke(() => RemoteCalls.GetBlitzLeaderboard.Ask(new BlitzLeaderboardRequest(Event.Id)), CallType.ForceCancel, showing);
        // Cleared before the result is checked, so that a cancelled or failed request can be made
        // again. _leaderboardLoaded is set only with a board in hand and ends the asking.
        _leaderboardLoading = false;
        if (showing.IsCancellationRequested || response.Result is not { } board) return;
        _leaderboardLoaded = true;
        _leaderboardPanel.Render(board);
    }
}
