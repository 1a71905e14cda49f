/*
 * Knocks at the server's door over HTTP and over the socket: with wrong tokens, damaged or
 * oversized requests, floods and repeated orders. Guest.Call goes over HTTP and Guest.Ask over the
 * socket, and some tests use both because each way has its own checks. Most tests start a
 * TestServer of their own; the one about folder and port starts GameServer directly, since it
 * needs several servers in turn on one folder. After a refusal the tests often ask something
 * harmless, to show that the player or the server is still in order.
 */
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>Who is let in, what strangers and clumsy games are told, and that everything is answered once.</summary>
public sealed class DoorTests
{
    /// <summary>
    /// A token has two parts with a dot between them, the second signing the first. Tokens that are
    /// cut, mixed or too old must be refused over HTTP and at the opening of a socket alike.
    /// </summary>
    [Fact]
    public async Task OnlyOwnTokensOpenAndNotForEver()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        var other = await test.Welcome();
        var token = guest.Token;
        // Another player's name under one's own signature.
        var forged = other.Token.Split('.')[0] + "." + token.Split('.')[1];
        // In turn: nothing, no dot, two meaningless parts, a signature cut short, a name with
        // somebody else's signature, and a name with none.
        foreach (var wrong in (string[])["", "x", "x.y", token[..^2], forged, other.Token.Split('.')[0] + "."])
        {
            guest.Use(wrong);
            await TestServer.AssertUnknown(guest);
            await Assert.ThrowsAsync<WebSocketException>(guest.Connect);
        }

        guest.Use(token);
        // The same token is good on day 59 and refused on day 61, so its term ends between them.
        test.Clock.Ahead = TimeSpan.FromDays(59);
        Assert.True((await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);
        test.Clock.Ahead = TimeSpan.FromDays(61);
        await TestServer.AssertUnknown(guest);
    }

    /// <summary>
    /// A ban takes effect on the token at once, but there it looks like an unknown account. Only
    /// signing in again names the ban.
    /// </summary>
    [Fact]
    public async Task TheBannedHearItWhenTheySignInAgain()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        // Returns the ids of the players it has changed, here just this one.
        Assert.Equal([guest.UserId], Accounts.SetBanned(test.Folder, guest.UserId, isBanned: true));

