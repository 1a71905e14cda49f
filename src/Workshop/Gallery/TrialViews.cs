using System.Globalization;

namespace Cowbell.Workshop.Gallery;

/// <summary>The views by which the way through the game can be tried without the game.</summary>
public static class TrialViews
{
    public const int Street = 901, Shop = 902, Broken = 903, Question = 1901, Details = 1902, Fight = 2901;

    /// <summary>Opens the street as the game's start.</summary>
    public static void AddTo(NavigationController navigation)
    {
        WorkshopViews.AddTo(navigation.Stage);
        navigation.UICollection.Add(new(Street, nameof(TrialPage), ViewType.Page));
        navigation.UICollection.Add(new(Shop, nameof(TrialPage), ViewType.Page));
        navigation.UICollection.Add(new(Broken, nameof(BrokenTrialPage), ViewType.Page));
        navigation.UICollection.Add(new(Question, nameof(TrialPopUp), ViewType.Popup));
        navigation.UICollection.Add(new(Details, nameof(TrialPopUp), ViewType.Popup));
        navigation.UICollection.Add(new(Fight, nameof(TrialScreen), ViewType.Screen));
        navigation.StartingViewName = Street;
    }
}

/// <summary>A page that leads on to all other trials.</summary>
public sealed class TrialPage : UIView
{
    private Label _txtName = null!;
    private Button _btnPage = null!, _btnPopUp = null!, _btnScreen = null!, _btnBroken = null!;

    /// <summary>How often it was set up.</summary>
    public int Visits { get; private set; }

    public override void Init()
    {
        Visits++;
        _txtName.Text = Data as string ?? "";
    }

    public override void RequestNavigateHome() => NavigationController.Instance.NavigateToView(TrialViews.Street, clearStack: true);

    protected override void Created()
    {
        var navigation = NavigationController.Instance;
        _btnPage.Tapped += () => navigation.NavigateToView(TrialViews.Shop, "دکان");
        _btnPopUp.Tapped += () => navigation.NavigateToView(TrialViews.Question, "این را می‌خری؟");
        _btnScreen.Tapped += () => navigation.NavigateToView(TrialViews.Fight);
        _btnBroken.Tapped += () => navigation.NavigateToView(TrialViews.Broken);
    }
}

/// <summary>A popup from which another one and a page can be reached.</summary>
public sealed class TrialPopUp : UIView
{
    private Label _txtQuestion = null!;
    private Button _btnMore = null!, _btnPage = null!, _btnClose = null!;

    public override void Init() => _txtQuestion.Text = Data as string ?? "";

    protected override void Created()
    {
        _btnMore.Tapped += () => NavigationController.Instance.NavigateToView(TrialViews.Details, "یک قوری چای، کمی لب‌پریده.");
        _btnPage.Tapped += () => NavigationController.Instance.NavigateToView(TrialViews.Shop, "انبار");
        _btnClose.Tapped += RequestNavigateBack;
    }
}

/// <summary>Stands for a battle: it goes on while something covers it.</summary>
public sealed class TrialScreen : UIView
{
    private Label _txtTime = null!;
    private Button _btnPopUp = null!, _btnPage = null!;

    public double Time { get; private set; }

    protected override void Created()
    {
        _btnPopUp.Tapped += () => NavigationController.Instance.NavigateToView(TrialViews.Question, "نبرد بماند؟");
        _btnPage.Tapped += () => NavigationController.Instance.NavigateToView(TrialViews.Shop, "پشت میدان");
    }

    protected override void Update()
    {
        Time += Clock.Game.Step;
        _txtTime.Text = Time.ToString("0.0", CultureInfo.InvariantCulture);
    }
}

/// <summary>A page that fails when it is set up, with locks in its hands.</summary>
public sealed class BrokenTrialPage : UIView
{
    public override void Init()
    {
        OverlayScreen.Instance.ShowWaiting(Showing);
        NavigationController.Instance.Stay(Showing);
        throw new InvalidOperationException("This page always fails; the trial wants to see what becomes of the player.");
    }
}
