namespace Cowbell.Rules.Economy;

/// <summary>An amount of one currency or item: the unit of every price, prize and change of the wallet.</summary>
public class BankItem(string id, long value)
{
    public string Id { get; set; } = id;
    public long Value { get; set; } = value;

    public bool IsSame(BankItem? other) => Id == other?.Id && Value == other.Value;

    public override string ToString() => $"{Value} {Id}";
}

/// <summary>A prize that may or may not come.</summary>
public sealed class WeightedBankItem(string id, long value, float chance) : BankItem(id, value)
{
    public float Chance { get; set; } = chance;
}

/// <summary>One group of prizes.</summary>
public sealed class BankItemList
{
    public BankItem[]? Items { get; set; }
}

/// <summary>Puts amounts of the same thing together.</summary>
public static class Aggregator
{
    /// <summary>One item for each id, in the order of first appearance. The given items stay as they are.</summary>
    public static List<BankItem> Aggregate(IEnumerable<BankItem> items)
    {
        var sums = new List<BankItem>();
        foreach (var item in items)
        {
            if (sums.Find(sum => sum.Id == item.Id) is { } known) known.Value += item.Value;
            else sums.Add(new BankItem(item.Id, item.Value));
        }
        return sums;
    }
}
