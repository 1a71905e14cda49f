using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Net;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;

namespace Cowbell.Desktop;

/// <summary>A battle that plays itself without a window. Its settings are nobody's: they end with it.</summary>
public sealed class UnseenBattle : IDisposable
{
    /// <summary>Seconds of the game after which a battle must be over.</summary>
    private const double Longest = 900;

    private readonly DirectoryInfo _settings = Directory.CreateTempSubdirectory("cowbell");

    /// <param name="failed">Hears of what goes wrong on the stage; without it, the first error ends the battle.</param>
    public UnseenBattle(GameContent content, Func<GameplayData> battle, int speed, Action<Exception>? failed = null, (int Width, int Height)? size = null)
    {
        var (width, height) = size ?? (1920, 1080);
        Host = new Headless(width, height);
        if (failed is not null) Host.Stage.Failed += failed;
        using (Host.Stage.Enter())
        {
            SingletonInstaller.Install(content, _settings.FullName);
            // Nobody is signed in, and nobody asks for it.
            GameContext.Instance.Remove<IConnectionScreen>();
            NavigationController.Instance.NavigateToView(UIViewName.GameplayScreen, battle());
        }
        Host.Until(static () => GameplayView.TryGetInstance is { TutorialController.IsReady: true });
        using var _ = Host.Stage.Enter();
        View = GameplayView.Instance;
        View.SetGameplaySpeed(speed);
        View.SetAutoPlay(true);
    }

    public Headless Host { get; }

    public GameplayView View { get; }

    /// <summary>As many on each side as a board holds.</summary>
    public static GameplayData Crowd(GameContent content, int seed, int teamSize = 7, int characterLevel = 12)
    {
        using var catalogue = Current.Enter(content.Catalogue);
        var input = RandomBattles.Create(new Rules.Core.Random(seed), teamSize, characterLevel);
        (input.LocationId, input.LevelType) = ("village-yard", LevelType.Challenge);
        return input;
    }

    /// <summary>Plays until it is over, and tells after each so many seconds of the game how many have passed.</summary>
    public IEnumerable<double> Play(double every)
    {
        for (var now = 0.0; now < Longest && !View.GameplayFinished; now += every)
        {
            Host.Advance(every);
            yield return now;
        }
    }

    public void Dispose()
    {
        Host.Dispose();
        _settings.Delete(recursive: true);
    }
}
