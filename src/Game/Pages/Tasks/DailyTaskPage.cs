using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Kit;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using SkiaSharp;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The tasks of the day on the headman's notice board, and what the chosen one gives.</summary>
public sealed class DailyTaskPage : UIView
{
    /// <summary>So many slips fill the board.</summary>
    private const int FullBoard = 5;

    private const int LastBeginnersPhase = 2;

    private static readonly SKColorFilter _expected = SKColorFilter.CreateBlendMode(new SKColor(0xFFB99A86), SKBlendMode.SrcIn);

    private readonly AudioPlayer _claimSFX = new(new SoundName("chest-open"));
    private ProfilePanel _profilePanel = null!;
    private Scroll _taskScroll = null!, _rewardScroll = null!;
    private Column _taskLayout = null!;
    private Row _rewardLayout = null!;
    private Label _txtResetTimer = null!, _txtObstacle = null!, _status = null!;
    private Button _btnClaim = null!, _btnClaimAll = null!, _btnGo = null!, _btnDay = null!, _retry = null!;
    private NearHonour _honour = null!;
    private NextFriend _friend = null!;
    private Tomorrow _tomorrow = null!;
    private SceneObject _claimedPanel = null!, _prizePanel = null!, _obstacle = null!, _txtAhead = null!, _resets = null!, _txtGoesOn = null!;
    private Asker _asker = null!;
    private Homecoming _homecoming = null!;
    private Feast _feast = null!;
    private Parcel _parcel = null!;
    private Image[] _dayPrizes = null!, _guests = null!;
    private Image _chest = null!, _openChest = null!;
    private readonly List<DailyTaskItem> _items = [];
    private DailyTaskItem? _selectedItem;
    private bool _isCounting, _hasChosen;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static DailyTaskPage? Instance => NavigationController.FindOpen<DailyTaskPage>();

    /// <summary>The way to a prize that waits: its button, or its slip where another one is chosen. Null when all is paid.</summary>
    public Button? PrizeButton => !IsReady ? null : _selectedItem is { State.IsClaimable: true } ? _btnClaim : _items.Find(static item => item.State.IsClaimable)?.SelectButton;

    /// <summary>What a player may use as well while prizes wait.</summary>
    public IReadOnlyList<Element> PrizeChoices => [_taskLayout, _btnClaimAll];

    public Button GoButton => _btnGo;

    /// <summary>The chosen task: at first one that is done, if there is any.</summary>
    public DailyTaskItem? CompletedTaskItem => _selectedItem;

    /// <summary>The server has said what there is to do.</summary>
    public bool IsReady { get; private set; }

    /// <summary>A prize is on its way to the player, and what it brings comes after it.</summary>
    public bool IsPaying => Actions.IsRunning;

    public override void Init()
    {
        IsReady = false;
        _profilePanel.SetProfile();
        ShowTasks(null);
        Load(Showing).Go();
    }

    /// <summary>Chooses the first battle of the first tale that is still to be won, unless the player has chosen something himself.</summary>
    /// <returns>Whether there is one, and the player can go there.</returns>
    public bool SelectCampaignTask()
    {
        if (_items.Find(static item => LeadsOn(item.State)) is not { } battle) return false;
        if (_selectedItem != battle && !_hasChosen) Select(battle);
        return _btnGo is { Usable: true, Object.Active: true };
    }

    protected override void Created()
    {
        _btnClaim.Runs(Claim, Actions);
        _btnClaimAll.Runs(ClaimAll, Actions);
        _btnGo.Tapped += Go;
        _btnDay.Tapped += () => Select(DayItem);
        _retry.Tapped += () => Load(Showing).Go();
    }

    // Claims, a new day and what was done elsewhere: all of it arrives as news.
    protected override void Enabled()
    {
        base.Enabled();
        DailyMissionController.Changed += ShowNews;
    }

    protected override void Disabled()
    {
        DailyMissionController.Changed -= ShowNews;
        base.Disabled();
    }

    protected override void Update() => _txtResetTimer.Text = TimeHelper.GetRemainingTimeShort(UserProfile.Instance.GetDailyTaskResetTime() - DateTimePro.ZoneNowOffset);

    private async Task Load(CancellationToken showing)
    {
        var response = await DailyMissionController.RefreshAsync(CallType.ForceRetryCancel);
        if (showing.IsCancellationRequested) return;
        IsReady = response.IsSuccessful;
        if (IsReady) ShowNews();
        else await NavigationController.Instance.NavigateBackFrom(this);
    }

    private void ShowNews()
    {
        if (IsReady && !_isCounting) ShowTasks(DailyMissionController.Snapshot);
    }

