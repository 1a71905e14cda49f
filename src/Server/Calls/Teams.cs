using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The team that a player keeps for each campaign, challenge and event.</summary>
internal static class Teams
{
    private const int Places = StageTeamUtility.SelectableSlots;

    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.SetCharacters, Set);

    public static void Set(Player player, SetCharacterDTO request)
    {
        if (!IsGroup(request.Squad)) throw Refusal.Field("Squad", "a campaign, challenge or event", request.Squad);
        Keep(player, request.Squad!, request.Characters);
    }

    /// <summary>Keeps a team in which everybody is the player's own, and stands in a place of his own.</summary>
    public static void Keep(Player player, string group, List<CharacterPointerId>? team)
    {
        player.Profile.SetCharacters(group, Check(player, team));
        player.Record.Characters.GreetEverybody();
    }

    /// <summary>Whoever a player sends anywhere is his own, comes once, and has a place.</summary>
    public static List<CharacterPointerId> Check(Player player, List<CharacterPointerId>? team)
    {
        if (team is not { Count: <= Places }) throw Refusal.Field("Characters", $"at most {Places}", team?.Count);
        foreach (var pointer in team)
        {
            if (pointer is not { SlotId: >= 1 and <= Places }) throw Refusal.Field("SlotId", $"1 to {Places}", pointer?.SlotId);
            // Those who are free for everybody join here at the latest; those of the enemy never do.
            if (pointer.GetCharacterData() is not { IsBotOnly: false } data || player.Record.Characters.IsCharacterUnlocked(data.Id) is null)
                throw Refusal.Field("CharacterId", "an owned character", pointer.CharacterId);
        }
        if (team.DistinctBy(pointer => pointer.SlotId).Count() < team.Count || team.DistinctBy(pointer => pointer.CharacterId).Count() < team.Count)
            throw Refusal.Field("Characters", "everybody once, in a place of his own", null);
        return team;
    }

    /// <summary>The team that a player has for a group of levels, if this level takes it. Whoever sits out for a guest stays in it.</summary>
    public static List<CharacterPointerId> Ready(Player player, string group, LevelData level, CampaignData? campaign = null)
    {
        var team = player.Profile.GetGroupCharacters(group) ?? [];
        return StageTeamUtility.MeetsSelection(level, StageTeamUtility.GetFighters(level, team), campaign) ? team : throw new Refusal(ErrorKeys.CharacterNotSelected);
    }

    private static bool IsGroup(string? squad) =>
        LevelCollection.Instance.GetCampaign(squad) is not null
        || ChallengeCollection.Instance.Challenges?.Exists(challenge => challenge.Id == squad) == true
        || EventLevelCollection.Instance.Seasons.Exists(season => season.TeamKey == squad);
}
