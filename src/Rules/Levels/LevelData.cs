using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Levels;

/// <summary>One battle of a campaign: who waits there, where, and what it gives.</summary>
public class LevelData
{
    private const string ShardSuffix = "_Shard";

    public int RequiredLevel { get; set; }
    public List<LockData?>? Locks { get; set; }
    public List<TagData>? CharacterTags { get; set; }
    public int CharacterMinStarCount { get; set; }
    public int Energy { get; set; }
    public int DailyAttempts { get; set; }
    public string? LocationId { get; set; }

    /// <summary>The enemies, wave by wave.</summary>
    public List<CharacterStageData>? OpponentStages { get; set; }

    /// <summary>The potion that the enemies have with them.</summary>
    public string? OpponentElixir { get; set; }

    /// <summary>So much the player's bell is helped along: it comes with his first three cards, so that it is soon full.</summary>
    public int PlayerAnger { get; set; }

    /// <summary>Those whom the level lends to the player.</summary>
    public List<CharacterPointerData>? GuestCharacters { get; set; }

    public List<LevelDialogModel>? Dialogs { get; set; }

    /// <summary>Who stands for the level on the chapter's page.</summary>
    public string? ChapterPageCharacterId { get; set; }

    public BankItemList?[]? FirstTimeRewards { get; set; }
    public BankItemList? GuaranteedRewards { get; set; }
    public BankItemList? RandomRewards { get; set; }

    public bool IsUnlocked() => Locks.AreOpen();
    public bool CanEnter() => IsUnlocked() && ProfileLevel.Reaches(RequiredLevel);
    public string GetLockDescription() => Locks.Describe();

    /// <summary>All that the level asks for, met or not.</summary>
    public string GetEntryDescription()
    {
        var text = GetLockDescription();
        if (RequiredLevel > 0) text += "\n" + DynamicTexts.GetText("RequireProfileLevel").WithParam(RequiredLevel);
        return text.Trim();
    }

    public List<CharacterStageData>? GetGameplayCharactersData() => OpponentStages;

    public List<CharacterDynamicData?> GetAllEnemies() =>
        [.. (OpponentStages ?? []).SelectMany(stage => stage?.Characters ?? []).Where(pointer => pointer is not null).Select(pointer => pointer.Character)];

    /// <summary>What a victory gives: of everything that is sure only the sure amount, and what comes only sometimes.</summary>
    public List<BankItem> GetAggregatedPrizes(bool excludeFirstTimeRewards)
    {
        var sure = Aggregator.Aggregate(SureRewards(excludeFirstTimeRewards));
        return [.. sure, .. Aggregator.Aggregate(LuckyRewards).Where(lucky => !sure.Exists(prize => prize.Id == lucky.Id))];
    }

    /// <summary>The characters whose pieces can be won here.</summary>
    public List<string> GetCharacterShardsPrize() => [.. Rewards(excludeFirstTimeRewards: false)
        .Where(item => item.Id.EndsWith(ShardSuffix, StringComparison.Ordinal))
        .Select(item => item.Id[..^ShardSuffix.Length])];

    public bool IsRewardExist(string itemId, bool excludeFirstTimeRewards) =>
        Rewards(excludeFirstTimeRewards).Any(item => item.Id == itemId);

    /// <summary>Whether it comes with some victories only.</summary>
    public bool IsLeftToChance(string itemId, bool excludeFirstTimeRewards) =>
        !SureRewards(excludeFirstTimeRewards).Any(item => item.Id == itemId);

    private IEnumerable<BankItem> LuckyRewards => (RandomRewards?.Items ?? []).Select(Growth.MakeUseful);

    private IEnumerable<BankItem> Rewards(bool excludeFirstTimeRewards) => SureRewards(excludeFirstTimeRewards).Concat(LuckyRewards);

    private IEnumerable<BankItem> SureRewards(bool excludeFirstTimeRewards) =>
        (excludeFirstTimeRewards ? [] : FirstTimeRewards ?? []).Append(GuaranteedRewards).SelectMany(static list => list?.Items ?? []).Select(Growth.MakeUseful);
}
