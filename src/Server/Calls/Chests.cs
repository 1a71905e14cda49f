namespace Cowbell.Server.Calls;

/// <summary>The chests that players win and open.</summary>
internal static class Chests
{
    public static void AddTo(CallTable calls) => calls.Change(RemoteCalls.OpenChest, Open);

    /// <summary>Gives the chest that the first win of a level brings, if there is one.</summary>
    public static UserChestData? Earn(Player player, int level) => ChestCollection.Instance.FindFirstWin(level) is { } chest ? Give(player, chest) : null;

    /// <summary>Other things lie in it than in the last one of its kind: if there is such a filling, none of them.</summary>
    public static UserChestData Give(Player player, ChestData chest)
    {
        var fillings = chest.Fillings ?? [];
        var last = fillings.Find(filling => filling.Id == player.Record.LastFillings.GetValueOrDefault(chest.Id!));
        var others = fillings.FindAll(filling => filling != last && !ItemsOf(filling).Intersect(ItemsOf(last)).Any());
        if (others.Count == 0) others = fillings.FindAll(filling => filling != last);
        var filling = fillings.Count == 0 ? null : player.Dice.Choose(others.Count > 0 ? others : fillings).Id;
        if (filling is not null) player.Record.LastFillings[chest.Id!] = filling;
        var won = new UserChestData(Guid.NewGuid().ToString("D"), filling is null ? [chest.Id!] : [chest.Id!, filling]) { Rarity = chest.Rarity };
        player.Profile.AddChest(won);
        return won;
    }

    private static IEnumerable<string?> ItemsOf(ChestFilling? filling) => (filling?.Prizes ?? []).OfType<CurrencyItem>().Select(static prize => prize.Prize?.Id);

    /// <summary>Gives what is in a chest; then it is gone.</summary>
    public static ChestResponse Open(Player player, ChestRequest request)
    {
        if (request.Id is not { } id || player.Profile.GetChest(id) is not { } chest || !player.Profile.RemoveChest(id)) throw new Refusal(ErrorKeys.ChestNotFound);
        var prizes = chest.Prizes?.OfType<GameItem>().ToArray() ?? [];
        var amounts = Growth.MakeUseful(prizes.OfType<CurrencyItem>().Select(static item => item.Prize!));
        player.Ledger.Give(amounts);
        return new ChestResponse
        {
            Characters = [.. prizes.OfType<CharacterItem>().Select(item => item.GetCharacterId()!).Where(character => player.Record.Characters.AddCharacter(character, userInteracted: false))],
            Currencies = amounts,
        };
    }
}
