/*
 * Keeps the tournaments that run or are to come, and derives from them the claimable milestones
 * and the reminders for the device. A full list comes through SetEvents, after login or when the
 * server is followed; the replies to a state request, a claim or a finished match change a single
 * entry through Change. Both ways end in TellChange, which raises the revision, refreshes the door
 * and sets the local notifications anew. The revision is also how RefreshAsync knows that its
 * answer has been overtaken.
 */
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;

namespace Cowbell.Game.Services;

/// <summary>The tournaments as the player last heard of them: which run, which come, and how many milestones wait there to be claimed.</summary>
public sealed class BlitzRewardController : SceneSingleton<BlitzRewardController>, IPlayerService
{
    /// <summary>
    /// Reminders puts this before the tournament's ID and Holds cuts it off again by its length, so
    /// both must use the same text, the space included.
    /// </summary>
    private const string MilestonesOf = "BlitzMilestones ";

    /// <summary>In seconds. Tournaments end at midnight, and what wasn't claimed by then is gone.</summary>
    private const long Hour = 3600, LastEvening = 4 * Hour;

    /// <summary>
    /// Keyed by the tournament's ID. The summaries are replaced by changed copies, not altered in
    /// place.
    /// </summary>
    private readonly Dictionary<string, BlitzEventSummary> _events = [];
    private int _revision;

    public IReadOnlyList<BlitzEventSummary> UpcomingEvents { get; private set; } = [];

    /// <summary>
    /// Nothing while tournaments are locked. The second part aims at four hours before the end, or
    /// an hour from now if that has passed, and gives up when less than an hour would remain. With
    /// an end at 100000 the evening is 85600: at 80000 it asks for 85600, at 90000 for 93600, and
    /// at 97000 the hour would lead to 100600, so there is no reminder. GetFireTime has the last
    /// word on the time and may refuse with null.
    /// </summary>
    public IEnumerable<NotificationData?> Reminders => !BlitzDefinition.Instance.IsUnlocked() ? [] :
    [
        .. from summary in UpcomingEvents
           where BlitzDefinition.Instance.FindEvent(summary.Name) is not null
           let title = TitleOf(summary)
           let time = NotificationData.GetFireTime(summary.StartTime, DateTimePro.UnixNow)
           where time is not null
           select new NotificationData(title, DynamicTexts.GetText("BlitzEventStart_Notif_Text").WithParam(title)!, NotificationData.DefaultChannel, time.Value),
        .. from summary in _events.Values
           where GetClaimableCount(summary.ID) > 0
           let now = DateTimePro.UnixNow
           let evening = summary.EndTime - LastEvening
           let time = NotificationData.GetFireTime(evening > now ? evening : now + Hour, now)
           where time is not null && now + Hour < summary.EndTime
           select new NotificationData(TitleOf(summary), DynamicTexts.GetText("BlitzMilestones_Notif_Text"), NotificationData.DefaultChannel, time.Value, MilestonesOf + summary.ID),
    ];

    /// <summary>
    /// Only milestone reminders can lapse, once nothing is left to claim there; one with another ID
    /// holds in any case.
    /// </summary>
    public bool Holds(NotificationData reminder) => !reminder.Id.StartsWith(MilestonesOf, StringComparison.Ordinal) || GetClaimableCount(reminder.Id[MilestonesOf.Length..]) > 0;

    public void OnLoggedIn() => RefreshAsync().Go();

    public void FollowServer() => RefreshAsync().Go();

    /// <summary>
    /// The empty response clears both lists and also raises the revision, so a list asked for
    /// before the reset is dropped when it arrives.
    /// </summary>
    public void ResetSession() => SetEvents(new BlitzEventsResponse());

    /// <summary>Asks which there are; what was heard meanwhile is newer than the answer.</summary>
    public async Task RefreshAsync()
    {
        // Taken before the wait. If it was 5 and a claim made it 6 meanwhile, the answer may lack
        // that claim and is thrown away without a second try.
        var revision = _revision;
        if (await Orders.Fetch(RemoteCalls.GetActiveBlitzEvents, new BlitzEventsRequest()) is { Result: { } events } && revision == _revision) SetEvents(events);
    }

