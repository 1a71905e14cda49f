using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.BattleView;
using Cowbell.Game.Economy.Rewards;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Shop.Shortcut;

namespace Cowbell.Game.Pages.Results;

/// <summary>
/// What a won battle brings: while the victory is cheered the server settles it, then come stars, prizes, and the way on.
/// It is opened with the battle's <see cref="FinishGamePopUpData"/>. However the settlement ends, the player can go on.
/// </summary>
[Kept("For lessons that stop at the first prize.", nameof(SetSkipScrolling))]
public sealed class WinPage : ResultPage<FinishGamePopUpData>
{
    private const double BeforeStarAnimDelay = 0.6, DelayBetweenStarAnim = 0.1, AfterStarAnimDelay = 0.6;
    private const int PrizesAtOnce = 5, EasyAtOnce = 7, MostAtOnce = 9;
    private const float Prize = 140, SmallPrize = 112, NarrowPrize = 98, PrizeGap = 12, NarrowGap = 8, Ends = 24, PanelWidth = 680, PrizesWidth = 632, MostWidth = 970, BarWidth = 212;
    private const float WayWidth = 380, WayLetters = 84, GoalWidth = 440, GoalLetters = 60;

    private Image[] _starAnims = null!;
    private SceneObject _panel = null!, _header = null!, _headerLight = null!, _starLoss = null!;
    private Label _nothing = null!;
    private FigureGroup _leftTeam = null!, _rightTeam = null!;
    private Scroll _prizeScrollRect = null!;
    private Row _prizeLayout = null!;
    private BankItemHud _purse = null!;
    private ChestPrizeItem _eggPrizeItem = null!;
    private NewLevel _newLevel = null!;
    private Button _btnNext = null!, _btnOnward = null!;
    private SceneObject _ways = null!;
    private WinPageAnimation? _animation;
    private FinishGamePopUpData? _data;
    private MatchKind _kind = null!;
    private ChestData? _chestData;
    private bool _underAnimate, _skipScrolling;
    private string _usual = "";
    private Detour? _detour, _search;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static WinPage? Instance => NavigationController.FindOpen<WinPage>();

    /// <summary>Leads on from a victory.</summary>
    public Button TowerButton => _btnNext;

    /// <summary>What answers while a lesson points to the way on: each prize tells what it is, and the usual way leads on as ever.</summary>
    public IReadOnlyList<Element> Choices => _btnOnward.Object.Shown ? [_prizeLayout, _btnOnward] : [_prizeLayout];

    /// <summary>Whether the server has taken the result.</summary>
    public bool WinPageReady { get; private set; }

    /// <summary>Whether all prizes are there, and the way on.</summary>
    public bool AreRewardsShown { get; private set; }

    /// <summary>All prizes lie there, and the button is about to come. Whoever speaks of them speaks now.</summary>
    public bool ArePrizesThere { get; private set; }

    /// <summary>Where a lesson would rather lead, or else what the player was looking for: the button of the way on says so, and the next level has one of its own beside it. Null where there is no such thing.</summary>
    public Detour? Detour
    {
        get => _detour;
        set
        {
            _detour = value ??= _search;
            _btnNext.Text = value?.Name ?? _usual;
            // A place has a longer name than the way on.
            (_btnNext.Width, _btnNext.Font) = value is null ? (WayWidth, _btnNext.Font with { Size = WayLetters }) : (GoalWidth, _btnNext.Font with { Size = GoalLetters });
            _btnOnward.Object.Shown = value is { IsOnlyWay: false };
        }
    }

    /// <summary>The tile of a prize, or null.</summary>
    public GameItemView? FindPrizeItem(string id) => Prizes.FirstOrDefault(item => item.Data?.Id == id);

    /// <summary>Brings the chest among them into sight.</summary>
    public void ShowChest() => _prizeScrollRect.Center(Element.Of(_eggPrizeItem.Object)!);

    /// <summary>Lets the prizes stay where they are while they appear.</summary>
    public void SetSkipScrolling(bool skipScrolling)
    {
        _skipScrolling = skipScrolling;
        if (skipScrolling) _prizeScrollRect.Position = 0;
    }

    private IEnumerable<GameItemView> Prizes => _prizeLayout.Object.All<GameItemView>().Where(static item => item.Object.Shown);

