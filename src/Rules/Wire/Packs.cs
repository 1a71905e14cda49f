using System.Security.Cryptography;

namespace Cowbell.Rules.Wire;

/// <summary>Asks what belongs to a label: content that an installed game may lack.</summary>
public sealed record ContentPackRequest(string? Label) : RequestDTO;

public sealed record ContentPackResponse
{
    public List<ContentFile> Files { get; init; } = [];
}

/// <param name="Hash">By which a damaged or older one is known, in hexadecimal digits.</param>
public sealed record ContentFile(string Name, long Size, string Hash)
{
    /// <summary>A file as it is in a folder now.</summary>
    public static ContentFile Of(string folder, string name)
    {
        using var stream = File.OpenRead(Path.Combine(folder, name));
        return new ContentFile(name, stream.Length, Convert.ToHexString(SHA256.HashData(stream)));
    }
}

/// <summary>Asks for a part of one of its files.</summary>
public sealed record ContentPartRequest(string? Label, string? File, long Start) : RequestDTO;

public sealed record ContentPartResponse
{
    public byte[] Bytes { get; init; } = [];
}
