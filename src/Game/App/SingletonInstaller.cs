/*
 * Install first fills GameContext with the content, preferences, journal, account and other shared
 * objects, then runs the makers in _services from top to bottom. A maker either puts a plain
 * object into GameContext, adds a bare component through Single, or has the stage's views build
 * one through View. Components from the last two hang beneath one "Singletons" object, so
 * destroying that object takes them down together. The context and the stage's views must be set
 * before the loop, because makers read them. IsReady turns true only when the loop has run to its
 * end.
 */
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Bank;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Services;
using Cowbell.Game.Services.Orbs;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Content;

namespace Cowbell.Game.App;

/// <summary>Starts everything that lives as long as the game, in a fixed order: who comes later may rely on who came before.</summary>
public sealed class SingletonInstaller : SceneSingleton<SingletonInstaller>
{
    /// <summary>What has no maker yet is passed over, and takes its place when it comes.</summary>
    private static readonly (string Name, Action<SceneObject>? Make)[] _services =
    [
        (nameof(Connection), _ => GameContext.Instance.Put<IConnection>(new Connection())),
        (nameof(DataInstaller), _ => GameContext.Instance.Put(new DataInstaller(Account.Instance))),
        (nameof(StorageObjectController), Single<StorageObjectController>),
        (nameof(VibrationController), Single<VibrationController>),
        (nameof(ScreenController), Single<ScreenController>),
        (nameof(GoogleManager), Single<GoogleManager>),
        (nameof(NavigationController), View<NavigationController>),
        (nameof(OverlayScreen), View<OverlayScreen>),
        (nameof(NoticePopUp), View<NoticePopUp>),
        (nameof(HudController), View<HudController>),
        (nameof(AudioManager), Single<AudioManager>),
        (nameof(ConnectionScreen), _ => GameContext.Instance.Put<IConnectionScreen>(new ConnectionScreen())),
        (nameof(GameServerManager), Single<GameServerManager>),
        (nameof(SocketManager), Single<SocketManager>),
        (nameof(ConnectionPanel), View<ConnectionPanel>),
        (nameof(BankApi), _ => BankApi.Install()),
        (nameof(PushNotificationManager), Single<PushNotificationManager>),
        (nameof(NotificationManager), Single<NotificationManager>),
        (nameof(AchievementController), Single<AchievementController>),
        (nameof(SupplyController), Single<SupplyController>),
        (nameof(CampaignEnergyController), Single<CampaignEnergyController>),
        (nameof(UserNotificationController), Single<UserNotificationController>),
        (nameof(InboxController), Single<InboxController>),
        (nameof(GameNotificationController), Single<GameNotificationController>),
        (nameof(BlitzRankingRewardController), Single<BlitzRankingRewardController>),
        (nameof(BlitzRewardController), Single<BlitzRewardController>),
        (nameof(OrbController), Single<OrbController>),
        (nameof(CharacterPreviewController), Single<CharacterPreviewController>),
        (nameof(GameUpdateController), Single<GameUpdateController>),
        (nameof(GameEntryController), Single<GameEntryController>),
        (nameof(ArenaService), Single<ArenaService>),
        (nameof(ProfileController), Single<ProfileController>),
        (nameof(DailyMissionController), Single<DailyMissionController>),
        (nameof(NewDay), Single<NewDay>),
        (nameof(Outlook), Single<Outlook>),
        (nameof(LevelUpController), Single<LevelUpController>),
        (nameof(Orders), Single<Orders>),
        (nameof(TutorialController), Single<TutorialController>),
    ];

    /// <summary>True once everybody is there.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Starts the game's services on the stage that is playing.</summary>
    /// <param name="folder">Where this player's settings and saves lie.</param>
    /// <param name="parent">Where the services hang; at the root for a game.</param>
    /// <param name="pages">Where that has been read already.</param>
    public static SingletonInstaller Install(GameContent content, string folder, SceneObject? parent = null, PageContent? pages = null)
    {
        // Read before the first Put, so that pages which can't be read stop the start while the
        // context and the stage's views are still as they were.
        pages ??= PageContent.Read(content);
        var context = GameContext.Instance;
        context.Put(content);
        context.Put(new Preferences(folder));
        // One journal is put under two types, its own and IErrorReports, so whoever asks for
        // either writes to the same object.
        var journal = new EventJournal(folder, TimeProvider.System);
        context.Put(journal);
        context.Put<IErrorReports>(journal);
        // Must stand before the loop: the DataInstaller entry takes Account.Instance when its
        // maker runs, not when the table is built.
        context.Put(new Account(content.Catalogue, new GameClock(TimeProvider.System), content.Texts));
        context.Put(new GameVersion(content.Catalogue.GameVersion));
        context.Put(new LocalizationConfig(content.Language));
        context.Put(new ImageProvider(Path.Combine(folder, "images"), new HttpClient()));
        pages.Collections.Install(context);
        // View makes its components from these views, so the first View entry in the table would
        // find the wrong ones, or none, if this came after the loop.
        Stage.Current.Views = pages.Views;

        var installer = new SceneObject("Singletons", parent ?? Stage.Current.Root).Add<SingletonInstaller>();
        try
        {
            // Makers run one at a time, each finished before the next starts. A new service
            // therefore belongs below the entries it uses while being made.
            foreach (var (name, make) in _services)
            {
                if (make is null) LogManager.Log($"{name} isn't built yet");
                else make(installer.Object);
            }
        }
        catch
        {
            // Those who came would stand in the way of another try.
            installer.Object.Destroy();
            // Thrown on as it came, with its stack trace, so the caller learns which maker failed
            // and gets no half-filled installer.
            throw;
        }
        // While the makers run this is still false, so a service that asks during its own creation
        // is told that the start isn't over.
        installer.IsReady = true;
        return installer;
    }

    /// <summary>
    /// For components that need nothing but their own code: a new object named after the type, with
    /// T added to it. The result isn't kept here.
    /// </summary>
    private static void Single<T>(SceneObject parent) where T : Component, new() => new SceneObject(typeof(T).Name, parent).Add<T>();

    /// <summary>
    /// For components whose fields come from a view. NoticePopUp, for instance, uses its _canvas in
    /// Created but never assigns it; made through Single, it would find null there. T needs no
    /// new() here, since Make supplies the instance.
    /// </summary>
    private static void View<T>(SceneObject parent) where T : Component => Stage.Current.Views.Make<T>(parent);
}
