namespace Cowbell.Server.Calls;

/// <summary>The slot machine. Its reels only show what was drawn here.</summary>
internal static class Pachinko
{
    /// <summary>Seconds. A game that never says that its player comes anew has an end all the same.</summary>
    private const long LongestVisit = 60 * 60;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.PreparePachinko, (player, _) => player.Record.PachinkoGenerousUntil = 0);
        calls.Change(RemoteCalls.RollPachinko, Roll);
    }

    public static PachinkoResponse Roll(Player player, PachinkoRequest request)
    {
        var definition = PachinkoDefinition.Instance;
        player.Ledger.Pay(definition.CanRoll(player.Ledger));
        var table = DateTimePro.UnixNow is var now && now < player.Record.PachinkoGenerousUntil && player.Record.PachinkoGenerousUntil <= now + LongestVisit ? definition.PayoutPrize : definition.NormalPrize;
        var prizes = table?.Prizes ?? [];
        // Nobody's first turn is in vain: it brings an egg.
        if (!player.Record.HasPlayedPachinko && prizes.FindAll(static prize => prize.Prize == PachinkoPrize.Chest) is { Count: > 0 } eggs) prizes = eggs;
        player.Record.HasPlayedPachinko = true;
        if (table is null || player.Dice.Draw(prizes, static prize => prize.Chance) is not { } drawn) return new PachinkoResponse();
        if (drawn.IsJackpot) player.Record.PachinkoGenerousUntil = now + LongestVisit;
        var chest = drawn.Prize == PachinkoPrize.Chest ? Chests.Give(player, ChestCollection.Instance.GetChest(player.Dice.Choose(table.ChestIds!))!) : null;
        var prize = chest is null ? Find(player, table, drawn) : null;
        if (prize is not null) player.Ledger.Give(prize);
        return new PachinkoResponse { RawPrize = drawn, Chest = chest, Prize = prize };
    }

    private static BankItem? Find(Player player, PachinkoPrizeData table, PachinkoPrize drawn)
    {
        switch (drawn.Prize)
        {
            case null or "":
                return null;
            case PachinkoPrize.Elixir:
                var elixir = player.Dice.Choose(table.ElixirPrizes!);
                return new BankItem($"{elixir.ElixirId}_Elixir", elixir.Count);
            case PachinkoPrize.Character:
                var shards = table.CharacterIds!.ConvertAll(static id => $"{id}_Shard");
                return new BankItem(player.Dice.Choose(shards.FindAll(Growth.HasUseFor) is { Count: > 0 } useful ? useful : shards), drawn.Value);
            default:
                return new BankItem(drawn.Prize, drawn.Value);
        }
    }
}
