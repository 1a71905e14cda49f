namespace Cowbell.Rules.Economy;

/// <summary>An amount of one currency or item: the unit of every price, prize and change of the wallet.</summary>
public class BankItem(string id, long value)
{
    public string Id { get; set; } = id;
    public long Value { get; set; } = value;

    public override string ToString() => $"{Value} {Id}";
}

/// <summary>One group of prizes.</summary>
public sealed class BankItemList
{
    public BankItem[]? Items { get; set; }
}
