/*
 * Draws the day's run from UserDeathLine, the state that the methods here share, and sends the two
 * orders that move it on: the team gets on, and the battle at the current stop begins. SetVisuals
 * is the one place that turns that state into what is seen; opening, syncing, news, a new day and
 * a team that got on all lead to it. It rebuilds the stops first and then selects one, because
 * Select works on the finished list. Both orders run in Actions, which the listener for news asks
 * before it redraws.
 */
using System.Globalization;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.DeathLine;

/// <summary>The train of the day: the player's team sits in it, and at every stop somebody waits. It runs until the first defeat, and again tomorrow.</summary>
public sealed class DeathLinePage : UIView
{
    private Train _train = null!;
    private Button _btnSelectTeam = null!, _btnContinue = null!, _btnStart = null!;
    private SceneObject _losePanel = null!, _arrivedPanel = null!, _feast = null!, _night = null!, _description = null!;
    private UserTeamItem _userTeamItem = null!;
    private DeathLineTeamItem _opponentTeamItem = null!;
    private Row _panelLayout = null!;
    private RoadMapPrizePanel _prizePanel = null!;
    private Label _txtTimer = null!, _txtLevel = null!;
    private readonly List<DeathLineRoadMapItem> _roadMapItems = [];
    private DeathLineRoadMapItem? _selectedRoadMapItem;
    /// <summary>
    /// The day that the page was last drawn for. Update compares it with today, and SetVisuals uses
    /// it to tell whether the selected stop still belongs to this day.
    /// </summary>
    private DateTimeOffset _day;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static DeathLinePage? Instance => NavigationController.FindOpen<DeathLinePage>();

    public Button SelectTeamButton => _btnSelectTeam;

    /// <summary>Lets the team get on.</summary>
    public Button ContinueButton => _btnContinue;

    public Button StartButton => _btnStart;

    private static UserDeathLine Line => UserDeathLine.Instance;

    public override void Init()
    {
        // Without a selected stop SetVisuals turns to the current level, and not to a stop looked
        // at when the page was open before.
        _selectedRoadMapItem = null;
        // The page is drawn at once from what is at hand, and once more when LoadData has synced
        // it.
        SetVisuals(playUnlockAnim: false);
        AwaitTrain(Showing).Go();
        LoadData(Showing).Go();
        if (!GameConfigs.Instance.HasTower) Welcome().Go();
    }

    private Task Welcome() => Introductions.TellOnce(TutorialType.DeathLineTutorial, this, "Boss", DynamicTexts.GetText("DeathLineTutorial1"));

    protected override void Created()
    {
        base.Created();
        _btnSelectTeam.Tapped += SelectTeam;
        _btnContinue.Runs(RequestDeathLineData, Actions);
        _btnStart.Runs(StartLevel, Actions);
    }

    protected override void Enabled()
    {
        base.Enabled();
        // After trouble on the line the truth comes as news.
        Listen<NotifUpdated>(_ =>
        {
            // While an order runs its own method decides what happens next; a redraw in between
            // would rebuild the stops under it.
            if (!Actions.IsRunning) SetVisuals(playUnlockAnim: false);
        });
    }

    protected override void Update()
    {
        _txtTimer.Text = TimeHelper.GetRemainingTimeShort(Line.GetResetTime() - DateTimePro.ZoneNowOffset);
        // SetVisuals notes the new day, so this happens once at the turn of the day and not at
        // every update.
        if (_day != DateTimePro.Today) SetVisuals(playUnlockAnim: false);
    }

    private async Task AwaitTrain(CancellationToken showing)
    {
        await Frames.Until(() => IsFullyVisible, showing);
        _train.Arrive();
    }

    private async Task LoadData(CancellationToken showing)
    {
        var response = await NetworkCaller.Invoke(() => StorageObjectController.Instance.ReSyncStorageObjects(Line), CallType.ForceRetryCancel, showing);
        // Whoever has left in the meantime must neither have the page redrawn nor be led back from
        // it.
        if (showing.IsCancellationRequested) return;
        PushNotificationManager.Instance.SetLocalNotifications();
        if (response.IsSuccessful) SetVisuals(playUnlockAnim: false);
        else await NavigationController.Instance.NavigateBackFrom(this);
    }

    private void SetVisuals(bool playUnlockAnim)
    {
        // Whoever looks at another stop goes on looking at it.
        var seen = _day == DateTimePro.Today ? _selectedRoadMapItem?.Index : null;
        // Has to come after the line above, which compares the old day with today; set earlier,
        // yesterday's stop would pass for today's.
        _day = DateTimePro.Today;
        // Until the day's data is there a fresh choice is written into the line, so that the team
        // read next is the chosen one.
        if (Line.Chosen is { } chosen && !Line.IsTodayDataReady()) Line.SetUserCharacters(chosen);
        var team = Line.GetUserCharactersData();
        _userTeamItem.SetData(team);
        _train.SetTeam(team);
        GenerateRoadMap();

        var isReady = Line.IsTodayDataReady();
        // Whoever never heard that his battle has begun may still go into it.
        var isOver = isReady && !Line.CanGoOn() && !Orders.Instance.IsUnanswered(RemoteCalls.SetDeathLineLevelStarted);
        _btnSelectTeam.Object.Shown = _btnContinue.Object.Shown = _description.Shown = !isReady;
        _btnContinue.Usable = team.Count > 0;
        // The next step shines.
        (_btnSelectTeam.Tone, _btnContinue.Tone) = (Stage.Views.Style.Tones[team.Count > 0 ? "teal" : "saffron"], Stage.Views.Style.Tones["saffron"]);
        _btnStart.Object.Shown = isReady && !isOver;
        // Whoever has won at every stop is told so, and not that his day is over.
        var hasArrived = isOver && Line.CanContinueToday();
        _night.Shown = isOver;
        _losePanel.Shown = isOver && !hasArrived;
        _arrivedPanel.Shown = _feast.Shown = hasArrived;
        _train.SetAsleep(isOver);
        // The stop looked at comes first, then the current one. After a win at the last of 7 stops
        // the current level may be 7, which no stop has, so the last one is taken; without stops
        // it is null.
        Select(_roadMapItems.Find(stop => stop.Index == (seen ?? Line.CurrentLevel)) ?? _roadMapItems.LastOrDefault());
        if (playUnlockAnim) _opponentTeamItem.UnlockTeamItem();
    }

