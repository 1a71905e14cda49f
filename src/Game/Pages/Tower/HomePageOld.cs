/*
 * Shows one map at a time with its zones, and the player's progress in the chosen zone. Init
 * starts two tasks: ShowWay picks the map and plays the opening of a new zone, and RunTimer keeps
 * the countdown fresh. ShowMap fills the zone items and ends in SelectZone, which writes the texts
 * and decides whether play is possible. Both work on _currentMap and the two indices, so ShowMap
 * must have found a map before Zone is read. The buttons for other maps and the zone items come
 * back through the same two methods.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Economy.Rewards;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Tower;

/// <summary>The game's earlier home, for players whose server chooses it: the map on grandmother's loom, woven as far as the player has come.</summary>
public sealed class HomePageOld : UIView
{
    private const double TimerInterval = 0.5, BeforeUnlock = 0.3, StarDelay = 0.075;
    private const int MostStars = 3;

    /// <summary>What is said in passing stands on the loom's lower beam, between grandmother and the buttons.</summary>
    internal static readonly Vector2 LinePlace = new(482, 150);

    private MapZoneItem[] _zoneItems = null!;
    private Label _txtMapTitle = null!, _txtZoneTitle = null!, _txtZoneDescription = null!, _txtLevel = null!, _txtLevelProgress = null!, _txtStarProgress = null!, _txtDeathLineTimer = null!;
    private SceneObject _starTrans = null!, _carpet = null!;
    private Button _btnPlay = null!, _btnPreviousMap = null!, _btnNextMap = null!, _btnDeathLine = null!, _btnPachinko = null!;
    private MapData _currentMap = null!;
    private int _currentMapIndex, _currentZoneIndex;
    private Visit _visit = new();

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static HomePageOld? Instance => NavigationController.FindOpen<HomePageOld>();

    public Button PlayButton => _btnPlay;

    public Button DeathLineButton => _btnDeathLine;

    public Button RoosterButton => Object.All<HomeDoor>().Single(static door => door.To.ViewName == UIViewName.CharactersPage).Button;

    /// <summary>A new stretch of the map is being shown.</summary>
    public bool UnderAnimate { get; private set; }

    private MapZoneData Zone => _currentMap.GetZoneByIndex(_currentZoneIndex)!;

    /// <inheritdoc cref="HomePage.KeepsSplash"/>
    public override bool KeepsSplash => HomePage.IsAwaitingFirstBattle;

    /// <inheritdoc cref="HomePage.IsReadyForAutomaticPopup"/>
    public bool IsReadyForAutomaticPopup => _visit.IsFree && TutorialBase.IsHome && DialogController.TryGetInstance is not { IsDialogActive: true };

    public override bool IsOpenToLessons => !UnderAnimate && _visit.IsOpenToLessons;

    public override void Init()
    {
        // A new visit for each Init, so that greeting and lessons start afresh; it must stand
        // before ShowWay uses it.
        _visit = new Visit();
        ShowWay().Go();
        RunTimer(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        // Begins at the player's own level where the zone holds it, else at the nearer end: in a
        // zone of levels 10 to 19, level 12 opens 12 and level 25 opens 19.
        _btnPlay.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.SelectLevelPage, Math.Clamp(TowerTrack.Level, Zone.First, Zone.Last));
        _btnPreviousMap.Tapped += () => ShowMap(_currentMapIndex - 1, TowerTrack.Level);
        _btnNextMap.Tapped += () => ShowMap(_currentMapIndex + 1, TowerTrack.Level);
        _btnDeathLine.Tapped += Door.To(UIViewName.DeathLinePage).Enter;
        _btnPachinko.Tapped += Door.To(UIViewName.PachinkoPage).Enter;
    }

    /// <summary>Whoever has just won the last level of a stretch sees the next one open.</summary>
    private async Task ShowWay()
    {
        UnderAnimate = true;
        try
        {
            var (level, result, token) = (TowerTrack.Level, UserLevelResult.Instance, Showing);
            // True for a first win on the last level of a zone, while progress stands just one
            // further. With a zone of levels 0 to 9, winning 9 moves the player to 10, and 9 is
            // both the result's level and the zone's last.
            var finished = result is { HasResult: true, IsReplay: false } && result.LevelIndex == level - 1 && MapCollection.Instance.GetLevelBounds(result.LevelIndex).Last == result.LevelIndex;
            var shown = finished ? result.LevelIndex : level;
            // After such a win the old zone is shown first, so that its stars can be counted
            // before the next one opens.
            ShowMap(MapUtility.GetMapIndexWithLevel(shown, excludePreviewMap: true), shown);
            await Frames.Until(() => IsFullyVisible, token);
            if (finished)
            {
                var rewards = RewardController.Instance;
                // Zone and the zone item still mean the finished stretch here; the ShowMap below
                // changes both.
                await rewards.PlayFullRewardAnim(RewardType.Star, TowerTrack.GetStarProgress(Zone.First, Zone.Last), rewards.PlaceOf(_zoneItems[_currentZoneIndex].StarTrans), rewards.PlaceOf(_starTrans), 0, StarDelay);
                token.ThrowIfCancellationRequested();
                ShowMap(MapUtility.GetMapIndexWithLevel(level, excludePreviewMap: true), level);
                await Clock.Frame.Delay(BeforeUnlock, token);
                // The map may have fallen back to another zone, as previews are left out of the
                // choice. Then there is no lock to spring.
                if (Zone.Holds(level) && !Zone.IsPreview) await _zoneItems[_currentZoneIndex].PlayUnlockAnimation();
                // Reset only after the showing: if the token cancels it earlier, the result is
                // kept and can be shown next time.
                result.ResetResult();
            }
            // Another view may have opened during the waits, and then neither greeting nor chest
            // may come up over it.
            if (NavigationController.Instance.CurrentView != this) return;
            _visit.Greet();
            if (_visit.IsOpenToLessons && UserProfile.Instance.GetFirstChest() is { } chest) NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, chest);
        }
        finally
        {
            // Also reached on cancelling, else the page would stay closed to lessons.
            UnderAnimate = false;
        }
    }

    private void ShowMap(int index, int level)
    {
        // An index without a map leaves the page as it was.
        if (MapUtility.GetMapAtIndex(index) is not { } map) return;
        (_currentMapIndex, _currentMap) = (index, map);
        _btnPreviousMap.Usable = index > 0;
        _btnNextMap.Usable = index < MapCollection.Instance.MapData.Count - 1;
        // What can't be played yet isn't woven.
        _carpet.Shown = !map.IsPreview;
        _txtMapTitle.Text = map.MapTitle;
        for (var i = 0; i < _zoneItems.Length; i++)
        {
            _zoneItems[i].Object.Shown = i < map.ZoneData.Count;
            // The callback reads the level when it is tapped, not the one passed in here, which
            // may still be the finished level.
            if (i < map.ZoneData.Count) _zoneItems[i].SetData(map.ZoneData[i], i, map.IsPreview, level, zone => SelectZone(zone, TowerTrack.Level));
        }
        // Must follow the loop: SelectZone colours the items by the lock and the Index that
        // SetData has just given them.
        SelectZone(map.GetZoneData(level, excludePreviewZone: true).Index, level);
    }

    private void SelectZone(int index, int level)
    {
        _currentZoneIndex = index;
        foreach (var item in _zoneItems) item.SetSelectedIndex(index);
        // Both ends count, so levels 10 to 19 make 10.
        var (zone, count) = (Zone, Zone.Last - Zone.First + 1);
        // Measured against the whole map. A later zone of a map already reached isn't locked by
        // this.
        var isLocked = level < _currentMap.LevelBounds.First;
        _txtZoneTitle.Text = zone.ZoneTitle;
        _txtZoneDescription.Text = isLocked ? DynamicTexts.GetText("MapIsLockDesc").WithParam(MapUtility.GetMapAtIndex(_currentMapIndex - 1)?.MapTitle ?? "") : zone.ZoneDescription;
        _btnPlay.Usable = !isLocked && !_currentMap.IsPreview && !zone.IsPreview;
        _txtLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        // The level being played counts as well: in levels 10 to 19, level 12 gives 3 of 10. The
        // clamp gives 0 before the zone and 10 beyond it.
        _txtLevelProgress.Text = CampaignEnergyFormat.Ratio(Math.Clamp(level - zone.First + 1, 0, count), count);
        // Ten levels make 30 stars at most.
        _txtStarProgress.Text = CampaignEnergyFormat.Ratio(TowerTrack.GetStarProgress(zone.First, zone.Last), count * MostStars);
    }

    private async Task RunTimer(CancellationToken token)
    {
        while (true)
        {
            // Counts towards the next day and is written anew twice a second, until the token ends
            // the delay and with it the loop.
            _txtDeathLineTimer.Text = TimeHelper.GetRemainingTimeShort(DateTimePro.NextDay - DateTimePro.ZoneNowOffset);
            await Clock.Real.Delay(TimerInterval, token);
        }
    }
}
