using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>The orbs, and what may be in them.</summary>
public sealed class OrbDefinition : DefinitionObject
{
    public static OrbDefinition Instance => Catalogue.Instance.OrbDefinition;

    public override string ObjectName => "orb_definition";

    public List<OrbData>? Orbs { get; set; }

    public OrbData? GetOrbData(string? id) => Orbs?.Find(orb => orb.Id == id);

    public List<OrbData> GetSupplyOrbs() => Orbs?.Where(orb => orb.IsAvailableInSupply).OrderBy(orb => orb.DisplayOrder).ToList() ?? [];

    public OrbData? GetOpenableOrb() => GetSupplyOrbs().Find(orb => !orb.IsLocked && orb.OrbCount > 0);

    public List<string> FindItemInOrb(string itemId) => [.. GetSupplyOrbs().Where(orb => orb.ContainsItem(itemId)).Select(orb => orb.Id)];
}

/// <summary>One orb: opened with its fragments or, where it has a price, bought.</summary>
public sealed class OrbData
{
    private const string Tutorial = "TutorialOrb";
    public const string EventCategory = "Event";
    public const int MostAtOnce = 100000;

    public string Id { get; set; } = "";
    public string? TitleKey { get; set; }
    public string? DescriptionKey { get; set; }
    public bool Enabled { get; set; }
    public int UnlockLevel { get; set; }
    public string? CategoryId { get; set; }
    public int DisplayOrder { get; set; }
    public BankItem? Cost { get; set; }
    public BankItem? CurrencyCost { get; set; }
    public List<OrbPillarData?>? Pillars { get; set; }

    public string Title => DynamicTexts.Instance.GetText(string.IsNullOrEmpty(TitleKey) ? $"{Id}_Title" : TitleKey, Id);
    public string Description => DescriptionKey is null ? "" : DynamicTexts.Instance.GetText(DescriptionKey, "");

    public bool HasValidCost => IsValid(Cost);
    public bool HasCurrencyCost => IsValid(CurrencyCost);
    public string BankItemId => HasValidCost ? Cost!.Id : "";
    public bool IsTimed => CategoryId == TimedOrbDefinition.Category;

    /// <summary>Nobody sells it; it opens without the machine.</summary>
    [JsonIgnore] public bool IsGift => Id == Tutorial;

    public bool IsLocked => !ProfileLevel.Reaches(UnlockLevel);

    /// <summary>How many the player's fragments open.</summary>
    public int OrbCount => HasValidCost ? (int)Math.Min(int.MaxValue, Held(Cost!) / Cost!.Value) : 0;

    public int OrbShardCount => HasValidCost ? (int)Math.Min(int.MaxValue, Held(Cost!)) : 0;
    public string PaymentMethod => OrbCount < 1 && HasCurrencyCost ? OrbPayment.Currency : OrbPayment.Fragments;
    public BankItem? SelectedCost => OrbCount < 1 && HasCurrencyCost ? CurrencyCost : Cost;
    public int AffordableCount => SelectedCost is { Value: > 0 } cost ? (int)Math.Min(MostAtOnce, Held(cost) / cost.Value) : 0;

    public bool IsAvailableInSupply => Enabled && Id is not ("" or Tutorial) && !IsTimed && HasValidCost
        && (CategoryId != EventCategory || SupplyDefinition.Instance.IsEventActive);

    /// <summary>Whether so many can be opened for fragments or bought.</summary>
    public Deal CanOpen(int count, string? paymentMethod, IWallet wallet)
    {
        var cost = paymentMethod switch { OrbPayment.Fragments => Cost, OrbPayment.Currency => CurrencyCost, _ => null };
        return new Deal(wallet, IsValid(cost) ? [new BankItem(cost!.Id, checked(cost.Value * count))] : [],
            !IsValid(cost) || !IsAvailableInSupply ? new RichString(ErrorKeys.InvalidInput) : IsLocked ? new RichString(ErrorKeys.OrbLocked) : null);
    }

    public bool ContainsItem(string itemId) => Pillars?.Exists(pillar =>
        pillar?.Items?.Exists(item => item?.PossibleRewards?.Exists(reward => reward.Id == itemId) == true) == true) == true;

    /// <summary>A price that is none stays out of the JSON.</summary>
    public bool ShouldSerializeCurrencyCost() => HasCurrencyCost;

    private static bool IsValid(BankItem? cost) => cost is { Value: > 0, Id.Length: > 0 };
    private static long Held(BankItem cost) => Math.Max(0, UserWallet.Instance[cost.Id]);
}

/// <summary>What an orb is opened for.</summary>
public static class OrbPayment
{
    public const string Fragments = "Fragments", Currency = "Currency";

    /// <summary>Nothing but patience: one charge of the free orb.</summary>
    public const string Timer = "Timer";
}

/// <summary>One of the prizes that an orb gives together.</summary>
public sealed class OrbPillarData
{
    public List<OrbPillarItem?>? Items { get; set; }
}

public sealed class OrbPillarItem
{
    public float Chance { get; set; }
    public string? DescKey { get; set; }
    public List<WeightedBankItem>? PossibleRewards { get; set; }

    /// <summary>
    /// What can come out for this player: no fragments of an animal that has all its stars. A group that holds nothing else gives vouchers.
    /// The server draws from it, and the page shows its odds.
    /// </summary>
    [JsonIgnore] public IReadOnlyList<WeightedBankItem> OpenRewards
    {
        get
        {
            var all = (PossibleRewards ?? []).OfType<WeightedBankItem>().ToList();
            return all.FindAll(static reward => Growth.HasUseFor(reward.Id)) is { Count: > 0 } useful ? useful
                : all.ConvertAll(static reward =>
                {
                    var instead = Growth.MakeUseful(reward);
                    return new WeightedBankItem(instead.Id, instead.Value, reward.Chance);
                });
        }
    }
}

/// <summary>The orb that costs nothing but patience.</summary>
public sealed class TimedOrbDefinition : DefinitionObject
{
    public const string Category = "Timed";
    public const int MinIntervalSeconds = 60;

    public static TimedOrbDefinition Instance => Catalogue.Instance.TimedOrbDefinition;

    public override string ObjectName => "timed_orb_definition";

    public bool Enabled { get; set; } = true;
    public string OrbId { get; set; } = "Timed_Orb";
    public long IntervalSeconds { get; set; } = 14400;
    public int MaxCharges { get; set; } = 2;

    public bool IsActive => Enabled && !string.IsNullOrEmpty(OrbId) && IntervalSeconds >= MinIntervalSeconds && MaxCharges > 0;
}
