using Cowbell.Rules.Battle;

namespace Cowbell.Server.Matches;

/// <summary>One side of a live match.</summary>
/// <param name="seat">Null for the computer.</param>
internal sealed class LiveSide(Contestant contestant, BattlePlayer player, Seat? seat)
{
    /// <summary>Whoever is away for longer is played on, so that nobody waits for him.</summary>
    private static readonly TimeSpan _patience = TimeSpan.FromSeconds(10);

    private DateTimeOffset? _awaySince;

    public Contestant Contestant => contestant;
    public BattlePlayer Player => player;
    public Seat? Seat => seat;

    /// <summary>His screen shows the board.</summary>
    public bool IsReady { get; set; } = seat is null;

    /// <summary>He wants to be played for. While his screen is there, it asks for each card itself, in its own pace.</summary>
    public bool IsAutoPlay { get; set; }

    /// <summary>The number of the last thing that he said.</summary>
    public long RequestId { get; set; }

    /// <summary>He has seen how it ended, or given up.</summary>
    public bool HasLeft { get; set; }

    /// <summary>The other one has won because of that.</summary>
    public bool HasGivenUp { get; set; }

    public long TotalDamage { get; set; }

    /// <summary>What is left of all its health, from 0 to 1 for each animal.</summary>
    public double Strength => player.Characters.Sum(character => Math.Max(0, character.HP) / (double)character.Stats.Health);

    public bool IsAway(DateTimeOffset now)
    {
        if (seat is null) return false;
        _awaySince = seat.Line is null ? _awaySince ?? now : null;
        return now - _awaySince > _patience;
    }
}
