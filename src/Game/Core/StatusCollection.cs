using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Core;

/// <summary>How each kind of status is shown: its texts and its icon.</summary>
public static class StatusCollection
{
    private static readonly Dictionary<StatusType, StatusMetadata> _metadata = Enum.GetValues<StatusType>().ToDictionary(type => type, type => new StatusMetadata { Type = type });
    private static readonly Lazy<Dictionary<StatusType, ArtName>> _icons = new(() => _metadata.Keys.ToDictionary(type => type, AssetCollection.GetStatusArt));

    /// <summary>Null for a kind that is newer than the game.</summary>
    public static StatusMetadata? GetMetadata(StatusType type) => _metadata.GetValueOrDefault(type);

    /// <summary>Found once: fights ask for it all the time.</summary>
    public static ArtName GetIcon(StatusType type) => _icons.Value.TryGetValue(type, out var icon) ? icon : AssetCollection.GetStatusArt(type);
}
