using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Wire;

/// <summary>Asks for a stored record, unless the asker's version is the newest.</summary>
public sealed record GetStorageRequest(ulong Version, string? Key) : RequestDTO;

/// <summary>Sends a whole record.</summary>
[Kept("Spoken to servers that take a player's word for what he has; ours never does.")]
public sealed record SetStorageRequest<T>(T Value, ulong Version, string? Key) : RequestDTO;

/// <summary>The record's members stand under a second "Value" inside this one; nothing in it means "keep yours".</summary>
public sealed record StorageObjectResponse
{
    public JObject? Value { get; init; }
}
