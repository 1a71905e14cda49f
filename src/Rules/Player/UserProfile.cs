/*
 * Keeps the player's small records in memory and answers questions about them. The collections may
 * be null until something is written: readers take null for nothing there, and writers create the
 * collection first. The setters neither save nor publish a signal, so a caller that wants the
 * change kept has to see to it. After deserializing, TakeOverTeams renames old team keys before
 * anybody looks a team up.
 */
using System.Runtime.Serialization;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Player;

/// <summary>The small facts about a player: his teams, what he has seen, his stars, chests and calendars.</summary>
[Kept("Chests are opened one after the other, whatever they are.", nameof(IsChestExists))]
public sealed partial class UserProfile : UserStorageObject
{
    /// <summary>
    /// The names in JsonProperty belong to the stored format: the fields may be renamed, but with
    /// another string the data already stored would no longer be found.
    /// </summary>
    [JsonProperty("ViewedTutorialsId")] private List<string>? _viewedTutorialsId;
    [JsonProperty("ViewedOrbInfos")] private List<string>? _viewedOrbInfos;
    [JsonProperty("CampaignProgress")] private SDictionary<string, SDictionary<int, int>>? _campaignProgress;
    [JsonProperty("ChallengeProgress")] private SDictionary<string, UserChallenge>? _challengeProgress;
    [JsonProperty("DailyRewardProgress")] private SDictionary<string, UserDailyReward>? _dailyRewardProgress;

    public static UserProfile Instance => Account.Instance.Profile;

    public override string ObjectName => "user_profile";

    /// <summary>The saved team of each group of battles.</summary>
    public SDictionary<string, List<CharacterPointerId>>? GroupCharacters { get; set; }

    public List<int>? ViewedTutorials { get; set; }
    /// <summary>
    /// Reading can shorten this list: GetChest removes an entry whose chest ids are all unknown to
    /// a loaded catalogue. Loop over a copy when calling it for each chest.
    /// </summary>
    public List<UserChestData>? Chests { get; set; }
    public long LastDailyTaskReset { get; set; }

    /// <summary>Unix seconds; 0 or less when nobody noted it.</summary>
    public long RegisteredTS { get; set; }

    public int DailyMissionStateVersion { get; set; }
    public List<DailyTaskType>? DailyMissionTypes { get; set; }
    public List<UserDailyTask>? DailyTasks { get; set; }
    public LevelResult? LastLevelResult { get; set; } = new();

    /// <summary>
    /// Keeps the caller's list itself, not a copy, so later changes to that list change the saved
    /// team as well.
    /// </summary>
    public void SetCharacters(string group, List<CharacterPointerId> characters) => (GroupCharacters ??= [])[group] = characters;

    /// <summary>
    /// Null means that no team was stored for the group, which differs from a stored empty team.
    /// </summary>
    public List<CharacterPointerId>? GetGroupCharacters(string group) =>
        GroupCharacters?.TryGetValue(group, out var characters) == true ? characters : null;

    /// <summary>Whether he stands in a team that may fight now: that of a season rests until the next year.</summary>
    public bool IsInTeam(string? animal) =>
        GroupCharacters?.Any(team => team.Value.Exists(member => member.CharacterId == animal) && !EventLevelCollection.Instance.Seasons.Exists(season => season.TeamKey == team.Key && !season.IsRunning)) == true;

    /// <summary>Whether the kept team is this one, in the same places and order.</summary>
    public bool IsSameCharacters(string group, List<CharacterPointerId> characters) =>
        GetGroupCharacters(group) is { } kept
        && kept.Select(pointer => (pointer.CharacterId, pointer.SlotId)).SequenceEqual(characters.Select(pointer => (pointer.CharacterId, pointer.SlotId)));

    public List<CharacterPointerData> GetGameplayCharactersData(string group) =>
        GameplayDataBuilder.GetGameplayCharactersData(GetGroupCharacters(group));

    [Kept("For lessons that have a name; ours have numbers.")]
    public bool IsTutorialViewed(string text) => _viewedTutorialsId?.Contains(text) == true;
    public bool IsTutorialViewed(int integer) => ViewedTutorials?.Contains(integer) == true;
    public bool IsOrbInfoViewed(string orbId) => _viewedOrbInfos?.Contains(orbId) == true;
    [Kept("For lessons that have a name; ours have numbers.")]
    public void SetViewedTutorial(string text) => AddOnce(_viewedTutorialsId ??= [], text);
    public void SetViewedTutorial(int integer) => AddOnce(ViewedTutorials ??= [], integer);
    public void SetViewedOrbInfo(string orbId) => AddOnce(_viewedOrbInfos ??= [], orbId);

    /// <summary>
    /// An unknown campaign and an unplayed level both give 0.
    /// </summary>
    public int GetLevelStarCount(string campaignId, int levelId) =>
        _campaignProgress?.TryGetValue(campaignId, out var levels) == true && levels.TryGetValue(levelId, out var stars) ? stars : 0;

    /// <summary>Stars never go down.</summary>
    public void SetLevelStarCount(string campaignId, int levelId, int starCount)
    {
        // With 2 stars kept, a result of 1 changes nothing and 3 replaces it. As a missing level
        // reads as 0, a result without stars leaves no entry behind.
        if (starCount <= GetLevelStarCount(campaignId, levelId)) return;
        _campaignProgress ??= [];
        // The new inner dictionary goes into both the outer one and the local variable, so the
        // next line writes to the stored one.
        if (!_campaignProgress.TryGetValue(campaignId, out var levels)) _campaignProgress[campaignId] = levels = [];
        levels[levelId] = starCount;
    }

    /// <summary>
    /// Stored data may hold an explicit null that overrides the initial value, hence the second
    /// creation here.
    /// </summary>
    public void SetLevelResult(int level, bool win) => (LastLevelResult ??= new LevelResult()).SetResult(level, win);

    public DateTimeOffset GetDailyTaskResetTime() => DateTimePro.NextDay;

    /// <summary>How often a challenge was played today.</summary>
    public int GetChallengePlayCount(string id) =>
        _challengeProgress?.TryGetValue(id, out var challenge) == true && DateTimeUtility.IsToday(DateTimeOffset.FromUnixTimeSeconds(challenge.LastPlayTS))
            ? challenge.PlayCount
            : 0;

    /// <summary>
    /// Replaces the whole entry. GetChallengePlayCount trusts PlayCount only while LastPlayTS falls
    /// on today, so both must be right in the new one.
    /// </summary>
    public void UpdateUserChallenge(string id, UserChallenge challenge) => (_challengeProgress ??= [])[id] = challenge;

    private static void AddOnce<T>(List<T> list, T item)
    {
        // Contains walks the whole list, which keeps the order in which things were first seen.
        if (!list.Contains(item)) list.Add(item);
    }

    /// <summary>The teams for events lay under another name once.</summary>
    [OnDeserialized]
    private void TakeOverTeams(StreamingContext context)
    {
        // Must match the stored keys exactly, as they are compared ordinally and cut by its
        // length.
        const string earlier = "Tavarune:";
        if (GroupCharacters is not { } teams) return;
        // ToArray takes the keys first, because the loop changes the dictionary that it reads.
        // Only the prefix is exchanged; the rest of the key stays. TryAdd lets a team already
        // stored under the new key win, and the earlier one is then dropped.
        foreach (var key in teams.Keys.Where(static key => key.StartsWith(earlier, StringComparison.Ordinal)).ToArray())
            if (teams.Remove(key, out var team)) teams.TryAdd(EventSeasonData.TeamPrefix + key[earlier.Length..], team);
    }
}
