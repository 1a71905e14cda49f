/*
 * Shows three tabs in one page: the top, the places around the player, and the daily rewards.
 * LoadAsync refreshes the state first and the leaderboard second, and Render then draws the tab
 * that is on from what is kept. Switching tabs calls Render alone and sends no request. At the end
 * of each load that isn't cancelled, TellOfRewards reports rewards that are still pending and
 * acknowledges them.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <summary>The ladder, from the top or around the player, and what its places pay. It begins with the pay where it is opened for that.</summary>
public sealed class ArenaRankingPage : UIView<bool?>
{
    private Label _rank = null!, _power = null!, _status = null!;
    private SceneObject _columns = null!, _rewardPanel = null!;
    private ScrollList _content = null!;
    private Scroll _rewardScroll = null!;
    private Column _rewardContent = null!;
    private Toggle _top = null!, _find = null!, _rewards = null!;
    private Button _inbox = null!, _refresh = null!, _retry = null!;
    private NotifBadge _unread = null!;
    /// <summary>
    /// The last leaderboard that came. A failed load doesn't clear it, so the tabs can still draw
    /// it.
    /// </summary>
    private ArenaLeaderboardResponse? _leaderboard;
    private bool _isAcknowledgingReward;

    public override void Init()
    {
        // Who comes back from somebody's page finds his row where it was.
        if (NavigationController.Instance.IsNavigatingBack && _leaderboard is not null) return;
        if (ViewName == UIViewName.ArenaRewardPage || DataOrDefault == true) _rewards.IsOn = true;
        LoadAsync(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        foreach (var tab in (Toggle[])[_top, _find, _rewards])
            tab.Changed += isOn =>
            {
                // A change of tab can be heard from two toggles, the one going off and the one
                // coming on. Only the latter draws.
                if (isOn) Render();
            };
        _inbox.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.InboxPage, true);
        _refresh.Tapped += () => LoadAsync(Showing).Go();
        _retry.Tapped += () => LoadAsync(Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Door.Follow(this, () => _unread.Show(InboxController.Instance.UnreadCount));
    }

    private async Task LoadAsync(CancellationToken showing)
    {
        SetButtons(false);
        ShowStatus(DynamicTexts.GetText("Arena_Loading"));
        var arena = ArenaService.Instance;
        var state = (await arena.RefreshStateAsync(showing)).Result;
        if (showing.IsCancellationRequested) return;
        _rank.Text = ArenaUIUtility.Rank(state?.Rank);
        _power.Text = ArenaUIUtility.Number(state?.DefensePower ?? 0);
        // Without a state the leaderboard isn't asked for, and both failures end in the same
        // status with a retry.
        var leaderboard = state is null ? null : (await arena.GetLeaderboardAsync(showing)).Result;
        if (showing.IsCancellationRequested) return;
        // Must stand before SetButtons, which reads the rank in _leaderboard to decide whether the
        // player can look for himself.
        _leaderboard = leaderboard ?? _leaderboard;
        SetButtons(true);
        if (leaderboard is null) ShowStatus(DynamicTexts.GetText("Arena_Unavailable"), canRetry: true);
        else Render();
        await TellOfRewards(showing);
    }

    private void SetButtons(bool enabled)
    {
        _top.Usable = _rewards.Usable = _refresh.Usable = enabled;
        // A rank of 0 means no place on the ladder, so there would be nobody to find.
        _find.Usable = enabled && _leaderboard is { Rank: > 0 };
    }

    private void Render()
    {
        _columns.Shown = _content.Object.Shown = !_rewards.IsOn;
        _rewardPanel.Shown = _rewards.IsOn;
        if (_rewards.IsOn) RenderRewards();
        else if (_leaderboard is not null) RenderLeaderboard(_leaderboard, _find.IsOn);
    }

    private void RenderLeaderboard(ArenaLeaderboardResponse leaderboard, bool around)
    {
        // Places without a user are dropped before anything is counted. The row's index below is
        // therefore also its index in the list.
        var places = (around ? leaderboard.AroundUser : leaderboard.Top).FindAll(static place => place.User is not null);
        _content.Fill<LeaderboardItem>(places.Count, (row, index) => row.SetItemData(places[index].User, places[index].Rank, places[index].TeamPower, isPower: true));
        _content.Position = 0;
        ShowStatus(leaderboard.Initializing ? DynamicTexts.GetText("Arena_Initializing") : places.Count == 0 ? DynamicTexts.GetText("Arena_EmptyRanking") : "", canRetry: places.Count == 0);
        // The list was set to its start above and stays there when the player isn't among the
        // places. Otherwise his row is centred: a match at index 4 centres row 4.
        if (around && places.FindIndex(static place => place.User!.Id == GameServerManager.Instance.Session?.UserId) is >= 0 and var own) _content.Center(own, 0);
    }

    private void RenderRewards()
    {
        // OfType also drops null entries, and a missing list counts as an empty one.
        var bands = (ArenaDefinition.Instance.DailyRewards ?? []).OfType<ArenaRewardBand>().ToList();
        var rank = ArenaService.Instance.State?.Rank ?? 0;
        _rewardContent.Fill<ArenaRewardItem, ArenaRewardBand>(bands, (row, band) => row.SetItemData(band, rank));
        _rewardScroll.Position = 0;
        // Both ends of a band belong to it: rank 10 lies in a band from 4 to 10. A rank in no band
        // leaves the list at its start.
        if (bands.FindIndex(band => band.From <= rank && rank <= band.To) is >= 0 and var own) Center(own, Showing).Go();
        ShowStatus(bands.Count == 0 ? DynamicTexts.GetText("Arena_NoRewards") : "");
    }

    /// <summary>Once the rows have their places.</summary>
    private async Task Center(int row, CancellationToken showing)
    {
        await Frames.After(FrameStage.Layout, showing);
        // The rows can have been filled anew during the wait, so the index is looked up again and
        // a missing row is passed over.
        if (_rewardContent.Object.Children.ElementAtOrDefault(row) is { } own) await _rewardScroll.Center(Element.Of(own)!, 0);
    }

    private void ShowStatus(string text, bool canRetry = false)
    {
        _retry.Object.Shown = canRetry;
        _status.Text = text;
        _status.Object.Shown = text.Length > 0;
    }

    /// <summary>What the player's place has paid since he was here last: the newest day speaks for all, the prizes are those of all. What he knows already is no news.</summary>
    private async Task TellOfRewards(CancellationToken showing)
    {
        var days = ArenaService.Instance.PendingRewards.ToArray();
        // Loads can follow one another while the message is still open. The flag keeps a second
        // one from telling and acknowledging the same days.
        if (days.Length == 0 || _isAcknowledgingReward) return;
        _isAcknowledgingReward = true;
        try
        {
            var news = days.Where(static day => !ArenaService.Instance.IsKnown(day)).ToArray();
            var prizes = Aggregator.Aggregate(news.SelectMany(static day => day.Rewards ?? [])).Select(static prize => $"{DynamicTexts.GetText<BankItem>(prize.Id, "$_Title")}:\u00A0{ArenaUIUtility.Number(prize.Value)}");
            // The message is awaited before anything is acknowledged, so a cancellation thrown
            // here leaves the days pending. Without news no message opens, and the days are
            // acknowledged at once.
            if (news.Length > 0) await OverlayScreen.ShowConfirmationAsync($"{news[^1].Message?.Text}<br>{string.Join(DynamicTexts.GetText("Comma"), prizes)}", showing);
            // All pending days are acknowledged, also those left out of the message because they
            // were known.
            foreach (var day in days) await ArenaService.Instance.AcknowledgeRewardAsync(day.Day!);
        }
        catch (OperationCanceledException) when (showing.IsCancellationRequested) { }
        finally
        {
            // Reset after a failure or a cancellation as well, or later loads would return at the
            // check above.
            _isAcknowledgingReward = false;
        }
    }
}
