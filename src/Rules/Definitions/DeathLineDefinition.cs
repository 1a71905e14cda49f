using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum DeathLinePrizeType { None = 0, Common = 1, Rare = 2, Epic = 3 }

/// <summary>What the server draws each day's death line from.</summary>
public sealed class DeathLineDefinition : DefinitionObject
{
    public override string ObjectName => "death_line_definition";

    [JsonConverter(typeof(EnumKeyAsIntDictionaryConverter<DeathLinePrizeType, List<BankItemList>>))]
    public SDictionary<DeathLinePrizeType, List<BankItemList>> Prizes { get; set; } = [];

    public List<DeathLineLevelPack> LevelPacks { get; set; } = [];

    /// <summary>Who may stand against the player.</summary>
    public List<string> Enemies { get; set; } = [];

    public List<string> LocationIds { get; set; } = [];
}

/// <summary>The levels of one day.</summary>
public sealed class DeathLineLevelPack
{
    public List<DeathLineLevelDef> Levels { get; set; } = [];
}

/// <summary>One level: its prize, and how much each enemy is above or below the player.</summary>
public sealed class DeathLineLevelDef
{
    public DeathLinePrizeType Prize { get; set; }

    /// <summary>How many percent more of the prize lies here than is written, but for experience.</summary>
    public int Bonus { get; set; }

    public int[] EnemyUpgradeOffsets { get; set; } = [];

    /// <summary>How many percent stronger whoever stands in front is than the player's own.</summary>
    public CharacterPrimaryStat First { get; set; } = new() { Health = 25 };

    /// <summary>The same of whoever stands behind all others; those between the two are in between. Where he is frail and strikes hard, one does well to look.</summary>
    public CharacterPrimaryStat Last { get; set; } = new() { Health = 25 };
}
