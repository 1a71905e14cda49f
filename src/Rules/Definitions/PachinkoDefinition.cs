using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The slot machine: what a turn costs and what it may give.</summary>
public sealed class PachinkoDefinition : DefinitionObject
{
    public static PachinkoDefinition Instance => Catalogue.Instance.PachinkoDefinition;

    public override string ObjectName => "pachinko_definition";

    public BankItem? RollPrice { get; set; }
    public List<PachinkoItem>? Items { get; set; }
    public PachinkoPrizeData? NormalPrize { get; set; }

    /// <summary>For whoever has had three of a kind.</summary>
    public PachinkoPrizeData? PayoutPrize { get; set; }

    public Deal CanRoll(IWallet wallet) => new(wallet, RollPrice is null ? [] : [RollPrice]);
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

/// <summary>One way in which the reels can stop, and what that is worth.</summary>
public sealed class PachinkoPrize
{
    /// <summary>Prizes that are drawn from the lists beside these: a potion, a chest, fragments of an animal.</summary>
    public const string Elixir = "Elixir", Chest = "Chest", Character = "Character";

    public const int Reels = 3;

    public int Chance { get; set; }

    /// <summary>An item of the wallet or one of the above. Empty where nothing is won.</summary>
    public string? Prize { get; set; }

    /// <summary>How much of it.</summary>
    public int Value { get; set; }

    /// <summary>What stands on the reels.</summary>
    public List<PachinkoPrizeItem>? Items { get; set; }

    /// <summary>Three of a kind.</summary>
    [JsonIgnore] public bool IsJackpot => Items is [{ Count: Reels }];
}

public sealed class PachinkoPrizeItem
{
    /// <summary>Any sign that stands on no other reel.</summary>
    public const string Random = "Random";

    public string Id { get; set; } = "";
    public int Count { get; set; }
}

public sealed class PachinkoElixirPrize
{
    public string ElixirId { get; set; } = "";
    public int Count { get; set; }
}
