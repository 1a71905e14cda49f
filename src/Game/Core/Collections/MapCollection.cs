namespace Cowbell.Game.Core;

/// <summary>A stretch of a map with its levels, both ends counted.</summary>
public sealed record MapZoneData
{
    public string ZoneId { get; init; } = "";
    public int First { get; init; }
    public int Last { get; init; }

    /// <summary>Shown, not yet to be played.</summary>
    public bool IsPreview { get; init; }

    public string ZoneTitle => DynamicTexts.Instance.GetText($"{ZoneId}_Name", ZoneId);

    public string ZoneDescription => DynamicTexts.Instance.GetText($"{ZoneId}_Desc", ZoneId);

    public bool Holds(int level) => First <= level && level <= Last;
}

/// <summary>One map of the campaign; its zones lie one after the other.</summary>
public sealed record MapData
{
    public string MapId { get; init; } = "";

    /// <summary>The drawing.</summary>
    public string Art { get; init; } = "";

    public List<MapZoneData> ZoneData { get; init; } = [];

    public bool IsPreview { get; init; }

    public string MapTitle => DynamicTexts.Instance.GetText($"{MapId}_Name", MapId);

    public (int First, int Last) LevelBounds => ZoneData.Count == 0 ? (0, 0) : (ZoneData[0].First, ZoneData[^1].Last);

    /// <summary>The zone of a level, and its place. What lies before the map is in its first zone, all else that has none in the last.</summary>
    /// <param name="excludePreviewZone">Stops before a zone that can't be played yet.</param>
    public (MapZoneData? Zone, int Index) GetZoneData(int level, bool excludePreviewZone)
    {
        if (ZoneData.Count == 0) return (null, -1);
        var index = level < ZoneData[0].First ? 0 : ZoneData.FindIndex(zone => zone.Holds(level));
        if (index < 0) index = ZoneData.Count - 1;
        else if (index > 0 && excludePreviewZone && ZoneData[index].IsPreview) index--;
        return (ZoneData[index], index);
    }

    public MapZoneData? GetZoneByIndex(int zoneIndex) => zoneIndex >= 0 && zoneIndex < ZoneData.Count ? ZoneData[zoneIndex] : null;
}

/// <summary>A small picture that stands in a map's land.</summary>
/// <param name="X">Where the middle of its foot is, in the map's drawing.</param>
public sealed record Landmark(string Art, float X, float Y, float Size);

/// <summary>The maps of the campaign, in the order in which one travels.</summary>
public sealed class MapCollection
{
    public static MapCollection Instance => Current.Get<MapCollection>();

    public List<MapData> MapData { get; init; } = [];

    /// <summary>The map of a level, the last one where none has it.</summary>
    public (MapData? Map, int Index) GetMapData(int level)
    {
        if (MapData.Count == 0) return (null, -1);
        var index = MapData.FindIndex(map => map.LevelBounds.First <= level && level <= map.LevelBounds.Last);
        if (index < 0) index = MapData.Count - 1;
        return (MapData[index], index);
    }

    /// <summary>The first and last level of the zone that holds a level.</summary>
    public (int First, int Last) GetLevelBounds(int level) =>
        GetMapData(level).Map?.GetZoneData(level, excludePreviewZone: true).Zone is { } zone ? (zone.First, zone.Last) : (0, 0);
}

/// <summary>Where on the maps the player is.</summary>
[Kept("A map belongs to the tale that is shown.", nameof(GetCurrentMapIndex))]
public static class MapUtility
{
    public static MapData? GetMapAtIndex(int index) => index >= 0 && index < MapCollection.Instance.MapData.Count ? MapCollection.Instance.MapData[index] : null;

    /// <param name="excludePreviewMap">Stays on the map before one that can't be played yet.</param>
    public static int GetMapIndexWithLevel(int level, bool excludePreviewMap)
    {
        var maps = MapCollection.Instance.MapData;
        var index = maps.FindIndex(map => map.ZoneData.Exists(zone => zone.Holds(level)));
        if (index < 0) return maps.Count - 1;
        // There is always a map, even if the first one is only a preview.
        return excludePreviewMap && maps[index].IsPreview ? Math.Max(0, index - 1) : index;
    }

    public static int GetCurrentMapIndex(bool excludePreviewMap) => GetMapIndexWithLevel(UserWallet.Instance.GetCampaignLevel(""), excludePreviewMap);
}