    public override void Init()
    {
        // Back from the chest or a story: nothing is told twice.
        if (ReferenceEquals(_data, Data)) return;
        _data = Data;
        _kind = MatchKind.Of(_data.LevelType);
        _search = _kind.IsSearch(_data) ? new(DynamicTexts.GetText("Victory_ToSearch"), () => _kind.LeadOn(_data, Lifetime)) : null;
        Detour = null;
        Play(_data).Go();
    }

    public override void RequestNavigateBack() => Actions.Run(NextLevel).Go();

    public override void RequestNavigateHome() { }

    protected override bool OffersTasks => Detour is null && _data is { IsHistoryReplay: false };

    protected override Task GoToTasks() => Leave(base.GoToTasks);

    protected override void Created()
    {
        base.Created();
        _animation = new WinPageAnimation(this)
        {
            Panel = _panel, Header = _header, HeaderLight = _headerLight, LeftTeam = _leftTeam.Object, RightTeam = _rightTeam.Object, Button = _ways, Stars = [.. _starAnims.Select(star => star.Object)],
        };
        _purse.SetItemData(BankItemId.Coin);
        _usual = _btnNext.Text;
        _btnNext.Runs(NextLevel, Actions);
        _btnOnward.Runs(GoOn, Actions);
    }

    protected override void Disabled()
    {
        base.Disabled();
        _animation!.ShowAllInstant();
    }

    private void PrepareView(FinishGamePopUpData data)
    {
        (ArePrizesThere, AreRewardsShown, WinPageReady, _underAnimate, _chestData) = (false, false, false, true, null);
        // They cheer on both sides; whoever has won alone is joined by the others.
        var team = data.Team.Count > 1 ? data.Team : [.. data.Team.Union(FigureGroup.Strongest)];
        // Whoever is left over stands at the right: at the left the headman speaks, and would hide him.
        var left = team.Count % 2;
        _leftTeam.Show(team.Where((_, place) => place % 2 == left), "Victory");
        _rightTeam.Show(team.Where((_, place) => place % 2 != left), "Victory");
        _panel.Shown = _starLoss.Shown = _nothing.Object.Shown = _eggPrizeItem.Object.Shown = _newLevel.Object.Shown = false;
        // Nobody is signed in who could have a purse.
        _purse.Object.Shown = !data.IsHistoryReplay;
        if (data.IsHistoryReplay) _nothing.Text = DynamicTexts.GetText("ReplayIsOver");
        _prizeLayout.Fill<ShortcutPrizeItem, BankItem>([], static (_, _) => { });
        _animation!.PrepareIntro();
        Announce(isWon: true, isCheered: true);
        _animation.PlayIntroAsync(Lifetime).Go();
    }

    private async Task Play(FinishGamePopUpData data)
    {
        PrepareView(data);
        try
        {
            // The purse hears nothing before the page is seen.
            await Frames.Next(Lifetime);
            if (await _kind.Settle(data) is { } prizes) await ShowLevelPrizes(data, prizes);
            else await _kind.Leave(data);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Stage.Report(error);
        }
        finally
        {
            _underAnimate = false;
            if (this.Alive() && !AreRewardsShown)
            {
                _animation!.ShowAllInstant();
                // It may still wait for coins to fly in.
                _purse.SetItemData(BankItemId.Coin);
            }
        }
    }

