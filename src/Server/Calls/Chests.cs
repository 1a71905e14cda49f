using Cowbell.Rules.Levels;

namespace Cowbell.Server.Calls;

/// <summary>The chests that players win and open.</summary>
internal static class Chests
{
    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.OpenChest, Open);

    /// <summary>Gives the chest that the first win of a level brings, if there is one.</summary>
    public static UserChestData? Earn(Player player, int level)
    {
        if (ChestCollection.Instance.Chests?.Find(chest => Brings(chest.FirstWins) || (GameConfigs.Instance.HasTower && Brings(chest.TowerWins))) is not { Id: not null } chest) return null;
        return Give(player, chest);

        bool Brings(List<int>? wins) => wins?.Contains(level % CampaignData.LevelsPerChapter) == true;
    }

    public static UserChestData Give(Player player, ChestData chest)
    {
        var won = new UserChestData(Guid.NewGuid().ToString("D"), [chest.Id!, .. chest.Fillings is { Count: > 0 } fillings ? [player.Dice.Choose(fillings).Id] : Array.Empty<string>()]) { Rarity = chest.Rarity };
        player.Profile.AddChest(won);
        return won;
    }

    /// <summary>Gives what is in a chest; then it is gone.</summary>
    public static ChestResponse Open(Player player, ChestRequest request)
    {
        if (request.Id is not { } id || player.Profile.GetChest(id) is not { } chest || !player.Profile.RemoveChest(id)) throw new Refusal(ErrorKeys.ChestNotFound);
        var prizes = chest.Prizes?.OfType<GameItem>().ToArray() ?? [];
        var amounts = Aggregator.Aggregate(prizes.OfType<CurrencyItem>().Select(item => item.Prize!));
        player.Ledger.Give(amounts);
        return new ChestResponse
        {
            Characters = [.. prizes.OfType<CharacterItem>().Select(item => item.GetCharacterId()!).Where(character => player.Record.Characters.AddCharacter(character, userInteracted: false))],
            Currencies = amounts,
            FinalWallet = player.Ledger.FinalWallet,
        };
    }
}
