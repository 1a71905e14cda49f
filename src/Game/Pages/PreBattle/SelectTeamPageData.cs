using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.PreBattle;

/// <summary>The level for which a team is chosen; the page for it is opened with this.</summary>
public sealed record SelectTeamPageData
{
    public LevelType LevelType { get; init; }
    public CampaignData? Campaign { get; init; }
    public ChallengeData? Challenge { get; init; }
    public EventSeasonData? EventSeason { get; init; }

    /// <summary>Its place among the levels, from 0.</summary>
    public int LevelId { get; init; }
}
