using Cowbell.Game.App.Hud;
using Cowbell.Game.Core;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Player;

namespace Cowbell.Game.App;

/// <summary>Starts everything that lives as long as the game, in a fixed order: who comes later may rely on who came before.</summary>
public sealed class SingletonInstaller : SceneSingleton<SingletonInstaller>
{
    /// <summary>What has no maker yet is passed over, and takes its place when it comes.</summary>
    private static readonly (string Name, Action<SceneObject>? Make)[] _services =
    [
        ("StorageApi", null),
        ("Connection", null),
        ("StorageObjectController", null),
        ("VibrationController", null),
        ("GoogleManager", null),
        ("StoreIntent", null),
        (nameof(NavigationController), View<NavigationController>),
        (nameof(OverlayScreen), View<OverlayScreen>),
        (nameof(NoticePopUp), View<NoticePopUp>),
        (nameof(HudController), View<HudController>),
        ("AudioManager", null),
        ("GameServerManager", null),
        ("SocketRecoveryController", null),
        ("MetricsSdkManager", null),
        ("AnalyticsSdkManager", null),
        ("OnlineBankApi", null),
        ("PushNotificationManager", null),
        ("NotificationManager", null),
        ("AchievementController", null),
        ("SupplyController", null),
        ("CampaignEnergyController", null),
        ("UserNotificationController", null),
        ("InboxController", null),
        ("CharacterPreviewController", null),
        ("GameUpdateController", null),
        ("GameEntryController", null),
        ("ArenaService", null),
        ("ProfileController", null),
    ];

    /// <summary>True once everybody is there.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Starts the game's services on the stage that is playing.</summary>
    /// <param name="folder">Where this player's settings and saves lie.</param>
    /// <param name="parent">Where the services hang; at the root for a game.</param>
    public static SingletonInstaller Install(GameContent content, string folder, SceneObject? parent = null)
    {
        var context = GameContext.Instance;
        context.Put(content);
        context.Put(new Preferences(folder));
        context.Put(new Account(content.Catalogue, new GameClock(TimeProvider.System), content.Texts));
        context.Put(new ImageProvider(Path.Combine(folder, "images"), new HttpClient()));
        Stage.Current.Views = PageTemplates.Open(content);

        var installer = new SceneObject("Singletons", parent ?? Stage.Current.Root).Add<SingletonInstaller>();
        foreach (var (name, make) in _services)
        {
            if (make is null) LogManager.Log($"{name} isn't built yet");
            else make(installer.Object);
        }
        installer.IsReady = true;
        return installer;
    }

    private static void View<T>(SceneObject parent) where T : Component => Stage.Current.Views.Make<T>(parent);
}
