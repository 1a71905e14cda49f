/*
 * Lets the player pick a floor, shows its stars and price, and starts the battle. Init shows the
 * team and runs Arrive, in which Show builds the floors and plays a fresh victory, and
 * ShowMiniHint follows. From then on scrolling chooses: FollowList turns the list's position into
 * _selectLevel, which price, stars and StartLevel go by. UnderAnimate holds back scrolling,
 * editing and starting while Show runs. StartLevel checks floor and team, brings the campaign's
 * team into line with the server and hands over to BattleStart.
 */
using System.Globalization;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Elixirs;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Tower;

/// <summary>The floors of the tower, as many as a stretch of the map has levels. It may be opened with the level to begin with.</summary>
public sealed class SelectLevelPage : UIView
{
    private const double BeforeStarAnimDelay = 0.3, StarTime = 0.22, SlideTime = 0.5;
    private const string Adviser = "Goat";

    /// <summary>From this floor on, counted from 0, help is offered: to whoever goes with too few, and to whoever has lost there.</summary>
    private const int HardLevel = 5;

    private const float HintDuration = 5;

    private static readonly string[] _starSounds = ["star-1", "star-2", "star-3"];

    /// <summary>
    /// Highest level first, as ShowFloors adds them; FollowList relies on that order.
    /// </summary>
    private readonly List<TeamItem> _floors = [];
    private Scroll _recycleList = null!;
    private Column _levelLayout = null!;
    private SelectLevelCharacterItem[] _teamMembers = null!;
    private FigureGroup _characterSkeletons = null!;
    private Label _txtLevel = null!;
    private SceneObject[] _starObjs = null!;
    private NotifBadge _upgradeReady = null!;
    private SelectLevelElixirItem _elixirItem = null!;
    private Button _btnStartLevel = null!, _btnEditTeam = null!;
    private BankItemView _price = null!;
    private (int First, int Last) _levelBounds;
    private int _selectLevel;
    /// <summary>
    /// Init doesn't reset it, so the warning comes once for as long as this page object lives.
    /// </summary>
    private bool _warningShowed;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static SelectLevelPage? Instance => NavigationController.FindOpen<SelectLevelPage>();

    public Button EditTeamButton => _btnEditTeam;

    /// <summary>Null at a floor that isn't open yet.</summary>
    public Button? StartLevelButton => IsOpen ? _btnStartLevel : null;

    /// <summary>
    /// The level reached is itself open, though not yet won.
    /// </summary>
    private bool IsOpen => _selectLevel <= TowerTrack.Level;

    public Button ElixirButton => _elixirItem.ElixirButton;

    /// <summary>What the last battle has brought is being shown.</summary>
    public bool UnderAnimate { get; private set; }

    /// <summary>Whoever stands in the basket.</summary>
    internal static List<CharacterPointerId> Team => UserProfile.Instance.GetGroupCharacters("") ?? UserProfile.Instance.GetGroupCharacters(TowerTrack.Campaign.Id) ?? [];

    public override bool IsOpenToLessons => !UnderAnimate;

    public override void Init()
    {
        CampaignEnergyController.Instance.SetActiveCampaign(TowerTrack.Campaign.Id);
        CampaignEnergyController.Instance.RefreshAsync(login: false).Go();
        ShowTeam();
        // Data may be missing, no number or negative; then the player's own level is taken.
        Arrive((Data as int? ?? TowerTrack.Level) is var level and >= 0 ? level : TowerTrack.Level, Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnStartLevel.Runs(StartLevel, Actions);
        _btnEditTeam.Tapped += () =>
        {
            if (UnderAnimate) return;
            // Written back so that Init finds this floor again on the return.
            Data = _selectLevel;
            NavigationController.Instance.NavigateToView(UIViewName.SelectCharacterPage, new SelectCharacterData { Characters = Team, Source = SelectCharacterSource.Tower });
        };
        _recycleList.Moved += FollowList;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ => ShowPrice());
    }

    private void ShowTeam()
    {
        // Sorted by slot, without those the collection doesn't know, and cut to the places there
        // are.
        var team = Team.OrderBy(static pointer => pointer.SlotId).Select(static pointer => UserCharacterCollection.Instance.GetUserCharacterData(pointer.CharacterId)).OfType<CharacterDynamicData>().Take(_teamMembers.Length).ToList();
        for (var i = 0; i < _teamMembers.Length; i++) _teamMembers[i].SetData(team.ElementAtOrDefault(i), isLocked: false);
        _characterSkeletons.Show(team.Select(static member => member.GetCharacterData()!));
        _upgradeReady.Show(UserCharacterCollection.Instance.IsUpgradeReadyForAnyCharacter() ? 1 : 0);
    }

