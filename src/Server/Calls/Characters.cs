/*
 * Lets animals join a player and grow, each call by the same steps. The request is checked, Growth
 * works out from the ledger whether the step is possible, Ledger.Pay takes that answer, and the
 * animal's record changes last. This order matters: a refusal on the way leaves the animal as it
 * was. The three ways of growing start from Find, while Unlock has a check of its own, because
 * there the animal must not be owned yet.
 */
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

    public static CharacterResponse Unlock(Player player, CharacterRequest request)
    {
        // An unknown id, an animal that only bots may have, and one that the player already owns
        // all end in this same refusal.
        if (CharacterCollection.Instance.GetCharacter(request.CharacterId) is not { IsBotOnly: false } data || player.Record.Characters.GetUserCharacterData(data.Id) is not null)
            throw Refusal.Field("CharacterId", "a character that can still join", request.CharacterId);
        player.Ledger.Pay(Growth.CanJoin(data, player.Ledger));
        player.Record.Characters.AddCharacter(data.Id, userInteracted: false);
        return new CharacterResponse { Character = player.Record.Characters.GetUserCharacterData(data.Id) };
    }

    public static CharacterResponse AddStar(Player player, CharacterRequest request)
    {
        var (_, record) = Find(player, request.CharacterId);
        player.Ledger.Pay(Growth.CanAddStar(record, player.Ledger));
        // Only after the payment, since CanAddStar has to judge the animal by the rank that it has
        // now.
        record.RankLevel++;
        Achievements.Count(player, AchievementMetric.RankUpCharacter);
        return new CharacterResponse { Character = record };
    }

    public static CharacterResponse Train(Player player, UpgradeXPRequest request)
    {
        var (_, record) = Find(player, request.CharacterId);
        var upgrades = UpgradeDefinition.Instance;
        if (request.XPModules is not { Count: > 0 } meals) throw Refusal.Field("XPModules", "food", null);
        foreach (var meal in meals)
        {
            if (upgrades.GetFood(meal?.Id) is null) throw Refusal.Field("XPModules", "food", meal?.Id);
            // A negative count would take XP away in the sum below.
            if (meal!.Value < 1) throw Refusal.Field("XPModules", "at least 1", meal.Value);
            // Before anything is multiplied with it.
            if (meal.Value > player.Ledger[meal.Id]) throw new Refusal(ErrorKeys.NotEnoughCurrency);
        }

        player.Ledger.Pay(Growth.CanTrain(record, meals, player.Ledger));
        // An animal with 50 XP that eats 3 meals of 100 gets to 350. A total beyond the range of
        // int stops at int.MaxValue instead of wrapping round in the cast.
        record.XP = (int)Math.Min(int.MaxValue, record.XP + meals.Sum(meal => meal.Value * upgrades.GetFood(meal.Id)!.XPIncrease));
        // One call counts as one training, however many meals it names.
        DailyMissions.Count(player, DailyTaskType.TrainCharacter);
        return new CharacterResponse { Character = record };
    }

    public static CharacterResponse ImproveCard(Player player, UpgradeCardRequest request)
    {
        var (data, record) = Find(player, request.CharacterId);
        // Looked up in this animal's definition, so a card that belongs only to another animal is
        // refused.
        if (data.GetCard(request.CardId ?? "") is not { } card) throw Refusal.Field("CardId", "a card of this character", request.CardId);
        player.Ledger.Pay(Growth.CanImprove(record, card, player.Ledger));
        record.GetOrAddCard(card.Id).Level++;
        return new CharacterResponse { Character = record };
    }
}
