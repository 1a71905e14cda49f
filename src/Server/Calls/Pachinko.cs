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
        if ((IsGenerous(player.Record) ? definition.PayoutPrize : definition.NormalPrize) is not { } table) return new PachinkoResponse();
        var prizes = table.Prizes ?? [];
        // Nobody's first turn is in vain: it brings an egg.
        if (!player.Record.HasPlayedPachinko && prizes.FindAll(static prize => prize.Prize == PachinkoPrize.Chest) is { Count: > 0 } eggs) prizes = eggs;
        player.Record.HasPlayedPachinko = true;

        if (player.Dice.Draw(prizes, static prize => prize.Chance) is not { } drawn) return new PachinkoResponse();
        if (drawn.IsJackpot) player.Record.PachinkoGenerousUntil = DateTimePro.UnixNow + LongestVisit;
        if (drawn.Prize == PachinkoPrize.Chest)
            return new PachinkoResponse { RawPrize = drawn, Chest = Chests.Give(player, ChestCollection.Instance.GetChest(player.Dice.Choose(table.ChestIds!))!) };
        var prize = Find(player, table, drawn);
        if (prize is not null) player.Ledger.Give(prize);
        return new PachinkoResponse { RawPrize = drawn, Prize = prize };
    }

    /// <summary>After three of a kind, until its player comes anew. What ends later than that was written while the clock was ahead.</summary>
    private static bool IsGenerous(PlayerRecord record) => record.PachinkoGenerousUntil - DateTimePro.UnixNow is > 0 and <= LongestVisit;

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
