/*
 * Turns parts into gear, gear into filled slots, and a full set of slots into a higher tier. Craft
 * works only on the ledger, while Equip moves one piece from the ledger into the character's
 * CurrentGears. RaiseTier uses up a set that is already worn; RaiseTiers pays for a whole plan up
 * to a target tier. Both end in Reach, which writes the new tier and empties the slots.
 */
namespace Cowbell.Server.Calls;

/// <summary>What animals wear: it is made, put on, and used up when all six pieces lift the wearer to the next tier.</summary>
internal static class Gears
{
    private const int MostAtOnce = 100;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.CraftGearItem, Craft);
        calls.Change(RemoteCalls.EquipGearItem, Equip);
        calls.Change(RemoteCalls.UpgradeGearLevel, RaiseTier);
        calls.Change(RemoteCalls.BulkUpgradeGearLevel, RaiseTiers);
    }

    /// <summary>Makes new pieces. Parts that are missing are made along.</summary>
    public static WalletResponse Craft(Player player, CraftGearRequest request)
    {
        if (GearCollection.Instance.FindGearData(request.GearId) is not { Parents.Count: > 0 } gear) throw Refusal.Field("GearId", "gear that can be made", request.GearId);
        if (request.Amount is < 1 or > MostAtOnce) throw Refusal.Field("Amount", $"1 to {MostAtOnce}", request.Amount);
        // The plan is asked for the total to be owned afterwards, not for the number to add:
        // whoever holds 2 and wants 3 more asks for 5.
        if (GearCollection.Instance.PlanCraft(gear.Id, player.Ledger[gear.Id] + request.Amount) is not { } plan) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        player.Ledger.Take(plan.Price);
        player.Ledger.Give(new BankItem(gear.Id, request.Amount));
        return new WalletResponse();
    }

    public static CharacterResponse Equip(Player player, EquipGearRequest request)
    {
        var (data, record) = Characters.Find(player, request.CharacterId);
        if (data.GetGearUpgrade(record.GearLevel)?.GetCharacterGearData(request.GearIndex) is not { } slot || record.IsGearEquipped(request.GearIndex))
            throw Refusal.Field("GearIndex", "an empty slot", request.GearIndex);
        // XPLevel counts from zero and UnlockLevel from one, so a slot of level 10 opens at an
        // XPLevel of 9.
        if (record.XPLevel + 1 < slot.UnlockLevel) throw Refusal.Field("GearIndex", $"a wearer of level {slot.UnlockLevel}", record.XPLevel + 1);
        player.Ledger.Take(new BankItem(slot.GearId, 1));
        (record.CurrentGears ??= []).Add(request.GearIndex);
        DailyMissions.Count(player, DailyTaskType.EquipGear);
        Achievements.Count(player, AchievementMetric.EquipGear);
        return new CharacterResponse { Character = record };
    }

    public static CharacterResponse RaiseTier(Player player, CharacterRequest request)
    {
        var (data, record) = Characters.Find(player, request.CharacterId);
        // Without an upgrade entry for the present tier there is no set to complete, so the tier
        // can't rise from there.
        if (data.GetGearUpgrade(record.GearLevel) is null || !record.IsFullyEquipped()) throw Refusal.Field("CharacterId", "a wearer of all pieces", request.CharacterId);
        return Reach(player, record, record.GearLevel + 1);
    }

    public static CharacterResponse RaiseTiers(Player player, BulkUpgradeGearRequest request)
    {
        var (data, record) = Characters.Find(player, request.CharacterId);
        if (!GearUpgradePlan.TryCreate(data, record, request.TargetGearLevel, out var plan)) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        player.Ledger.Take(plan.Price);
        // Pieces that the plan installs count as if each had been put on by Equip; those worn
        // before were counted then.
        DailyMissions.Count(player, plan.InstalledCount, DailyTaskType.EquipGear);
        Achievements.Count(player, AchievementMetric.EquipGear, plan.InstalledCount);
        return Reach(player, record, plan.TargetLevel);
    }

    /// <summary>
    /// Tier and slots change together, since slot indexes refer to the gear of the current tier.
    /// Old indexes left in the list would make slots of the new tier pass for filled.
    /// </summary>
    private static CharacterResponse Reach(Player player, CharacterDynamicData record, int tier)
    {
        (record.GearLevel, record.CurrentGears) = (tier, []);
        return new CharacterResponse { Character = record };
    }
}
