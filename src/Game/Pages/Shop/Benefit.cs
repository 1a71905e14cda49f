using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Shop;

/// <summary>What a thing on a shelf would do for this player.</summary>
/// <param name="Words">In a line or two; empty where its name says it.</param>
/// <param name="Owned">How many he has of what he collects; null for a thing that isn't collected.</param>
/// <param name="Required">How many it takes.</param>
internal sealed record Benefit(string Words, long? Owned = null, long Required = 0)
{
    private const int MostNames = 2;

    public static Benefit Of(BankItem item)
    {
        if (CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == item.Id) is { } animal) return OfShards(animal, item.Value);
        if (GearData.EndsWithGear(item.Id)) return new Benefit(OfGear(item.Id));
        if (UpgradeDefinition.Instance.GetFood(item.Id) is { } food) return new Benefit(DynamicTexts.GetText("Supply_Use_Food").WithParam((food.XPIncrease * item.Value).ToString("N0", CultureInfo.InvariantCulture)));
        if (OrbDefinition.Instance.Orbs?.Find(orb => orb.Cost?.Id == item.Id) is { Cost: { } cost }) return new Benefit(DynamicTexts.GetText("Supply_Use_Fragment"), UserWallet.Instance[item.Id], cost.Value);
        return new Benefit(item.Id switch
        {
            BankItemId.PachinkoToken => DynamicTexts.GetText("Supply_Use_Token"),
            BankItemId.ShopCredit => DynamicTexts.GetText("Supply_Use_Voucher"),
            BankItemId.CampaignEnergyRefill => DynamicTexts.GetText("Supply_Use_Energy"),
            _ => "",
        });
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
        return new Benefit(words, progress.Shards, progress.Required);
    }

    private static string OfGear(string gear)
    {
        var wearers = GearCollection.FindWearers(gear);
        return wearers.Count == 0 ? DynamicTexts.GetText("Supply_Use_GearLater")
            : wearers.Count > MostNames ? DynamicTexts.GetText("Supply_Use_GearMany").WithParam(wearers.Count)
            : DynamicTexts.GetText("Supply_Use_Gear").WithParam(string.Join(DynamicTexts.GetText("Comma"), wearers.Select(static animal => animal.Name)));
    }
}
