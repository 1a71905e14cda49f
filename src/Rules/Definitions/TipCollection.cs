/*
 * Holds the tips and decides, by level type and profile level, whether one fits.
 */
namespace Cowbell.Rules.Definitions;

/// <summary>The tips that shorten waiting.</summary>
public sealed class TipCollection : DefinitionObject
{
    public static TipCollection Instance => Catalogue.Instance.TipCollection;

    public override string ObjectName => "tip_collection";

    public List<TipData?> Tips { get; set; } = [];
}

public sealed class TipData
{
    public string TextKey { get; set; } = "";
    public bool ShowEverywhere { get; set; } = true;
    public List<LevelType> LevelTypes { get; set; } = [];

    /// <summary>0 leaves that end open.</summary>
    public int MinProfileLevel { get; set; }

    public int MaxProfileLevel { get; set; }

    /// <summary>
    /// Place and both bounds must all pass. Bounds are inclusive: 5 and 10 admit levels 5 to 10.
    /// With ShowEverywhere off, a null levelType never matches, nor does an empty LevelTypes.
    /// </summary>
    public bool Matches(LevelType? levelType, int profileLevel) =>
        (ShowEverywhere || levelType is { } type && LevelTypes.Contains(type))
        && (MinProfileLevel <= 0 || profileLevel >= MinProfileLevel)
        && (MaxProfileLevel <= 0 || profileLevel <= MaxProfileLevel);
}
