using Cowbell.Game.Matches;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Team;

/// <summary>
/// What a team is chosen for. Levels of campaigns, challenges and events keep their team and begin from the page itself;
/// whoever sets <see cref="OnReadyAsync"/> takes the team over instead.
/// </summary>
public sealed class SelectTeamPageData
{
    public LevelType LevelType { get; init; }
    public CampaignData? Campaign { get; init; }
    public ChallengeData? Challenge { get; init; }
    public EventSeasonData? EventSeason { get; init; }

    /// <summary>Counted from 0; below it stands the guided first battle.</summary>
    public int LevelId { get; init; }

    /// <summary>The player whose team waits, where that is known.</summary>
    public ArenaParticipantDTO? Rival { get; init; }

    /// <summary>The team; without one it is the one that is kept for this group of levels.</summary>
    public List<CharacterPointerId>? SelectedCharacters { get; set; }

    /// <summary>How many must come; 0 where anybody may stay at home.</summary>
    public int RequiredCharacterCount { get; init; }

    /// <summary>Takes the team; false keeps the player on the page.</summary>
    public Func<List<CharacterPointerId>, CancellationToken, Task<bool>>? OnReadyAsync { get; init; }

    /// <summary>Leads on after that; without it the player goes back to where he came from.</summary>
    public Func<Task>? OnReadyCompletedAsync { get; init; }

    public bool IsExternal => OnReadyAsync is not null;

    public MatchKind Kind => MatchKind.Of(LevelType);

    /// <summary>The campaign whose conditions count beside the level's.</summary>
    public CampaignData? SelectionCampaign => Campaign;

    public LevelData? GetLevel() => Kind.FindLevel(this);

    /// <summary>Under which the team is kept.</summary>
    public string GetMatchId() => Kind.GetTeamKey(this);

    public bool AllowsCharacter(CharacterData data, CharacterDynamicData? owned) =>
        !data.RequiresVisualUpdate && StageTeamUtility.AllowsCharacter(GetLevel(), data, owned, SelectionCampaign);

    public bool MeetsSelection(IReadOnlyList<CharacterPointerId> team) =>
        !team.Any(pointer => pointer.GetCharacterData() is { RequiresVisualUpdate: true }) && StageTeamUtility.MeetsSelection(GetLevel(), team, SelectionCampaign);

    /// <summary>Whether somebody could ever come, owned or not.</summary>
    public bool CanDisplayCharacter(CharacterData data) => data.HasAnyTag(SelectionCampaign?.CharacterTags) && data.HasAnyTag(GetLevel()?.CharacterTags);

    public string GetSelectionDescription() => StageTeamUtility.GetSelectionDescription(GetLevel(), SelectionCampaign);
}
