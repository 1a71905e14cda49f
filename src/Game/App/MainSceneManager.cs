using Cowbell.Game.Core.Battles;
using Cowbell.Game.Pages.Entry;
using Cowbell.Rules.Content;

namespace Cowbell.Game.App;

/// <summary>
/// The way from the program's start to the first page, behind a picture. A start that fails says what happened and offers to try again.
/// </summary>
/// <param name="folder">Where this player's settings and saves lie.</param>
/// <param name="read">Reads the game's content; called again for another try.</param>
/// <param name="findPages">Gives what has been read for the pages by then, if anything.</param>
public sealed class MainSceneManager(string folder, Func<Task<GameContent>> read, Func<PageContent?>? findPages = null) : Component
{
    private const string Splash = "story/splash/sky+far+ground+dust-back+goat+dog+fox+onagar+dust-front+stones+title";
    private const double SplashFade = 0.3;

    private readonly Canvas _splashPanel = new();

    /// <summary>Told of each step that is done, for whoever measures them.</summary>
    public event Action<string>? Done;

    /// <summary>Whether the first page is there.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Why the last try failed; null while there is hope.</summary>
    public Exception? Trouble { get; private set; }

    protected override void Created()
    {
        new SceneObject("splash", Object).Add(_splashPanel).PutOn(UILayer.Splash);
        var share = new Length(null, 1);
        new SceneObject("picture", _splashPanel.Object).Add(new Image { Art = new ArtName(Splash), Fit = Fit.Cover, Width = share, Height = share });
    }

    /// <summary>The title picture still hides a part of the page, or all of it.</summary>
    public bool IsCovering => _splashPanel.Object.Shown;

    protected override void Enabled() => Start().Go();

    private async Task Start()
    {
        Trouble = null;
        SingletonInstaller? game = null;
        try
        {
            var content = await Outside.Run(read);
            // The game may have been closed meanwhile.
            Lifetime.ThrowIfCancellationRequested();
            Done?.Invoke("reading");
            game = SingletonInstaller.Install(content, folder, pages: findPages?.Invoke());
            Done?.Invoke("services");
            var navigation = NavigationController.Instance;
            var replay = ReplayStart.Take();
            navigation.UICollection.Add(new(ReplayPage.Number, nameof(ReplayPage), ViewType.Page));
            navigation.StartingViewName = replay is null ? UIViewName.LoginPage : ReplayPage.Number;
            if (!await navigation.NavigateToStart(replay)) throw new InvalidOperationException("The first page can't be shown.");
            Done?.Invoke("first page");
            await Frames.Until(() => navigation.CurrentView is { IsFullyVisible: true, KeepsSplash: false }, Lifetime);
            IsReady = true;
            await this.Tween(static (start, opacity) => start._splashPanel.Object.Opacity = opacity, 1, 0, SplashFade, Ease.Line);
            _splashPanel.Object.Shown = false;
            // Nobody sees it again, and it fills the window.
            _splashPanel.Object.Find("picture")?.Destroy();
        }
        catch (Exception error) when (!Lifetime.IsCancellationRequested)
        {
            LogManager.LogError(error.ToString());
            Stage.Log($"The game can't start: {error.Message}");
            if (game.Alive()) game.Object.Destroy();
            Trouble = error;
            AskToTryAgain(error);
        }
    }

    private void AskToTryAgain(Exception error)
    {
        // The game's own texts may be what is missing, so this panel brings its words with it.
        var views = new Views(Path.Combine(ContentFolder.Written, "views"), "fa", static _ => null, typeof(MainSceneManager).Assembly);
        views.Make<StartTrouble>(_splashPanel.Object, made => made.Show(error, () =>
        {
            made.Object.Destroy();
            Start().Go();
        }));
    }
}