    private async Task Arrive(int level, CancellationToken token)
    {
        // The hint waits for the showing to end, so the two don't overlap.
        await Show(level);
        await ShowMiniHint(token);
    }

    /// <summary>After a victory first its stars are counted, then the next floor opens.</summary>
    private async Task Show(int level)
    {
        UnderAnimate = true;
        try
        {
            var (result, token, reached) = (UserLevelResult.Instance, Showing, TowerTrack.Level);
            // A result counts as a fresh victory only if progress is already past its level. A
            // defeat on the level still being tried is not below it, so it shows nothing.
            var isFresh = result.HasResult && result.LevelIndex < reached;
            // A fresh victory starts from the star count before the battle, leaving the new ones
            // to be played in.
            var (shown, before) = isFresh ? (result.LevelIndex, result.LastStarCount) : (level, TowerTrack.GetStars(level));
            // After a first win the old progress is given: having won 7 and reached 8, floor 8
            // gets 7 and looks locked until UnlockTeamItem opens it.
            ShowFloors(shown, isFresh && !result.IsReplay ? result.LevelIndex : reached);
            SetLevelInfo(shown, before);
            // Only what is seen has a place.
            await Frames.After(FrameStage.Layout, token);
            // Jumps there at once, without a slide.
            Center(shown, 0).Finish();
            if (!isFresh) return;
            var isFirstWin = !result.IsReplay;
            // Taken off before the waits, so that leaving halfway doesn't play it again. What is
            // needed later has been copied into locals above.
            result.ResetResult();
            await Frames.Until(() => IsFullyVisible, token);
            await Clock.Frame.Delay(BeforeStarAnimDelay, token);
            // From 1 star to 3, this plays the stars at index 1 and 2; with no better count it
            // plays none.
            for (var star = before; star < TowerTrack.GetStars(shown); star++) await ShowStar(star).With(token);
            if (!isFirstWin) return;
            // The last floor has none above it on this page to open, so the pop-up takes that
            // part, with three stars to a floor as the total.
            if (shown == _levelBounds.Last) NavigationController.Instance.NavigateToView(UIViewName.FinishTowerPopUp, new FinishTowerPopUpData(TowerTrack.GetStarProgress(_levelBounds.First, _levelBounds.Last), 3 * _floors.Count));
            else
            {
                await Center(shown + 1, SlideTime).With(token);
                await Floor(shown + 1).UnlockTeamItem();
            }
        }
        finally
        {
            UnderAnimate = false;
            // The flag must fall first, as FollowList does nothing under it. The page may be gone
            // by now, hence the question.
            if (this.Alive()) FollowList();
        }
    }

    /// <summary>Whoever comes back from his first defeat up here hears where his team is made stronger, once in his life.</summary>
    private async Task ShowMiniHint(CancellationToken token)
    {
        // The defeat must be on the level where the player still stands; once he has passed it,
        // the hint no longer comes.
        if (UserProfile.Instance.LastLevelResult is not { Level: HardLevel, Win: false } || TowerTrack.Level != HardLevel || UserProfile.Instance.IsTutorialViewed(TutorialType.TowerMiniHint)) return;
        await Frames.Until(() => IsFullyVisible && TutorialController.Instance is { IsBusy: false }, token);
        // Noted before the dialog opens, so that breaking it off doesn't bring it back.
        TutorialController.Instance.SetViewed(TutorialType.TowerMiniHint);
        using var hint = DialogController.Instance.ShowDialog(new DialogMessageData
        {
            Type = DialogType.MiniHintDialog, Message = DynamicTexts.GetText("Tower_MiniHint"), Duration = HintDuration, Singleton = true, Target = _btnEditTeam.Object, Position = new(0, -_btnEditTeam.Size.Y / 2 - 10),
        });
        // If the token cancels this wait, the using still disposes of the hint.
        await hint.ShowTask().WaitAsync(token);
    }

    /// <summary>Says once that somebody else could come along. True stops the start: the player may want to think.</summary>
    private async Task<bool> ShowDeckWarning(int teamSize)
    {
        var friends = UserCharacterCollection.Instance.Characters?.Count ?? 0;
        // With four friends and at least four places, a team of three is warned and a team of four
        // is not. Below three friends nothing is said.
        if (_warningShowed || TowerTrack.Level < HardLevel || _selectLevel < HardLevel || friends < 3 || teamSize >= Math.Min(friends, _teamMembers.Length)) return false;
        _warningShowed = true;
        await DialogController.Instance.TellAsync(Adviser, DynamicTexts.GetText("DeckWarning"), Showing, onRight: true);
        return true;
    }

