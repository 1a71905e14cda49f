using System.Net;
using System.Net.WebSockets;
using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Server;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a <see cref="StormTrial"/> found.</summary>
/// <param name="Sent">Hostile requests.</param>
/// <param name="Refused">Those that the server refused.</param>
/// <param name="Failures">Those on which it failed itself.</param>
/// <param name="Changed">Players who did nothing, and were changed.</param>
/// <param name="MemoryBefore">In bytes, when half was sent.</param>
/// <param name="MemoryAfter">In bytes, at the end.</param>
public sealed record StormResult(int Sent, int Refused, int Failures, int Changed, long MemoryBefore, long MemoryAfter);

/// <summary>Attacks a server with spoiled requests, over HTTP and over the socket, from many accounts and from none.</summary>
public sealed class StormTrial(string folder)
{
    private const int Attackers = 48;
    private const int Victims = 6;

    private readonly string _server = Path.Combine(folder, "server");
    private int _sent;
    private int _refused;
    private int _failures;

    public async Task<StormResult> Run(int requests)
    {
        using var process = await ServerProcess.Start(_server);
        var key = ServerFolder.ReadKey(_server);
        var (victims, secrets) = await WelcomeVictims(process.Port, key);
        var before = Books();

        var attacks = Enumerable.Range(0, Attackers).Select(i => Task.Run(() => Attack(new Guest(process.Port, key), new Mischief(i, secrets), requests / Attackers, i % 2 == 0))).ToList();
        while (_sent < requests / 2 && !attacks.Exists(attack => attack.IsFaulted)) await Task.Delay(TimeSpan.FromMilliseconds(20), TimeProvider.System);
        var memory = process.Memory;
        await Task.WhenAll(attacks);

        if (process.HasExited) throw new InvalidOperationException("The server is gone.");
        var after = Books();
        // Packed answers hide their error; the log doesn't.
        var log = Path.Combine(_server, "server.log");
        _failures = Math.Max(_failures, File.Exists(log) ? File.ReadLines(log).Count(line => char.IsAsciiDigit(line.FirstOrDefault())) : 0);
        return new StormResult(_sent, _refused, _failures, victims.Count(id => before[id] != after[id]), memory, process.Memory);
    }

    /// <summary>Players with a battle in progress. What names them and their battles is given to the attackers.</summary>
    private static async Task<(List<string> Ids, List<string> Names)> WelcomeVictims(int port, string key)
    {
        var ids = new List<string>();
        var names = new List<string>();
        for (var i = 0; i < Victims; i++)
        {
            using var guest = new Guest(port, key);
            await guest.SignIn();
            await guest.Call(RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Dog" }]));
            var battle = await guest.Call(RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", 0));
            ids.Add(guest.UserId);
            names.AddRange([guest.UserId, battle.Payload!.BattleId!]);
        }
        return (ids, names);
    }

    /// <summary>Everything that the server keeps of each player, as one text.</summary>
    private Dictionary<string, string> Books()
    {
        using var books = Database.OpenForReading(Path.Combine(_server, "players.db"));
        return books.All("""
            select printf('%x', id), record || coalesce((select group_concat(item || amount) from wallet where player = id), '')
                || (select count(*) from ledger where player = id) || (select count(*) from notification where player = id) from player
            """, row => (row.GetString(0), row.GetString(1))).ToDictionary();
    }

    private async Task Attack(Guest guest, Mischief mischief, int requests, bool overSocket)
    {
        using (guest)
        {
            await guest.SignIn();
            for (var i = 0; i < requests; i++, Interlocked.Increment(ref _sent))
                if (overSocket) await Frame(guest, mischief);
                else await Request(guest, mischief);
        }
    }

    private async Task Request(Guest guest, Mischief mischief)
    {
        var (call, body) = mischief.Next();
        var path = mischief.Happens(20) ? mischief.Cut(Routes.Rpc) : $"{Routes.Rpc}?id={Uri.EscapeDataString(call)}";
        if (mischief.Happens(200)) body = new string('[', 2_000_000);
        (string, string)[] headers = mischief.Happens(10) ? [("Origin", "https://example.org")] : [];
        if (mischief.Happens(15)) path = new[] { Routes.DeviceLogin, Routes.Status, Routes.DeleteNotifications, Routes.Notifications, Routes.Socket, Routes.Account }[body.Length % 6];
        var method = mischief.Happens(15) ? HttpMethod.Get : HttpMethod.Post;
        using var stranger = mischief.Happens(10) ? new Guest(guest.Address.Port, mischief.Happens(2) ? "no key" : "") : null;
        stranger?.Use(mischief.Happens(2) ? Convert.ToBase64String(Encoding.Latin1.GetBytes(body[..Math.Min(50, body.Length)])) : guest.Token[..^3] + "abc");
        try
        {
            using var response = await (stranger ?? guest).Send(method, Uri.IsWellFormedUriString(path, UriKind.Relative) ? path : Uri.EscapeDataString(path), body, headers);
            Count(response.StatusCode);
        }
        catch (HttpRequestException)
        {
            // Too long a request is cut off while it is still being sent.
            Interlocked.Increment(ref _refused);
        }
    }

    private async Task Frame(Guest guest, Mischief mischief)
    {
        if (!guest.IsConnected) await guest.Connect();
        var (call, body) = mischief.Next();
        var frame = mischief.Happens(10) ? mischief.Noise() : Encoding.UTF8.GetBytes(Serialization.Serialize(new SocketCall(mischief.Happens(9) ? -1 : 1, call, body)));
        try
        {
            await guest.SendFrame(frame, mischief.Happens(100) ? WebSocketMessageType.Binary : WebSocketMessageType.Text);
            string? answer;
            do answer = await guest.ReadFrame();
            while (answer?.Contains("\"Event\"", StringComparison.Ordinal) == true);
            Count(answer is null ? HttpStatusCode.BadRequest
                : answer.Contains("\\\"statusCode\\\":500", StringComparison.Ordinal) ? HttpStatusCode.InternalServerError
                : answer.Contains("\\\"Successful\\\":true", StringComparison.Ordinal) ? HttpStatusCode.OK : HttpStatusCode.BadRequest);
        }
        catch (Exception error) when (error is WebSocketException or IOException)
        {
            Interlocked.Increment(ref _refused);
        }
    }

    private void Count(HttpStatusCode status)
    {
        if (status >= HttpStatusCode.InternalServerError) Interlocked.Increment(ref _failures);
        else if (status >= HttpStatusCode.BadRequest) Interlocked.Increment(ref _refused);
    }
}
