namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>How the way of a chapter winds: how far above the middle each of its levels lies.</summary>
internal sealed record LevelPathProfile(params float[] VerticalPositions)
{
    private const float Height = 1.8f, Depth = 40;

    private static readonly LevelPathProfile[] _all =
    [
        new(-35, 25, -15, 30, -5, 40, -20, 35, 0),
        new(-65, -20, 15, 45, 65, 20, -15, -55, -10),
        new(80, 20, -80, -25, -95, -110, -45, 20, 65),
        new(-45, 35, 90, 50, 5, -75, -25, 45, 95),
        new(40, -20, -90, -55, -15, -75, -30, 85, 45),
        new(-35, 20, 75, 25, 95, 5, -30, 60, 15),
    ];

    public static LevelPathProfile Of(int chapter) => _all[chapter % _all.Length];

    /// <summary>In the map's units, on which the way winds through the middle of the land.</summary>
    public float At(int position) => VerticalPositions[position % VerticalPositions.Length] * Height - Depth;
}
