using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>Where a build is sold.</summary>
public enum StoreType { General = -1, GooglePlay = 1, AppleAppStore = 2, CafeBazaar = 10, Myket = 11, Web = 12 }

/// <summary>Who asks. The game enters its own (see <see cref="Current"/>), and every request made meanwhile carries it.</summary>
public sealed record RequestStamp(string DeviceId, int Build, StoreType Store, ABTestGroup Group);

/// <summary>What every call to the server carries.</summary>
[Kept("Sent as agreed, though our server doesn't ask for it.", nameof(Group))]
public record RequestDTO
{
    public RequestDTO()
    {
        if (Current.Find<RequestStamp>() is not { } stamp) return;
        DeviceId = stamp.DeviceId;
        Build = stamp.Build;
        Store = stamp.Store;
        Group = stamp.Group;
    }

    /// <summary>Stays the same when a call is repeated: the server then answers as before and does nothing twice.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public string? OperationId { get; set; }

    /// <summary>What the player was shown that it costs. He pays that, or nothing.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public IReadOnlyList<BankItem>? Price { get; set; }

    public string? DeviceId { get; set; }
    public int Build { get; set; }
    public StoreType Store { get; set; }
    public ABTestGroup Group { get; set; }

    /// <summary>Names the operation after its battle, or anew; a name once given stays.</summary>
    public void EnsureOperationId(string? battleId = null) => OperationId ??=
        (Guid.TryParse(battleId, out var id) && id != Guid.Empty ? id : Guid.NewGuid()).ToString("D");
}
