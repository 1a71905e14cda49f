using Cowbell.Rules.Codecs;
using Cowbell.Rules.Json;
using Cowbell.Server.Storage;
using Cowbell.Server.Web;
using Newtonsoft.Json;

namespace Cowbell.Server.Calls;

/// <summary>One call: it reads its request, has its rule answer, and writes the reply.</summary>
internal abstract class Call(RemoteCall call)
{
    /// <summary>Strangers write requests: nothing deep, nothing that names types.</summary>
    private static readonly JsonSerializer _reader = JsonSerializer.Create(new JsonSerializerSettings(Serialization.Settings)
    {
        MaxDepth = 16,
        TypeNameHandling = TypeNameHandling.None,
        MetadataPropertyHandling = MetadataPropertyHandling.Ignore,
        CheckAdditionalContent = true,
    });

    public string Name => call.Name;

    /// <summary>Answers a player.</summary>
    public abstract ValueTask<string> Answer(Vault vault, string userId, string body);

    /// <summary>Reads what a stranger wrote.</summary>
    public static T Parse<T>(string? text) where T : class
    {
        try
        {
            using var json = new JsonTextReader(new StringReader(text ?? ""));
            return _reader.Deserialize<T>(json) ?? throw Refusal.Field("request", "a record", null);
        }
        catch (Exception error) when (error is JsonException or FormatException or OverflowException)
        {
            throw Refusal.Field("request", "a readable record", error.GetType().Name);
        }
    }

    /// <summary>The text of an answer, in this call's own form.</summary>
    public string Write<T>(ServerResponse<T> response)
    {
        var text = Text(response);
        return call.IsCompressed ? GZip.Zip(text) : text;
    }

    /// <summary>A record as JSON.</summary>
    public static string Text(object record)
    {
        using var text = new StringWriter(System.Globalization.CultureInfo.InvariantCulture);
        Serialization.Serializer.Serialize(text, record);
        return text.ToString();
    }

    protected T Read<T>(string body) where T : class => Parse<T>(Unpack(body));

    protected string Succeed<T>(T payload) => Write(new ServerResponse<T> { Successful = true, Payload = payload });

    protected static Player Find(Company company, string userId, Draft? draft = null) => company.Enter(userId, draft) ?? throw new Refusal(CallDesk.AccountNotFound);

    private string Unpack(string body)
    {
        if (!call.IsCompressed) return body;
        try
        {
            return GZip.Unzip(body, Reception.LongestRequest);
        }
        catch (CompressionException)
        {
            throw Refusal.Field("request", "a packed record", null);
        }
    }
}

/// <summary>Only looks: many run at once, and nothing that the rule changes is kept.</summary>
internal sealed class ReadingCall<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<Player, TRequest, IOtherPlayers, TReply> rule) : Call(call) where TRequest : class
{
    public override ValueTask<string> Answer(Vault vault, string userId, string body)
    {
        var request = Read<TRequest>(body);
        return new(vault.Read(store =>
        {
            var company = new Company(store);
            var player = Find(company, userId);
            using var _ = player.Account.Enter();
            var changes = player.Ledger.Entries.Count;
            var reply = Succeed(rule(player, request, company));
            return player.Ledger.Entries.Count == changes ? reply : throw new InvalidOperationException("It was added with `calls.Read`, and changes amounts: that takes `calls.Change`.");
        }));
    }
}

/// <summary>Looks at nothing but the player's amounts, not even at the request. Games do that all the time.</summary>
internal sealed class WalletCall<TRequest, TReply>(RemoteCall<TRequest, TReply> call, Func<IEnumerable<KeyValuePair<string, long>>, TReply> rule) : Call(call) where TRequest : class
{
    public override ValueTask<string> Answer(Vault vault, string userId, string body)
    {
        var amounts = vault.Read(store => store.Wallet(userId));
        if (amounts.Count == 0) throw new Refusal(CallDesk.AccountNotFound);
        return new(Succeed(rule(amounts)));
    }
}

/// <summary>Changes the player, and whom else the rule finds, in his turn. A repeated operation gets its first answer and changes nothing.</summary>
/// <param name="check">Beforehand, and beside all others: what takes its time mustn't hold up the line.</param>
internal sealed class ChangingCall<TRequest, TReply>(
    RemoteCall<TRequest, TReply> call, Func<Player, TRequest, IOtherPlayers, TReply> rule, Func<Player, TRequest, TRequest>? check = null) : Call(call) where TRequest : class
{
    private const int LongestOperation = 100;

    public override async ValueTask<string> Answer(Vault vault, string userId, string body)
    {
        var request = Read<TRequest>(body);
        var operation = call.Operation(request);
        if (operation?.Length > LongestOperation) throw Refusal.Field("OperationId", $"at most {LongestOperation} characters", operation);
        if (check is not null) request = vault.Read(store => Check(new Company(store), userId, request));
        var draft = vault.Read(store => store.Prepare(userId));
        return await vault.Write(store =>
        {
            if (operation is not null && store.FindReply(userId, Name, operation) is { } first) return Repeat(first);
            var company = new Company(store);
            var player = Find(company, userId, draft);
            string reply;
            using (player.Account.Enter())
            {
                reply = Succeed(Complete(rule(player, request, company), player.Ledger));
                if (request is RequestDTO order) player.Ledger.Expect(order.Price);
                Achievements.Follow(player);
                Inbox.GoOnWithTale(player, company);
            }
            company.Save(Name);
            if (operation is not null) store.KeepReply(userId, Name, operation, reply);
            return reply;
        });
    }

    /// <summary>What an order has changed of the player's amounts comes with its reply; no rule has to think of it.</summary>
    private TReply Complete(TReply reply, Ledger ledger) =>
        call.IsOrder && reply is WalletResponse { FinalWallet: null } silent ? (TReply)(object)(silent with { FinalWallet = ledger.FinalWallet }) : reply;

    private TRequest Check(Company company, string userId, TRequest request)
    {
        var player = Find(company, userId);
        using (player.Account.Enter()) return check!(player, request);
    }

    private string Repeat(string reply) => Write(Serialization.Deserialize<ServerResponse<TReply>>(reply)! with { Repeated = true });
}
