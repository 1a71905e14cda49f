/*
 * Shows one calendar at a time and lets its current gift be claimed from the server. Refresh fills
 * the tabs and selects a calendar, Select remembers it, and ShowDays draws its days, button and
 * badges from the profile's state. ClaimPrize sends the order, and Take enters the answer in the
 * profile before anything is redrawn from it. After that the page moves on to another calendar
 * with an open gift, leaves, or stays. Claiming and leaving both run through Actions, which also
 * holds back redraws in the meantime.
 */
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>
/// The calendars of gifts, each behind a tab, and today's gift to take. Home opens it by itself, with true as its data; then it
/// also goes by itself when nothing is left to take.
/// </summary>
public sealed class DailyRewardsPopUp : UIView<bool>
{
    private const int DaysInRow = 7;
    private const double ScrollTime = 0.35;

    private readonly AudioPlayer _claimSFX = new(new SoundName("chest-open"));
    private Button _btnClose = null!, _btnClaim = null!;
    private SceneObject _claimedPanel = null!;
    private Scroll _rewardsScroll = null!;
    private Grid _rewardsLayout = null!;
    private Column _tabsLayout = null!;
    private Label _txtTitle = null!, _txtDescription = null!;
    private DailyReward? _dailyReward;
    /// <summary>
    /// The card whose gift can be taken now, set anew by each ShowDays and null when nothing is
    /// claimable; Take plays its animation.
    /// </summary>
    private RewardItem? _claimableRewardItem;
    /// <summary>
    /// Set once a claim has succeeded and never reset, so that Leave knows whether to look for a
    /// new level.
    /// </summary>
    private bool _hasClaimedReward;

    private static UserProfile Profile => UserProfile.Instance;

    public override void Init() => Refresh();

