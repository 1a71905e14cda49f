/*
 * Holds the settings of online battles and the list of computer players, each as a definition
 * reached through the Catalogue. Apart from the unlock check, which compares UnlockLevel with the
 * player's profile level, the only calculation is the turning of hours into minutes and back for
 * the time ranges. Minutes are what is stored; hours are a second way to read and set the same
 * fields.
 */
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The times of live matches, and the computer that steps in for a missing opponent.</summary>
public sealed class OnlineBattleDefinition : DefinitionObject
{
    public static OnlineBattleDefinition Instance => Catalogue.Instance.OnlineBattleDefinition;

    public override string ObjectName => "online_battle_definition";

    public List<string> LocationIds { get; set; } = [];
    public int UnlockLevel { get; set; } = 1;
    public bool MatchmakingSensitiveToABGroups { get; set; }
    public long MatchmakingSeconds { get; set; } = 20;
    public long MatchSeconds { get; set; } = 420;
    public long TurnSeconds { get; set; } = 30;
    public long FirstTurnExtraSeconds { get; set; } = 10;
    public double BotFallbackFailurePercent { get; set; }
    public double BotSkipTurnPercent { get; set; }
    public List<BotFallbackFailureTimeRange> BotFallbackFailureTimeRanges { get; set; } = [];

    public bool IsUnlocked() => ProfileLevel.Reaches(UnlockLevel);
}

/// <summary>How often no computer steps in at some time of the day.</summary>
[Kept("Hours are for whoever writes it; the server counts minutes.", nameof(StartHour), nameof(EndHour))]
public sealed class BotFallbackFailureTimeRange
{
    /// <summary>
    /// A new range runs from minute 0 to 1440, which is the whole day.
    /// </summary>
    public int StartMinute { get; set; }
    public int EndMinute { get; set; } = 1440;
    public double FailurePercent { get; set; }

    /// <summary>
    /// Left out of JSON, so that a range isn't written twice; setting 8.5 stores 510 in
    /// StartMinute.
    /// </summary>
    [JsonIgnore] public double StartHour { get => StartMinute / 60d; set => StartMinute = ToMinutes(value); }
    [JsonIgnore] public double EndHour { get => EndMinute / 60d; set => EndMinute = ToMinutes(value); }

    /// <summary>
    /// Rounding keeps tiny errors of floating-point hours from losing a minute, as a bare cast
    /// would cut 509.999 to 509. Halves go to the even minute: 0.375 hours is 22.5 and becomes 22.
    /// </summary>
    private static int ToMinutes(double hours) => (int)Math.Round(hours * 60, MidpointRounding.ToEven);
}

/// <summary>The computer's players.</summary>
public sealed class BotCollection : DefinitionObject
{
    public static BotCollection Instance => Catalogue.Instance.BotCollection;

    public override string ObjectName => "bot_collection";

    public List<BotDefinition> Bots { get; set; } = [];
}

[Kept("Those whom the computer plays have an animal for a portrait.", nameof(AvatarURL))]
public sealed class BotDefinition
{
    public string? ID { get; set; }
    public string? Name { get; set; }
    public string? AvatarURL { get; set; }
    public UserProfileData Profile { get; set; } = new();
    /// <summary>
    /// These are of the same type as the characters that the player owns.
    /// </summary>
    public List<CharacterDynamicData> Characters { get; set; } = [];
}
