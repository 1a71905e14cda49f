namespace Cowbell.Server;

/// <summary>Whether the server may be played on now, and by which builds of the game.</summary>
public sealed record ServerStatus
{
    /// <summary>When the pause ends, in Unix seconds; 0 while there is none.</summary>
    public long MaintenanceEndTS { get; init; }

    public int LatestBuild { get; init; } = 1;

    /// <summary>Older builds are sent to fetch a newer one.</summary>
    public int RequiredBuild { get; init; }

    public string Changelog { get; init; } = "";
}
