/*
 * Plays the life of a connection against a ScriptedServer: sign-in, socket messages, a cut line,
 * failing calls, a change of player and a refused battle report. A test usually enters, waits with
 * Until for the socket, sets the server's Rule, starts work through Play and compares what the
 * server heard with what the screen told. Rule and Screen.Answer can be exchanged while calls are
 * open, which decides how these go on. Play wants a result, so work without one returns true.
 */
using System.Net.WebSockets;
using System.Text;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Tests.Net;

public sealed class ConnectionTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-net-");
    private readonly ScriptedServer _server = new();
    private readonly NetGame _game;

    public ConnectionTests() => _game = new NetGame(_folder.FullName, _server.Port);

    public void Dispose()
    {
        _game.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void A_start_asks_in_this_order_and_the_next_one_keeps_the_player()
    {
        Assert.True(_game.Enter());
        Assert.Equal([Routes.Status, Routes.DeviceLogin, Routes.Account], _server.Heard.Take(3).Select(call => call.Name));
        _server.Heard.Clear();

        // The same folder stands for a restart on the same device: the stored login is refreshed
        // instead of a new device login.
        using var again = new NetGame(_folder.FullName, _server.Port);
        Assert.True(again.Enter());
        // The socket's own request is left out, as its place among the others isn't part of the
        // promise.
        Assert.Equal([Routes.Status, "refresh_auth_token", Routes.Account], _server.Heard.Where(call => call.Name != Routes.Socket).Take(3).Select(call => call.Name));
    }

    [Fact]
    public void The_socket_survives_whatever_comes_over_it()
    {
        var heard = new List<string>();
        // Subscribed before the entry, so no message can be missed. The continuation turns the
        // task into one with a result and keeps it on the game's own context.
        _game.Play(() => NotificationManager.Instance.Subscribe(NotificationType.GameNotification, news => heard.Add(NotificationManager.DeserializeNotifContent<string>(news) ?? "nothing"), loadOldNotif: false)
            .ContinueWith(_ => true, TaskScheduler.FromCurrentSynchronizationContext()));
        Assert.True(_game.Enter());
        _game.Until(_game.Server.IsSocketConnected);

        // Broken JSON, wrong types, an unknown call id, an unknown event, deep nesting and sheer
        // length. The last text is a proper notification with broken content, so it reaches the
        // listener, as "nothing".
        string[] garbage =
        [
            "", "{", "[]", "null", "7", "\"GameUpdateRequiredError\"", "{\"Id\": \"x\", \"Body\": 3}", "{\"Id\": 999, \"Body\": \"late\"}", "{\"Event\": \"notification\", \"Data\": 4}",
            "{\"Event\": \"no such thing\", \"Data\": {}}", new string('[', 5000), new string('x', 300_000), "{\"Event\": \"notification\", \"Data\": {\"id\": \"1\", \"code\": 17, \"content\": \"{\"}}",
        ];
        _game.Play(() => Outside.Run(async () =>
        {
            foreach (var text in garbage) await _server.Say(Encoding.UTF8.GetBytes(text));
            await _server.Say([0, 255, 3], WebSocketMessageType.Binary);
            // A good message after all the bad ones shows that the socket is still being read.
            await _server.Say("""{"Event": "notification", "Data": {"id": "2", "code": 17, "content": "{\"Value\": \"a bell\"}"}}"""u8.ToArray());
            return true;
        }));

        Assert.True(_game.Play(() => RemoteCalls.GetAchievements.Ask(new RequestDTO())).IsSuccessful);
        _game.Until(() => heard.Count == 2);
        Assert.Equal(["nothing", "a bell"], heard);
        // One socket request in all: the line was neither dropped nor opened again, and the player
        // was told nothing.
        Assert.Equal((1, 0), (_server.Count(Routes.Socket), _game.Screen.Told.Count));
    }

    [Fact]
    public void A_short_loss_of_the_socket_passes_unseen()
    {
        var seen = new List<SocketTrouble>();
        _game.Play(() =>
        {
            // The listener notes the trouble at every change, so a short one in between would show
            // up as well.
            SocketManager.Instance.Changed += () => seen.Add(SocketManager.Instance.Trouble);
            return Task.FromResult(true);
        });
        Assert.True(_game.Enter());
        _game.Until(_game.Server.IsSocketConnected);
        _game.Play(() => Outside.Run(async () => { await _server.CutSockets(); return true; }));
        // After the cut the game asks for the wallet again; that request and the synced state are
        // the sign that the new line is in use.
        _game.Until(() => _server.Count("wallet_get") == 1 && _game.Account.Wallet.State == StorageObjectState.Synced);
        Assert.True(_game.Server.IsSocketConnected());
        Assert.All(seen, trouble => Assert.Equal(SocketTrouble.None, trouble));
    }

    [Fact]
    public async Task One_question_is_enough_for_all_calls_that_fail()
    {
        Assert.True(_game.Enter());
        // Null leaves the question open, as if the player hadn't touched it yet.
        _game.Screen.Answer = _ => null;
        _server.Rule = (_, _) => new Deed.Refuse(500, "NoError");
        Task<ApiResponse<GetAchievementsResponse>> must = null!, may = null!;
        _game.Play(() =>
        {
            must = NetworkCaller.Invoke(() => RemoteCalls.GetAchievements.Ask(new RequestDTO()), CallType.ForceRetry);
            may = NetworkCaller.Invoke(() => RemoteCalls.GetAchievements.Ask(new RequestDTO()), CallType.ForceRetryCancel);
            return Task.FromResult(true);
        });
        // The second call may be left, so its failure changes the open question from "retry?" to
        // "retry or cancel?".
        _game.Until(() => _game.Screen.Told.Contains("retry or cancel?"));
        _game.Stage.Advance(0.1);

        // The player leaves what may be left; what must be done is asked again, and then done.
        _game.Screen.Answer = mayCancel => !mayCancel;
        _server.Rule = (_, _) => new Deed.Answer();
        _game.Until(() => must.IsCompleted && may.IsCompleted);
        Assert.Equal((true, false), ((await must).IsSuccessful, (await may).IsSuccessful));
        // The third question is for the forced call alone, after the other one was left.
        Assert.Equal(["retry?", "retry or cancel?", "retry?"], _game.Screen.Told.Where(told => told.EndsWith('?')));
        Assert.Equal(0, _game.Screen.Waiting);
    }

    /// <summary>A server that hangs is first late with an answer, and only then is the line given up.</summary>
    [Fact]
    public async Task A_call_that_waits_for_an_answer_is_made_again_once_a_lost_line_stands()
    {
        // The result isn't used; what counts is that SocketManager.Instance has been reached
        // before the entry.
        _game.Play(static () => Task.FromResult(SocketManager.Instance));
        Assert.True(_game.Enter());
        _game.Until(_game.Server.IsSocketConnected);
        // Nobody answers the question in this test, so the call can end only through the line that
        // comes back.
        _game.Screen.Answer = _ => null;
        _server.Rule = (_, _) => new Deed.Refuse(500, "NoError");
        Task<ApiResponse<GetAchievementsResponse>> call = null!;
        _game.Play(() =>
        {
            call = NetworkCaller.Invoke(() => RemoteCalls.GetAchievements.Ask(new RequestDTO()), CallType.ForceRetryCancel);
            return Task.FromResult(true);
        });
        _game.Until(() => _game.Screen.Told.Contains("retry or cancel?"));
        // Set before the cut, so that the repeated call finds a server that answers.
        _server.Rule = (_, _) => new Deed.Answer();
        _game.Play(() => Outside.Run(async () => { await _server.CutSockets(); return true; }));
        _game.Until(() => call.IsCompleted);
        Assert.True((await call).IsSuccessful);
        Assert.Single(_game.Screen.Told, static told => told.EndsWith('?'));
    }

    [Fact]
    public void The_next_player_sees_nothing_of_the_last()
    {
        Assert.True(_game.Enter());
        _server.Rule = (name, _) => new Deed.Answer(name == "wallet_get" ? new { Value = new { Value = new { Wallet = new { Gem = 7 } } } } : null);
        Assert.True(_game.Play(() => Rules.Core.Current.Get<IStorageApi>().Get(_game.Account.Wallet)).IsSuccessful);
        Assert.Equal(7, _game.Account.Wallet["Gem"]);
        // The reference is kept across the change of player: the same object has to be emptied,
        // since others may hold it too.
        var wallet = _game.Account.Wallet;

        _game.Play(async () => { await _game.Server.Logout(); return true; });
        _server.UserId = "user-2";
        _server.Rule = (name, _) => new Deed.Answer(name == "wallet_get" ? new { Value = new { Value = new { Wallet = new { Coin = 1 } } } } : null);
        Assert.True(_game.Enter());
        // Pending with 0 Gem means that the old player's 7 are gone and nothing has been loaded
        // for the new one into this object.
        Assert.Equal(("user-2", 0L, StorageObjectState.Pending), (_game.Server.Session!.UserId, wallet["Gem"], wallet.State));
    }

    /// <summary>A name that the server gives up is no sign that the player's own account is gone.</summary>
    [Theory]
    [InlineData(404, "account not found", true)]
    [InlineData(401, "who are you", false)]
    public void Only_the_players_own_end_signs_him_out(int status, string message, bool stays)
    {
        Assert.True(_game.Enter());
        _game.Play(async () => { await _game.Server.CloseSocket(); return true; });
        _server.Rule = (_, _) => new Deed.Refuse(status, "NoError", message);
        // After the 401 the call doesn't come back with a response but ends in an exception, which
        // is caught here; after the 404 it returns normally.
        var failure = Record.Exception(() => _game.Play(() => RemoteCalls.GetProfile.Ask(new ProfileRequest("somebody"))));
        // Gives a sign-out the time to reach the login screen before the check.
        _game.Stage.Advance(0.5);
        Assert.Equal(stays, failure is null);
        Assert.Equal(stays ? [] : ["login"], _game.Screen.Told);
        using (_game.Stage.Enter()) Assert.Equal(stays, UserUtility.AuthToken.Length > 0);
    }

    [Fact]
    public void A_finished_event_reaches_the_server_once_whatever_happens()
    {
        Assert.True(_game.Enter());
        // The battle's id is also the OperationId of its report, which the last check relies on.
        var battle = Guid.NewGuid().ToString();
        var won = new FinishGamePopUpData { LevelType = LevelType.Event, MatchId = "Spring", LevelId = 3, StarCount = 2, BattleId = battle, State = GameResultState.Win };
        _server.Rule = (name, _) => name == "event/finish" ? new Deed.Refuse(400, "SeasonClosedError") : new Deed.Answer();
        // Null: the refused report brings no result to show.
        Assert.Null(_game.Play(() => MatchKind.Of(LevelType.Event).Settle(won)));

        // It is still written down, and stays the same operation; so the next start goes on with it.
        _server.Rule = (_, _) => new Deed.Answer(new { FinalWallet = new { Gem = 5 } });
        // The first round sends the report that was written down, and its answer sets the wallet
        // to 5 Gem. The second must find nothing left, so the server hears two reports in all: the
        // refused one and its repetition.
        for (var start = 0; start < 2; start++) _game.Play(async () => { await BattleJournal.Settle(OrderTerms.LateReport); return true; });
        Assert.Equal(5, _game.Account.Wallet["Gem"]);
        Assert.Equal([battle, battle], _server.Heard.Where(call => call.Name == "event/finish").Select(call => (string?)JObject.Parse(call.Body)["OperationId"]));
    }
}
