using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.Core;

/// <summary>How each kind of status is shown: its texts and its icon.</summary>
public static class StatusCollection
{
    private static readonly ArtName _default = new("icons/statuses/Default");
    private static readonly Dictionary<StatusType, StatusMetadata> _metadata = Enum.GetValues<StatusType>().ToDictionary(type => type, type => new StatusMetadata { Type = type });
    private static readonly Lazy<Dictionary<StatusType, ArtName>> _icons = new(() => _metadata.Keys.ToDictionary(type => type, FindIcon));

    /// <summary>Null for a kind that is newer than the game.</summary>
    public static StatusMetadata? GetMetadata(StatusType type) => _metadata.GetValueOrDefault(type);

    public static ArtName GetIcon(StatusType type) => _icons.Value.GetValueOrDefault(type, _default);

    private static ArtName FindIcon(StatusType type) => PictureIndex.Default.Has($"icons/statuses/{type}") ? new ArtName($"icons/statuses/{type}") : _default;
}
