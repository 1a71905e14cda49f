using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server.Players;

namespace Cowbell.Server.Calls;

/// <summary>How animals join a player, and how they grow: by food, stars and better cards.</summary>
internal static class Characters
{
    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.UnlockCharacter, Unlock);
        calls.Change(RemoteCalls.UpgradeCharacterRankLevel, AddStar);
        calls.Change(RemoteCalls.UpgradeCharacterXPLevel, Train);
        calls.Change(RemoteCalls.UpgradeCardLevel, ImproveCard);
    }

    /// <summary>The player's own animal and its definition. Whoever else is named is refused.</summary>
    public static (CharacterData Data, CharacterDynamicData Record) Find(Player player, string? id) =>
        player.Record.Characters.GetUserCharacterData(id) is { } record && record.GetCharacterData() is { } data
            ? (data, record) : throw Refusal.Field("CharacterId", "an owned character", id);

    public static CharacterResponse Answer(Player player, CharacterDynamicData? record) => new() { Character = record, FinalWallet = player.Ledger.FinalWallet };

    public static CharacterResponse Unlock(Player player, CharacterRequest request)
    {
        if (CharacterCollection.Instance.GetCharacter(request.CharacterId) is not { IsBotOnly: false } data || player.Record.Characters.GetUserCharacterData(data.Id) is not null)
            throw Refusal.Field("CharacterId", "a character that can still join", request.CharacterId);
        player.Ledger.Take(new BankItem(data.ShardId, data.RequiredShard), new BankItem(BankItemId.Coin, data.UnlockPrice));
        player.Record.Characters.AddCharacter(data.Id, userInteracted: true);
        return Answer(player, player.Record.Characters.GetUserCharacterData(data.Id));
    }

    public static CharacterResponse AddStar(Player player, CharacterRequest request)
    {
        var (data, record) = Find(player, request.CharacterId);
        if (record.RankLevel >= (data.RankUpgrades?.Count ?? 0) || UpgradeDefinition.Instance.GetRankUpgrade(record.RankLevel) is not { } star)
            throw Refusal.Field("RankLevel", "less than all stars", record.RankLevel);
        player.Ledger.Take([new BankItem(data.ShardId, star.RequiredShard), .. Items(star.Cost)]);
        record.RankLevel++;
        return Answer(player, record);
    }

    /// <summary>The last meal may go past the highest level that is allowed now; none after it is taken.</summary>
    public static CharacterResponse Train(Player player, UpgradeXPRequest request)
    {
        var (data, record) = Find(player, request.CharacterId);
        var upgrades = UpgradeDefinition.Instance;
        var highest = upgrades.GetHighestTraining(data, ProfileLevel.Index);
        if (record.XPLevel >= highest) throw new Refusal(ErrorKeys.TrainingModuleWarning);
        if (request.XPModules is not { Count: > 0 } meals) throw Refusal.Field("XPModules", "food", null);

        var (price, xp, largest) = (new List<BankItem>(), 0L, 0);
        foreach (var meal in meals)
        {
            var food = upgrades.TrainingModules.Find(known => known?.Name == meal?.Id) ?? throw Refusal.Field("XPModules", "food", meal?.Id);
            if (meal.Value < 1) throw Refusal.Field("XPModules", "at least 1", meal.Value);
            if (meal.Value > player.Ledger[meal.Id]) throw new Refusal(ErrorKeys.NotEnoughCurrency);
            price.AddRange([meal, .. Items(food.Cost).Select(cost => new BankItem(cost.Id, checked(cost.Value * meal.Value)))]);
            xp += food.XPIncrease * meal.Value;
            largest = Math.Max(largest, food.XPIncrease);
        }
        if (record.XP + xp - largest >= upgrades.GetAccumulatedCharacterXPForLevel(highest)) throw new Refusal(ErrorKeys.TrainingModuleWarning);

        player.Ledger.Take(price);
        record.XP = (int)Math.Min(int.MaxValue, record.XP + xp);
        DailyMissions.Count(player, DailyTaskType.TrainCharacter);
        return Answer(player, record);
    }

    public static CharacterResponse ImproveCard(Player player, UpgradeCardRequest request)
    {
        var (data, record) = Find(player, request.CharacterId);
        var place = Array.FindIndex(data.Cards, card => card.Id == request.CardId);
        if (place < 0) throw Refusal.Field("CardId", "a card of this character", request.CardId);
        var (card, own) = (data.Cards[place], record.GetOrAddCard(data.Cards[place].Id));
        if (own.Level + 1 >= card.Levels.Length) throw Refusal.Field("CardId", "a card below its last level", request.CardId);
        if (record.IsCardLocked(card) || record.XPLevel + 1 < card.Levels[own.Level + 1].UnlockLevel) throw new Refusal(ErrorKeys.CardIsLocked);
        player.Ledger.Take([.. (UpgradeDefinition.Instance.GetCardLevelUpgrade(place, own.Level)?.Cost ?? []).SelectMany(Items)]);
        own.Level++;
        return Answer(player, record);
    }

    private static IEnumerable<BankItem> Items(BankItem? cost) => cost is null ? [] : [cost];
}
