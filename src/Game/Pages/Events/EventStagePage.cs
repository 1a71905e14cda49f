using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Storage;
using System.Globalization;

namespace Cowbell.Game.Pages.Events;

/// <summary>
/// The stages of a season, as boards that hang on the theatre's stage. The one to be played hangs in the middle. When all are won
/// the boards are drawn up: what was lost lies there, all who have fought for it stand round it, and the storyteller ends the tale.
/// </summary>
public sealed class EventStagePage : UIView<EventSeasonData>
{
    private const string Storyteller = "Velmora";
    private const double BeforeJoke = 6;

    private Row _levelLayout = null!;
    private Scroll _scrollRect = null!;
    private SceneObject _lastScene = null!;
    private FigureGroup _guests = null!;
    private Image _found = null!;
    private Label _txtTale = null!, _txtFound = null!;
    private Button _btnStages = null!, _btnAim = null!;
    private Aim? _aim;
    private bool _looksBack, _isTold;
    private readonly List<EventStageItem> _items = [];

    public override void Init()
    {
        HudController.Instance.SetHudTitle(this, Data.Title);
        _items.Clear();
        _levelLayout.Fill<EventStageItem, int>(Enumerable.Range(0, Data.Levels?.Count ?? 0), (item, index) =>
        {
            item.SetData(Data, index);
            _items.Add(item);
        });
        // The storyteller has come as far as the player.
        _txtTale.Text = Data.IsCompleted ? DynamicTexts.GetText<EventSeasonData>(Data.Id, "$_End") : EventStageItem.TellTale(Data, Data.CurrentLevel);
        ShowLastScene();
        if (_items.Count > 0) FocusCurrentStage(Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        foreach (var record in (IStorageObject[])[UserWallet.Instance, UserCharacterCollection.Instance, UserProfile.Instance])
            Listen<StorageObjectUpdated>(record.ObjectName, _ => Init());
    }

    protected override void Created()
    {
        base.Created();
        _btnStages.Tapped += () =>
        {
            _looksBack = !_looksBack;
            Init();
        };
        _btnAim.Tapped += () => _aim?.Go();
    }

    private void ShowLastScene()
    {
        _btnStages.Object.Shown = Data.IsCompleted;
        _btnStages.Text = _looksBack ? DynamicTexts.GetText("Event_LastScene") : DynamicTexts.GetText("Event_Stages");
        var isOver = Data.IsCompleted && !_looksBack;
        (_lastScene.Shown, _scrollRect.Object.Shown) = (isOver, !isOver);
        if (!isOver) return;
        _aim = Aim.Find();
        _btnAim.Object.Shown = _aim is not null;
        _btnAim.Text = _aim?.Text ?? "";
        if (_isTold) return;
        _isTold = true;
        _txtFound.Text = Data.FoundText;
        _found.ShowPicture(Data.Found);
        _guests.Show(FindGuests(), "Victory");
        Sounds.Instance.Play("cheer");
        EndTale(Showing).Go();
    }

    /// <summary>First what became of it all, then the joke.</summary>
    private async Task EndTale(CancellationToken showing)
    {
        var last = _txtTale.Text;
        _txtTale.Text = DynamicTexts.GetText<EventSeasonData>(Data.Id, "$_LastScene");
        await Clock.Frame.Delay(BeforeJoke, showing);
        _txtTale.Text = last;
    }

    /// <summary>His own team and those who stood against it last, side by side. The storyteller has something else to do.</summary>
    private IEnumerable<CharacterData> FindGuests()
    {
        var own = (UserProfile.Instance.GetGroupCharacters(Data.TeamKey) ?? []).Select(static one => CharacterCollection.Instance.GetCharacter(one.CharacterId)).ToList();
        if (own.Count == 0) own = [.. FigureGroup.Strongest];
        var rivals = (Data.Levels![^1].OpponentStages?.LastOrDefault()?.Characters ?? []).Select(static one => one.Character?.GetCharacterData()).ToList();
        return Enumerable.Range(0, Math.Max(own.Count, rivals.Count)).SelectMany(place => new[] { own.ElementAtOrDefault(place), rivals.ElementAtOrDefault(place) })
            .OfType<CharacterData>().Where(static one => one is { RequiresVisualUpdate: false } && one.Id != Storyteller).Distinct();
    }

    private async Task FocusCurrentStage(CancellationToken showing)
    {
        var current = _items[Math.Clamp(Data.CurrentLevel, 0, _items.Count - 1)];
        // Only what is seen has a place.
        await Frames.After(FrameStage.Layout, showing);
        if (!current.Alive()) return;
        // Where an even number of boards has room, the middle is between two, so that all are whole.
        var board = Element.Of(current.Object)!;
        var step = board.Size.X + _levelLayout.Gap;
        _scrollRect.Center(board, 0, (int)(_scrollRect.Size.X / step) % 2 == 0 ? step / 2 : 0).Finish();
    }
}

/// <summary>The board of a stage: won, to be fought now, closed until its requirements are met, or still behind others.</summary>
public sealed class EventStageItem : Component
{
    private Element _board = null!;
    private Label _txtTitle = null!, _txtStatus = null!, _txtWon = null!;
    private LevelSheet _sheet = null!;
    private SceneObject _passed = null!;
    private Button _btnFight = null!, _btnRequirements = null!;
    private EventSeasonData _season = null!;
    private int _index;