    /// <summary>Whatever was won may bring a new level or a new friend.</summary>
    public override void RequestNavigateBack() => Actions.Run(Leave).Go();

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnClaim.Runs(ClaimPrize, Actions);
    }

    // Perhaps a gift was given, and only the answer got lost.
    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ =>
        {
            // During a claim the cards must stay, since Take still has to animate the one held in
            // _claimableRewardItem; filling the layout now could replace it.
            if (!Actions.IsRunning) ShowDays();
        });
    }

    private void Refresh()
    {
        var calendars = Profile.GetActiveDailyRewards();
        _tabsLayout.Fill<RewardTabItem, DailyReward>(calendars, (tab, calendar) => tab.SetItemData(calendar, () => Select(calendar)));
        // Prefers the first calendar with a gift still to take, then the first of all. Without any
        // calendar, null is selected and the page is drawn empty.
        Select(calendars.Find(Profile.IsDailyRewardUnclaimed) ?? calendars.FirstOrDefault());
    }

    private void Select(DailyReward? calendar)
    {
        _dailyReward = calendar;
        foreach (var tab in _tabsLayout.Object.All<RewardTabItem>()) tab.SetSelectState(tab.Calendar == calendar);
        (_txtTitle.Text, _txtDescription.Text) = calendar is null ? ("", "") : (TitleOf(calendar), DescriptionOf(calendar));
        ShowDays();
    }

    private void ShowDays()
    {
        var count = MissionCollection.Instance.GetDailyRewardCount(_dailyReward);
        // The step counts from 0. A count of 0 never asks the profile, so a missing calendar isn't
        // read and simply counts as already claimed.
        var (step, state) = count == 0 ? (0, DailyRewardState.AlreadyClaimed)
            : Profile.GetDailyRewardState(_dailyReward!.Id, _dailyReward.IsConsecutive, _dailyReward.ResetAfterLastPrize, count);
        ShowButton(state == DailyRewardState.Claimable);
        foreach (var tab in _tabsLayout.Object.All<RewardTabItem>()) tab.RefreshBadge();

        // A calendar of a single week stands in the middle.
        _rewardsScroll.Pad = new Edges(count > DaysInRow ? 20 : 150, 0, 20, 0);
        var days = new List<RewardItem>();
        _rewardsLayout.Fill<RewardItem, BankItem>(_dailyReward?.Rewards?.Take(count) ?? [], (item, reward) =>
        {
            var day = days.Count + 1;
            // Days count from 1 while the step counts from 0, hence step + 1: at step 2 the third
            // card is the current one.
            item.SetItem(Growth.MakeUseful(reward), day, step + 1, state);
            // No arrow leads on from the end of a row or from the last day: with 10 days, days 7
            // and 10 lose theirs.
            if (day % DaysInRow == 0 || day == count) item.DisableArrow();
            days.Add(item);
        });
        // Indexed by the step itself, so a claimable step must lie below the number of cards just
        // filled.
        _claimableRewardItem = state == DailyRewardState.Claimable ? days[step] : null;
        // The clamp keeps the scroll on a real card when the step lies past the end: step 30 of 30
        // days scrolls to the card at index 29.
        if (days.Count > 0) ScrollTo(days[Math.Clamp(step, 0, days.Count - 1)], Showing).Go();
    }

    /// <summary>What is taken today says so in the button's place.</summary>
    private void ShowButton(bool canClaim) => (_btnClaim.Object.Shown, _claimedPanel.Shown) = (canClaim, !canClaim && _dailyReward is not null);

    private async Task ScrollTo(RewardItem day, CancellationToken token)
    {
        // Now it has its place.
        await Frames.After(FrameStage.Layout, token);
        if (day.Alive()) await _rewardsScroll.Center(Element.Of(day.Object)!, ScrollTime).With(token);
    }

    private async Task ClaimPrize()
    {
        if (_dailyReward is not { } calendar) return;
        // Without a result nothing is marked as claimed; the days are drawn again from the
        // profile, provided the page still exists after the wait.
        if (await Orders.Send(RemoteCalls.ClaimDailyRewardPrize, new ClaimDailyRewardRequest(calendar.Id)) is not { Result: { } result })
        {
            if (this.Alive()) ShowDays();
            return;
        }
        await Take(calendar, result);
        // Another open gift brings up its calendar. Otherwise the page leaves only if it was
        // opened with true; opened by hand, it stays and shows the claimed panel.
        if (Profile.GetActiveDailyRewards().Exists(Profile.IsDailyRewardUnclaimed)) Refresh();
        else if (DataOrDefault) await Leave();
    }

    private async Task Take(DailyReward calendar, DailyRewardResponse result)
    {
        _hasClaimedReward = true;
        ShowButton(canClaim: false);
        // Must come before the badges are refreshed below, because they ask the profile whether a
        // gift is still unclaimed.
        if (result.DailyReward is { } progress) Profile.UpdateDailyReward(calendar.Id, progress);
        _claimSFX.Play();
        AudioManager.DuckMusic(-6, Showing);
        foreach (var tab in _tabsLayout.Object.All<RewardTabItem>()) tab.RefreshBadge();
        if (_claimableRewardItem is { } item) await item.PlayClaimAnimationAsync(Showing);
    }

    private async Task Leave()
    {
        // The level pop-up waits until this page has really been left, and comes only if something
        // was claimed.
        if (await NavigationController.Instance.NavigateBackFrom(this) && _hasClaimedReward) LevelUpController.ShowLevelUpPopUp();
    }

    /// <summary>A month's calendar is called after its month.</summary>
    internal static string TitleOf(DailyReward calendar) => MissionCollection.TryGetMonthlyRewardMonth(calendar.Id, out var month)
        ? DateTimeUtility.GetMonthName(month) ?? "" : DynamicTexts.Read($"DailyRewardTitle_{calendar.Id}");

    /// <summary>
    /// A calendar without a month has its own text by id. A monthly one is described by whether its
    /// month is the present one: a May calendar seen in June gets the text for the previous month.
    /// </summary>
    private static string DescriptionOf(DailyReward calendar) =>
        !MissionCollection.TryGetMonthlyRewardMonth(calendar.Id, out var month) ? DynamicTexts.Read($"DailyRewardDesc_{calendar.Id}")
        : month == DateTimeUtility.GetMonth(DateTimePro.ZoneNow) ? DynamicTexts.GetText("MonthlyReward_Desc") : DynamicTexts.GetText("PreviousMonthReward_Desc");
}

/// <summary>A calendar's tab. The chosen one stands out less far, and a star tells of a gift that waits.</summary>
public sealed class RewardTabItem : Component
{
    private const double MoveTime = 0.15;
    private const float SelectedXPos = -26, NormalXPos = 0;

    private Button _btnSelect = null!;
    private Label _txtTitle = null!;
    private SceneObject _notifObj = null!;
    private Action? _selectAction;
    private Tween? _move;

    public DailyReward? Calendar { get; private set; }

    public void SetItemData(DailyReward calendar, Action select)
    {
        (Calendar, _selectAction, _txtTitle.Text) = (calendar, select, DailyRewardsPopUp.TitleOf(calendar));
        RefreshBadge();
    }

    public void RefreshBadge() => _notifObj.Shown = Calendar is { } calendar && UserProfile.Instance.IsDailyRewardUnclaimed(calendar);

    public void SetSelectState(bool selected)
    {
        _btnSelect.Tone = Stage.Views.Style.Tones[selected ? "saffron" : "aubergine"];
        // An unfinished move is stopped first, or two tweens would set the same X. The new one
        // starts from wherever the tab is now, so quick changes don't make it jump.
        _move?.Stop();
        _move = this.Tween(static (tab, x) => tab._btnSelect.X = x, _btnSelect.X, selected ? SelectedXPos : NormalXPos, MoveTime, Ease.CubicOut);
    }

    protected override void Created() => _btnSelect.Tapped += () => _selectAction?.Invoke();
}
