using Cowbell.Rules.Economy;
using Cowbell.Rules.Storage;

namespace Cowbell.Rules.Definitions;

/// <summary>The wheel of fortune: what a turn costs and what it may give.</summary>
public sealed class PachinkoDefinition : DefinitionObject
{
    public static PachinkoDefinition Instance => Catalogue.Instance.PachinkoDefinition;

    public override string ObjectName => "pachinko_definition";

    public BankItem? RollPrice { get; set; }
    public List<PachinkoItem>? Items { get; set; }
    public PachinkoPrizeData? NormalPrize { get; set; }
    public PachinkoPrizeData? PayoutPrize { get; set; }
}

/// <summary>A sign on the reels.</summary>
public sealed class PachinkoItem
{
    public string Id { get; set; } = "";
    public string? Value { get; set; }
    public ImageAsset? Icon { get; set; }
}

public sealed class PachinkoPrizeData
{
    public List<PachinkoPrize>? Prizes { get; set; }
    public List<PachinkoElixirPrize>? ElixirPrizes { get; set; }
    public List<string>? ChestIds { get; set; }
    public List<string>? CharacterIds { get; set; }
}

public sealed class PachinkoPrize
{
    public int Chance { get; set; }

    /// <summary>The template that shows it on the page.</summary>
    public string? Prize { get; set; }

    public List<PachinkoPrizeItem>? Items { get; set; }
}

public sealed class PachinkoPrizeItem
{
    public string Id { get; set; } = "";
    public int Count { get; set; }
}

public sealed class PachinkoElixirPrize
{
    public string ElixirId { get; set; } = "";
    public int Count { get; set; }
}
