using System.Collections.Concurrent;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Core;

/// <summary>How each kind of status is shown: its texts and its icon.</summary>
public static class StatusCollection
{
    private static readonly Dictionary<StatusType, StatusMetadata> _metadata = Enum.GetValues<StatusType>().ToDictionary(type => type, type => new StatusMetadata { Type = type });

    // Found once: fights ask for them all the time.
    private static readonly ConcurrentDictionary<StatusType, ArtName> _icons = new();

    /// <summary>Null for a kind that is newer than the game.</summary>
    public static StatusMetadata? GetMetadata(StatusType type) => _metadata.GetValueOrDefault(type);

    /// <summary>Those without a drawing share one.</summary>
    public static ArtName GetIcon(StatusType type) => _icons.GetOrAdd(type, static type => AssetCollection.Or($"icons/statuses/{type}", "icons/statuses/Default"));
}
