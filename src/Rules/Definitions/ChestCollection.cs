using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

public enum ChestRarity { Common = 0, Epic = 1, Elixir = 2 }

/// <summary>The chests, and what is in them.</summary>
public sealed class ChestCollection : DefinitionObject
{
    public static ChestCollection Instance => Catalogue.Instance.ChestCollection;

    public override string ObjectName => "chest_collection";

    [JsonProperty("_chests")] public List<ChestData>? Chests { get; set; }

    public ChestData? GetChest(string? chestId) => Chests?.Find(chest => chest.Id == chestId);

    /// <summary>The chest that the first win of a level brings, if there is one.</summary>
    /// <param name="level">Its place in the campaign, from 0.</param>
    public ChestData? FindFirstWin(int level)
    {
        return Chests?.Find(chest => Brings(chest.FirstWins) || (GameConfigs.Instance.HasTower && Brings(chest.TowerWins))) is { Id: not null } found ? found : null;

        bool Brings(List<int>? wins) => wins?.Contains(level % CampaignData.LevelsPerChapter) == true;
    }

    /// <summary>One chest with the prizes of several, and what was put into each, as rare as the rarest; none when nobody asks for any.</summary>
    public ChestData? GetCombinedChest(string? dynamicId, IReadOnlyList<string>? chestIds)
    {
        if (chestIds is not { Count: > 0 }) return null;
        var chests = chestIds.Select(GetChest).OfType<ChestData>().ToList();
        return new ChestData
        {
            Id = dynamicId,
            Rarity = chests.Select(chest => chest.Rarity).DefaultIfEmpty().Max(),
            Prizes = [.. chests.SelectMany(chest => (chest.Prizes ?? []).Concat(FindFilling(chest)?.Prizes ?? []))],
        };

        // One from older times was closed before there were several.
        ChestFilling? FindFilling(ChestData chest) => chest.Fillings?.Find(filling => chestIds.Contains(filling.Id)) ?? chest.Fillings.At(0);
    }
}

public sealed class ChestData
{
    public string? Id { get; set; }
    public ChestRarity Rarity { get; set; }
    public List<GameItem?>? Prizes { get; set; } = [];

    /// <summary>One of these lies in it, too, of about the same worth: no two need to be alike.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<ChestFilling>? Fillings { get; set; }

    /// <summary>The levels of a chapter, from 0, whose first win brings it.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<int>? FirstWins { get; set; }

    /// <summary>Those that bring it in the tower, besides.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<int>? TowerWins { get; set; }
}

/// <summary>What one chest has and another of its kind hasn't. It is drawn when the chest is won, so the player can read what is in it.</summary>
public sealed class ChestFilling
{
    public string Id { get; set; } = "";
    public List<GameItem?>? Prizes { get; set; } = [];
}
