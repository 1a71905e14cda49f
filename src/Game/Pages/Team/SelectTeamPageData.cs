using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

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

    /// <summary>The team; without one it is the one that is kept for this group of levels.</summary>
    public List<CharacterPointerId>? SelectedCharacters { get; set; }

    /// <summary>How many must come; 0 where anybody may stay at home.</summary>
    public int RequiredCharacterCount { get; init; }

    /// <summary>Takes the team; false keeps the player on the page.</summary>
    public Func<List<CharacterPointerId>, CancellationToken, Task<bool>>? OnReadyAsync { get; init; }

    /// <summary>Leads on after that; without it the player goes back to where he came from.</summary>
    public Func<Task>? OnReadyCompletedAsync { get; init; }

    public bool IsExternal => OnReadyAsync is not null;

    /// <summary>The campaign whose conditions count.</summary>
    public CampaignData? SelectionCampaign => LevelType == LevelType.Campaign ? Campaign : null;

    public LevelData? GetLevel() => LevelType switch
    {
        LevelType.Event => EventSeason?.Levels.At(LevelId),
        LevelType.Challenge => Challenge?.GetLevel(LevelId),
        LevelType.Campaign => LevelId < 0 ? LevelCollection.Instance.TutorialLevel : Campaign?.GetLevel(LevelId),
        _ => null,
    };

    /// <summary>Under which the team is kept.</summary>
    public string GetMatchId() => LevelType switch
    {
        LevelType.Campaign => Campaign?.Id,
        LevelType.Challenge => Challenge?.Id,
        LevelType.Event => EventSeason?.TeamKey,
        _ => null,
    } ?? "";

    public bool AllowsCharacter(CharacterData data, CharacterDynamicData? owned) =>
        !data.RequiresVisualUpdate && StageTeamUtility.AllowsCharacter(GetLevel(), data, owned, SelectionCampaign);

    public bool MeetsSelection(IReadOnlyList<CharacterPointerId> team) =>
        !team.Any(pointer => pointer.GetCharacterData() is { RequiresVisualUpdate: true }) && StageTeamUtility.MeetsSelection(GetLevel(), team, SelectionCampaign);

    /// <summary>Whether somebody could ever come, owned or not.</summary>
    public bool CanDisplayCharacter(CharacterData data) => data.HasAnyTag(SelectionCampaign?.CharacterTags) && data.HasAnyTag(GetLevel()?.CharacterTags);

    public string GetSelectionDescription() => StageTeamUtility.GetSelectionDescription(GetLevel(), SelectionCampaign);
}
