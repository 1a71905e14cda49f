using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>One live status as a change reports it.</summary>
public record struct StatusInstanceData(
    int InstanceId, StatusType Type, StatusDuration Duration, int RemainingTurns, int RemainingUses, int Value)
{
    public StatusInstanceData(Status status) : this(
        status.InstanceId, status.Data.Type, status.Data.Duration, status.RemainTurn, CountUses(status), status.Value) { }

    internal static int CountUses(Status status) =>
        status.Data is StatusChargedData ? status.Value : status.RemainingUses;
}

/// <summary>One live status as the screen asks for it.</summary>
public sealed record CharacterStatusEffectSnapshot(
    StatusType Type, StatusDuration Duration, int RemainingTurns, int InstanceId, int RemainingUses)
{
    public CharacterStatusEffectSnapshot(Status status) : this(
        status.Data.Type, status.Data.Duration, status.RemainTurn, status.InstanceId, StatusInstanceData.CountUses(status)) { }
}

/// <summary>A card in the hand as the screen asks for it.</summary>
/// <param name="Damage">What it would take from whoever is aimed at.</param>
/// <param name="Hindrance">What he has against it, where that changes the outcome.</param>
/// <param name="IsDeadly">Whoever plays it falls by what he gets back, or does to himself.</param>
/// <param name="Cost">What it takes from himself.</param>
/// <param name="Revival">How likely somebody who has fallen stands up by it, in percent; 0 where nobody can.</param>
/// <param name="Riser">Who that is.</param>
public sealed record CardSnapshot(bool IsLocked, bool IsUsedUp, int? Damage, StatusType Hindrance = StatusType.None, bool IsDeadly = false, int Cost = 0, int Revival = 0, CharacterId? Riser = null);

/// <summary>What a card would do to somebody.</summary>
/// <param name="Damage">What it takes from him if luck stays out of it; more than he has where he falls.</param>
/// <param name="Chance">How likely that is, in percent: that he falls, or else that he is hit.</param>
/// <param name="Hindrance">What he has against it, where that changes the outcome.</param>
/// <param name="IsDeadly">Whoever strikes falls by what he gets back, or does to himself.</param>
/// <param name="Beside">Whom the same card strikes besides; null where it is for him alone.</param>
/// <param name="Cost">What it takes from whoever strikes.</param>
public sealed record Forecast(int Damage, int Chance, StatusType Hindrance = StatusType.None, bool IsDeadly = false, SideBlow[]? Beside = null, int Cost = 0);

/// <summary>What a card takes, if luck stays out of it, from somebody at whom it isn't aimed.</summary>
/// <param name="Falls">How likely he falls by it, in percent; 0 where that isn't expected.</param>
public sealed record SideBlow(CharacterId Target, int Damage, int Falls = 0);

/// <summary>A character's values without and with what happened in battle.</summary>
public sealed record CharacterBattleStatsSnapshot(CharacterStat BaseStats, CharacterStat CurrentStats);