    private void GenerateRoadMap()
    {
        _roadMapItems.Clear();
        _prizePanel.HidePrizePanel();
        var levels = Line.GetLevels() ?? [];
        _panelLayout.Fill<DeathLineRoadMapItem, LevelData>(levels, (stop, level) =>
        {
            // The stop is added only afterwards, so the count is its own index: 0 for the first, 1
            // for the second.
            stop.SetItemData(level, Line.CurrentLevel, _roadMapItems.Count, levels.Count, OnItemSelected);
            _roadMapItems.Add(stop);
        });
    }

    private void OnItemSelected(DeathLineRoadMapItem stop)
    {
        // Select hides the bubble, so the prize has to be shown after it.
        Select(stop);
        _prizePanel.ShowPrizePanel(stop);
    }

    private void Select(DeathLineRoadMapItem? stop)
    {
        // The old mark goes before the new one is set. The other way round, choosing the same stop
        // again would leave it unmarked.
        _selectedRoadMapItem?.SetActiveSelectedPanel(false);
        _selectedRoadMapItem = stop;
        stop?.SetActiveSelectedPanel(true);
        _prizePanel.HidePrizePanel();
        _opponentTeamItem.SetData(stop is null ? null : Line.GetOpponentCharactersData(stop.Index), isLocked: stop is not null && stop.IsLocked);
        _txtLevel.Text = stop is null ? "" : DynamicTexts.GetText("LevelIndexTitle").WithParam(string.Create(CultureInfo.InvariantCulture, $"{stop.Index + 1}/{_roadMapItems.Count}"));
        // Other stops may be looked at, but only the current one can be started; with no stop the
        // comparison is false.
        _btnStart.Usable = stop?.Index == Line.CurrentLevel;
    }

    /// <summary>Whoever travels for the first time begins with those who fight beside him in the tale.</summary>
    private void SelectTeam() => NavigationController.Instance.NavigateToView(UIViewName.SelectCharacterPage,
        new SelectCharacterData { Characters = Line.Characters ?? UserProfile.Instance.GetGroupCharacters(LevelCollection.Instance.GetCampaign(0)?.Id ?? ""), Source = SelectCharacterSource.DeathLine }, callback: team => Line.Chosen = team as List<CharacterPointerId>);

    /// <summary>The team gets on; the server says who waits where today.</summary>
    private async Task RequestDeathLineData()
    {
        // Without a result nothing changes here, and the choice stays to be sent again.
        if (await Orders.Send(RemoteCalls.SetDeathLineCharacters, new DeathLineRequest(Line.Chosen ?? Line.Characters)) is not { Result: { } day }) return;
        Serialization.Populate(day, Line);
        Line.Chosen = null;
        PushNotificationManager.Instance.SetLocalNotifications();
        // The line has taken in the answer even if the page was left meanwhile; only the drawing
        // is skipped.
        if (Active) SetVisuals(playUnlockAnim: true);
    }

    private async Task StartLevel()
    {
        var showing = Showing;
        // A stop that can't be fought costs nobody his day.
        if (!BattleStart.IsPossible(GameplayDataBuilder.Build(Line.Characters, Line.GetLevels().At(Line.CurrentLevel), Line.CurrentLevel))) return;
        // Both holds last until the method ends, by whichever return, and so span the order, the
        // train's leaving and the opening of the battle.
        using var stays = NavigationController.Instance.Stay(showing);
        using var blocks = OverlayScreen.Instance.Block(showing);
        if (await Orders.Send(RemoteCalls.SetDeathLineLevelStarted, new LevelStartRequest("", Line.CurrentLevel), OrderTerms.Battle) is not { Result: { } started }) return;
        // The level comes from the answer and not from what was shown here, and is noted only once
        // there is an answer.
        Line.SetCurrentLevel(started.LevelId, setLoseTime: true);
        var input = GameplayDataBuilder.Build(started.Characters, started.LevelData, started.LevelId);
        // The first check was made with the local data; this battle is built from the answer and
        // has to pass for itself.
        if (!BattleStart.IsPossible(input)) return;
        PushNotificationManager.Instance.SetLocalNotifications();
        await _train.Leave(showing);
        await BattleStart.Open(input);
        // Leave has marked the train as gone, so Arrive rolls it in again instead of returning at
        // once.
        if (Active) _train.Arrive();
    }
}
