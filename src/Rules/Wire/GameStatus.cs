using Cowbell.Rules.Content;
using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

public enum GameEnvironment { All = 0, Production = 1, Staging = 2 }

/// <summary>Asks whether the game may be played now, and where.</summary>
[Kept("Sent as agreed, though our server doesn't ask for it.", nameof(Build), nameof(DeviceId), nameof(Locale), nameof(Store))]
public sealed record GameStatusRequest
{
    public int Build { get; init; }
    public StoreType Store { get; init; }
    public string? DeviceId { get; init; }
    public string? Locale { get; init; }
    public GameEnvironment Environment { get; init; }

    /// <summary>The <see cref="Fingerprint.OfRules"/> of the game.</summary>
    public string? Rules { get; init; }
}

/// <summary>Whether the game may be played now, and where.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Message))]
public sealed record GameStatusResolution
{
    public const string Normal = "Normal";
    public const string Review = "Review";
    public const string Maintenance = "Maintenance";

    public string? Status { get; init; }
    public GameEnvironment Environment { get; init; }
    public GameStatusConnectionData? Connection { get; init; }

    /// <summary>Another one when anything is defined otherwise; 0 as long as the server doesn't know it.</summary>
    public long Revision { get; init; }

    /// <summary>The <see cref="Fingerprint.OfRules"/> of the server. Those who play by others would quarrel over every battle.</summary>
    public string? Rules { get; init; }

    public string? Message { get; init; }
    public long EstimatedEndTime { get; init; }
    public int LatestVersion { get; init; }

    /// <summary>Whether the server has other definitions by now.</summary>
    public bool IsRevised(GameStatusResolution later) => Revision != 0 && later.Revision != 0 && later.Revision != Revision;

    [JsonIgnore] public bool HasOtherRules => Rules is not null && Rules != Fingerprint.OfRules;

    [JsonIgnore] public bool CanConnect => Status is Normal or Review && Connection is not null && !HasOtherRules;

    /// <summary>Whether both lead to the same place.</summary>
    public bool Matches(GameStatusResolution? other) => other is not null
        && CanConnect == other.CanConnect && Environment == other.Environment && Connection == other.Connection;
}

/// <summary>A game server. Its key stays out of every text made of this record.</summary>
public sealed record GameStatusConnectionData
{
    public string Scheme { get; init; } = "";
    public string Host { get; init; } = "";
    public int Port { get; init; }
    public string ServerKey { get; init; } = "";

    /// <summary>The part of the server's accounts that this game belongs to.</summary>
    public string Realm { get; init; } = "";

    [JsonIgnore] public Uri ApiEndpoint => new UriBuilder(Scheme, Host, Port).Uri;

    public override string ToString() => $"{Scheme}://{Host}:{Port}/ ({Realm})";
}
