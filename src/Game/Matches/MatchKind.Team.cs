using Cowbell.Game.Net;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

// From the team page into the battle.
public abstract partial class MatchKind
{
    /// <summary>Whether the player hears that somebody else could come along.</summary>
    public virtual bool AdvisesFullTeam => true;

    /// <summary>Whether the player reads who waits while he chooses, and what would help. Where only the server knows them, he reads what would help.</summary>
    public virtual bool ShowsRivals => false;

    /// <summary>The level for which a team is chosen; null where it is gone, and where the battle has none.</summary>
    public virtual LevelData? FindLevel(SelectTeamPageData choice) => null;

    /// <summary>Under which the team is kept; empty where somebody else keeps it.</summary>
    public virtual string GetTeamKey(SelectTeamPageData choice) => "";

    /// <summary>What the battle begins with: the level, and the team that is kept now. Null where the level is gone.</summary>
    public virtual GameplayData? BuildInput(SelectTeamPageData choice) => throw BeginsElsewhere;

    /// <summary>Has the server open the battle, and take its price.</summary>
    /// <returns>Null where it doesn't; the player has been told why.</returns>
    public virtual Task<StartedMatch?> Start(SelectTeamPageData choice) => throw BeginsElsewhere;

    /// <summary>The battle that a reply names. One that was opened long ago, and the reply got lost, is fought by the team of now.</summary>
    protected static StartedMatch Opened(ApiResponse reply, string? battleId, List<CharacterPointerId>? team) => new(battleId, reply.IsRepeated ? null : team);

    private NotSupportedException BeginsElsewhere => new($"A battle of the kind {Type} doesn't begin on the team page: whoever opens that page takes the team over.");
}

/// <summary>A battle that the server has opened.</summary>
/// <param name="BattleId">By which its result is settled.</param>
/// <param name="Team">Who fights, as the server says.</param>
public sealed record StartedMatch(string? BattleId, List<CharacterPointerId>? Team);
