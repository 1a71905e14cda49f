using System.Globalization;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>In a few words, what a shelf has.</summary>
internal enum GoodsKind { Shards, Gear, Food, Fragments, Treats }

/// <summary>What a thing on a shelf would do for this player.</summary>
/// <param name="Words">In a line or two; empty where its name says it.</param>
/// <param name="Owned">How many he has of what he collects; null for a thing that isn't collected.</param>
/// <param name="Required">How many it takes.</param>
internal sealed record Benefit(string Words, long? Owned = null, long Required = 0)
{
    private const int MostStats = 2;

    public static GoodsKind KindOf(string item) =>
        CharacterCollection.Instance.Characters.Exists(animal => animal.ShardId == item) ? GoodsKind.Shards
        : GearData.EndsWithGear(item) ? GoodsKind.Gear
        : UpgradeDefinition.Instance.GetFood(item) is not null ? GoodsKind.Food
        : OrbDefinition.Instance.Orbs?.Exists(orb => orb.Cost?.Id == item) == true ? GoodsKind.Fragments : GoodsKind.Treats;

    /// <param name="item">With a count of 0 it is a thing that he asks about, and nothing that would come to what he has.</param>
    public static Benefit Of(BankItem item)
    {
        if (CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == item.Id) is { } animal) return OfShards(animal, item.Value);
        if (GearData.EndsWithGear(item.Id)) return OfGear(item.Id, isOwned: item.Value > 0 && UserWallet.Instance[item.Id] > 0);
        if (UpgradeDefinition.Instance.GetFood(item.Id) is { } food) return OfFood(food, item.Value);
        if (OrbDefinition.Instance.Orbs?.Find(orb => orb.Cost?.Id == item.Id) is { Cost: { } cost }) return new Benefit(DynamicTexts.GetText("Supply_Use_Fragment"), UserWallet.Instance[item.Id], cost.Value);
        if (ElixirCollection.Instance.Elixirs.Exists(potion => potion.BankItemId == item.Id)) return new Benefit(DynamicTexts.GetText("Supply_Use_Potion"));
        return new Benefit(item.Id switch
        {
            BankItemId.Coin => DynamicTexts.GetText("Supply_Use_Coin"),
            BankItemId.PachinkoToken => DynamicTexts.GetText("Supply_Use_Token"),
            BankItemId.ShopCredit => DynamicTexts.GetText("Supply_Use_Voucher"),
            BankItemId.CampaignEnergyRefill => DynamicTexts.GetText("Supply_Use_Energy"),
            _ => "",
        });
    }

    /// <summary>How much stronger one of those who fight becomes by it right away, where he couldn't before and all else that it takes is there; 0 where that wouldn't be felt.</summary>
    public static int FindGain(BankItem item, BankItem price)
    {
        var (now, then) = (UserWallet.Instance, new TempWallet(UserWallet.Instance.Wallet));
        then.AddItems([item, new BankItem(price.Id, -price.Value)]);
        if (CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == item.Id) is { } animal && UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is null)
            return !animal.RequiresVisualUpdate && !Growth.CanJoin(animal, now).IsOpen && Growth.CanJoin(animal, then).IsOpen
                ? CharacterUtility.CalculatePower(animal, new CharacterDynamicData(animal, userInteracted: true) { RankLevel = animal.InitialRank }) : 0;
        return (UserCharacterCollection.Instance.Characters ?? []).Where(static own => Fights(own.Id)).Select(GainOf).DefaultIfEmpty().Max();

        int GainOf(CharacterDynamicData own)
        {
            if (own.GetCharacterData() is not { } data || Grow(data, own) is not { } grow) return 0;
            var gain = Potential.Gain(data, own, grow);
            return Potential.IsMuch(gain, data, own) ? gain : 0;
        }

        Action<CharacterDynamicData>? Grow(CharacterData data, CharacterDynamicData own)
        {
            if (data.ShardId == item.Id) return !Growth.CanAddStar(own, now).IsOpen && Growth.CanAddStar(own, then).IsOpen ? static grown => grown.RankLevel++ : null;
            if (UpgradeDefinition.Instance.GetFood(item.Id) is not null)
                return !Growth.CanReachNextLevel(own, now) && Growth.CanReachNextLevel(own, then) ? static grown => grown.XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(grown.XPLevel + 1) : null;
            return GearSlot.AllOf(data, own).Index().FirstOrDefault(slot => slot.Item is { IsWorn: false, IsAtHand: false, IsTooEarly: false } && slot.Item.Gear?.Id == item.Id) is { Item: not null, Index: var place }
                ? grown => (grown.CurrentGears ??= []).Add(place) : null;
        }
    }

    /// <summary>The weakest who can still be trained, first of those who fight in the first tale; null where everybody is full.</summary>
    public static CharacterData? FindHungry() => FindHungriest()?.GetCharacterData();

    private static CharacterDynamicData? FindHungriest() => (UserCharacterCollection.Instance.Characters ?? []).Where(static own => Growth.CanTrain(own, UserWallet.Instance).Obstacle is null)
        .OrderByDescending(static own => Fights(own.Id)).ThenBy(static own => own.XP).FirstOrDefault();

    private static bool Fights(string? animal) => UserProfile.Instance.GetGroupCharacters(LevelCollection.Instance.GetCampaign(0)?.Id ?? "")?.Exists(place => place.CharacterId == animal) == true;

    /// <summary>To which level it brings the one who needs it most, together with the food that is there.</summary>
    private static Benefit OfFood(TrainingModuleData food, long count)
    {
        var number = (food.XPIncrease * count).ToString("N0", CultureInfo.InvariantCulture);
        if (FindHungriest() is not { } hungry || hungry.GetCharacterData() is not { } data) return new Benefit(DynamicTexts.GetText("Supply_Use_FoodLater").WithParam(number));
        var (now, then) = (UserWallet.Instance, UserWallet.Instance.GetTempWallet());
        then.AddItems([new BankItem(food.Name, count)]);
        var level = LevelWith(then);
        return new Benefit(level > LevelWith(now) ? DynamicTexts.GetText("Supply_Use_FoodLevel").WithParams(data.Name, Number(level + 1)) : DynamicTexts.GetText("Supply_Use_Food").WithParam(number));

        int LevelWith(IWallet wallet) => Growth.FindLevel(hungry, Growth.ServeMost(hungry, wallet));
    }

    private static Benefit OfShards(CharacterData animal, long count)
    {
        var owned = UserCharacterCollection.Instance.GetUserCharacterData(animal.Id);
        var progress = ShardProgress.Of(animal, owned);
        if (progress.IsTop) return new Benefit(DynamicTexts.GetText("TopReached"));
        var completes = progress.Shards < progress.Required && progress.Shards + count >= progress.Required;
        var words = (owned is null, completes) switch
        {
            // He has what the next one takes.
            _ when progress.Shards >= progress.Required => DynamicTexts.GetText("Supply_Use_StarLater"),
            (true, true) => DynamicTexts.GetText("Supply_Use_Joins").WithParam(animal.Name),
            (true, false) => DynamicTexts.GetText("Supply_Use_Join"),
            (false, true) => DynamicTexts.GetText("Supply_Use_StarComplete").WithParams(animal.Name, Number(Potential.Gain(animal, owned!, static grown => grown.RankLevel++))),
            _ => DynamicTexts.GetText("Supply_Use_Star"),
        };
        return new Benefit(words, progress.Shards, progress.Required);
    }

    /// <summary>One piece dresses one: whoever can wear it now, and first who fights. Null where nobody has a place for it.</summary>
    public static (CharacterDynamicData Wearer, int Level, int Place)? FindWearer(string gear) => GearCollection.FindWearers(gear)
        .OrderByDescending(static place => place.Wearer.XPLevel + 1 >= place.Level).ThenByDescending(static place => Fights(place.Wearer.Id)).ThenByDescending(static place => place.Wearer.XP)
        .Select(static place => ((CharacterDynamicData, int, int)?)place).FirstOrDefault();

    /// <summary>Who could put on now what the player has already; null where he has none, or nobody can.</summary>
    public static CharacterData? FindUndressed(string gear) =>
        UserWallet.Instance[gear] > 0 && FindWearer(gear) is var (wearer, level, _) && wearer.XPLevel + 1 >= level ? wearer.GetCharacterData() : null;

    /// <param name="isOwned">He has one already that nobody wears: that fills the free place as well.</param>
    private static Benefit OfGear(string gear, bool isOwned)
    {
        if (FindWearer(gear) is not var (wearer, level, _)) return new Benefit(DynamicTexts.GetText("Supply_Use_GearLater"));
        var name = wearer.GetCharacterData()!.Name;
        if (isOwned) return new Benefit(DynamicTexts.GetText("Supply_Use_GearOwned").WithParam(name));
        // The same as will rise from him when he has put it on, or the most of it.
        var stats = GearCollection.Instance.FindGearData(gear)?.Stats ?? new();
        var gain = string.Join("<br>", Enum.GetValues<StatType>().Where(type => stats[type] >= 1).OrderByDescending(type => stats[type]).Take(MostStats)
            .Select(type => $"{DynamicTexts.GetText<StatType>(type, "$_Title")} +{stats[type]}"));
        return new Benefit(wearer.XPLevel + 1 < level ? DynamicTexts.GetText("Supply_Use_GearLevel").WithParams(name, Number(level), gain) : DynamicTexts.GetText("Supply_Use_Gear").WithParams(name, gain));
    }

    private static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
}
