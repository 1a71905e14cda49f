using System.Numerics;
using Cowbell.Rules.Content;

namespace Cowbell.Workshop;

/// <summary>Somebody who taps about wildly in the whole game, with a real server. Wherever that leads him, he must find home again.</summary>
/// <param name="learns">He is new, does now and then what the lessons show him, and his game is closed in the middle of anything.</param>
/// <param name="begun">The game in which he begins, where that isn't a new one.</param>
public sealed class Wanderer(string folder, int seed, bool learns = false, Headless? begun = null) : IDisposable
{
    private const int TapsUntilHome = 250, MostStepsHome = 1500, StepsOnHisOwn = 200, TapsUntilClosed = 100;

    /// <summary>What leads into battles and through them; without it he would hardly ever see one.</summary>
    private static readonly string[] _road = ["_btnClaim", "_btnNext", "_btnContinue", "_btnClose", "_autoPlayToggle", "_btnFight", "_btnStart", "CampaignDoor"];

    private readonly Random _dice = new(seed);
    private readonly SortedSet<string> _seen = [];
    private Headless? _host = begun;

    /// <summary>The views to which he came.</summary>
    public IReadOnlyCollection<string> Seen => _seen;

    /// <summary>How often he was home again.</summary>
    public int Homecomings { get; private set; }

    /// <summary>How many lessons he has behind him.</summary>
    public int Learnt => Game.Ask(static () => TutorialCollection.Instance.Tutorials.Count(static lesson => UserProfile.Instance.IsTutorialViewed(lesson.Id)));

    /// <summary>The game in which he is now.</summary>
    internal Headless Game
    {
        get
        {
            if (_host is { Stage.Left: false } playing) return playing;
            // He has left the game; he comes again.
            Close();
            return _host = Enter(folder, learns);
        }
    }

    /// <summary>Taps, and goes home now and then.</summary>
    /// <returns>What kept him from it; null when nothing did.</returns>
    public string? Walk(int taps) => Try(taps, done =>
    {
        if (done % TapsUntilHome == 0 && !FindHome()) return false;
        if (learns && _dice.Next(TapsUntilClosed) == 0) Close();
        if (Obeys(seldom: 4)) Wait(0.4);
        else Tap(_dice.Next(1, 5) * 0.1);
        return true;
    });

    /// <summary>Does nothing of what he is shown, and goes home afterwards.</summary>
    /// <inheritdoc cref="Walk"/>
    public string? Defy(int taps) => Try(taps, _ =>
    {
        Tap(_dice.Next(1, 6) * 0.05);
        return true;
    });

    public void Dispose() => Close();

    /// <summary>The whole game without a window, with a server of its own, as it is just opened.</summary>
    internal static Headless Enter(string folder, bool learns, int width = 1920, int height = 1080, Language language = Language.Persian)
    {
        var game = new Headless(width, height);
        using var _ = game.Stage.Enter();
        game.Stage.Log = static _ => { };
        SingletonInstaller.Install(Command.OpenContent(language: language), folder);
        // On every walk his battles have the same luck.
        GameContext.Instance.Put(new Rules.Core.Random(1));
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

    private string? Try(int taps, Predicate<int> goesOn)
    {
        var done = 0;
        try
        {
            while (done < taps && goesOn(done)) done++;
            return done == taps && FindHome() ? null : Describe(done, "no way home");
        }
        catch (Exception error)
        {
            return Describe(done, error.ToString());
        }
    }

    /// <summary>Taps, draws, writes or goes back, and looks at what comes of it.</summary>
    private void Tap(double looks)
    {
        var game = Game;
        // A third of his taps follow the road, a third hit any button, the others whatever is there.
        var places = _dice.Next(3) switch
        {
            0 => [.. _road.Select(game.Seen).OfType<SceneObject>().Select(static thing => thing.ScreenPlace)],
            1 => Buttons(game),
            _ => [],
        };
        var place = places.Count > 0 ? places[_dice.Next(places.Count)] : Anywhere();
        switch (_dice.Next(16))
        {
            case 0: game.Press(Key.Escape); break;
            case 1: game.Drag(place, Anywhere()); break;
            case 2: game.Type("گل"); break;
            default: game.Tap(place); break;
        }
        Wait(looks);

        Vector2 Anywhere() => new(_dice.Next(1920), _dice.Next(1080));
    }

    private bool Obeys(int seldom) => learns && _dice.Next(seldom) == 0 && Pupil.Obey(Game);

    private bool FindHome()
    {
        for (var step = 0; step < MostStepsHome; step++)
        {
            var game = Game;
            if (IsHome(game))
            {
                Homecomings++;
                return true;
            }
            // The way out of a lesson leads to the first page, and it begins anew: who goes round in circles mostly does as he is told.
            var isTired = learns && step >= StepsOnHisOwn;
            if (!Obeys(seldom: isTired ? 1 : 2) && (!isTired || _dice.Next(10) == 0))
            {
                if (_dice.Next(2) == 0) game.Press(Key.Escape);
                else if (Buttons(game) is { Count: > 0 } places) game.Tap(places[_dice.Next(places.Count)]);
            }
            Wait(0.4);
        }
        return false;
    }

    private void Wait(double seconds)
    {
        var game = Game;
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