    private async Task ShowLevelPrizes(FinishGamePopUpData data, MatchPrizes won)
    {
        var (prizes, coins) = (won.Items, won.Items.Find(static prize => prize.Id == BankItemId.Coin)?.Value ?? 0);
        (WinPageReady, _chestData) = (true, won.Chest);
        if (_search is not null && !_kind.HasOpenedNext(data))
        {
            _search = _search with { IsOnlyWay = true };
            Detour = null;
        }
        // The coins are his, but he sees them come.
        if (coins > 0) RewardController.Instance.InitializeRewardAnim(RewardType.Coin, coins);
        await Clock.Frame.Delay(BeforeStarAnimDelay, Lifetime);
        await _animation!.PlayStarsAsync(data.StarCount, DelayBetweenStarAnim, Lifetime);
        _starLoss.Shown = data.StarCount < _starAnims.Length && !data.IsHistoryReplay;
        await Clock.Frame.Delay(AfterStarAnimDelay, Lifetime);

        var hasBar = false;
        if (!data.IsHistoryReplay && ShortcutPage.FindMissed(prizes) is { } missed) prizes = [.. prizes, missed];
        _prizeLayout.Fill<ShortcutPrizeItem, BankItem>(prizes.OrderByDescending(static prize => prize.Id == ShortcutPage.TrackingItem?.Id).ThenByDescending(WorthOf), (item, prize) =>
        {
            item.SetItemData(prize);
            (Element.Of(item.Tile.Object)!.Width, Element.Of(item.Tile.Object)!.Height) = (Prize, Prize);
            hasBar |= item.IsWanted;
        });
        var items = Prizes.Select(static item => item.Reveal).ToList();
        if (_chestData is { } chest)
        {
            _eggPrizeItem.Show(chest);
            // The best comes last.
            _eggPrizeItem.Object.Index = int.MaxValue;
            items.Add(_eggPrizeItem.Reveal);
        }
        (_panel.Shown, _nothing.Object.Shown) = (items.Count > 0, items.Count == 0);
        // Five just fit beside each other, two more have the panel grow, for two others all draw closer; of the rest, the next one is half seen and says so.
        var (width, gap) = items.Count > EasyAtOnce ? (NarrowPrize, NarrowGap) : (SmallPrize, PrizeGap);
        if (items.Count >= PrizesAtOnce) foreach (var item in items) Element.Of(item.Object)!.Width = width;
        _prizeLayout.Gap = items.Count > MostAtOnce ? 2 * NarrowGap : gap;
        var more = Math.Clamp(items.Count, PrizesAtOnce, MostAtOnce) * (width + gap) - gap + Ends - PrizesWidth;
        // What the player is looking for has a bar beside it.
        if (hasBar) more = Math.Clamp(items.Count * ((items.Count >= PrizesAtOnce ? width : Prize) + gap) + BarWidth - PrizesWidth, more, MostWidth - PrizesWidth);
        (Element.Of(_panel)!.Width, _prizeScrollRect.Most) = (PanelWidth + more, PrizesWidth + more);
        _prizeScrollRect.Position = 0;
        RewardRevealer.HideAll(items);
        var levelPrizes = data.IsHistoryReplay ? Task.CompletedTask : _newLevel.Show(Lifetime);
        await _animation.ShowPanelAsync(Lifetime);
        var revealer = _prizeScrollRect.Object.Get<RewardRevealer>()!;
        revealer.FollowItems = !_skipScrolling;
        await revealer.RevealAsync(items, Lifetime);
        if (FindPrizeItem(BankItemId.Coin) is { } tile)
        {
            // They come from where they are seen.
            await _prizeScrollRect.Travel(0).With(Lifetime);
            var rewards = RewardController.Instance;
            rewards.PlayRewardAnimSecondPhase(RewardType.Coin, coins, rewards.PlaceOf(tile.Object), rewards.PlaceOf(_purse.IconTrans)).Go();
        }
        // The way on comes after them: a tap that had to wait would be followed by a second one.
        await levelPrizes;
        ArePrizesThere = true;
        await Frames.Next(Lifetime);
        // As soon as the button is seen it leads on.
        _underAnimate = false;
        await _animation.ShowButtonAsync(Lifetime);
        AreRewardsShown = true;
    }

    // What lies at the end may be out of sight: so first whom he doesn't know yet, then who grows by it.
    private static int WorthOf(BankItem prize) =>
        CharacterCollection.Instance.Characters.Find(one => one.ShardId == prize.Id) is not { } hero ? 0 : UserCharacterCollection.Instance.GetUserCharacterData(hero.Id) is null ? 2 : 1;

    private Task NextLevel() => Leave(Detour?.Go ?? (() => _kind.LeadOn(_data!, Lifetime)));

    private Task GoOn() => Leave(() => _kind.LeadOn(_data!, Lifetime, endsSearch: true));

    /// <summary>First comes the chest that was won.</summary>
    private async Task Leave(Func<Task> way)
    {
        if (_underAnimate || _data is null) return;
        await ShowChestPopUp();
        await way();
    }

    private async Task ShowChestPopUp()
    {
        if (_chestData is { } chest)
        {
            // The victory's own piece is short, and an egg takes its time.
            AudioManager.Instance.PlayMusic(Music);
            await NavigationController.Instance.VisitAsync(UIViewName.EggChestPopUp, chest, Lifetime);
        }
        _chestData = null;
    }
}

/// <summary>Where else than to the next level a victory leads.</summary>
/// <param name="Name">What the button says.</param>
/// <param name="IsOnlyWay">Whether there is nothing to choose yet.</param>
public sealed record Detour(string Name, Func<Task> Go, bool IsOnlyWay = false);
