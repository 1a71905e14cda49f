/*
 * Carries the JSON bodies for opening and renewing a session and for reading the signed-in
 * account. DeviceLoginRequest and RefreshTokenRequest derive from RequestDTO, whose constructor
 * copies device, build, store and test group from the current RequestStamp if there is one; the
 * mail, Gmail and Apple requests don't, so they send only what they declare. A record prints its
 * public properties in ToString, so the types with a token or DeviceUniqueId override it to give
 * the bare type name. A new type that holds a secret needs the same override.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Wire;

/// <summary>Signs in with the secret that this installation drew for itself. Not <see cref="RequestDTO.DeviceId"/>, which everybody may see.</summary>
public sealed record DeviceLoginRequest(string? DeviceUniqueId) : RequestDTO
{
    public override string ToString() => nameof(DeviceLoginRequest);
}

[Kept("Sent as agreed, though our server doesn't ask for it.", nameof(IsLogin))]
public sealed record RefreshTokenRequest(bool IsLogin) : RequestDTO;

/// <summary>A session, and news of a newer game.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(ExpiresIn), nameof(IsNewUser))]
public sealed record TokenResponse
{
    public string? Token { get; init; }
    /// <summary>
    /// Null when the answer brings no news of a newer game, so check it before reading Version or
    /// IsMandatory.
    /// </summary>
    public UpdateReleaseData? Update { get; init; }

    /// <summary>Seconds.</summary>
    public long ExpiresIn { get; init; }

    public bool IsNewUser { get; init; }

    public override string ToString() => nameof(TokenResponse);
}

[Kept("Told as agreed, though no page asks for it.", nameof(Store))]
public sealed record UpdateReleaseData
{
    public int Version { get; init; }
    public StoreType Store { get; init; }
    public string? Changelog { get; init; }
    public bool IsMandatory { get; init; }
}

/// <summary>The signed-in account, as `GET` <see cref="Routes.Account"/> answers it.</summary>
public sealed record AccountResponse
{
    /// <summary>
    /// Members absent from the JSON keep these defaults, so a sparse answer gives empty text
    /// instead of null. Metadata is text within the JSON and has to be parsed a second time; its
    /// default "{}" then yields a UserMetadata with its own defaults.
    /// </summary>
    public string UserId { get; init; } = "";
    public string Username { get; init; } = "";
    public string DisplayName { get; init; } = "";

    /// <summary>A <see cref="UserMetadata"/> as JSON text.</summary>
    public string Metadata { get; init; } = "{}";
}

[Kept("Told as agreed, though no page asks for it.", nameof(RegisterVersion), nameof(Store), nameof(Version))]
public sealed record UserMetadata
{
    /// <summary>
    /// Plain text here, while UpdateReleaseData.Store is a StoreType: the two can't be compared
    /// without converting one.
    /// </summary>
    public string? Store { get; init; }
    public int Version { get; init; }
    public int RegisterVersion { get; init; }
    public ABTestGroup ABTestGroup { get; init; }
    /// <summary>
    /// Metadata without an avatar leaves this empty one in place, but an explicit null in the JSON
    /// would replace it.
    /// </summary>
    public UserAvatarData Avatar { get; init; } = new();
}

[Kept("Spoken to servers that send mail; ours knows devices.")]
public sealed record LoginWithEmailRequest
{
    public string? Email { get; init; }
    public string? DeviceUniqueId { get; init; }
    public bool LinkMode { get; init; }
    /// <summary>
    /// Stays on this side: JsonIgnore keeps it out of the body that is sent.
    /// </summary>
    [JsonIgnore] public string? DisplayName { get; init; }

    public override string ToString() => nameof(LoginWithEmailRequest);
}

[Kept("Spoken by servers that send mail; ours knows devices.")]
public sealed record LoginWithEmailResponse
{
    public bool IsNewUser { get; init; }
    public long TokenExpireTs { get; init; }
}

[Kept("Spoken to servers that send mail; ours knows devices.")]
public sealed record VerifyEmailTokenRequest
{
    public string? Token { get; init; }
    public string? Username { get; init; }
    public string? Email { get; init; }
    public string? DeviceUniqueId { get; init; }
    public bool LinkMode { get; init; }

    public override string ToString() => nameof(VerifyEmailTokenRequest);
}

[Kept("Spoken to servers that know such accounts; ours knows devices.")]
public sealed record LoginWithGmailRequest(string? Token, string? Gmail, bool LinkMode)
{
    public string? DeviceUniqueId { get; init; }

    public override string ToString() => nameof(LoginWithGmailRequest);
}

[Kept("Spoken to servers that know such accounts; ours knows devices.")]
public sealed record LoginWithAppleRequest(string? Token, string? Email, bool LinkMode)
{
    public string? DeviceUniqueId { get; init; }

    public override string ToString() => nameof(LoginWithAppleRequest);
}