    /// <summary>What can be claimed stands first, then the tale's next battle, and what can't be done yet or has been claimed last. Of two that ask for the same, one waits behind the other.</summary>
    private void ShowTasks(DailyMissionSnapshot? snapshot)
    {
        _items.Clear();
        _hasChosen = false;
        var missions = (snapshot?.Missions ?? []).Where(static mission => mission.Task is not null).OrderBy(static mission => PlaceOf(mission))
            .DistinctBy(static mission => mission.Task!.Type).ToList();
        var ahead = FindNext(snapshot).Take(FullBoard - missions.Count).Select(static task => new DailyMissionItemState { Task = task });
        _taskLayout.Fill<DailyTaskItem, (DailyMissionItemState Mission, bool IsAhead)>([.. missions.Select(static mission => (mission, false)), .. ahead.Select(static mission => (mission, true))], (item, slip) =>
        {
            item.SetItemData(slip.Mission, slip.IsAhead, () => Choose(item));
            if (!slip.IsAhead) _items.Add(item);
        });
        ShowDay();
        // A beginner's tasks wait for him, whatever the clock says.
        var isBeginner = snapshot is { Missions.Count: > 0, TutorialPhase: <= LastBeginnersPhase };
        (_resets.Shown, _txtGoesOn.Shown) = (!isBeginner, isBeginner);
        _homecoming.Show(isBeginner ? missions.Select(static mission => mission.Task!).Concat(FindNext(snapshot)) : []);
        if (_homecoming.Object.Shown) _btnDay.Object.Shown = false;
        _honour.Show();
        if (missions.Count == 0) _honour.Object.Shown = false;
        _tomorrow.Show(missions.Count > 0 && missions.TrueForAll(static mission => mission.IsClaimed));
        // A beginner sees who comes beside the board.
        _friend.Show(missions.Count > 0 && !_homecoming.Object.Shown, before: _items.Find(static item => item.State.IsClaimed)?.Object ?? _honour.Object);
        _taskScroll.Position = 0;
        _btnClaimAll.Object.Shown = snapshot?.ClaimableCount > 1;
        Select(_items.FirstOrDefault());
        // In the evening the headman has the last word.
        if (DayItem is { State.IsClaimed: true } day && _items.TrueForAll(static item => item.State.IsClaimed)) _asker.Show(day.State);
        var empty = IsReady && _items.Count == 0;
        _prizePanel.Shown = !empty;
        _asker.IsCut = !empty;
        _status.Text = DynamicTexts.GetText("DailyTask_Empty");
        _status.Object.Shown = _retry.Object.Shown = empty;
    }

    private static int PlaceOf(DailyMissionItemState mission) => mission switch
    {
        { IsClaimed: true } => 4,
        { IsClaimable: true } => 0,
        _ when Errands.FindObstacle(mission.Task!.Type) is not null => 3,
        _ => LeadsOn(mission) ? 1 : 2,
    };

    private static bool LeadsOn(DailyMissionItemState mission) => mission is { IsCompleted: false, Task.Type: DailyTaskType.PlayCampaign1 or DailyTaskType.PlayOrAutoWinCampaign1 };

    /// <summary>What a beginner gets to do after the tasks that he has.</summary>
    private static IEnumerable<DailyTask> FindNext(DailyMissionSnapshot? snapshot) => snapshot switch
    {
        null or { Missions: [] } => [],
        // More victories than the first task asks for are nothing to be curious about.
        { TutorialPhase: 1 } => MissionCollection.Instance.Tutorial2Tasks.OrderBy(static task => task.Type == DailyTaskType.PlayOrAutoWinCampaign1),
        { TutorialPhase: 2 } => MissionCollection.Instance.DailyTasks.Where(static task => task.Type == DailyTaskType.CompleteAllTasks),
        _ => [],
    };

    /// <summary>The task that wants all others done; a beginner has none.</summary>
    private DailyTaskItem? DayItem => _items.Find(static item => item.Task.Type == DailyTaskType.CompleteAllTasks);

    private void ShowDay()
    {
        _btnDay.Object.Shown = DayItem is not null;
        if (DayItem is not { State: var day, Task: var task }) return;
        (_chest.Object.Shown, _openChest.Object.Shown) = (!day.IsCompleted, day.IsCompleted);
        for (var i = 0; i < _dayPrizes.Length; i++)
        {
            _dayPrizes[i].Object.Parent!.Shown = !day.IsClaimed && i < task.Rewards.Count;
            if (i < task.Rewards.Count) _dayPrizes[i].ShowPicture(task.Rewards[i].Id);
        }
        // Whoever has been helped comes; the others are still expected.
        var guests = _items.Where(item => item != DayItem).OrderBy(static item => !item.State.IsCompleted).ToList();
        for (var i = 0; i < _guests.Length; i++)
        {
            _guests[i].Object.Parent!.Shown = i < task.Value;
            (_guests[i].Art, _guests[i].Filter) = (i < guests.Count ? Asker.HeadOf(guests[i].Task.Type) : null, i < day.Progress ? null : _expected);
        }
    }