    private LevelData Level => _season.Levels![_index];

    public void SetData(EventSeasonData season, int index)
    {
        (_season, _index) = (season, index);
        var (current, tones) = (season.CurrentLevel, Stage.Views.Style.Tones);
        var (isPassed, isNext) = (index < current, index == current);
        var canFight = isNext && season.CanContinue();

        _board.Tone = tones[index > current ? "pale" : "cream"];
        _txtTitle.Text = DynamicTexts.GetText("LevelIndexTitle").WithParam(index + 1);
        _txtTitle.Tone = tones[isPassed ? "won" : isNext ? "red" : "away"];
        _sheet.Show(isPassed ? [] : Level.GetAggregatedPrizes(excludeFirstTimeRewards: false), isPassed ? TellTale(season, index) : Describe(), FindHeroes);
        if (isNext && !canFight) _sheet.ShowDescription();

        _passed.Shown = _txtWon.Object.Shown = isPassed;
        _btnFight.Object.Shown = canFight;
        _btnRequirements.Object.Shown = isNext && !canFight;
        _txtStatus.Object.Shown = index > current;
        _txtStatus.Text = DynamicTexts.GetText("Event_PreviousStage").WithParam(index);
    }

    protected override void Created()
    {
        _btnFight.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, EventMatch.Choose(_season, _index));
        _btnRequirements.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData([.. FindMissing()], CampaignLockSource.Event));
        _txtWon.Text = DynamicTexts.GetText("Event_Completed");
        _btnRequirements.Text = DynamicTexts.GetText("Event_RequirementsButton");
    }

    public static string TellTale(EventSeasonData season, int stage) => DynamicTexts.Read(string.Create(CultureInfo.InvariantCulture, $"{season.Id}_Level{stage}_Desc"));

    /// <summary>What he has done already keeps nothing closed, and would only fill the board.</summary>
    private IEnumerable<LockData> FindMissing() => _season.GetRequirements(_index).Where(static entry => !entry.IsUnlocked());

    private string Describe()
    {
        var story = TellTale(_season, _index);
        var requirements = FindMissing().Select(static entry => entry.GetLockDescription()).Where(static text => text.Length > 0).ToArray();
        return requirements.Length == 0 ? story : $"{story}\n{DynamicTexts.GetText("Event_Requirements").WithParam(string.Join('\n', requirements))}";
    }

    /// <summary>Those whom the stage lends, then one's own who may come, one's own who may not, and all others.</summary>
    private IEnumerable<LevelHero> FindHeroes()
    {
        var guests = StageTeamUtility.GetGuests(Level).Where(static guest => guest.GetCharacterData() is not null)
            .Select(static guest => new LevelHero(guest.GetCharacterData()!, guest.Character, IsAvailable: true));
        var others =
            from data in CharacterCollection.Instance.GetUserCharacters(Level.CharacterTags)
            where !StageTeamUtility.IsGuest(Level, data.Id)
            let owned = UserCharacterCollection.Instance.GetUserCharacterData(data.Id)
            let hero = new LevelHero(data, owned, StageTeamUtility.AllowsCharacter(Level, data, owned, null))
            orderby owned is null ? 2 : hero.IsAvailable ? 0 : 1, hero.Power descending, data.Id
            select hero;
        return guests.Concat(others);
    }
}
