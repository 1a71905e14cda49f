using Cowbell.Rules.Json;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Levels;

/// <summary>How a level's guests and the player's chosen team stand together: who may come, and where.</summary>
[Kept("Where guests stand, the places themselves say.", nameof(VisibleGuestCount))]
public static class StageTeamUtility
{
    /// <summary>The player's own places; those behind belong to guests.</summary>
    public const int SelectableSlots = 5;

    private const int GuestSlots = 7;

    public static IReadOnlyList<CharacterPointerData> GetGuests(LevelData? level) => level?.GuestCharacters ?? [];

    public static bool IsGuest(LevelData? level, string? id) => GetGuests(level).Any(guest => guest.Character is { } character && character.Id == id);

    public static bool IsReserved(LevelData? level, int slot) => GetGuests(level).Any(guest => guest.SlotId == slot);

    /// <summary>Who of a kept team comes along: where a guest stands, and where he himself would, somebody sits out this one battle.</summary>
    public static List<CharacterPointerId> GetFighters(LevelData? level, IReadOnlyList<CharacterPointerId>? kept) =>
        [.. (kept ?? []).Where(pointer => !IsReserved(level, pointer.SlotId) && !IsGuest(level, pointer.CharacterId))];

    /// <summary>
    /// The team to keep after a choice for this level. Nobody leaves it because a guest has his place for one battle; if he
    /// moved over meanwhile, whoever made room for him gets that place.
    /// </summary>
    public static List<CharacterPointerId> Keep(LevelData? level, IReadOnlyList<CharacterPointerId>? kept, IReadOnlyList<CharacterPointerId> chosen)
    {
        var team = chosen.ToList();
        foreach (var absent in (kept ?? []).Except(GetFighters(level, kept)).Where(absent => !IsTaken(absent)))
            if ((IsIn(absent) ? kept!.FirstOrDefault(other => !IsIn(other) && IsTaken(other)) : absent) is { } waiting)
                team.Add(new CharacterPointerId { SlotId = absent.SlotId, CharacterId = waiting.CharacterId });
        return [.. team.OrderBy(static member => member.SlotId)];

        bool IsIn(CharacterPointerId one) => team.Exists(member => member.CharacterId == one.CharacterId);
        bool IsTaken(CharacterPointerId one) => team.Exists(member => member.SlotId == one.SlotId);
    }

    public static int VisibleGuestCount(LevelData? level) => GetGuests(level).Count(guest => guest.SlotId is >= 1 and <= SelectableSlots);

    public static bool MatchesSelection(CharacterData? data, CharacterDynamicData? character, IReadOnlyList<TagData>? tags, int minStars) =>
        minStars >= 0 && character is not null && data is not null
        && (minStars == 0 || character.RankLevel >= minStars)
        && data.HasAnyTag(tags);

    /// <summary>Level and campaign both admit the character.</summary>
    public static bool AllowsCharacter(LevelData? level, CharacterData? data, CharacterDynamicData? character, CampaignData? campaign) =>
        MatchesSelection(data, character, level?.CharacterTags, level?.CharacterMinStarCount ?? 0)
        && MatchesSelection(data, character, campaign?.CharacterTags, campaign?.CharacterMinStarCount ?? 0);

    /// <summary>Whether a team may begin; nobody may, where guests stand in for the player.</summary>
    public static bool MeetsSelection(LevelData? level, IReadOnlyList<CharacterPointerId>? selected, CampaignData? campaign) =>
        selected is not { Count: > 0 }
            ? GetGuests(level).Count > 0
            : selected.All(pointer => UserCharacterCollection.Instance.GetUserCharacterData(pointer.CharacterId) is { } owned
                && !IsGuest(level, pointer.CharacterId)
                && AllowsCharacter(level, pointer.GetCharacterData(), owned, campaign));

    public static string GetSelectionDescription(LevelData? level, CampaignData? campaign)
    {
        var lines = new List<string>();
        foreach (var tags in new[] { campaign?.CharacterTags, level?.CharacterTags })
            if (tags is { Count: > 0 })
                lines.Add(DynamicTexts.GetText("CharacterLimitDesc").WithParam(string.Join(" / ", tags.Select(tag => tag.TagName))));

        var minStars = Math.Max(level?.CharacterMinStarCount ?? 0, campaign?.CharacterMinStarCount ?? 0);
        if (minStars > 0) lines.Add(DynamicTexts.GetText("SelectableCharacterMinStars_Desc").WithParam(minStars));
        return string.Join("\n", lines);
    }

    /// <summary>The player's side: first the guests, then his team, all as copies that the battle may change.</summary>
    public static List<CharacterPointerData> Compose(LevelData? level, IReadOnlyList<CharacterPointerId>? selected, CampaignData? campaign)
    {
        var side = new List<CharacterPointerData>();
        var slots = new HashSet<int>();
        var ids = new HashSet<string>();
        foreach (var guest in GetGuests(level))
        {
            if (guest is not { Character.Id: { } id, SlotId: >= 1 and <= GuestSlots } || !slots.Add(guest.SlotId) || !ids.Add(id))
                throw new InvalidOperationException("Invalid stage guest configuration");
            side.Add(guest.CloneJson());
        }

        foreach (var pointer in selected ?? [])
        {
            if (pointer is not { CharacterId: { } id, SlotId: >= 1 and <= SelectableSlots } || !slots.Add(pointer.SlotId) || !ids.Add(id))
                throw new InvalidOperationException("Invalid selected stage team");
            var owned = UserCharacterCollection.Instance.GetUserCharacterData(id)
                ?? throw new InvalidOperationException("Selected character is not owned");
            if (!AllowsCharacter(level, pointer.GetCharacterData(), owned, campaign))
                throw new InvalidOperationException("Selected character tags or stars do not match");
            side.Add(new CharacterPointerData { SlotId = pointer.SlotId, Character = owned.CloneJson() });
        }
        return side;
    }
}
