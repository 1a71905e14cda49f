/*
 * Shows a tale's map and the details of the chosen level: its text, enemies, prizes, and either
 * the way into it or what bars it. Init compares the new Data with the state left from the last
 * visit, builds the map through ShowChapters and asks for fresh energy figures. Every choice of a
 * level, by tap or by code, ends in OnLevelSelected, which sets _selectedLevel and then refreshes
 * the panels that depend on it. News about energy redraws only the energy panel.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>The map of a campaign, chapter by chapter: its levels along a way, and whoever waits in the chosen one. It is opened with its <see cref="CampaignData"/>.</summary>
public sealed partial class ChapterPage : UIView<CampaignData>
{
    public const int LevelsPerChapter = CampaignData.LevelsPerChapter;

    private const double ReadingTime = 3.5;

    private Landscape _backgroundTrans = null!;
    private SceneObject _txtLevelIsLocked = null!, _commanderPanel = null!;
    private Slider _commanderSlider = null!;
    private Button _btnTasks = null!;
    private Label _txtLockDesc = null!, _txtCommander = null!, _txtCommanderProgress = null!, _txtLevelTitle = null!, _txtLevelDesc = null!;
    private Image _characterDescLoader = null!;
    private Row _prizeLayout = null!, _characterLayout = null!;
    private Button _eggPrize = null!;
    private Image _egg = null!;
    private Scroll _prizeScroll = null!, _characterScroll = null!;
    private ChapterEnergyPanel _energyPanel = null!;
    /// <summary>
    /// Outlives a visit: Init compares it with the new Data to tell a return to the same tale from
    /// a first look.
    /// </summary>
    private CampaignData? _campaign;
    /// <summary>
    /// Set in OnLevelSelected only. It can still be null when energy news arrives, so
    /// ShowEnergyPanel checks it.
    /// </summary>
    private ChapterLevelItem? _selectedLevel;
    private Visit _visit = new();

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static ChapterPage? Instance => NavigationController.FindOpen<ChapterPage>();

    public Button FightButton => _energyPanel.FightButton;

    public ChapterEnergyPanel EnergyPanel => _energyPanel;

    /// <summary>Whether the chapters stand.</summary>
    public bool IsReady { get; private set; }

    public string? CampaignId => _campaign?.Id;

    /// <summary>The chosen level, from 0.</summary>
    public int? SelectedLevel => _selectedLevel?.LevelIndex;

    /// <summary>
    /// Index of the level to be won next, which is also the number of levels won. After the last
    /// victory it equals Levels.Count and no longer fits as an index.
    /// </summary>
    private int CurrentLevel => UserWallet.Instance.GetCampaignLevel(_campaign!.LevelId);

    public override bool IsOpenToLessons => _visit.IsOpenToLessons;

    public override void Init()
    {
        _visit = new Visit();
        IsReady = false;
        var campaign = Data;
        // Read before _campaign is replaced and before ShowChapters overwrites the last displayed
        // level. For another tale the old figure means nothing, hence -1.
        var before = _campaign?.Id == campaign.Id ? _lastDisplayedCurrentLevel : -1;
        // Three cases: a first look has no earlier choice; an unlocking that was cut short leads
        // to the level last shown as current; otherwise the level chosen before is kept.
        var chosen = before < 0 ? -1 : _pendingUnlockedChapter >= 0 ? before : _selectedLevel?.LevelIndex ?? -1;
        (_campaign, _pendingUnlockedChapter) = (campaign, -1);

        CampaignEnergyController.Instance.SetActiveCampaign(campaign.Id);
        // Not awaited here, so the map appears at once with the figures at hand. On a first look
        // LeaveSpentLevel waits for this task before it judges the tries.
        var news = CampaignEnergyController.Instance.RefreshAsync(login: false, campaign.Id);
        HudController.Instance.SetHudTitle(this, campaign.ShortTitle);
        ShowChapters(before, chosen);
        IsReady = true;
        (before < 0 ? LeaveSpentLevel(news, Showing) : news).Go();
    }

    public override void Disable()
    {
        // Stops the unlocking but leaves _pendingUnlockedChapter set, which the next Init relies
        // on.
        CancelChapterUnlock();
        base.Disable();
    }

    protected override void Created()
    {
        base.Created();
        _btnNext.Tapped += ShowNextChapter;
        _btnPrevious.Tapped += ShowPreviousChapter;
        FightButton.Tapped += Fight;
        _eggPrize.Tapped += TellOfEgg;
        _btnTasks.Tapped += static () => Errands.GoTo(AchievementMetric.ReachProfileLevel);
        _energyPanel.AutoWinButton.Tapped += () =>
        {
            // The check also guarantees that _campaign and _selectedLevel aren't null, which the
            // next call takes for granted.
            if (IsSelectedLevelUnlocked()) CampaignEnergyNavigation.OpenAutoWin(new CampaignMission(_campaign!, _selectedLevel!.LevelIndex));
        };
        // The landscape follows each move of the levels. PlaceLevels also sets it once by hand
        // after its jump.
        _hss.Moved += () => _backgroundTrans.Way = _hss.Position;
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Energy figures can change while the map is open; the chosen level stays and its panel is
        // drawn anew.
        Listen<CampaignEnergyUpdated>(_ => ShowEnergyPanel());
    }

    /// <summary>The level that comes next may have no tries left today: then the last one before it that has some is chosen, unless the player has chosen himself.</summary>
    private async Task LeaveSpentLevel(Task news, CancellationToken showing)
    {
        // Remembered before the wait: if _selectedLevel is another item afterwards, the player or
        // a rebuilt map has chosen, and that choice stands.
        var next = _selectedLevel;
        await news;
        showing.ThrowIfCancellationRequested();
        // In a tale that is won no level comes next, so there is nothing to move away from.
        if (next is null || _selectedLevel != next || CurrentLevel >= Levels.Count || !IsSpent(next.LevelIndex)) return;
        // Walks back from the nearest: if levels 7 and 6 are spent and 5 isn't, 5 is chosen. If
        // all are spent, the choice stays as it is.
        for (var level = next.LevelIndex - 1; level >= 0; level--)
            if (!IsSpent(level))
            {
                await ScrollToTutorialLevelAsync(level, showing);
                return;
            }
    }

    private bool IsSpent(int level) => CampaignEnergyRules.GetFightState(CampaignEnergyController.Instance.GetNode(CampaignId, level)) == ChapterFightButtonState.Refresh;

    private void Fight()
    {
        if (!IsSelectedLevelUnlocked()) return;
        var level = _selectedLevel!.LevelIndex;
        var blocker = CampaignEnergyController.Instance.GetStartBlocker(CampaignId, level);
        // A true result means that the blocker was dealt with in a view of its own, so the team
        // page must not open on top.
        if (CampaignEnergyNavigation.TryOpenBlocker(blocker, new CampaignMission(_campaign!, level))) return;
        NavigationController.Instance.NavigateToView(UIViewName.SelectTeamPage, CampaignMatch.Choose(_campaign!, level));
    }

    internal static void TellOfEgg() => OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("MapEggToast"), ReadingTime);

    /// <summary>
    /// Called by a tap on a level, by ShowLevels for each new set of items, and by
    /// ScrollToTutorialLevelAsync.
    /// </summary>
    private void OnLevelSelected(ChapterLevelItem chosen)
    {
        foreach (var item in _levelItems) item.SetSelectedPanel(item == chosen);
        // Has to be set before the rest: the lock checks, WeighOpponents and ShowEnergyPanel all
        // read _selectedLevel instead of taking an argument.
        _selectedLevel = chosen;
        var (level, index) = (chosen.Level!, chosen.LevelIndex);
        ShowLevelDescription(level, index);
        ShowLevelEnemies(level);
        var egg = chosen.Egg;
        _eggPrize.Object.Shown = egg is not null;
        if (egg is not null) _egg.Art = EggChestPopUp.ArtOf(egg.Rarity);
        // A level with a star has been won, so its first-time prizes are no longer offered.
        ShowLevelPrizes(level, excludeFirstTimePrizes: UserProfile.Instance.GetLevelStarCount(_campaign!.Id, index) > 0);

        var isOpen = IsSelectedLevelUnlocked();
        // Runs on beside the rest. It clears the old forecast at once and is handed a check that
        // the same level is still chosen.
        WeighOpponents(level, index, Showing).Go();
        _energyPanel.Object.Shown = isOpen;
        // Exactly one of three is shown: the energy panel for an open level, the commander's
        // progress where only his level is lacking, or the lock text for everything else.
        _commanderPanel.Shown = !isOpen && IsSelectedLevelReached();
        _txtLevelIsLocked.Shown = !isOpen && !_commanderPanel.Shown;
        if (_commanderPanel.Shown) ShowWayOfCommander(level, index);
        else if (!isOpen) _txtLockDesc.Text = DescribeLock(level, index);
        ShowEnergyPanel();
    }

    private void ShowLevelDescription(LevelData level, int index)
    {
        // The keys count from 0 like the index: the first level reads _Level0_Title.
        _txtLevelTitle.Text = DynamicTexts.Read($"{CampaignId}_Level{index}_Title");
        _txtLevelDesc.Text = DynamicTexts.Read($"{CampaignId}_Level{index}_Desc");
        _characterDescLoader.Art = CharacterCollection.Instance.GetCharacter(level.ChapterPageCharacterId)?.HeadArtLoader;
    }

    private void ShowLevelEnemies(LevelData level)
    {
        CharacterItem.ShowAll(_characterLayout, level);
        // Five have room. One more would be out of sight, and one would count on five.
        var items = _characterLayout.Object.Children.Where(static item => item.Shown).Select(static item => Element.Of(item)!).ToArray();
        // Six narrow items take 6 × 85 = 510 units, less than the 5 × 104 = 520 of five full ones,
        // gaps aside. The scale shrinks the content to match, as 104 × 0.82 is about 85. Both
        // branches set both values, so an item used again loses its old size.
        foreach (var item in items) (item.Width, item.Object.Scale) = items.Length > 5 ? (85, new(0.82f)) : (104, Vector2.One);
        _characterScroll.Position = 0;
    }

    private void ShowLevelPrizes(LevelData level, bool excludeFirstTimePrizes)
    {
        // Five are seen at once: what is sure comes first, and of that the rarest.
        var prizes = level.GetAggregatedPrizes(excludeFirstTimePrizes).OrderBy(prize => level.IsLeftToChance(prize.Id, excludeFirstTimePrizes)).ThenBy(static prize => GameItemView.RankOf(prize.Id));
        _prizeLayout.Fill<GameItemView, BankItem>(prizes, (item, prize) =>
        {
            // Asks with the same flag as the sorting above, so that the mark on a prize agrees
            // with its place in the row.
            item.SetItemData(prize, level.IsLeftToChance(prize.Id, excludeFirstTimePrizes));
            Element.Of(item.Object)!.Width = 104;
        });
        // Back to the start, or the row would keep the scroll of the level shown before.
        _prizeScroll.Position = 0;
    }

    /// <summary>
    /// The order matters: the first check makes sure that there is a campaign and a chosen level
    /// before the second uses them.
    /// </summary>
    private bool IsSelectedLevelUnlocked() => IsSelectedLevelReached() && !_campaign!.AwaitsCommander(_selectedLevel!.LevelIndex);

    /// <summary>Whether nothing but the commander's own level can still be in the way.</summary>
    private bool IsSelectedLevelReached() =>
        _campaign is { IsPreview: false } && _selectedLevel is { Level: { } level, LevelIndex: var index }
        && _campaign.IsUnlocked() && index <= CurrentLevel && level.IsUnlocked();

    /// <summary>How far he has come since the level before let him in; where that once asked for less, since his own last level.</summary>
    private void ShowWayOfCommander(LevelData level, int index)
    {
        var upgrades = UpgradeDefinition.Instance;
        // The first level has none before it: ElementAtOrDefault(-1) gives null and the count
        // begins at 0. Math.Min keeps the start from lying above the level he has now.
        var begin = upgrades.GetProfileXP(Math.Min(Levels.ElementAtOrDefault(index - 1)?.RequiredLevel ?? 0, ProfileLevel.Index + 1));
        // Both count from begin. If begin is 100, the goal 300 and he has 150, then done is 50 and
        // span 200: he lacks 150, and the slider stands at 0.25.
        var (done, span) = (UserWallet.Instance.GetXP() - begin, upgrades.GetProfileXP(level.RequiredLevel) - begin);
        _txtCommander.Text = DynamicTexts.GetText("RequireProfileLevel").WithParam(level.RequiredLevel);
        // Beside his name he counts from his own last level: two such fractions would contradict each other.
        _txtCommanderProgress.Text = DynamicTexts.GetText("CommanderLacks").WithParam((span - done).ToString("N0", CultureInfo.InvariantCulture));
        // The cast keeps the fraction, which a division of whole numbers would cut to 0 until the
        // goal is reached.
        _commanderSlider.SetSilently(done / (float)span);
    }

    /// <summary>
    /// The first case that fits wins: a preview, then a level not yet reached, then the level's own
    /// condition if the tale is open, and last the lock of the tale itself.
    /// </summary>
    private string DescribeLock(LevelData level, int index) => (_campaign switch
    {
        { IsPreview: true } => DynamicTexts.GetText("PreviewCampaignLock"),
        // A goal is seen from afar.
        _ when CurrentLevel < index => DynamicTexts.GetText("LevelIsLockedError") + (_campaign!.AwaitsCommander(index) ? "\n" + DynamicTexts.GetText("RequireProfileLevel").WithParam(level.RequiredLevel) : ""),
        _ when _campaign!.IsUnlocked() => level.GetEntryDescription(),
        _ => _campaign.GetLockDescription(),
    }).Trim();

    private void ShowEnergyPanel()
    {
        if (_selectedLevel is not { Level: { } level, LevelIndex: var index }) return;
        var energy = CampaignEnergyController.Instance;
        var isVisible = energy.IsEnabled && IsSelectedLevelUnlocked();
        // Hiding also switches the fight button to its plain look and removes the win without a
        // fight, so nothing more is needed before the return.
        _energyPanel.SetVisible(isVisible);
        if (!isVisible) return;
        // May be null; Show then falls back on the level's own figures.
        var node = energy.GetNode(CampaignId, index);
        _energyPanel.Show(level, node);
        var stars = UserProfile.Instance.GetLevelStarCount(_campaign!.Id, index);
        // Hidden when the tries are used up or the pop-up can't be opened yet, enabled with enough
        // stars, otherwise disabled. The level is known to be unlocked, since isVisible demands
        // it.
        _energyPanel.SetAutoWinState(
            CampaignEnergyRules.GetFightState(node) == ChapterFightButtonState.Refresh || !NavigationController.Instance.CanOpen(UIViewName.AutoWinPopUp) ? AutoWinButtonState.Hidden
            : CampaignEnergyRules.IsAutoWinUnlocked(isMissionUnlocked: true, stars, energy.Status!.AutoWinRequiredStars) ? AutoWinButtonState.Enabled
            : AutoWinButtonState.Disabled);
    }
}
