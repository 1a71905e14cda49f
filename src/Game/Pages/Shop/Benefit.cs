using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>What a thing on a shelf would do for this player.</summary>
/// <param name="Words">In a line or two; empty where its name says it.</param>
/// <param name="Owned">How many he has of what he collects; null for a thing that isn't collected.</param>
/// <param name="Required">How many it takes.</param>
/// <param name="Urgency">How much it would help in the next battle; 0 where it helps later.</param>
internal sealed record Benefit(string Words, long? Owned = null, long Required = 0, int Urgency = 0)
{
    private const int Feeds = 1, Dresses = 2, Completes = 3;

    private const int MostNames = 2;

    public static Benefit Of(BankItem item)
    {
        if (CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == item.Id) is { } animal) return OfShards(animal, item.Value);
        if (GearData.EndsWithGear(item.Id)) return OfGear(item.Id);
        if (UpgradeDefinition.Instance.GetFood(item.Id) is { } food) return OfFood(food.XPIncrease * item.Value);
        if (OrbDefinition.Instance.Orbs?.Find(orb => orb.Cost?.Id == item.Id) is { Cost: { } cost }) return new Benefit(DynamicTexts.GetText("Supply_Use_Fragment"), UserWallet.Instance[item.Id], cost.Value);
        if (ElixirCollection.Instance.Elixirs.Exists(potion => potion.BankItemId == item.Id)) return new Benefit(DynamicTexts.GetText("Supply_Use_Potion"), Urgency: Dresses);
        return new Benefit(item.Id switch
        {
            BankItemId.Coin => DynamicTexts.GetText("Supply_Use_Coin"),
            BankItemId.PachinkoToken => DynamicTexts.GetText("Supply_Use_Token"),
            BankItemId.ShopCredit => DynamicTexts.GetText("Supply_Use_Voucher"),
            BankItemId.CampaignEnergyRefill => DynamicTexts.GetText("Supply_Use_Energy"),
            _ => "",
        });
    }

    /// <summary>The weakest who can still be trained, first of those who fight in the first tale; null where everybody is full.</summary>
    public static CharacterData? FindHungry() => (UserCharacterCollection.Instance.Characters ?? []).Where(static own => Growth.CanTrain(own, UserWallet.Instance).Obstacle is null)
        .OrderByDescending(static own => Fights(own.Id)).ThenBy(static own => own.XP).FirstOrDefault()?.GetCharacterData();

    private static bool Fights(string? animal) => UserProfile.Instance.GetGroupCharacters(LevelCollection.Instance.GetCampaign(0)?.Id ?? "")?.Exists(place => place.CharacterId == animal) == true;

    private static Benefit OfFood(long experience)
    {
        var number = experience.ToString("N0", CultureInfo.InvariantCulture);
        return FindHungry() is { } hungry
            ? new Benefit(DynamicTexts.GetText("Supply_Use_Food").WithParam(number), Urgency: Fights(hungry.Id) ? Feeds : 0)
            : new Benefit(DynamicTexts.GetText("Supply_Use_FoodLater").WithParam(number));
    }

    private static Benefit OfShards(CharacterData animal, long count)
    {
        var owned = UserCharacterCollection.Instance.GetUserCharacterData(animal.Id);
        var progress = ShardProgress.Of(animal, owned);
        if (progress.IsTop) return new Benefit(DynamicTexts.GetText("TopReached"));
        var completes = progress.Shards < progress.Required && progress.Shards + count >= progress.Required;
        var words = (owned is null, completes) switch
        {
            (true, true) => DynamicTexts.GetText("Supply_Use_Joins"),
            (true, false) => DynamicTexts.GetText("Supply_Use_Join"),
            (false, true) => DynamicTexts.GetText("Supply_Use_StarComplete"),
            _ => DynamicTexts.GetText("Supply_Use_Star"),
        };
        return new Benefit(words, progress.Shards, progress.Required, completes ? Completes : 0);
    }

    private static Benefit OfGear(string gear)
    {
        var places = GearCollection.FindWearers(gear);
        if (places.Count == 0) return new Benefit(DynamicTexts.GetText("Supply_Use_GearLater"));
        var wearers = places.FindAll(static place => place.Wearer.XPLevel + 1 >= place.Level).ConvertAll(static place => place.Wearer.GetCharacterData()!.Name);
        var gain = Number(CharacterUtility.CalculatePower(GearCollection.Instance.FindGearData(gear)?.Stats ?? new()));
        var words = wearers.Count == 0 ? DynamicTexts.GetText("Supply_Use_GearLevel").WithParams(Number(places.Min(static place => place.Level)), gain)
            : wearers.Count > MostNames ? DynamicTexts.GetText("Supply_Use_GearMany").WithParams(Number(wearers.Count), gain)
            : DynamicTexts.GetText("Supply_Use_Gear").WithParams(string.Join(DynamicTexts.GetText("Comma"), wearers), gain);
        return new Benefit(words, Urgency: wearers.Count == 0 || UserWallet.Instance[gear] > 0 ? 0 : Dresses);
    }

    private static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
}
