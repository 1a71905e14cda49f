using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Home;

/// <summary>Where the player is at home between his battles: a street with a door for everything that the game has.</summary>
[Kept("Lessons point at a door by its page.", nameof(GetItem))]
public sealed partial class HomePage : UIView
{
    private HomePageScrollPanel _scrollPanel = null!;
    private FigureGroup _heroes = null!;
    private Image _nextStep = null!;
    private WaitingEgg _waitingEgg = null!;
    private NextBattle _nextBattle = null!;
    private Visit _visit = new();
    private bool _comesByGate;
    private int _wentTo;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static HomePage? Instance => NavigationController.FindOpen<HomePage>();

    /// <summary>How far the player has come in the first campaign.</summary>
    public static int CurrentCampaignLevel => LevelCollection.Instance.GetCampaign(0) is { } first ? UserWallet.Instance.GetCampaignLevel(first.LevelId) : 0;

    public Button CampaignButton => ButtonTo(UIViewName.CampaignPage);
    public Button DailyTaskButton => ButtonTo(UIViewName.DailyTaskPage);
    public Button RoosterButton => ButtonTo(UIViewName.CharactersPage);
    public Button AchievementButton => ButtonTo(UIViewName.AchievementPage);

    /// <summary>Straight on into the tale, or else the gate.</summary>
    public Button NextBattleButton => _nextBattle.Object.Shown ? _nextBattle.Object.Get<Button>()! : CampaignButton;

    /// <inheritdoc cref="HomePageScrollPanel.ScrollToItemAsync"/>
    public Task ScrollToItemAsync(HomePageItem item, bool animated, CancellationToken token) => _scrollPanel.ScrollToItemAsync(item, animated, token);

    public Element? GetItem(HomePageItem item) => _scrollPanel.GetItem(item);

    /// <summary>A new player sees his first battle before he sees home.</summary>
    public override bool KeepsSplash => IsAwaitingFirstBattle;

    internal static bool IsAwaitingFirstBattle => TutorialController.TryGetInstance is { IsOpeningBattle: true } && !NoticePopUp.Instance.IsActive;

    public override bool IsOpenToLessons => _visit.IsOpenToLessons;

    public override void Init()
    {
        _visit = new Visit();
        // Whoever steps out of a house stands before it.
        if (_comesByGate) _scrollPanel.ShowGate();
        _comesByGate = false;
        _waitingEgg.Refresh();
        _nextBattle.Refresh();
        _heroes.Show(FigureGroup.Strongest);
        Greet(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        NavigationController.Instance.OnNavigatedToView += Remember;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (NavigationController.TryGetInstance is { } navigation) navigation.OnNavigatedToView -= Remember;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<NotifUpdated>(_ => _waitingEgg.Refresh());
    }

    public Button ButtonTo(int viewName) => Object.All<HomeDoor>().Single(door => door.To.ViewName == viewName).Button;

    /// <summary>The road to the tales begins at the gate, and so do all ways that lead past the houses.</summary>
    private void Remember(UIView view)
    {
        if (view.ViewType == ViewType.Popup) return;
        if (view == this) _wentTo = UIViewName.None;
        else
        {
            if (_wentTo == UIViewName.None) _wentTo = view.ViewName;
            // Who is back in the house that he went to steps out of that.
            if (view.ViewName == _wentTo) _comesByGate = !_scrollPanel.HasHouseOf(_wentTo);
            else _comesByGate |= view.ViewName is UIViewName.ChapterPage or UIViewName.ShortcutPage;
        }
    }

    /// <summary>A battle may have brought a new level; its prizes come when the player is back and looks.</summary>
    private async Task Greet(CancellationToken token)
    {
        await ComePastFirstMark(token);
        // Who left on the way is greeted when he comes back.
        if (token.IsCancellationRequested || !this.Alive()) return;
        _visit.Greet();
    }
}