    protected override void Update()
    {
        base.Update();
        var middle = _recycleList.Object;
        // The distance from the list's middle in floor heights: 0 in the middle, 1 a whole floor
        // away. SetAway clamps what lies beyond.
        foreach (var floor in _floors) floor.SetAway(MathF.Abs(middle.FromScreen(floor.Object.ScreenPlace).Y) / Element.Of(floor.Object)!.Size.Y);
    }

    private void ShowFloors(int level, int userLevel)
    {
        // Set before SetLevelInfo, which numbers the floors by these bounds.
        _levelBounds = MapCollection.Instance.GetLevelBounds(level);
        _floors.Clear();
        // One climbs upwards.
        _levelLayout.Fill<TeamItem, int>(Enumerable.Range(_levelBounds.First, _levelBounds.Last - _levelBounds.First + 1).Reverse(), (floor, index) =>
        {
            floor.SetData(TowerTrack.Campaign.GetLevel(index)?.GetAllEnemies() ?? [], userLevel, index);
            _floors.Add(floor);
        });
    }

    /// <summary>
    /// A level outside this stretch falls back to the top floor.
    /// </summary>
    private TeamItem Floor(int level) => _floors.Find(floor => floor.Level == level) ?? _floors[0];

    private Tween Center(int level, double seconds) => _recycleList.Center(Element.Of(Floor(level).Object)!, seconds);

    /// <summary>The floor in the middle is the one that is meant.</summary>
    private void FollowList()
    {
        // The share is spread over the indices. With ten floors, a share of 0.5 gives 4.5, which
        // rounds to the even 4; in levels 0 to 9, from the top, that is level 5.
        if (!UnderAnimate && _floors.Count > 0) SetLevelInfo(_floors[(int)MathF.Round(_recycleList.Share * (_floors.Count - 1))].Level, null);
    }

    /// <summary>
    /// Without a star count the saved stars are shown. The title counts within the stretch: level
    /// 12 of 10 to 19 reads 3/10.
    /// </summary>
    private void SetLevelInfo(int level, int? starCount)
    {
        _selectLevel = level;
        _txtLevel.Text = DynamicTexts.GetText("LevelIndexTitle").WithParam(string.Create(CultureInfo.InvariantCulture, $"{level - _levelBounds.First + 1}/{_levelBounds.Last - _levelBounds.First + 1}"));
        for (var star = 0; star < _starObjs.Length; star++) _starObjs[star].Shown = star < (starCount ?? TowerTrack.GetStars(level));
        // Grey where he can't go yet; it still answers, and says why.
        _btnStartLevel.Tone = IsOpen ? null : Stage.Views.Style.Tones["ash"];
        ShowPrice();
    }

    private void ShowPrice()
    {
        var fight = CampaignMatch.Choose(TowerTrack.Campaign, _selectLevel);
        _price.SetItem(fight.Kind.GetPrice(fight));
    }

    private Tween ShowStar(int star)
    {
        _starObjs[star].Shown = true;
        Sounds.Instance.Play(_starSounds[star]);
        // The star begins at 1.6 times its size and settles to 1.
        return this.Tween((page, scale) => page._starObjs[star].Scale = new System.Numerics.Vector2(scale), 1.6f, 1, StarTime, Ease.BackOut);
    }

    private async Task StartLevel()
    {
        if (UnderAnimate) return;
        if (!IsOpen)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("LevelIsLockedError"));
            return;
        }
        // Whoever loses comes back to this floor.
        Data = _selectLevel;
        // Held in locals, so that the team that is checked, sent and kept is the same one.
        var (campaign, team) = (TowerTrack.Campaign, Team);
        if (team.Count == 0)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("CharacterNotSelectedError"));
            return;
        }
        // The tap that brings the warning ends here; the next one goes through, as the warning is
        // then used up.
        if (await ShowDeckWarning(team.Count)) return;
        // The tale's levels are fought by the tale's team.
        if (!UserProfile.Instance.IsSameCharacters(campaign.Id, team))
        {
            // No answer counts like a refusal and ends the start. The profile takes the team only
            // after the server has, so that the two don't differ.
            if (await Orders.Tell(RemoteCalls.SetCharacters, new SetCharacterDTO(campaign.Id, team), CallType.ForceCancel, Showing) is not { IsSuccessful: true }) return;
            UserProfile.Instance.SetCharacters(campaign.Id, team);
        }
        await BattleStart.Begin(CampaignMatch.Choose(campaign, _selectLevel));
    }
}
