using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Desktop;

/// <summary>Somebody who taps about wildly in the whole game, with a real server. Wherever that leads him, he must find home again.</summary>
/// <param name="learns">He is new, does now and then what the lessons show him, and his game is closed in the middle of anything.</param>
public sealed class Wanderer(string folder, int seed, bool learns = false) : IDisposable
{
    private const int TapsUntilHome = 250, MostStepsHome = 1500, TapsUntilClosed = 100;

    /// <summary>What leads into battles and through them; without it he would hardly ever see one.</summary>
    private static readonly string[] _road = ["_btnClaim", "_btnNext", "_btnContinue", "_btnClose", "_autoPlayToggle", "_btnFight", "_btnStart", "CampaignDoor"];

    private readonly Random _dice = new(seed);
    private readonly SortedSet<string> _seen = [];
    private Headless? _host;

    /// <summary>The views to which he came.</summary>
    public IReadOnlyCollection<string> Seen => _seen;

    /// <summary>How often he was home again.</summary>
    public int Homecomings { get; private set; }

    /// <summary>How many lessons he has behind him.</summary>
    public int Learnt => Game().Ask(static () => TutorialCollection.Instance.Tutorials.Count(static lesson => UserProfile.Instance.IsTutorialViewed(lesson.Id)));

    /// <summary>Taps, and goes home now and then.</summary>
    /// <returns>What kept him from it; null when nothing did.</returns>
    public string? Walk(int taps)
    {
        var done = 0;
        try
        {
            for (; done < taps; done++)
            {
                if (done % TapsUntilHome == 0 && !FindHome()) return Describe(done, "no way home");
                Tap();
            }
            return FindHome() ? null : Describe(done, "no way home");
        }
        catch (Exception error)
        {
            return Describe(done, error.ToString());
        }
    }

    public void Dispose() => Close();

    /// <summary>The whole game without a window, with a server of its own, as it is just opened.</summary>
    internal static Headless Enter(string folder, bool learns, int width = 1920, int height = 1080)
    {
        var game = new Headless(width, height);
        using var _ = game.Stage.Enter();
        game.Stage.Log = static _ => { };
        SingletonInstaller.Install(Command.OpenContent(), folder);
        LocalServer.Start(Path.Combine(folder, "server"), learns ? ["--lessons"] : []);
        NavigationController.Instance.StartingViewName = UIViewName.LoginPage;
        NavigationController.Instance.NavigateToStart().Go();
        return game;
    }

    private void Close()
    {
        _host?.Dispose();
        _host = null;
    }

    private Headless Game()
    {
        if (_host is { Stage.Left: false } playing) return playing;
        // He has left the game; he comes again.
        Close();
        return _host = Enter(folder, learns);
    }

    private void Tap()
    {
        if (learns && _dice.Next(TapsUntilClosed) == 0) Close();
        var game = Game();
        if (Obeys(game, seldom: 4))
        {
            Wait(game, 0.4);
            return;
        }
        // A third of his taps follow the road, a third hit any button, the others whatever is there.
        var places = _dice.Next(3) switch
        {
            0 => [.. _road.Select(game.Seen).OfType<SceneObject>().Select(static thing => thing.ScreenPlace)],
            1 => Buttons(game),
            _ => [],
        };
        game.Tap(places.Count > 0 ? places[_dice.Next(places.Count)] : new Vector2(_dice.Next(1920), _dice.Next(1080)));
        Wait(game, _dice.Next(1, 5) * 0.1);
    }

    private bool Obeys(Headless game, int seldom) => learns && _dice.Next(seldom) == 0 && Pupil.Obey(game);

    private bool FindHome()
    {
        for (var step = 0; step < MostStepsHome; step++)
        {
            var game = Game();
            if (IsHome(game))
            {
                Homecomings++;
                return true;
            }
            if (!Obeys(game, seldom: 2))
            {
                if (_dice.Next(2) == 0) game.Press(Key.Escape);
                else if (Buttons(game) is { Count: > 0 } places) game.Tap(places[_dice.Next(places.Count)]);
            }
            Wait(game, 0.4);
        }
        return false;
    }

    private void Wait(Headless game, double seconds)
    {
        if (game.Stage.Left) return;
        game.Advance(seconds);
        if (game.Ask(() => NavigationController.Instance.CurrentView) is { } view) _seen.Add(view.Object.Name);
    }

    private static bool IsHome(Headless game) => game.Ask(() =>
        NavigationController.Instance.CurrentView is { ViewName: UIViewName.HomePage, IsFullyVisible: true } && !NoticePopUp.Instance.IsActive && !OverlayScreen.Instance.IsBlockingActive);

    private static List<Vector2> Buttons(Headless game)
    {
        using var _ = game.Stage.Enter();
        return [.. game.Stage.Root.All<Button>(inactiveToo: false).Where(static button => button is { Usable: true, Input: true } && button.Object.Opacity > 0)
            .Select(static button => button.Object.ScreenPlace).Where(static place => place is { X: > 0 and < 1920, Y: > 0 and < 1080 })];
    }

    private string Describe(int tap, string trouble)
    {
        using var _ = _host!.Stage.Enter();
        return $"Seed {seed}, tap {tap}, at {NavigationController.TryGetInstance?.CurrentView?.Object.Name}: {trouble}";
    }
}
