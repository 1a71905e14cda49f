namespace Cowbell.Rules.Definitions;

/// <summary>The ladder on which saved teams defend their place.</summary>
[Kept("For tools in which prizes are written; `check` wants to know the fault.", nameof(HasValidDailyRewardRanges))]
public sealed class ArenaDefinition : DefinitionObject
{
    public static ArenaDefinition Instance => Catalogue.Instance.ArenaDefinition;

    public override string ObjectName => "arena_definition";

    public List<string> LocationIds { get; set; } = [];
    public int UnlockLevel { get; set; } = 30;
    public string TutorialCharacterId { get; set; } = "Dog";
    public int DailyCharges { get; set; } = 5;
    public long RechargeSeconds { get; set; } = 36000;
    public long PaidCost { get; set; } = 25;
    public long BattleSeconds { get; set; } = 420;
    public int TopAdjacentLimit { get; set; } = 100;
    public string? LocationID { get; set; }
    public List<ArenaRankBand> OpponentBands { get; set; } =
        [new() { Min = 0.01, Max = 0.02 }, new() { Min = 0.06, Max = 0.07 }, new() { Min = 0.09, Max = 0.12 }];
    public List<ArenaRewardBand?>? DailyRewards { get; set; } = [];

    /// <summary>Those of the computer, who hold the first places until players take them; the strongest comes first.</summary>
    public List<string> Residents { get; set; } = [];

    public string? DailyRewardRangeError => GetDailyRewardRangeError(DailyRewards);

    public bool IsUnlocked() => ProfileLevel.Reaches(UnlockLevel);

    public static bool HasValidDailyRewardRanges(IReadOnlyList<ArenaRewardBand?>? bands) => string.IsNullOrEmpty(GetDailyRewardRangeError(bands));

    /// <summary>The first fault in the rank ranges, or none.</summary>
    public static string? GetDailyRewardRangeError(IReadOnlyList<ArenaRewardBand?>? bands)
    {
        for (var i = 0; i < bands?.Count; i++)
        {
            if (bands[i] is not { } band) return $"Daily reward band {i + 1} is missing.";
            if (band.From < 1) return $"Daily reward band {i + 1}: From must be at least 1 (currently {band.From}).";
            if (band.To < band.From)
                return $"Daily reward band {i + 1}: To ({band.To}) must be greater than or equal to From ({band.From}).";
            for (var j = 0; j < i; j++)
            {
                var earlier = bands[j]!;
                if (earlier.To >= band.From && band.To >= earlier.From)
                    return $"Daily reward bands {j + 1} ({earlier.From}–{earlier.To}) and {i + 1} ({band.From}–{band.To}) overlap. "
                        + "Rank ranges include both endpoints. Use separate ranges such as 1–10 and 11–20.";
            }
        }
        return null;
    }
}

/// <summary>Where an opponent is looked for, as a share of the player's rank.</summary>
public sealed class ArenaRankBand
{
    public double Min { get; set; }
    public double Max { get; set; }
}

/// <summary>The daily prizes of some ranks, both ends included.</summary>
public sealed class ArenaRewardBand
{
    public int From { get; set; }
    public int To { get; set; }
    public List<BankItem> Rewards { get; set; } = [];
}