    public void SetEvents(BlitzEventsResponse response)
    {
        UpcomingEvents = response.UpcomingEvents;
        // The dictionary is emptied first because a tournament that is missing from the new list
        // must not linger.
        _events.Clear();
        foreach (var summary in response.Events.Where(static summary => !summary.IsEnded)) _events[summary.ID!] = summary;
        TellChange();
    }

    /// <summary>Milestones that are reached and not yet claimed, in one tournament or in all that run.</summary>
    public int GetClaimableCount(string? eventID = null) => Running().Where(summary => eventID is null || summary.ID == eventID)
        .Sum(static summary => BlitzMilestoneUtility.GetClaimableCount(BlitzDefinition.Instance.FindEvent(summary.Name), summary.Score, summary.ClaimedMilestones));

    /// <summary>Whether a thing lies at a milestone of a running tournament that the player hasn't claimed.</summary>
    public bool Gives(string item) => Running().Any(summary => BlitzDefinition.Instance.FindEvent(summary.Name)?.Milestones?
        .Where((milestone, index) => !summary.ClaimedMilestones.Contains(index) && milestone?.Rewards?.Exists(reward => reward.Id == item) == true).Any() == true);

    public async Task<ApiResponse<BlitzStateResponse>> GetStateAsync(string eventID, CancellationToken token)
    {
        // Whoever asks has left his last battle: for the server it is lost, unless it hears of a victory before.
        await BattleJournal.Settle(OrderTerms.Report, LevelType.Blitz);
        var response = await NetworkCaller.Invoke(() => RemoteCalls.GetBlitzState.Ask(new BlitzStateRequest(eventID)), CallType.ForceCancel, token);
        if (response.Result is { } state)
        {
            Orders.Instance.Forget(RemoteCalls.StartBlitzMatch);
            // A tournament that wasn't listed yet gets an entry here, since Change passes over
            // unknown IDs. A known entry stays as it is, with its start time, and only takes the
            // new score and claims below.
            _events.TryAdd(eventID, new BlitzEventSummary { ID = state.EventID, Name = state.EventName, EndTime = state.EventEndTime });
            Change(eventID, known => known with { Score = state.Score, ClaimedMilestones = state.ClaimedMilestones });
        }
        return response;
    }

    public async Task<ApiResponse<BlitzClaimMilestoneResponse>?> ClaimAsync(string eventID, int index)
    {
        var response = await Orders.Send(RemoteCalls.ClaimBlitzMilestone, new BlitzClaimMilestoneRequest(eventID, index));
        // The server's whole list of claims replaces the old one, so the index isn't added by
        // hand.
        if (response?.Result is { } claim) Change(eventID, known => known with { ClaimedMilestones = claim.ClaimedMilestones });
        return response;
    }

    public async Task<ApiResponse<BlitzMatchFinishResponse>?> FinishAsync(BlitzMatchFinishRequest report, OrderTerms? terms = null)
    {
        var response = await Orders.Send(RemoteCalls.FinishBlitzMatch, report, terms ?? OrderTerms.Report);
        // The journal gets the response even when it is null or failed; the score changes only
        // when there is a result.
        BattleJournal.Forget(LevelType.Blitz, report.MatchID, response);
        if (response?.Result is { } end) Change(end.EventID!, known => known with { Score = end.TotalScoreAfter });
        return response;
    }

    /// <summary>
    /// The start counts as running and the end doesn't. The clock is read anew whenever the
    /// sequence is walked, so a tournament drops out at its end without a refresh.
    /// </summary>
    private IEnumerable<BlitzEventSummary> Running() => _events.Values.Where(static summary => summary.StartTime <= DateTimePro.UnixNow && DateTimePro.UnixNow < summary.EndTime);

    private void Change(string eventID, Func<BlitzEventSummary, BlitzEventSummary> change)
    {
        // An unknown ID changes no entry, yet the change is told and the revision raised all the
        // same.
        if (_events.TryGetValue(eventID, out var known)) _events[eventID] = change(known);
        TellChange();
    }

    private static string TitleOf(BlitzEventSummary summary) => DynamicTexts.GetText<BlitzEventDefinition>(summary.Name, "Blitz_Title_$");

    private void TellChange()
    {
        // Raised at every change, as RefreshAsync compares it to find out whether something newer
        // was heard.
        _revision++;
        Door.Refresh();
        PushNotificationManager.TryGetInstance?.SetLocalNotifications();
    }
}
