/*
 * Plays a real client against a real server and checks that a player keeps his account, his saves
 * and his pending requests through restarts, a killed server, a ban and damaged files.
 * ConnectedGame joins the two sides: Start or Enter begins the game, Ask reads a value on its
 * side, Play runs a task to its result, and Until waits for a condition. Client and server data
 * both lie under one temporary folder, so a second ConnectedGame on that folder stands for the
 * same player coming back. The first game has to be disposed before the next one opens there.
 */
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop;
using Cowbell.Workshop.Simulation;
using Cowbell.Workshop.Trials;

namespace Cowbell.Journeys.Tests;

public sealed class ConnectionTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance for each test case, and so for each InlineData row too, which
    /// gives every case an empty folder with no player in it.
    /// </summary>
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-journey-");

    /// <summary>
    /// Runs after the test method has ended, when the games and servers declared there with using
    /// are already disposed and no longer work in the folder.
    /// </summary>
    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_new_player_gets_an_account_and_finds_it_again()
    {
        // Declared outside the block because the id must outlive the first game: it is compared
        // with the event log and with the second game.
        string userId;
        using (var game = new ConnectedGame(_folder.FullName))
        {
            game.Enter();
            userId = game.Ask(() => GameServerManager.Instance.Session!.UserId);
            // Sorted, so that the order in which the server lists the animals doesn't matter.
            Assert.Equal(["Dog", "Onagar"], game.Account.Characters.Characters!.Select(character => character.Id).Order());
            // A request with null instead of an id is expected to bring the asker's own profile.
            Assert.Equal(userId, game.Play(() => RemoteCalls.GetProfile.Ask(new ProfileRequest(null))).Result?.Id);
            Assert.NotEmpty(game.Play(() => RemoteCalls.GetDailyTasks.Ask(new RequestDTO())).Result!.MissionSnapshot!.Missions);
        }

        // Searches the raw text, so the event must have user_id directly after its name and no
        // spaces between them.
        Assert.Contains($"\"user_profile\",\"user_id\":\"{userId}\"", File.ReadAllText(Path.Combine(_folder.FullName, "events.jsonl")));

        using var again = new ConnectedGame(_folder.FullName);
        again.Enter();
        Assert.Equal(userId, again.Ask(() => GameServerManager.Instance.Session!.UserId));

        // With what the server keeps of him, every level can be fought. Guests stand in front.
        List<CharacterPointerId> team = [new() { CharacterId = "Onagar", SlotId = 2 }, new() { CharacterId = "Dog", SlotId = 3 }];
        var campaigns = again.Account.Catalogue.LevelCollection.Campaigns!;
        // The team is stored for each campaign by itself, so each one needs its own call before
        // its levels are built.
        foreach (var campaign in campaigns) Assert.True(again.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO(campaign.Id, team))).IsSuccessful);
        // The levels are built on the game's side, so its profile and animals are synced after the
        // server has accepted the teams and before the first Build.
        foreach (var record in (StorageObject[])[again.Account.Profile, again.Account.Characters]) Assert.True(again.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(record)).IsSuccessful);
        foreach (var campaign in campaigns)
            for (var level = 0; level < campaign.Levels!.Count; level++)
            {
                var input = again.Ask(() => GameplayDataBuilder.Build(campaign, level, randomSeed: 7))!;
                var battle = again.Ask(() => LevelSimulationRunner.RunOnce(input, seed: 7, maxActions: 1000));
                // A lost battle passes as well. What fails is a battle that comes to no decision,
                // for instance within its 1000 actions, and the message names campaign, level and
                // error.
                Assert.True(battle.Outcome is LevelSimulationOutcome.Win or LevelSimulationOutcome.Loss, $"{campaign.Id} {level}: {battle.Outcome} {battle.Error}");
            }
    }

    [Fact]
    public void The_game_goes_on_when_its_server_dies_in_the_middle_of_a_battle()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        game.Until(() => GameServerManager.Instance.IsSocketConnected());
        List<CharacterPointerId> team = [new() { CharacterId = "Onagar", SlotId = 2 }, new() { CharacterId = "Dog", SlotId = 3 }];
        Assert.True(game.Play(() => RemoteCalls.SetCharacters.Ask(new SetCharacterDTO("Campaign1", team))).IsSuccessful);
        // The answer carries the BattleId under which the victory is reported below, so the start
        // must succeed while the server still lives.
        var battle = game.Play(() => RemoteCalls.SetLevelStarted.Ask(new LevelStartRequest("Campaign1", 0).AtAnyPrice(BankItemId.CampaignEnergy))).Result!;

        // The server dies between the accepted start and the report of the victory, so the report
        // meets a dead server first.
        game.Server!.Process!.Kill();
        var won = new LevelFinishRequest("Campaign1", 0, 3, 60, battle.BattleId);
        // Goes through NetworkCaller with a retrying call type, unlike the direct calls around it,
        // because this one has to outlast the loss of the server.
        var finished = game.Play(() => NetworkCaller.Invoke(() => RemoteCalls.SetLevelFinished.Ask(won), CallType.NonForceRetry));
        Assert.True(finished.IsSuccessful, finished.ErrorMessage);
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(game.Account.Wallet)).IsSuccessful);
        // The wallet was synced just before, so this compares what the finish promised with what
        // the server really kept. Only the items named in FinalWallet are compared.
        Assert.All(finished.Result!.FinalWallet!, amount => Assert.Equal(amount.Value, game.Account.Wallet[amount.Key]));

        // Told again, it pays nothing again.
        Assert.Equal(finished.Result.FinalWallet, game.Play(() => RemoteCalls.SetLevelFinished.Ask(won)).Result!.FinalWallet);
        Assert.Equal(SocketTrouble.None, game.Ask(() => SocketManager.Instance.Trouble));
    }

    /// <summary>His game speaks over the socket, which stays open.</summary>
    [Fact]
    public void Whoever_is_banned_while_he_plays_reads_it_and_can_come_back()
    {
        using var game = new ConnectedGame(_folder.FullName);
        // Start and not Enter, as this test needs the pages themselves: it waits for home, reads a
        // panel and taps its button.
        game.Start();
        game.Until(() => NavigationController.Instance.CurrentViewName == UIViewName.HomePage && GameServerManager.Instance.IsSocketConnected());
        var (server, player) = (ConnectedGame.ServerOf(_folder.FullName), game.Ask(() => GameServerManager.Instance.Session!.UserId));

        // Changes the account in the server's folder while server and game are both running, so
        // the ban must take effect without a restart.
        Accounts.SetBanned(server, player, isBanned: true);
        // The answer isn't awaited. The request only gives the game an occasion to learn of the
        // ban, and the panel shows the result.
        using (game.Stage.Enter()) RemoteCalls.GetDailyTasks.Ask(new RequestDTO()).Go();
        game.Until(() => NavigationController.Instance.CurrentView is { IsFullyVisible: true } && game.Seen("_noConnectionPanel") is not null);
        Assert.Equal(game.Ask(() => DynamicTexts.GetText("UserBannedError")), game.Seen("_txtTrouble")!.Get<Label>()!.Text);

        // The ban is lifted before the tap, since the button makes the game try again and must
        // find the account open.
        Accounts.SetBanned(server, player, isBanned: false);
        game.Tap("_btnCheckConnection");
        game.Until(() => NavigationController.Instance.CurrentViewName == UIViewName.HomePage);
        Assert.Equal(player, game.Ask(() => GameServerManager.Instance.Session!.UserId));
    }

    [Fact]
    public void Whoever_finds_his_saves_torn_goes_on_with_their_copy()
    {
        // The first run changes nothing on the way. It is there to create the saves and to tell
        // who the player is.
        var player = Play(static _ => { });
        var saves = Path.Combine(ConnectedGame.ServerOf(_folder.FullName), "players.db");
        // Keeps the first 30,000 bytes. The file must be longer than that: a shorter one makes the
        // range throw, and one of just that length would stay whole.
        File.WriteAllBytes(saves, File.ReadAllBytes(saves)[..30_000]);
        Assert.Equal(player, Play(static game =>
        {
            game.Until(() => NavigationController.Instance.CurrentView is { IsFullyVisible: true } && game.Seen("_btnTakeCopy") is not null);
            game.Tap("_btnTakeCopy");
        }));

        // The given action runs between the start and the wait for home, because the question
        // about the copy stands in the way of the home page.
        string Play(Action<ConnectedGame> enter)
        {
            using var game = new ConnectedGame(_folder.FullName);
            game.Start();
            enter(game);
            game.Until(() => NavigationController.Instance.CurrentViewName == UIViewName.HomePage);
            return game.Ask(() => GameServerManager.Instance.Session!.UserId);
        }
    }

    /// <summary>Either file alone knows who plays here.</summary>
    [Theory]
    [InlineData("identity/preferences")]
    [InlineData("identity/preferences.key")]
    [InlineData("identity/copy/preferences")]
    public void A_damaged_file_makes_nobody_a_stranger(string damaged)
    {
        // Place 0 is the player before any damage, places 1 and 2 are filled after each round of
        // it.
        string[] players = [Enter(), "", ""];
        // Two rounds, so that whatever the game restored after the first must also bear the same
        // damage again.
        foreach (var start in (int[])[1, 2])
        {
            File.WriteAllBytes(Path.Combine(_folder.FullName, damaged), new byte[32]);
            // The other file goes as well, so the player must be found from what is left under
            // identity.
            File.Delete(Path.Combine(_folder.FullName, "preferences"));
            players[start] = Enter();
        }
        Assert.Single(players.Distinct());

        string Enter()
        {
            using var game = new ConnectedGame(_folder.FullName);
            game.Enter();
            return game.Ask(() => GameServerManager.Instance.Session!.UserId);
        }
    }

    /// <summary>He has just asked for something. The panel alone tells him why nothing comes, and once the line stands again he has it.</summary>
    [Fact]
    public async Task A_long_loss_is_told_once_and_ends_by_itself()
    {
        var folder = ConnectedGame.ServerOf(_folder.FullName);
        // Started apart from the game, which gets only its port, so that the test decides when the
        // server dies and when another takes its place.
        using var first = await ServerProcess.Start(folder);
        using var game = new ConnectedGame(_folder.FullName, first.Port);
        game.Enter();
        game.Until(() => GameServerManager.Instance.IsSocketConnected());
        var told = new List<SocketTrouble>();
        using (game.Stage.Enter()) SocketManager.Instance.Changed += () => told.Add(SocketManager.Instance.Trouble);

        first.Kill();
        Task<ApiResponse<DailyTaskResponse>> asked;
        // The task is kept without waiting for it, because it must stay open during the whole
        // loss.
        using (game.Stage.Enter()) asked = NetworkCaller.Invoke(() => RemoteCalls.GetDailyTasks.Ask(new RequestDTO()), CallType.ForceCancel);
        // Ends on whichever comes first. The next line then fails if the overlay spoke before the
        // trouble was known as lost, or if the request has already given up.
        game.Until(() => OverlayScreen.Instance.IsTelling || SocketManager.Instance.Trouble == SocketTrouble.Lost);
        Assert.False(game.Ask(() => OverlayScreen.Instance.IsTelling || asked.IsCompleted));
        // Nothing moves below it; whoever wants back is asked whether he leaves, above it.
        var page = game.Ask(() => NavigationController.Instance.CurrentView);
        // The first Escape brings the question up and the second takes it away. The page beneath
        // must be the same both times.
        foreach (var isAsked in (bool[])[true, false])
        {
            game.Press(Key.Escape);
            game.Advance(0.5);
            Assert.Equal((isAsked, page), game.Ask(() => (NoticePopUp.Instance.IsAboveAll, NavigationController.Instance.CurrentView)));
        }
        using var second = await ServerProcess.Start(folder);
        game.Until(() => SocketManager.Instance.Trouble == SocketTrouble.None);
        // Leading None entries are dropped and repeats fall together at their first place: None,
        // Connecting, Lost, Connecting, Lost, Syncing, None becomes Connecting, Lost, Syncing,
        // None.
        Assert.Equal([SocketTrouble.Connecting, SocketTrouble.Lost, SocketTrouble.Syncing, SocketTrouble.None], told.SkipWhile(trouble => trouble == SocketTrouble.None).Distinct());
        // The request from the time of the loss must now finish by itself; the await below only
        // unpacks its answer.
        game.Until(() => asked.IsCompleted);
        Assert.True((await asked).IsSuccessful);
    }

    [Fact]
    public async Task A_game_killed_while_it_keeps_definitions_starts_again_with_them()
    {
        var result = await new CacheTrial(_folder.FullName).Run(times: 8);
        // Written must be above zero, as a trial that wrote nothing would lose and break nothing
        // either.
        Assert.True(result is { Written: > 0, Lost: 0, Broken: 0 }, $"{result}");
    }
}