        Assert.Contains("account not found", (await Assert.ThrowsAsync<HttpRequestException>(() => guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null)))).Message);
        Assert.Contains("User account banned", (await Assert.ThrowsAsync<HttpRequestException>(guest.SignIn)).Message);

        Accounts.SetBanned(test.Folder, guest.UserId, isBanned: false);
        // Lifting the ban gives back the same account: the sign-in finds a known user.
        Assert.False((await guest.SignIn()).IsNewUser);
    }

    [Fact]
    public async Task StrangersAndDamagedRequestsAreSentAway()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        const string rpc = "rpc?id=profile/get";

        // Token and key are right here; the Origin header alone, which browsers send with requests
        // from web pages, brings the refusal.
        Assert.Equal(HttpStatusCode.Forbidden, await Status(guest, rpc, "{}", ("Origin", "https://example.org")));
        // The reverse case: the token is good, and just the server's key is wrong.
        using var keyless = new Guest(test.Server.Port, "another key");
        keyless.Use(guest.Token);
        Assert.Equal(HttpStatusCode.Forbidden, await Status(keyless, rpc, "{}"));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await Status(guest, rpc, new string(' ', 100_000)));
        // The hash in the header doesn't belong to this body, so the login is refused although the
        // secret is right.
        Assert.Equal(HttpStatusCode.BadRequest, await Status(guest, Routes.DeviceLogin, Serialization.Serialize(new DeviceLoginRequest(guest.Secret)), (Routes.HashHeader, "00")));
        // A device secret of this form is turned down at sign-in, before there is any account.
        Assert.Equal(HttpStatusCode.BadRequest, (await Assert.ThrowsAsync<HttpRequestException>(test.Stranger("../../short").SignIn)).StatusCode);

        // A few bytes that unpack to many.
        var packed = await guest.Call<StorageObjectResponse>(RemoteCalls.Fetch(new Rules.Definitions.GameConfigs()).Name, new string(' ', 100_000) + "{}", compressed: true);
        // Packed, the 100,002 characters are small enough to get past the size check that refused
        // the plain body above, so the limit must hold for the unpacked text too.
        Assert.Equal(ErrorKeys.InvalidInput, packed.Error!.RichMessage!.Key);

        Assert.Equal(ErrorKeys.FeatureNotReady, (await guest.Call<NoReply>("nobody/answers_this", "{}")).Error!.RichMessage!.Key);
        // An id that can't be a player's is answered as invalid input over the socket, and the
        // connection stays open for it.
        Assert.Equal(ErrorKeys.InvalidInput, (await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest("../1"))).Error!.RichMessage!.Key);
    }

    [Fact]
    public async Task AServerKeepsItsFolderAndItsPortUnlessAnotherProgramSitsOnIt()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-");
        // Each call starts a server on the same folder, so port and lock carry over from one to
        // the next.
        Task<GameServer> Start() => GameServer.Start(folder.FullName, null, TimeProvider.System, TestServer.Content, new ServerOptions(ForFriends: true, Flushes: false));

        int port;
        await using (var first = await Start())
        {
            port = first.Port;
            // The first server is still running here: two servers must not write to one folder.
            Assert.Equal(ServerTrouble.OpenElsewhere, (await Assert.ThrowsAsync<ServerFaultException>(Start)).Fault.Trouble);
        }
        // The port is the same although the first server is gone, so it was remembered in the
        // folder.
        await using (var second = await Start()) Assert.Equal(port, second.Port);
        // Now another program holds the remembered port. The server must start all the same, on a
        // different one.
        using (var squatter = new TcpListener(IPAddress.Loopback, port))
        {
            squatter.Start();
            await using var third = await Start();
            Assert.NotEqual(port, third.Port);
            Assert.True(await GameServer.LetsFriendsIn(folder.FullName));
        }
        // Friends come in by a second port, also noted in the folder. It is occupied before the
        // next start, so that the server begins without it.
        using var doorstop = new TcpListener(IPAddress.Any, ServerFolder.ReadFriendsPort(folder.FullName));
        doorstop.Start();
        await using (await Start())
        {
            Assert.False(await GameServer.LetsFriendsIn(folder.FullName));
            // Once the port is free the running server takes it without being restarted, though
            // not at once; hence the asking in a loop.
            doorstop.Stop();
            while (!await GameServer.LetsFriendsIn(folder.FullName)) await Task.Delay(TimeSpan.FromMilliseconds(20), TimeProvider.System);
        }
        folder.Delete(recursive: true);
    }

    [Fact]
    public async Task NoiseOnTheSocketHurtsOnlyItself()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        // An empty frame, JSON that never closes, a bare null, and JSON with a brace too many:
        // each must get an error as its answer.
        foreach (var noise in (string[])["", "[[[[", "null", "{\"Id\":1}}"])
        {
            await guest.SendFrame(Encoding.UTF8.GetBytes(noise));
            // His first letters may come between.
            string? answer;
            // Skips frames that the server sends unasked. If the connection ended, the answer is
            // null, the loop stops and the check below fails.
            do answer = await guest.ReadFrame();
            while (answer?.Contains("\"Event\"", StringComparison.Ordinal) == true);
            Assert.Contains("Error", answer);
        }
        // Asked without connecting again, so the four bad frames have not cost him his connection.
        Assert.True((await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);

        // What is no text, or too long, ends the connection; the next one is as good as new.
        foreach (var noise in (byte[][])[[0xff, 0xfe], new byte[100_000]])
        {
            await guest.SendFrame(noise);
            // The end may come as an orderly close or as a broken connection, depending on timing.
            // Both are right; any other exception is not.
            Assert.True(await Record.ExceptionAsync(guest.ReadFrame) is null or WebSocketException);
            await guest.Connect();
            Assert.True((await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);
        }
    }

    /// <summary>
    /// Sends 3000 requests at once from one player. Some must be refused with 429, while another
    /// player is served over HTTP and the flooder himself still over his socket.
    /// </summary>
    [Fact]
    public async Task AFloodIsHeldBackAndOthersDontNotice()
    {
        await using var test = await TestServer.Start();
        var (flooder, other) = (await test.Welcome(), await test.Welcome());
        // What costs the server next to nothing, so that he is quick enough for its patience on a slow machine too.
        var answers = await Task.WhenAll(Enumerable.Range(0, 3000).Select(async _ =>
        {
            using var answer = await flooder.Send(HttpMethod.Post, $"{Routes.Rpc}?id=nothing", "{}");
            return answer.StatusCode;
        }));

        Assert.Contains(HttpStatusCode.TooManyRequests, answers);
        Assert.True((await other.Call(RemoteCalls.GetOrbState, new RequestDTO())).Successful);
        Assert.True((await flooder.Ask(RemoteCalls.GetOrbState, new RequestDTO())).Successful);
    }

    /// <summary>
    /// Fills the server with connections that say nothing, until it hangs up on one of them, and
    /// then checks that places become free again when they close.
    /// </summary>
    [Fact]
    public async Task OneAddressDoesntTakeAllPlaces()
    {
        await using var test = await TestServer.Start();
        var lines = new List<TcpClient>();
        // The loop runs while there are 1000 or fewer, so it opens 1001 connections.
        while (lines.Count <= 1000)
        {
            lines.Add(new TcpClient());
            await lines[^1].ConnectAsync(IPAddress.Loopback, test.Server.Port);
        }
        // Once the server hangs up on one of them, it has counted them all.
        await await Task.WhenAny(lines.Select(static line => line.GetStream().ReadAsync(new byte[1]).AsTask()));
        // The limit counts for the address, so a stranger with a good key finds no place either.
        await Assert.ThrowsAsync<HttpRequestException>(test.Stranger().SignIn);
        lines.ForEach(line => line.Dispose());
        // The server notices closed connections a little later, so new strangers try until one
        // gets in.
        for (var isServed = false; !isServed;) isServed = await Record.ExceptionAsync(test.Stranger().SignIn) is null;
    }

    /// <summary>A thousand at once, and two hundred a second from then on. His first levels cost nothing, and each answer is kept for a month.</summary>
    [Fact]
    public async Task WhoeverFloodsHisSocketIsHeardNoFasterThanOthersAndDoesntFillTheDisk()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
        // Real time is measured here, as the holding back happens in real time and not by the
        // test's clock.
        var start = TimeProvider.System.GetTimestamp();
        // Each start has an operation id of its own, so none counts as a repetition. After the
        // first thousand 450 remain, which at 200 a second take about 2.25 seconds; the check
        // below asks for just one, to leave room.
        for (var i = 0; i < 1450; i++) Assert.True((await guest.Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", 0) { OperationId = $"{i}" })).Successful);
        Assert.True(TimeProvider.System.GetElapsedTime(start) > TimeSpan.FromSeconds(1));
        // Number 1000 is among the last 450 of the 1450 orders, so its answer must still be there.
        Assert.True((await guest.Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", 0) { OperationId = "1000" })).Repeated);
        using var players = Database.OpenForReading(Path.Combine(test.Folder, "players.db"));
        // Of 1450 answers about a thousand remain: the oldest give way long before their month is
        // over. The margin up to 1100 allows for clearing that doesn't happen at each order.
        Assert.InRange(players.Number("select count(*) from operation"), 1000, 1100);
    }

    /// <summary>
    /// Two things guard against paying twice: the operation id, which brings back the stored
    /// answer, and the battle id, which counts as finished once even when the operation ids differ.
    /// </summary>
    [Fact]
    public async Task ARepeatedOperationIsAnsweredAsBeforeAndPaysNothingTwice()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        await guest.Ask(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
        var start = new LevelStartRequest("Campaign1", 0) { OperationId = "once" };
        var battle = (await guest.Ask(RemoteCalls.SetLevelStarted, start)).Payload!.BattleId;
        // The first start came over the socket and this one over HTTP, so the memory of operations
        // is shared by both.
        Assert.True(await guest.Call(RemoteCalls.SetLevelStarted, start) is { Repeated: true, Payload.BattleId: var same } && same == battle);

        // Only orders are kept for that: to say twice who is in a team does no harm, and would fill the disk.
        var team = new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]) { OperationId = "team" };
        foreach (var _ in (int[])[1, 2]) Assert.True(await guest.Ask(RemoteCalls.SetCharacters, team) is { Successful: true, Repeated: false });

        // Five at a time over HTTP, each under an operation id of its own: the battle is still one.
        var finishes = await Task.WhenAll(Enumerable.Range(0, 5).Select(i =>
            guest.Call(RemoteCalls.SetLevelFinished, new LevelFinishRequest("Campaign1", 0, 3, 60, battle) { OperationId = $"{i}" })));
        var coins = finishes[0].Payload!.FinalWallet![BankItemId.Coin];
        // The five may be served in any order, yet each must report the same final wallet. A
        // second payment would show as a higher sum in one of them.
        Assert.All(finishes, finish => Assert.Equal(coins, finish.Payload!.FinalWallet![BankItemId.Coin]));

        await test.Restart();
        using var later = new Guest(test.Server.Port, test.Server.Key);
        later.Use(guest.Token);
        // No operation id this time, and a new process: what stops the second payment must have
        // been saved with the battle.
        var again = await later.Call(RemoteCalls.SetLevelFinished, new LevelFinishRequest("Campaign1", 0, 3, 60, battle));
        Assert.Equal(coins, again.Payload!.FinalWallet![BankItemId.Coin]);
        // Reads the stored wallet as well, since the replies alone could agree with each other and
        // still differ from what was saved.
        var wallet = await later.Call(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""));
        Assert.Equal(coins, wallet.Payload!.Value!["Value"]!["Wallet"]![BankItemId.Coin]);
    }

    /// <summary>
    /// The operator steers the server through status.json. It is rewritten here while the server
    /// runs, and each change must count from the next request on.
    /// </summary>
    [Fact]
    public async Task PausesAndNewBuildsAreToldAsTheGameUnderstandsThem()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();

        var status = Path.Combine(test.Folder, "status.json");
        // The end lies far in the future, so maintenance is going on; further down an end in the
        // past means that it is over.
        await File.WriteAllTextAsync(status, """{"MaintenanceEndTS": 5000000000}""");
        foreach (var refused in (ServerResponse<ProfileSnapshot>[])[await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null)), await guest.Ask(RemoteCalls.GetProfile, new ProfileRequest(null))])
            Assert.Equal((409, ErrorKeys.GameEntryRestartRequired), (refused.Error!.StatusCode, refused.Error.RichMessage!.Key));
        // The status route still answers during maintenance, for it is how a game learns of it.
        using var resolved = await guest.Send(HttpMethod.Post, Routes.Status, "{}");
        Assert.Equal(GameStatusResolution.Maintenance, Serialization.Deserialize<GameStatusResolution>(await resolved.Content.ReadAsStringAsync())!.Status);

        await File.WriteAllTextAsync(status, """{"MaintenanceEndTS": 1700000000}""");
        Assert.True((await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);

        await File.WriteAllTextAsync(status, """{"LatestBuild": 3, "RequiredBuild": 2}""");
        var outdated = (await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null))).Error!;
        Assert.Equal((426, ErrorKeys.GameUpdateRequired), (outdated.StatusCode, outdated.RichMessage!.Key));
        // The version offered is the latest build, 3, not the required 2. It is mandatory because
        // this guest's build is below the required one.
        Assert.True(Serialization.Deserialize<UpdateReleaseData>(outdated.ServerErrorMessage!) is { Version: 3, IsMandatory: true });

        // A slip of the pen changes nothing, and without the file everybody may play.
        await File.WriteAllTextAsync(status, "{");
        // The unreadable file leaves the last good one in force, so the guest is still refused as
        // outdated.
        Assert.False((await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);
        File.Delete(status);
        Assert.True((await guest.Call(RemoteCalls.GetProfile, new ProfileRequest(null))).Successful);
    }

    private static async Task<HttpStatusCode> Status(Guest guest, string path, string body, params (string, string)[] headers)
    {
        using var response = await guest.Send(HttpMethod.Post, path, body, headers);
        return response.StatusCode;
    }
}
