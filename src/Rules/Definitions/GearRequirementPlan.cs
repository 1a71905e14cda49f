namespace Cowbell.Rules.Definitions;

/// <summary>
/// Works out whether an inventory is enough for some gear, making missing pieces from their parts.
/// One plan answers one question; drop it when it fails, for it keeps what it had taken by then.
/// </summary>
public sealed class GearRequirementPlan(GearCollection collection, IReadOnlyDictionary<string, long> inventory)
{
    private readonly Dictionary<string, long> _remaining = new(inventory);

    // What is being made right now: a recipe that needs itself fails instead of going round for ever.
    private readonly HashSet<string> _visiting = [];

    public Dictionary<string, long> Consumed { get; } = [];
    public Dictionary<string, long> Created { get; } = [];
    public long CoinCost { get; private set; }

    /// <summary>Everything that is used up.</summary>
    public IReadOnlyList<BankItem> Price => PriceOf(Consumed, CoinCost);

    internal static IReadOnlyList<BankItem> PriceOf(IReadOnlyDictionary<string, long> pieces, long coins) =>
        [.. pieces.Where(static piece => piece.Value > 0).Select(static piece => new BankItem(piece.Key, piece.Value)), new BankItem(BankItemId.Coin, coins)];

    /// <summary>Takes some of an item out of the inventory, and makes what is missing.</summary>
    public bool TryConsume(string id, long amount)
    {
        if (amount <= 0 || collection.FindGearData(id) is not { } gear) return false;
        var have = _remaining.GetValueOrDefault(id);
        if (have < 0) return false;

        var take = Math.Min(have, amount);
        _remaining[id] = have - take;
        return TryAdd(Consumed, id, take) && (take == amount || TryMake(gear, amount - take));
    }

    /// <summary>Makes an item until there are enough of it. Those that the inventory holds stay there.</summary>
    public bool TryCraftOutput(string id, long amount)
    {
        if (amount < 1 || collection.FindGearData(id) is not { } gear) return false;
        var have = _remaining.GetValueOrDefault(id);
        if (have < 0) return false;
        return have >= amount || (TryMake(gear, amount - have) && TryAdd(Created, id, amount - have));
    }

    private bool TryMake(GearData gear, long count)
    {
        if (gear.Parents is not { Count: > 0 } || gear.Cost < 0 || !_visiting.Add(gear.Id)) return false;
        try
        {
            checked { CoinCost += count * gear.Cost; }
            foreach (var part in gear.Parents)
                if (part is not { Value: > 0 } || !TryConsume(part.Id, checked(count * part.Value))) return false;
            return true;
        }
        catch (OverflowException)
        {
            return false;
        }
        finally
        {
            _visiting.Remove(gear.Id);
        }
    }

    private static bool TryAdd(Dictionary<string, long> amounts, string id, long amount)
    {
        var before = amounts.GetValueOrDefault(id);
        if (before > long.MaxValue - amount) return false;
        amounts[id] = before + amount;
        return true;
    }
}
