namespace Cowbell;

/// <summary>One piece of content as the catalogue lists it.</summary>
/// <param name="InternalId">Its file, below the content folder.</param>
/// <param name="ProviderId">Who brings it.</param>
/// <param name="Size">In bytes.</param>
public sealed record ContentLocation(string InternalId, string ProviderId, Type ResourceType, long Size);
