using Cowbell.Rules.Wire;

namespace Cowbell.Rules.Player;

/// <summary>What it takes that an animal joins, gets a star, eats, and learns its cards. Prices of growing are worked out here and nowhere else.</summary>
public static class Growth
{
    /// <summary>The shop takes twice as many for one.</summary>
    private const int VouchersForFragment = 4;

    /// <summary>In the place of a meal lies so many times what it costs to give it: about what the shop pays for food.</summary>
    private const int PaidForMeal = 2;

    private static UpgradeDefinition Upgrades => UpgradeDefinition.Instance;

    /// <summary>Shards and coins for one that the player doesn't own yet.</summary>
    public static Deal CanJoin(CharacterData character, IWallet wallet) =>
        new(wallet, [new BankItem(character.ShardId, character.RequiredShard), new BankItem(BankItemId.Coin, character.UnlockPrice)]);

    /// <summary>How many shards somebody lacks who wants to join; all that it takes where he has them.</summary>
    public static long CountLackingShards(CharacterData character, IWallet wallet) =>
        CanJoin(character, wallet).Missing.FirstOrDefault(item => item.Id == character.ShardId)?.Value ?? character.RequiredShard;

    public static Deal CanAddStar(CharacterDynamicData owned, IWallet wallet)
    {
        var character = owned.GetCharacterData();
        return owned.RankLevel < (character?.RankUpgrades?.Count ?? 0) && Upgrades.GetRankUpgrade(owned.RankLevel) is { Cost: { } cost } star
            ? new Deal(wallet, [new BankItem(character!.ShardId, star.RequiredShard), cost])
            : Refuse(wallet, ErrorKeys.TopReached);
    }

    /// <summary>False for fragments of an animal that has all its stars, and for food when all of his are full-grown.</summary>
    public static bool HasUseFor(string item) =>
        Upgrades.GetFood(item) is not null ? IsAnybodyHungry :
        CharacterCollection.Instance.Characters.Find(character => character.ShardId == item) is not { } animal
        || UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is not { } owned || owned.RankLevel < (animal.RankUpgrades?.Count ?? 0);

    /// <summary>Whether all fragments are there that the animal's joining or its next star takes.</summary>
    public static bool HasEnough(string item, IWallet wallet) =>
        CharacterCollection.Instance.Characters.Find(character => character.ShardId == item) is { } animal
        && (UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is { } owned ? CanAddStar(owned, wallet) : CanJoin(animal, wallet))
            .Price.FirstOrDefault(part => part.Id == item) is { } needed && wallet[item] >= needed.Value;

    private static bool IsAnybodyHungry => UserCharacterCollection.Instance.Characters is not { Count: > 0 } owned
        || owned.Exists(static one => one.GetCharacterData() is { } animal && one.XPLevel < Upgrades.GetLastLevel(animal));

    /// <summary>A prize as this player gets it: vouchers lie in the place of fragments that he can't use any more, and money in that of food that nobody eats.</summary>
    public static BankItem MakeUseful(BankItem prize) =>
        HasUseFor(prize.Id) ? prize
        : Upgrades.GetFood(prize.Id) is not { } food ? new BankItem(BankItemId.ShopCredit, checked(prize.Value * VouchersForFragment))
        : food.Cost is { } meal ? new BankItem(meal.Id, checked(prize.Value * meal.Value * PaidForMeal))
        : prize;

    /// <summary>All of a gift, as this player gets it.</summary>
    public static List<BankItem> MakeUseful(IEnumerable<BankItem>? gift) => Aggregator.Aggregate((gift ?? []).Select(static prize => MakeUseful(prize)));

    /// <summary>The last meal may go past the highest level that is allowed now; none after it is taken.</summary>
    /// <param name="meals">Kinds of food, each with its count.</param>
    public static Deal CanTrain(CharacterDynamicData owned, IReadOnlyList<BankItem> meals, IWallet wallet)
    {
        var highest = owned.GetCharacterData() is { } character ? Upgrades.GetHighestTraining(character, ProfileLevel.Of(wallet)) : 0;
        var foods = meals.Select(static meal => (Count: meal.Value, Food: Upgrades.GetFood(meal.Id)!)).ToList();
        var before = owned.XP + foods.Sum(static meal => meal.Count * meal.Food.XPIncrease) - foods.Select(static meal => meal.Food.XPIncrease).DefaultIfEmpty().Max();
        var price = foods.Where(static meal => meal.Food.Cost is not null).Select(static meal => new BankItem(meal.Food.Cost!.Id, checked(meal.Count * meal.Food.Cost.Value)));
        return new Deal(wallet, [.. meals, .. price], before < Upgrades.GetAccumulatedCharacterXPForLevel(highest) ? null : new RichString(ErrorKeys.TrainingModuleWarning));
    }

    /// <summary>Whether anything that the player has at hand would help: the first food for which all is there, else the simplest.</summary>
    public static Deal CanTrain(CharacterDynamicData owned, IWallet wallet)
    {
        var deals = Upgrades.TrainingModules.OfType<TrainingModuleData>().Select(food => CanTrain(owned, [new BankItem(food.Name, 1)], wallet)).ToList();
        return deals.Find(static deal => deal.IsOpen) ?? deals.FirstOrDefault() ?? Refuse(wallet, ErrorKeys.TrainingModuleWarning);
    }

