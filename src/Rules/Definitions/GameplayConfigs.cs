using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The few numbers that tune every battle.</summary>
[Kept("Numbers that no rule of a battle asks for so far.", nameof(AttackAngerFactor), nameof(ReducedAttackAngerFactor), nameof(DefendAngerFactor), nameof(ReducedDefendAngerFactor), nameof(AngerRegulator), nameof(ManaLevels), nameof(GetMana), nameof(BotElixirInitialChance), nameof(BotElixirPerTurnChance))]
[Kept("The screen has its own colours for an aim.", nameof(AimWrongTargetColor), nameof(AimNoEffectColor), nameof(AimDamageColor), nameof(AimHealColor))]
public sealed class GameplayConfigs : DefinitionObject
{
    public static GameplayConfigs Instance => Catalogue.Instance.GameplayConfigs;

    public override string ObjectName => "gameplay_configs";

    /// <summary>Most anger that a side can gain within one turn.</summary>
    public int MaxAngerPerTurn { get; set; }

    /// <summary>The share of a hit that armour can never take away.</summary>
    public float MinDamageAfterArmor { get; set; } = 0.1f;

    public float AttackAngerFactor { get; set; }
    public float ReducedAttackAngerFactor { get; set; }
    public float DefendAngerFactor { get; set; }
    public float ReducedDefendAngerFactor { get; set; }
    public float AngerRegulator { get; set; }
    public ManaData?[]? ManaLevels { get; set; }

    /// <summary>Whom the guided first battle gives the player.</summary>
    public List<CharacterPointerId>? UserDefaultCharacters { get; set; }

    public int TutorialRandomSeed { get; set; }
    public int BotElixirInitialChance { get; set; }
    public int BotElixirPerTurnChance { get; set; }

    public AimColor AimWrongTargetColor { get; set; }
    public AimColor AimNoEffectColor { get; set; }
    public AimColor AimDamageColor { get; set; }
    public AimColor AimHealColor { get; set; }

    /// <summary>How long the view takes to change its speed.</summary>
    [JsonIgnore] public float SpeedTransitionSeconds { get; set; } = 0.5f;

    /// <summary>How fast the background moves at battle speed ×1, ×2 and ×3.</summary>
    [JsonIgnore] public float[] BackgroundSpeedMultipliers { get; set; } = [1, 1.4f, 1.8f];

    public int GetMana(int turn)
    {
        if (ManaLevels is not { Length: > 0 } levels) return 10;
        var level = levels[Math.Min(turn / 2, levels.Length - 1)];
        return level is null ? 10 : turn % 2 == 0 ? level.Player1Mana : level.Player2Mana;
    }
}

/// <summary>The mana of both sides for one pair of turns.</summary>
[Kept("Numbers that no rule of a battle asks for so far.")]
public sealed record ManaData(int Player1Mana, int Player2Mana);

/// <summary>The colour of an aim, each part from 0 to 1.</summary>
[Kept("The screen has its own colours for an aim.")]
public record struct AimColor(float R, float G, float B, float A);