    private void Choose(DailyTaskItem item)
    {
        _asker.Interrupt();
        _hasChosen = true;
        Select(item);
    }

    private void Select(DailyTaskItem? chosen)
    {
        _selectedItem = chosen;
        _asker.Show(chosen?.State);
        foreach (var item in _taskLayout.Object.All<DailyTaskItem>(inactiveToo: false)) item.SetSelectState(item == chosen);
        _rewardLayout.Fill<GameItemView, BankItem>(Growth.MakeUseful(chosen?.Task.Rewards), static (tile, reward) => tile.SetItemData(reward));
        _rewardScroll.Position = 0;
        _claimedPanel.Shown = chosen?.State.IsClaimed == true;
        _btnClaim.Object.Shown = chosen?.State.IsClaimable == true;
        // Nobody is sent to a door that is shut.
        var obstacle = chosen is { State.IsCompleted: false, IsAhead: false } ? Errands.FindObstacle(chosen.Task.Type) : null;
        _btnGo.Object.Shown = chosen is { State.IsCompleted: false, IsAhead: false } && obstacle is null;
        _obstacle.Shown = obstacle is not null;
        _txtObstacle.Text = obstacle ?? "";
        _txtAhead.Shown = chosen?.IsAhead == true;
    }

    private void Go()
    {
        if (_selectedItem is not { Task.Type: var task }) return;
        // All of them begin with the first.
        if (task == DailyTaskType.CompleteAllTasks) Select(_items[0]);
        else Errands.GoTo(task);
    }

    private async Task Claim()
    {
        if (_selectedItem is not { State.IsClaimable: true, Task.Type: var task }) return;
        using var flight = new PrizeFlight(_rewardLayout);
        var uncounted = _rewardLayout.Object.All<GameItemView>(inactiveToo: false).FirstOrDefault(static tile => tile.Data is { } prize && PrizeFlight.CounterOf(prize.Id) is null);
        var (parcel, from) = (uncounted?.Data, uncounted?.Object.ScreenPlace ?? default);
        if (await Take(Orders.Send(RemoteCalls.ClaimDailyTaskPrize, new ClaimDailyTaskRequest(task)), task) is null) return;
        if (parcel is not null) _parcel.Carry(parcel, from, (_homecoming.Wants(parcel) ? _homecoming.Object : _profilePanel.Object).ScreenPlace);
        var landing = flight.Start();
        landing.Go();
        // The next one can be claimed meanwhile; only a new level waits for what has brought it.
        if (LevelUpController.HasPendingLevelUpReward) await landing;
        await _homecoming.Arrival;
        LevelUpController.ShowLevelUpPopUp();
    }

    private async Task ClaimAll()
    {
        // The popup with the sum lets them fly.
        using var flight = new PrizeFlight(_rewardLayout);
        _isCounting = true;
        try
        {
            if (await Take(Orders.Send(RemoteCalls.ClaimAllDailyTasks, new ClaimAllDailyTasksRequest()), _selectedItem?.Task.Type ?? DailyTaskType.CompleteAllTasks) is not { } reply) return;
            if (reply.ClaimedCount > 0)
            {
                var sum = NavigationController.Instance.VisitAsync(UIViewName.RewardPopUp, new RewardPopUpData(DynamicTexts.GetText("DailyTask_ClaimAll_Title"), DynamicTexts.GetText("DailyTask_ClaimAll_Description"), reply.Rewards), Showing);
                // The board puts itself in order behind it.
                await Frames.Until(() => sum.IsCompleted || NavigationController.Instance.CurrentView is RewardPopUp { IsFullyVisible: true }, Showing);
                TakeNews();
                await sum;
            }
        }
        finally { TakeNews(); }
        LevelUpController.ShowLevelUpPopUp();
    }

    private void TakeNews()
    {
        if (!_isCounting) return;
        _isCounting = false;
        if (this.Alive() && Active) ShowNews();
    }

    private async Task<DailyTaskRewardResponse?> Take(Task<ApiResponse<DailyTaskRewardResponse>?> order, DailyTaskType task)
    {
        var response = await order;
        if (!this.Alive() || response is null) return null;
        if (response.Result is not { } reply)
        {
            // Perhaps midnight has passed, and the board is another one.
            await DailyMissionController.RefreshAsync(CallType.NonForceCancel);
            return null;
        }
        _claimSFX.Play();
        AudioManager.DuckMusic(-6, Showing);
        _profilePanel.SetProfile();
        _asker.Thank(task);
        _feast.Play();
        return reply;
    }
}
