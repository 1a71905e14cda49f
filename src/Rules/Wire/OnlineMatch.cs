using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Wire;

/// <summary>What the messages of a live match are. The players say those below 100, the server the others.</summary>
public static class OnlineCode
{
    /// <summary>The board stands: the match may begin.</summary>
    public const long Ready = 1;

    /// <summary>A card, and at whom it is aimed.</summary>
    public const long Move = 3;

    public const long Leave = 4;

    /// <summary>Somebody has come back and wants to see the board.</summary>
    public const long Look = 5;

    public const long AutoPlay = 6;

    /// <summary>One step of the battle, to everybody.</summary>
    public const long Step = 100;

    public const long Refusal = 101;

    /// <summary>The whole board.</summary>
    public const long Board = 102;

    public const long AutoPlaySet = 103;
}

/// <summary>What a player says in a live match.</summary>
public sealed record OnlineInput
{
    public const int CurrentProtocol = 1;

    /// <summary>As a card's number: whoever is cornered waits.</summary>
    public const int NoCard = -2;

    public int Protocol { get; init; } = CurrentProtocol;
    public long RequestId { get; set; }

    /// <summary>The number of the last step that he has seen.</summary>
    public int ActionNo { get; set; }

    public bool IsAutoPlay { get; init; }
    public CharacterId CasterId { get; init; }
    public CharacterId TargetId { get; init; }

    /// <summary>−1 leaves the choice to the server.</summary>
    public CardId CardId { get; init; }
}

/// <summary>What a player hears in a live match. Each one's is written for him.</summary>
[Kept("Told as agreed, though no page asks for it.", nameof(Resumed), nameof(Settings))]
public sealed record OnlineEnvelope
{
    public string? LocationId { get; init; }
    public int Protocol { get; init; }

    /// <summary>Steps count up without a gap.</summary>
    public long Sequence { get; init; }

    /// <summary>The message that this answers; −1 where the server speaks by itself.</summary>
    public long RequestId { get; init; }

    /// <summary>His own side.</summary>
    public PlayerId PlayerId { get; init; }

    public LogicResult? Result { get; init; }
    public List<OnlineCharacterSnapshot>? Characters { get; init; }
    public string? Error { get; init; }
    public List<OnlinePlayerPreview>? Players { get; init; }

    /// <summary>When the match is over.</summary>
    public List<OnlineTeamResult>? TeamResults { get; init; }

    public long ServerTime { get; init; }
    public long MatchEndTs { get; init; }
    public long TurnEndTs { get; init; }
    public bool IsAutoPlay { get; init; }

    /// <summary>Whoever has the turn would fall by each of his cards, and may wait with them.</summary>
    public bool IsCornered { get; init; }

    public OnlineBattleSettings? Settings { get; init; }
    public bool Started { get; init; }
    public bool Resumed { get; init; }
}

public sealed record OnlineCharacterSnapshot
{
    public PlayerId OwnerId { get; init; }
    public CharacterId Id { get; init; }
    public CharacterBattleStatsSnapshot? Stats { get; init; }
    public List<OnlineStatusSnapshot>? Statuses { get; init; }

    /// <summary>The other side may aim at him.</summary>
    public bool IsSelectable { get; init; }

    /// <summary>He draws all aim to himself.</summary>
    public bool IsTaunting { get; init; }

    public Dictionary<string, OnlineCardSnapshot>? Cards { get; init; }
}

/// <param name="Blows">What it would do to each opponent: at whom he aims only the player's screen knows.</param>
/// <param name="Own">For whom of his own side it is, and whether it does him good.</param>
/// <param name="Revival">As in <see cref="CardSnapshot"/>, and so the next.</param>
public sealed record OnlineCardSnapshot(int RequiredMana, bool IsLocked, bool IsUsedUp, Dictionary<string, Forecast>? Blows, Dictionary<string, bool>? Own = null, int Revival = 0, CharacterId? Riser = null);

public sealed record OnlineStatusSnapshot(int InstanceId, StatusType Type, StatusDuration Duration, int RemainingTurns, int RemainingUses);

public sealed record OnlineTeamResult
{
    public string? UserId { get; init; }
    public long TotalDamage { get; init; }

    /// <summary>He has given the match up.</summary>
    public bool HasLeft { get; init; }

    public List<OnlineCharacterResult>? Characters { get; init; }
}

public sealed record OnlineCharacterResult(string? Id, int Health, int MaxHealth);