    /// <summary>As much of these meals as he can pay; common portions first.</summary>
    public static List<BankItem> Afford(IEnumerable<BankItem> meals, IWallet wallet)
    {
        var left = new Dictionary<string, long>();
        var eaten = new List<BankItem>();
        foreach (var (meal, food) in meals.Select(static meal => (meal, Upgrades.GetFood(meal.Id)!)).OrderBy(static one => one.Item2.XPIncrease))
        {
            var count = Math.Min(meal.Value, wallet[meal.Id]);
            if (food.Cost is { Value: > 0 } cost)
            {
                var purse = left.GetValueOrDefault(cost.Id, wallet[cost.Id]);
                count = Math.Min(count, purse / cost.Value);
                left[cost.Id] = purse - count * cost.Value;
            }
            if (count > 0) eaten.Add(new BankItem(meal.Id, count));
        }
        return eaten;
    }

    /// <summary>
    /// The food that brings him to a level: common portions first, rare ones only for what those can't do, and as much as there is where it isn't enough.
    /// A portion that would take him past the highest level that he can have now stays in the bag.
    /// </summary>
    /// <param name="level">Counted from 0.</param>
    public static List<BankItem> Serve(CharacterDynamicData owned, int level, IWallet wallet)
    {
        var need = Upgrades.GetAccumulatedCharacterXPForLevel(level) - owned.XP;
        var highest = owned.GetCharacterData() is { } character ? Math.Max(owned.XPLevel, Upgrades.GetHighestTraining(character, ProfileLevel.Of(wallet))) : 0;
        var foods = Upgrades.TrainingModules.OfType<TrainingModuleData>().Where(food => food.XPIncrease > 0 && wallet[food.Name] > 0).OrderBy(static food => food.XPIncrease).ToList();
        for (; need > 0 && foods.Count > 0; foods.RemoveAt(foods.Count - 1))
        {
            var plate = Fill(foods, need, wallet);
            var eaten = owned.XP + plate.Sum(static meal => meal.Count * meal.Food.XPIncrease);
            if (Upgrades.GetCharacterXPLevel((int)Math.Min(int.MaxValue, eaten)) <= highest) return [.. plate.Where(static meal => meal.Count > 0).Select(static meal => new BankItem(meal.Food.Name, meal.Count))];
        }
        return [];
    }

    /// <summary>The food that brings him to the highest level that can be paid; empty where that is none.</summary>
    public static List<BankItem> ServeMost(CharacterDynamicData owned, IWallet wallet)
    {
        var highest = owned.GetCharacterData() is { } character ? Upgrades.GetHighestTraining(character, ProfileLevel.Of(wallet)) : 0;
        for (var level = highest; level > owned.XPLevel; level--)
            if (Serve(owned, level, wallet) is { Count: > 0 } meals && FindLevel(owned, meals) >= level && CanTrain(owned, meals, wallet).IsOpen) return meals;
        return [];
    }

    /// <summary>The level that he has after these meals, counted from 0.</summary>
    public static int FindLevel(CharacterDynamicData owned, IEnumerable<BankItem> meals) =>
        Upgrades.GetCharacterXPLevel((int)Math.Min(int.MaxValue, owned.XP + meals.Sum(static meal => meal.Value * Upgrades.GetFood(meal.Id)!.XPIncrease)));

    /// <param name="foods">From the smallest portion to the largest.</param>
    private static List<(TrainingModuleData Food, long Count)> Fill(List<TrainingModuleData> foods, long need, IWallet wallet)
    {
        var plate = new List<(TrainingModuleData Food, long Count)>();
        foreach (var food in foods)
        {
            var count = Math.Clamp((need + food.XPIncrease - 1) / food.XPIncrease, 0, wallet[food.Name]);
            plate.Add((food, count));
            need -= count * food.XPIncrease;
        }
        // The last portion may have made others needless, and the largest of them are saved first.
        for (var i = plate.Count - 1; i >= 0 && need < 0; i--)
        {
            var spared = Math.Min(plate[i].Count, -need / plate[i].Food.XPIncrease);
            plate[i] = (plate[i].Food, plate[i].Count - spared);
            need += spared * plate[i].Food.XPIncrease;
        }
        return plate;
    }

    /// <summary>Whether the food and the coins that are there make a level.</summary>
    public static bool CanReachNextLevel(CharacterDynamicData owned, IWallet wallet) =>
        CanTrain(owned, wallet).IsOpen
        && owned.XP + Afford(Serve(owned, owned.XPLevel + 1, wallet), wallet).Sum(static meal => meal.Value * Upgrades.GetFood(meal.Id)!.XPIncrease) >= Upgrades.GetAccumulatedCharacterXPForLevel(owned.XPLevel + 1);

    /// <param name="level">Counted from 0. Without one, it is the card's next.</param>
    public static Deal CanImprove(CharacterDynamicData owned, CardData card, IWallet wallet, int? level = null)
    {
        var wanted = level ?? owned.GetCardLevel(card.Id) + 1;
        var place = Array.FindIndex(owned.GetCharacterData()?.Cards ?? [], own => own.Id == card.Id);
        if (wanted >= card.Levels.Length || Upgrades.GetCardLevelUpgrade(place, wanted - 1)?.Cost is not { Length: > 0 } cost) return Refuse(wallet, ErrorKeys.TopReached);
        var required = card.Levels[wanted].UnlockLevel;
        return new Deal(wallet, cost.OfType<BankItem>(),
            owned.IsCardLocked(card) ? new RichString(ErrorKeys.CardIsLocked)
            : owned.XPLevel + 1 < required ? new RichString(ErrorKeys.RequiredCharacterLevel, [new StringInfoParam { Value = required }])
            : null);
    }

    private static Deal Refuse(IWallet wallet, string reason) => new(wallet, [], new RichString(reason));
}
