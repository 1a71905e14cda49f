using Cowbell.Rules.Codecs;
using Cowbell.Rules.Json;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;
using Newtonsoft.Json;

namespace Cowbell.Server.Calls;

/// <summary>One call: how its request is read, and the rule that answers it.</summary>
public abstract class Call
{
    /// <summary>A few bytes can unpack to millions. The requests that come packed are short.</summary>
    private const int LongestCompressed = 2000;

    /// <summary>Strangers write requests: nothing deep, nothing that names types.</summary>
    private static readonly JsonSerializerSettings requestSettings = new(Serialization.Settings)
    {
        MaxDepth = 16,
        TypeNameHandling = TypeNameHandling.None,
        MetadataPropertyHandling = MetadataPropertyHandling.Ignore,
    };

    public required string Name { get; init; }

    /// <summary>Whether it changes the player, and so has to wait for its turn.</summary>
    public bool Changes { get; init; }

    /// <summary>Whether request and reply travel compressed.</summary>
    public bool IsCompressed { get; init; }

    /// <summary>Reads and answers: what comes back takes a player and gives the reply's text.</summary>
    public abstract ReadyCall Read(string body);

    /// <summary>The text of an answer, in this call's own form.</summary>
    public string Write<T>(ServerResponse<T> response)
    {
        var text = JsonConvert.SerializeObject(response, Serialization.Settings);
        return IsCompressed ? GZip.Zip(text) : text;
    }

    /// <summary>Reads what a stranger wrote.</summary>
    public static T Parse<T>(string? text) where T : class
    {
        try
        {
            return JsonConvert.DeserializeObject<T>(text ?? "", requestSettings) ?? throw Refusal.Field("request", "a record", null);
        }
        catch (Exception error) when (error is JsonException or FormatException or OverflowException)
        {
            throw Refusal.Field("request", "a readable record", error.GetType().Name);
        }
    }

    protected string Unpack(string body)
    {
        if (!IsCompressed) return body;
        if (body.Length > LongestCompressed) throw Refusal.Field("request", $"at most {LongestCompressed} characters", body.Length);
        try
        {
            return GZip.Unzip(body);
        }
        catch (CompressionException)
        {
            throw Refusal.Field("request", "a packed record", null);
        }
    }
}

/// <summary>A call with its request, ready for the player's turn.</summary>
/// <param name="Operation">Names what must happen only once; null where repeating does no harm.</param>
public sealed record ReadyCall(Call Call, string? Operation, Func<Player, IOtherPlayers, string> Answer);

internal sealed class Call<TRequest, TReply>(Func<Player, TRequest, IOtherPlayers, TReply> rule) : Call where TRequest : class
{
    public Func<TRequest, string?>? OperationOf { get; init; }

    public override ReadyCall Read(string body)
    {
        var request = Parse<TRequest>(Unpack(body));
        var operation = !Changes ? null : OperationOf is null ? (request as RequestDTO)?.OperationId : OperationOf(request);
        return new ReadyCall(this, operation, (player, others) => Write(new ServerResponse<TReply> { Successful = true, Payload = rule(player, request, others) }));
    }
}
