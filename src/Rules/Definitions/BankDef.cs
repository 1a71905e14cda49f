using Cowbell.Rules.Json;

namespace Cowbell.Rules.Definitions;

public enum BankOperator { Update = 0, Set = 1 }

public enum BundleContentType { Currency = 0, Item = 1 }

/// <summary>Every currency, item and bundle that a wallet can hold.</summary>
public sealed class BankDef : DefinitionObject
{
    public static BankDef Instance => Catalogue.Instance.BankDef;

    public override string ObjectName => "bank_defs";

    public SDictionary<string, CurrencyDef> Currencies { get; set; } = [];
    public SDictionary<string, ItemDef> Items { get; set; } = [];
    public SDictionary<string, BundleDef> Bundles { get; set; } = [];

    /// <summary>Whether the game itself gives its player what he wins of it; then the server doesn't. Either of them pays, never both.</summary>
    public bool IsPaidByGame(string id) => GameConfigs.Instance.Bank != BankKind.Online && Currencies.GetValueOrDefault(id)?.ClientCanSource == true;
}

public sealed class CurrencyDef
{
    public string Id { get; set; } = "";

    /// <summary>Whether a change adds to the amount or replaces it.</summary>
    public BankOperator Operator { get; set; }

    public int InitialCount { get; set; }
    public bool HasMax { get; set; }
    public int MaxCapacity { get; set; }

    /// <summary>Fills up by itself, by <see cref="AutoSourceCount"/> every <see cref="AutoSourceInterval"/> seconds.</summary>
    public bool IsAutoSource { get; set; }

    public int AutoSourceInterval { get; set; }
    public int AutoSourceCount { get; set; }
    public bool ClientCanSource { get; set; }
    public bool ClientCanSink { get; set; }
}

[Kept("Wallets hold whatever has an id; so far none of it is rare.")]
public sealed class ItemDef
{
    public string Id { get; set; } = "";
    public string? Rarity { get; set; }
}

/// <summary>A parcel of things that opens after a while.</summary>
[Kept("A parcel opens after a while; so far nobody gives any.")]
public sealed class BundleDef
{
    public string Id { get; set; } = "";
    public string? Rarity { get; set; }
    public long UnlockDuration { get; set; }
    public BundleContent[] Contents { get; set; } = [];
}

[Kept("A parcel opens after a while; so far nobody gives any.")]
public sealed class BundleContent
{
    public BundleContentType Type { get; set; }
    public string Id { get; set; } = "";
    public int LowerRange { get; set; }
    public int UpperRange { get; set; }
    public int Possibility { get; set; }
}
