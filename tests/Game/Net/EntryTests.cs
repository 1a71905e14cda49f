/*
 * Checks how the game finds its server and how it takes what the server says unasked: demands to
 * update, orders to begin anew, kept notifications. A test gets a new folder, a ScriptedServer on
 * a free port and a NetGame that looks for both its game server and its resolver on that port. A
 * test scripts the server first, through Status or Rule, then lets the game act through Play or
 * Enter, and compares what the TestScreen, the account or the server's own list has noted. Where
 * news comes over the socket, the test must wait for it, since it isn't tied to the answer of any
 * call.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Net;

public sealed class EntryTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-net-");
    private readonly ScriptedServer _server = new();
    private readonly NetGame _game;

    /// <summary>
    /// The game needs the folder's name and the server's port, and a field initializer can't read
    /// other fields, so it is made here, once both exist.
    /// </summary>
    public EntryTests() => _game = new NetGame(_folder.FullName, _server.Port);

    public void Dispose()
    {
        // The game goes before the server it speaks to and the folder its preferences were given;
        // the folder has to be deleted with its content, or a file left in it would make the
        // deletion throw.
        _game.Dispose();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Theory]
    [InlineData("http", "127.0.0.1", 20_000, "meadow", null)]
    [InlineData("https", "cowbell.example", 443, "a.b-c_1", null)]
    [InlineData("http", "cowbell.example", 443, "meadow", "Unsupported game transport.")]
    [InlineData("ftp", "127.0.0.1", 443, "meadow", "Unsupported game transport.")]
    [InlineData("https", "me@cowbell.example", 0, "meadow", "Invalid resolved host.")]
    [InlineData("https", " ", 443, "meadow", "Invalid resolved host.")]
    [InlineData("https", "cowbell.example", 0, "meadow", "Invalid resolved connection.")]
    [InlineData("https", "cowbell.example", 65_536, "meadow", "Invalid resolved connection.")]
    [InlineData("https", "cowbell.example", 443, "../meadow", "Invalid resolved connection.")]
    [InlineData("https", "cowbell.example", 443, "meadow\n", "Invalid resolved connection.")]
    public void Only_a_sound_connection_is_taken_over(string scheme, string host, int port, string realm, string? error)
    {
        using var _ = _game.Stage.Enter();
        var connection = new GameStatusConnectionData { Scheme = scheme, Host = host, Port = port, ServerKey = "key", Realm = realm };
        // Record.Exception gives null where nothing is thrown, so sound and unsound rows share one
        // comparison.
        var failure = Record.Exception(() => GameConnection.Apply(new GameStatusResolution { Status = GameStatusResolution.Normal, Connection = connection }));
        // After a refusal the realm must still be empty: a connection is checked as a whole before
        // any of it is kept.
        Assert.Equal((error, error is null ? realm : ""), (failure?.Message, GameConnection.Realm));
    }

    /// <summary>Only a build that a store looks at goes where the resolver sends it; all others stay with their own server.</summary>
    [Theory]
    [InlineData("Normal", GameEnvironment.Production, "here, meadow")]
    [InlineData("Review", GameEnvironment.Staging, "there, meadow")]
    [InlineData("Maintenance", GameEnvironment.Staging, "closed")]
    [InlineData("Maintenance", GameEnvironment.Production, "closed")]
    [InlineData("Normal", GameEnvironment.Staging, "Resolver attempted an unsupported environment change.")]
    [InlineData("Party", GameEnvironment.Production, "Invalid status response.")]
    public void The_resolver_decides_whether_and_where_the_game_is_played(string status, GameEnvironment environment, string expected)
    {
        // The realm is the same in all rows, so the host alone tells whether the game went where
        // it was sent. "here, meadow" means that the resolver's realm was taken and its host was
        // not.
        var there = new GameStatusConnectionData { Scheme = "https", Host = "there.example", Port = 443, ServerKey = "other", Realm = "meadow" };
        _server.Status = new GameStatusResolution { Status = status, Environment = environment, Connection = there };
        string seen;
        try
        {
            // Three outcomes are told apart: true when the game may be played, false when it is
            // closed, and InvalidDataException when the resolver's word is not accepted. Another
            // type of exception would fail the test.
            var isOpen = _game.Play(() => GameEntryController.Instance.ResolveEntryAsync(default));
            using var _ = _game.Stage.Enter();
            seen = !isOpen ? "closed" : $"{(GameConnection.Current.Host == there.Host ? "there" : "here")}, {GameConnection.Realm}";
        }
        catch (InvalidDataException error)
        {
            seen = error.Message;
        }
        Assert.Equal(expected, seen);
    }

    [Fact]
    public void After_an_order_to_begin_anew_the_resolver_must_say_something_new_once()
    {
        Assert.True(_game.Enter());
        // Something to lose: the wallet must be back at 0 and Pending after the order, so it can't
        // show the old player's goods while new ones are awaited.
        _game.Account.Wallet["Gem"] = 7;
        _server.Rule = (name, _) => name == "achievement/get" ? new Deed.Refuse(409, "GameEntryRestartRequiredError") : new Deed.Answer();
        _game.Play(() => RemoteCalls.GetAchievements.Ask(new RequestDTO()));
        // The login page may open after the refused call has come back, so this waits for it
        // before looking at the wallet.
        _game.Until(() => _game.Screen.Told.Contains("login"));
        Assert.Equal((0, StorageObjectState.Pending), (_game.Account.Wallet["Gem"], _game.Account.Wallet.State));

        // The resolver still says what it said before the order, so the first entry is refused.
        // The second one passes with the same status, which shows that the demand holds for one
        // attempt and can't lock the player out.
        Assert.Equal("Server and resolver policies need synchronization.", Assert.Throws<InvalidOperationException>(() => _game.Enter()).Message);
        Assert.True(_game.Enter());
    }

    /// <summary>
    /// The wrappings go through string.Format, so doubled braces become single ones and {0} becomes
    /// the demand. Counting "error" and "message" as one layer each, four layers are still searched
    /// and five are not.
    /// </summary>
    [Theory]
    [InlineData("""{0}""", true)]
    [InlineData("""{{"Error": {0}}}""", true)]
    [InlineData("""{{"error": {{"message": {{"error": {{"message": {0}}}}}}}}}""", true)]
    [InlineData("""{{"error": {{"message": {{"error": {{"message": {{"error": {0}}}}}}}}}}}""", false)]
    public void A_demand_to_update_is_found_in_its_wrapping(string wrapping, bool found)
    {
        Assert.True(_game.Enter());
        // The demand travels over the socket, which may not be open yet when Enter returns.
        _game.Until(_game.Server.IsSocketConnected);
        // The server's message is itself JSON inside a JSON text; its version 7 comes out as
        // "update 7" on the screen.
        var demand = Serialization.Serialize(new ApiError
        {
            StatusCode = 426, ServerErrorMessage = """{"Version": 7, "IsMandatory": true}""", RichMessage = new RichString("GameUpdateRequiredError"),
        });
        _game.Play(() => Outside.Run(async () =>
        {
            await _server.Say(System.Text.Encoding.UTF8.GetBytes(string.Format(wrapping, demand)));
            return true;
        }));
        Assert.True(_game.Play(() => RemoteCalls.GetAchievements.Ask(new RequestDTO())).IsSuccessful);
        // What the server says by itself takes its own way to the stage, and may come after an answer.
        if (found) _game.Until(() => _game.Screen.Told.Count > 0);
        // For the row that expects nothing there is no event to wait for, so an unwanted update
        // gets a little more time to show itself.
        _game.Stage.Advance(0.2);
        Assert.Equal(found ? ["update 7"] : [], _game.Screen.Told);
    }

    /// <summary>Also news whose words sound like a refusal.</summary>
    [Fact]
    public void Kept_news_is_fetched_once_and_told_to_each_who_asks()
    {
        var kept = new Notification { Id = "1", Code = NotificationType.GameNotification, Content = """{"Value": {"Type": 2, "Url": "serverErrorMessage"}}""" };
        // The second notification is of a type nobody here listens to. It must reach no listener
        // and must not be deleted along with the first.
        _server.Rule = (name, _) => new Deed.Answer(name == Routes.Notifications ? new NotificationList { Notifications = [kept, kept with { Id = "2", Code = NotificationType.WalletUpdate }] } : null);
        Assert.True(_game.Enter());
        var heard = new List<string>();
        _game.Play(async () =>
        {
            var news = NotificationManager.Instance;
            Action<Notification> first = notification => heard.Add($"first {notification.Id} {NotificationManager.DeserializeNotifContent<GameNotificationData>(notification)?.Type}");
            // The four ask at the same time, yet one fetch has to serve them all. The same
            // delegate subscribed twice is told once, and the listener that throws must not keep
            // the news from the one after it.
            await Task.WhenAll(
                news.Subscribe(NotificationType.GameNotification, first, loadOldNotif: true),
                news.Subscribe(NotificationType.GameNotification, first, loadOldNotif: true),
                news.Subscribe(NotificationType.GameNotification, _ => throw new InvalidOperationException("broken listener"), loadOldNotif: true),
                news.Subscribe(NotificationType.GameNotification, notification => heard.Add($"third {notification.Id}"), loadOldNotif: true));
            return await news.Delete("1");
        });
        Assert.Equal(["first 1 News", "third 1"], heard);
        Assert.Equal((1, 1), (_server.Count(Routes.Notifications), _server.Count(Routes.DeleteNotifications)));
    }
}
